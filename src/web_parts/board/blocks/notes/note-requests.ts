/*
 * Reads and saves one weekly note through the fetch function that the caller passes in. The
 * dashboard goes into the path; panel and week go into the query of a read and the body of a save.
 * A failed read throws, while a failed save is returned as an outcome.
 */
import type { BoardFetch } from '../../contract/board-fetch'
import { isRecord } from '../../contract/bound-answer'

export type NoteKey = {
  readonly dashboardId: string
  /** The id of the panel's component. */
  readonly panelKey: string
  readonly weekStart: string
}

export type NoteSaveOutcome = 'saved' | 'forbidden' | 'gone' | 'failed'

function notesUrl(dashboardId: string): string {
  return `/api/dashboards/${encodeURIComponent(dashboardId)}/notes`
}

/** An empty text for a week without a note. Throws when it couldn't be read. */
export async function readNote(send: BoardFetch, key: NoteKey, signal: AbortSignal): Promise<string> {
  const query = new URLSearchParams({ panelKey: key.panelKey, weekStart: key.weekStart })
  const response = await send(`${notesUrl(key.dashboardId)}?${query}`, { signal })
  if (!response.ok) throw new Error(`Couldn't load this note (${response.status}).`)
  const answer: unknown = await response.json().catch(() => null)
  // A null or absent `note` is an ordinary empty week, so {} is accepted. Unparsable JSON has
  // become null by now and throws: taken for an empty note, it could lead someone to save over the
  // real one.
  if (!isRecord(answer) || !(isRecord(answer.note) || answer.note === null || answer.note === undefined)) {
    throw new Error("Couldn't read this note.")
  }
  return isRecord(answer.note) && typeof answer.note.body === 'string' ? answer.note.body : ''
}

/** Never throws. */
export async function putNote(
  send: BoardFetch,
  { dashboardId, panelKey, weekStart }: NoteKey,
  body: string,
): Promise<NoteSaveOutcome> {
  try {
    const { ok, status } = await send(notesUrl(dashboardId), {
      method: 'PUT',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ panelKey, weekStart, body }),
    })
    if (ok) return 'saved'
    // 403 and 404 end the editing in the panel; after another status the same text can be sent
    // again.
    return status === 403 ? 'forbidden' : status === 404 ? 'gone' : 'failed'
  } catch {
    return 'failed'
  }
}
