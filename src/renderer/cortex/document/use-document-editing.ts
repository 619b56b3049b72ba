import { type RefObject, useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react'
import { flushSync } from 'react-dom'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { pendingPicturesSettled } from '../../shared/cortex/pending-pictures'
import { typeAhead } from '../../shared/focus/type-ahead'
import { keepPlace } from '../../shared/kept-text/keep-place'
import { keptBrief, keptTexts, showKeptPlace } from '../../shared/kept-text/kept-briefs'
import { flushKept, keptBriefsReady } from '../../shared/kept-text/kept-saves'
import { holdsText } from '../../shared/kept-text/kept-text-state'
import { documentPlace } from '../../shared/kept-text/use-kept-document'
import { editorIn } from '../../shared/kept-text/when-editor'
import { CORTEX_COPY } from '../cortex-copy'
import { CORTEX_WEB_PARTS } from '../cortex-web-parts'
import { DOCUMENT_COPY } from './document-copy'
import type { CortexDocumentState } from './use-cortex-document'

/** A press that was meant for "Edit" comes within this time after the editor has opened by itself. */
const MEANT_FOR_EDIT_MS = 1_000

/** The version that the editor was opened on. `count` tells one opening from the next. */
type Session = { readonly document: CortexDocument; readonly count: number }

type Options = {
  /** Around the text, read or edited. */
  readonly bodyRef: RefObject<HTMLElement | null>
  readonly document: CortexDocument
  readonly readFresh: () => Promise<CortexDocumentState>
  /** The document may have changed: the editor has closed, or a text that was left unsaved has landed. */
  readonly onChanged: () => void
}

/** Opens and closes the editor. It keeps the version it opened on, whatever the page reads meanwhile. */
export function useDocumentEditing({ bodyRef, document, readFresh, onChanged }: Options) {
  const [session, setSession] = useState<Session | null>(null)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const openedByItselfAt = useRef(-MEANT_FOR_EDIT_MS)
  const place = documentPlace(document)
  // This window's last save can be newer than the page.
  const saved = useSyncExternalStore(keptTexts.subscribe, () => place && keptBrief(place).confirmed)
  const savedAt = saved?.lastEditedAt ?? ''
  const isOlder = Date.parse(savedAt) > Date.parse(document.updatedAt)
  const newest =
    saved && document.editing && isOlder
      ? { ...document, updatedAt: savedAt, editing: { ...document.editing, contentMarkdown: saved.contentMarkdown } }
      : document

  function show(next: CortexDocument) {
    const returnToPlace = bodyRef.current && keepPlace(bodyRef.current)
    // In one step, so that every press and letter finds either the text or its editor.
    flushSync(() => setSession((before) => ({ document: next, count: (before?.count ?? 0) + 1 })))
    returnToPlace?.()
  }

  /** Opens on the newest text that this window knows. A newer one takes its place only while nobody has written. */
  async function open(isByItself = false) {
    setError(null)
    setBusy(true)
    const reading = readFresh()
    await Promise.all([keptBriefsReady(), CORTEX_WEB_PARTS.WebDocEditor.preload()])
    setBusy(false)
    show(newest)
    if (isByItself) openedByItselfAt.current = performance.now()

    const editor = bodyRef.current && editorIn(bodyRef.current)
    const fresh = await reading
    await pendingPicturesSettled()
    if (!editor || editor.isDestroyed) return
    if (fresh.status === 'not-found') setError(CORTEX_COPY.documentNotFound)
    if (fresh.status !== 'ready' || editor.can().undo()) return
    if (fresh.document.editing?.contentMarkdown === newest.editing?.contentMarkdown) return
    // Somebody else has filled in an empty document, so there is something to read.
    if (isByItself && editor.isEmpty) setSession(null)
    else show(fresh.document)
  }

  /** Resolves to whether the document could be read. */
  async function reload() {
    setError(null)
    setBusy(true)
    const fresh = await readFresh()
    setBusy(false)
    if (fresh.status === 'ready') show(fresh.document)
    else setError(fresh.status === 'failed' ? DOCUMENT_COPY.editReadFailed : CORTEX_COPY.documentNotFound)
    return fresh.status === 'ready'
  }

  /** The editor stays until the page has the saved text to show in its place. */
  async function close() {
    const flush = () => place && void flushKept(place, false)
    setError(null)
    setBusy(true)
    await pendingPicturesSettled()
    flush()
    await readFresh()
    setBusy(false)
    if (bodyRef.current?.contains(window.document.activeElement)) return // Somebody has gone back into the text.
    setSession(null)
    if (place && keptBrief(place).text?.why === 'unsaved') flush() // Typed meanwhile: the page's read waits for it.
    onChanged()
  }

  function toggle({ detail }: { readonly detail: number }) {
    const isForEdit = detail > 1 || performance.now() - openedByItselfAt.current < MEANT_FOR_EDIT_MS
    if (!session) {
      typeAhead()
      void open()
    } else if (isForEdit && bodyRef.current) editorIn(bodyRef.current)?.view.focus()
    else void close()
  }

  const prepare = useEffectEvent(() => {
    if (isUnfinished(newest)) void open(true)
    else if (document.editing) void CORTEX_WEB_PARTS.WebDocEditor.preload()
  })
  useEffect(() => prepare(), [])

  const isReading = session === null
  const placeId = place?.placeId
  useEffect(() => {
    return isReading && placeId !== undefined ? showKeptPlace({ kind: 'document', placeId }) : undefined
  }, [isReading, placeId])
  const isSending = useSyncExternalStore(keptTexts.subscribe, () => place !== null && keptBrief(place).sending > 0)

  // The notice above the page can save a text while the document is being read.
  const showSaved = useEffectEvent(() => isReading && isOlder && onChanged())
  useEffect(() => {
    if (savedAt) showSaved()
  }, [savedAt])

  return {
    session,
    busy,
    error,
    /** The page still shows the text from before the last changes. */
    isBehind: isReading && (isSending || isOlder),
    reload,
    toggle,
  }
}

/** There is nothing to read in a new document, and somebody who left text unsaved has come back to finish it. */
function isUnfinished(document: CortexDocument): boolean {
  const place = documentPlace(document)
  if (!document.editing || !place) return false
  return document.editing.contentMarkdown === '' || holdsText(keptBrief(place))
}
