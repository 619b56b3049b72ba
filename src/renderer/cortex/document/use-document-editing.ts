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

  /** Resolves to whether the document could be read. */
  async function open(isWanted?: (fresh: CortexDocument) => boolean) {
    setError(null)
    setBusy(true)
    await keptBriefsReady()
    const [fresh] = await Promise.all([readFresh(), CORTEX_WEB_PARTS.WebDocEditor.preload()])
    setBusy(false)
    if (fresh.status !== 'ready') {
      setError(fresh.status === 'failed' ? DOCUMENT_COPY.editReadFailed : CORTEX_COPY.documentNotFound)
    } else if (isWanted?.(fresh.document) ?? true) {
      const returnToPlace = bodyRef.current && keepPlace(bodyRef.current)
      // In one step, so that every press and letter finds either the text or its editor.
      flushSync(() => setSession((before) => ({ document: fresh.document, count: (before?.count ?? 0) + 1 })))
      returnToPlace?.()
      if (isWanted) openedByItselfAt.current = performance.now()
    }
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
    setSession(null)
    if (place && keptBrief(place).text?.why === 'unsaved') flush() // Typed meanwhile: the page's read waits for it.
    onChanged()
  }

  function toggle({ detail }: { readonly detail: number }) {
    const isForEdit = detail > 1 || performance.now() - openedByItselfAt.current < MEANT_FOR_EDIT_MS
    if (!session) {
      getSelection()?.removeAllRanges() // The next one says where the caret goes.
      typeAhead(open(), bodyRef.current)
    } else if (isForEdit && bodyRef.current) editorIn(bodyRef.current)?.view.focus()
    else void close()
  }

  const openIfUnfinished = useEffectEvent(() => {
    if (isUnfinished(document)) void open(isUnfinished)
  })
  useEffect(() => openIfUnfinished(), [])

  const isReading = session === null
  const placeId = place?.placeId
  useEffect(() => {
    return isReading && placeId !== undefined ? showKeptPlace({ kind: 'document', placeId }) : undefined
  }, [isReading, placeId])
  const isSending = useSyncExternalStore(keptTexts.subscribe, () => place !== null && keptBrief(place).sending > 0)

  // The notice above the page can save a text while the document is being read.
  const savedAt = useSyncExternalStore(keptTexts.subscribe, () => place && keptBrief(place).confirmed?.lastEditedAt)
  const isOlder = Date.parse(savedAt ?? '') > Date.parse(document.updatedAt)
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
    reload: () => open(),
    toggle,
  }
}

/** There is nothing to read in a new document, and somebody who left text unsaved has come back to finish it. */
function isUnfinished(document: CortexDocument): boolean {
  const place = documentPlace(document)
  if (!document.editing || !place) return false
  return document.editing.contentMarkdown === '' || holdsText(keptBrief(place))
}
