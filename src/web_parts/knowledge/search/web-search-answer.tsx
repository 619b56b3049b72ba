/*
 * Searches for the typed text once it rests, and shows the answer as it streams in, then its
 * sources. The effect drives the search hook, and the hook's state alone decides between a waiting
 * note, streaming text, a failure and the finished result. Links inside go through navigate, which
 * hands documents to the host and opens other addresses as web links. A hidden live region speaks
 * only a short status, so the growing text isn't read out piece by piece.
 */
import { useEffect } from 'react'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'
import { WebLocationProvider } from '../../../renderer/shared/web/web-location'
import {
  ANSWER_READY,
  CONFLICTING_SOURCES,
  LOADING_SOURCES,
  NO_ANSWER,
  SEARCH_UNAVAILABLE,
  SEARCHING,
} from '../../editor/viewer/search-copy'
import { WebPartRoot } from '../../kit/web-part-root'
import { onSearchNeedsNewer } from '../../runtime/relay/search-family'
import { useNeedsNewer } from '../../runtime/relay/use-needs-newer'
import { CitationPopover, CitationSources } from './citations'
import { citationToSourceRef, dedupeSourcesByDocumentId } from './source-links'
import { type SearchResult, type SearchState, useCortexSearchStream } from './use-cortex-search-stream'

const DEBOUNCE_MS = 250
/**
 * Takes a slug of 1 to 200 characters that starts with a letter or digit. '/cortex/plan#top' gives
 * 'plan', while '/cortex/a/b' doesn't match.
 */
const DOCUMENT_ADDRESS = /^\/cortex\/([a-z\d][\w.~-]{0,199})(?:[?#]|$)/i
const ANSWER_CLASS = 'whitespace-pre-wrap wrap-anywhere'

type Props = {
  readonly query: string
  readonly onOpenDocument: (slug: string) => void
  readonly onNeedsNewer: () => void
}

/** The answer that the knowledge base's documents give to the search text, with its sources. */
export function WebSearchAnswer({ query, onOpenDocument, onNeedsNewer }: Props) {
  const { search, clear, supersede, ...state } = useCortexSearchStream()
  // Trimmed before it becomes a dependency, so a space typed at the end doesn't start the search
  // again.
  const text = query.trim()
  useNeedsNewer(onSearchNeedsNewer, onNeedsNewer)
  // A new text stops the running search but leaves its answer on screen for the 250 ms of the
  // delay; then `search` clears it. Only an empty text clears at once. The three operations keep
  // their identity between renders, so the text alone reruns this.
  useEffect(() => {
    if (!text) return clear()
    const timer = setTimeout(() => search(text), DEBOUNCE_MS)
    return () => {
      clearTimeout(timer)
      supersede()
    }
  }, [text, search, clear, supersede])

  function navigate(href: string) {
    const slug = DOCUMENT_ADDRESS.exec(href)?.[1]
    if (slug) onOpenDocument(slug)
    else void openWebLink(href)
  }

  const { error, result, answerText, isLoading } = state
  // Text without a result means that the answer is still streaming, or was stopped on the way.
  const hasAnswer = result !== null || answerText !== ''
  return (
    // The room for a usual answer is kept from the start, so that the lists below don't jump as it flows in.
    <WebPartRoot className={text ? 'grid min-h-57 grid-cols-1' : undefined}>
      <p aria-live="polite" className="sr-only">
        {text && spokenStatus(state)}
      </p>
      {text && (isLoading || error || hasAnswer) && (
        <section
          aria-label="Knowledge search result"
          className="flex flex-col gap-2 rounded-card border border-border bg-surface px-5 py-4"
        >
          <WebLocationProvider pathname="/cortex" search="" navigate={navigate}>
            {hasAnswer ? (
              <CortexSearchAnswer result={result} streamingText={answerText} />
            ) : (
              <NoAnswer>{error ? SEARCH_UNAVAILABLE : SEARCHING}</NoAnswer>
            )}
          </WebLocationProvider>
        </section>
      )}
    </WebPartRoot>
  )
}

/**
 * The order matters: a failed state has no result either, and would otherwise be announced as
 * still searching. A conflict comes before the answer, as it does on screen.
 */
function spokenStatus({ error, result }: SearchState): string {
  if (error) return SEARCH_UNAVAILABLE
  if (!result) return SEARCHING
  if (result.conflict) return CONFLICTING_SOURCES
  return result.answer ? ANSWER_READY : (result.refusal ?? '')
}

function CortexSearchAnswer({ result, streamingText }: { result: SearchResult | null; streamingText: string }) {
  if (!result) {
    return (
      <>
        <p className={ANSWER_CLASS}>{streamingText}</p>
        <p className="mt-auto text-muted type-caption">{LOADING_SOURCES}</p>
      </>
    )
  }
  const { answer, refusal, deniedDocumentIds } = result
  // A conflict replaces the answer: even if the result carries one, only the refusal and the
  // conflicting sources are shown.
  if (result.conflict) {
    return (
      <>
        {refusal && <p className="text-secondary">{refusal}</p>}
        <CitationSources
          conflict
          sources={result.conflictingSources.map(citationToSourceRef)}
          deniedDocumentIds={deniedDocumentIds}
        />
      </>
    )
  }
  // `||` lets an empty refusal fall back to the standard sentence too.
  if (!answer) return <NoAnswer>{refusal || NO_ANSWER}</NoAnswer>

  // Deduplicated before the markers are numbered. If three citations name two documents, the
  // markers are 1 and 2, in the same order as the list below them.
  const sources = dedupeSourcesByDocumentId(result.citations.map(citationToSourceRef))
  return (
    <>
      <p className={ANSWER_CLASS}>{answer}</p>
      <div className="-ms-1 flex flex-wrap empty:hidden">
        {sources.map((source, index) => (
          <CitationPopover
            key={source.documentId}
            index={index + 1}
            source={source}
            accessDenied={deniedDocumentIds.includes(source.documentId)}
          />
        ))}
      </div>
      <CitationSources sources={sources} deniedDocumentIds={deniedDocumentIds} />
    </>
  )
}

/** Stands in the middle of the room that is kept for the answer. */
function NoAnswer({ children }: { readonly children: string }) {
  return (
    <p className="m-auto grid max-w-96 justify-items-center gap-2 text-center text-secondary">
      <CortexIcon name="brain" size={20} />
      {children}
    </p>
  )
}
