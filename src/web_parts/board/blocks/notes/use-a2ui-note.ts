/*
 * Keeps the weekly notes of a board's panels for a React component: it reads the body, holds the
 * unsaved draft and saves on request. The notes sit in one record under their own ids, so a save
 * that ends late lands on its own note even after the board has moved to another week. The text
 * shown falls back from the draft to the last save, and then to what was read. Reading starts from
 * an effect, while saving waits for the caller.
 */
import { useEffect, useRef, useState } from 'react'
import { useToast } from '../../../kit/overlays/toasts'
import type { BoardRefusal } from '../../contract/board-context'
import { useBoardFetch } from '../../contract/board-fetch'
import { A2UI_NOTES_SAVE_FAILED, a2uiNotesRefused } from './note-copy'
import { type NoteKey, putNote, readNote } from './note-requests'

type SaveState = { readonly status: 'idle' | 'saving' | 'saved' | 'error'; readonly error: string | null }
const IDLE: SaveState = { status: 'idle', error: null }

/** One panel's note of one week. What was typed stays here when the board shows another week. */
type NoteState = {
  readonly loaded?: string
  readonly loadError?: string | null
  /** What the last save sent. It is newer than what was read. */
  readonly stored?: string
  readonly draft?: string
  readonly save?: SaveState
}

type Options = { readonly onRefused: (refusal: BoardRefusal) => void; readonly viewerIsGuest?: boolean }

/** Reads a note, keeps its draft, and saves it when it is asked to. */
export function useA2uiNote(key: NoteKey, { onRefused, viewerIsGuest = false }: Options) {
  const send = useBoardFetch()
  const { showToast } = useToast()
  const [notes, setNotes] = useState<Readonly<Record<string, NoteState>>>({})
  const [refused, setRefused] = useState<{ readonly dashboardId: string; readonly refusal: BoardRefusal } | null>(null)
  const [attempt, setAttempt] = useState(0)
  // A ref changes at once, where state would still read as before until the next render, so a
  // second quick call is stopped. Ids are per note, so saving one week doesn't block another.
  const inFlight = useRef(new Set<string>())

  const { dashboardId, panelKey, weekStart } = key
  const noteId = JSON.stringify([dashboardId, panelKey, weekStart])
  const { loaded, loadError = null, stored, draft, save = IDLE } = notes[noteId] ?? {}
  // An empty note is '' and counts as saved; null means that nothing is known yet, which also
  // keeps `dirty` false.
  const savedBody = stored ?? loaded ?? null
  const text = draft ?? savedBody ?? ''

  function change(id: string, to: NoteState) {
    setNotes((last) => ({ ...last, [id]: { ...last[id], ...to } }))
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt reads again.
  useEffect(() => {
    const reading = new AbortController()
    const place = { dashboardId, panelKey, weekStart }
    // Once the key changes or the component goes, the cleanup aborts the read, and neither its
    // body nor its abort error is written.
    const keep = (to: NoteState) => !reading.signal.aborted && change(noteId, to)
    keep({ loadError: null })
    readNote(send, place, reading.signal).then(
      (body) => keep({ loaded: body }),
      (error: unknown) => keep({ loadError: error instanceof Error ? error.message : String(error) }),
    )
    return () => reading.abort()
  }, [send, dashboardId, panelKey, weekStart, attempt])

  async function saveNote() {
    if (inFlight.current.has(noteId)) return
    inFlight.current.add(noteId)
    change(noteId, { save: { status: 'saving', error: null } })
    const outcome = await putNote(send, key, text)
    inFlight.current.delete(noteId)
    // Stores what was sent and not the current draft: if "ab" was sent and "abc" is typed
    // meanwhile, the note stays dirty.
    if (outcome === 'saved') return change(noteId, { stored: text, save: { status: 'saved', error: null } })
    const message = outcome === 'failed' ? A2UI_NOTES_SAVE_FAILED : a2uiNotesRefused(outcome, viewerIsGuest)
    change(noteId, { save: { status: 'error', error: message } })
    if (outcome !== 'failed') {
      setRefused({ dashboardId, refusal: outcome })
      onRefused(outcome)
    }
    showToast({ message, tone: 'error' })
  }

  return {
    savedBody,
    loadError: savedBody === null ? loadError : null,
    retryLoad: () => setAttempt((last) => last + 1),
    text,
    setText: (next: string) => change(noteId, { draft: next }),
    dirty: savedBody !== null && text !== savedBody,
    saveStatus: save.status,
    saveError: save.error,
    save: saveNote,
    refusal: refused?.dashboardId === dashboardId ? refused.refusal : null,
  }
}
