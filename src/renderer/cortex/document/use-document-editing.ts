import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { pendingPicturesSettled } from '../../shared/cortex/pending-pictures'
import { typeAhead } from '../../shared/focus/type-ahead'
import { keptBrief, keptTexts, showKeptPlace } from '../../shared/kept-text/kept-briefs'
import { flushKept, keptBriefsReady } from '../../shared/kept-text/kept-saves'
import { holdsText } from '../../shared/kept-text/kept-text-state'
import { documentPlace } from '../../shared/kept-text/use-kept-document'
import { CORTEX_COPY } from '../cortex-copy'
import { DOCUMENT_COPY } from './document-copy'
import type { CortexDocumentState } from './use-cortex-document'

/** The version that the editor was opened on. `count` tells one opening from the next. */
type Session = { readonly document: CortexDocument; readonly count: number }

type Options = {
  readonly document: CortexDocument
  readonly readFresh: () => Promise<CortexDocumentState>
  /** The document may have changed: the editor has closed, or a text that was left unsaved has landed. */
  readonly onChanged: () => void
}

/** Opens and closes the editor. It keeps the version it opened on, whatever the page reads meanwhile. */
export function useDocumentEditing({ document, readFresh, onChanged }: Options) {
  const [session, setSession] = useState<Session | null>(null)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const place = documentPlace(document)

  /** Resolves to whether the document could be read. */
  async function open(isWanted = (_fresh: CortexDocument) => true) {
    setError(null)
    setBusy(true)
    await keptBriefsReady()
    const fresh = await readFresh()
    setBusy(false)
    if (fresh.status !== 'ready') {
      setError(fresh.status === 'failed' ? DOCUMENT_COPY.editReadFailed : CORTEX_COPY.documentNotFound)
    } else if (isWanted(fresh.document)) {
      setSession((before) => ({ document: fresh.document, count: (before?.count ?? 0) + 1 }))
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
    reload: () => void open(),
    toggle: () => void (session ? close() : typeAhead(open())),
  }
}

/** There is nothing to read in a new document, and somebody who left text unsaved has come back to finish it. */
function isUnfinished(document: CortexDocument): boolean {
  const place = documentPlace(document)
  if (!document.editing || !place) return false
  return document.editing.contentMarkdown === '' || holdsText(keptBrief(place))
}
