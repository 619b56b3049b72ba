import type { BriefRequest } from '../../../bridge/tasks/brief'
import { startTimer, within } from '../../../bridge/time/start-timer'
import type { WebAnswer } from '../../../bridge/web-answer'
import { createKeptSaves, SETTLE_LIMIT_MS } from './create-kept-saves'
import { keptBrief, keptBriefsLoaded, keptBriefsNow, keptTexts, noteBriefText } from './kept-briefs'
import { isInWorkspace, type KeptPlace, sendableText } from './kept-text-state'
import { confirmedBy, createBriefDoor, createDocumentDoor, jsonFieldsOf, typedIn } from './save-doors'

/** The document editor's PATCH. `body` is JSON text. */
export type DocumentSave = {
  readonly slug: string
  readonly method: 'PATCH'
  readonly body: string
  readonly documentId: string
}

const queue = { store: keptTexts, startTimer }
export const documentSaves = createKeptSaves({
  ...queue,
  door: createDocumentDoor((request) => vemra.cortex.editorRequest(request)),
})
export const briefSaves = createKeptSaves({ ...queue, door: createBriefDoor(() => vemra.tasks) })

/** A task's description has no queue: only its own editor saves it. */
export function savesOf({ kind }: KeptPlace) {
  if (kind === 'task-description') return null
  return kind === 'document' ? documentSaves : briefSaves
}

export function saveDocumentText({ slug, body, documentId }: DocumentSave): Promise<WebAnswer> {
  const save = jsonFieldsOf(body)
  const place = { kind: 'document', placeId: documentId } as const
  const home = typedIn(keptBrief(place).workspace)
  const send = () => vemra.cortex.editorRequest({ method: 'PATCH', slug, documentId, save, ...home })
  const content = save.contentMarkdown
  if (typeof content !== 'string') return send()
  const { text, open, replaced, confirmed } = keptBrief(place)
  if (!text && open && !replaced && confirmed) noteBriefText(place, content, confirmed.contentMarkdown, false)
  return documentSaves.save(place, content, send)
}

/** The text that a brief request saves, or null when it does something else. */
export function savedTextOf({ action, body }: BriefRequest): string | null {
  const { contentMarkdown } = jsonFieldsOf(body)
  return action === 'save' && typeof contentMarkdown === 'string' ? contentMarkdown : null
}

export function saveBriefText(request: BriefRequest, text: string): Promise<WebAnswer> {
  const home = typedIn(keptBrief(request).workspace)
  return briefSaves.save(request, text, () => vemra.tasks.briefRequest({ ...request, ...home }))
}

/** A brief's other writes: its title, or the restore of a revision. */
export function changeBrief(request: BriefRequest): Promise<WebAnswer> {
  const home = typedIn(keptBrief(request).workspace)
  return briefSaves.other(
    request,
    () => vemra.tasks.briefRequest({ ...request, ...home }),
    (answer) => {
      const confirmed = request.action === 'restore' && confirmedBy(answer)
      if (confirmed) keptTexts.briefRestored(request, confirmed)
    },
  )
}

export const flushBrief = (place: KeptPlace) => briefSaves.flush(place)

export async function flushKept(place: KeptPlace, retry: boolean): Promise<void> {
  await savesOf(place)?.flush(place, retry)
}

export const briefSavesSettled = briefSaves.settled

/** An editor that opens before the kept texts are in would find its own text set aside. The wait is bounded. */
export const keptBriefsReady = () => within(keptBriefsLoaded(), SETTLE_LIMIT_MS, startTimer)

/** Before a sign-out or a change of workspace. Null when there is nothing to wait for; what fails stays kept. */
export function saveKeptFirst(): Promise<unknown> | null {
  keptTexts.tellAll()
  const waiting = keptBriefsNow().filter(
    (record) => isInWorkspace(record, keptTexts.workspace()) && (sendableText(record) || record.sending > 0),
  )
  const saving = waiting.flatMap((record) => {
    const saves = savesOf(record)
    if (!saves) return []
    void saves.flush(record, true)
    return saves.settled(record)
  })
  return saving.length > 0 ? Promise.all(saving) : null
}
