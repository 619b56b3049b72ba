// Details that this page has shown before come from the cache, and the stored text may be newer. An editor on such a
// restored copy is "loading" until the latest text is in, then "current", or "failed" until the person tries again.
import type { Editor } from '@tiptap/core'
import { useEffect, useEffectEvent, useState } from 'react'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { loadMarkdown } from '../markdown/lossless-markdown'
import { readStoredDocument, type StoredDocument } from './document-requests'
import { waitForLeavingSave } from './leaving-saves'

const RESTORED_COPY_SCOPE = 'cortex-doc'
const RESTORED_COPY_MEMORY_LIMIT = 10_000
const LEAVING_SAVE_MARGIN_MS = 1_000

const LOADING_LATEST_MESSAGE = 'Loading the latest version…'
const LATEST_FAILED_MESSAGE = "Couldn't load the latest version of this document."
const RETRY_LATEST_LABEL = 'Try again'

type CatchUpState = 'current' | 'loading' | 'failed'
type CatchUp = ReturnType<typeof useRestoredDocCatchUp>

/** Oldest first. */
const shownStamps = new Set<string>()

/** `renderStamp` changes with every fresh read of the details, and stays the same for a cached one. */
export function useRestoredDocCatchUp(renderStamp: string | undefined) {
  const isRestored = useRestoredCopy(RESTORED_COPY_SCOPE, renderStamp)
  const [state, settle] = useState<CatchUpState>(isRestored ? 'loading' : 'current')
  return { state, settle, editingOn: state === 'current', busy: state === 'loading', retry: () => settle('loading') }
}

function useRestoredCopy(scope: string, renderStamp: string | undefined): boolean {
  const key = renderStamp ? `${scope}:${renderStamp}` : null
  const [isRestored] = useState(key !== null && shownStamps.has(key))
  useEffect(() => {
    if (key === null) return
    shownStamps.delete(key)
    shownStamps.add(key)
    const [oldest] = shownStamps
    if (oldest && shownStamps.size > RESTORED_COPY_MEMORY_LIMIT) shownStamps.delete(oldest)
  }, [key])
  return isRestored
}

type ReadOptions = {
  readonly editor: Editor | null
  readonly saveUrl: string
  readonly saveTimeoutMs: number
  /** Gives the text to show for the stored document. */
  readonly adopt: (stored: StoredDocument) => string
}

/** Whenever the state is "loading": waits for the last editor's save, then puts the stored text into this one. */
export function useRestoredDocCatchUpRead({ busy, settle }: CatchUp, options: ReadOptions): void {
  const { editor, saveUrl, saveTimeoutMs } = options
  const adopt = useEffectEvent(options.adopt)

  useEffect(() => {
    if (!busy || !editor) return
    let isWanted = true
    async function catchUp(into: Editor) {
      await waitForLeavingSave(saveUrl, saveTimeoutMs + LEAVING_SAVE_MARGIN_MS)
      if (!isWanted) return
      const read = await readStoredDocument(saveUrl, saveTimeoutMs)
      if (!read.ok) reportFailure(read.cause, { context: 'cortex.document.catch_up' })
      if (!isWanted) return
      if (read.ok) loadMarkdown(into, adopt(read.document))
      settle(read.ok ? 'current' : 'failed')
    }
    void catchUp(editor)
    return () => {
      isWanted = false
    }
  }, [busy, editor, saveUrl, saveTimeoutMs, settle])
}

export function RestoredCopyStatus({ state }: { state: CatchUpState }) {
  if (state === 'current') return null
  return state === 'loading' ? (
    <p role="status" data-testid="cortex-doc-loading-latest" className="text-muted type-caption">
      {LOADING_LATEST_MESSAGE}
    </p>
  ) : (
    <p role="alert" data-testid="cortex-doc-latest-failed" className="text-destructive">
      {LATEST_FAILED_MESSAGE}
    </p>
  )
}

export function RestoredCopyRetry({ state, onRetry }: { state: CatchUpState; onRetry: () => void }) {
  if (state !== 'failed') return null
  return (
    <FoundationButton size="sm" onClick={onRetry}>
      {RETRY_LATEST_LABEL}
    </FoundationButton>
  )
}
