/*
 * Answers a question with sentences quoted from the workspace's documents. `searchResult` works
 * out the whole result at once, and `eventsOf` then plays it as a stream: the answer a few words
 * at a time, then the full result as the last event. A refusal or a conflict has no answer, so its
 * stream is that last event alone.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { z } from 'zod'
import { type Caller, eventStream, type ProductRoute, withBody } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import type { Library, StoredDocument } from './create-library'

const MAX_CITATIONS = 3
const WORDS_PER_PIECE = 4
const PIECE_PAUSE_MS = 15
const FILLER_WORDS = new Set('and are can does for how much our the what when where which who why with'.split(' '))
const NO_RESULT = { answer: null, refusal: null, conflict: false }

export function searchRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'POST',
      path: '/api/desktop/cortex/search/stream',
      answer: withBody(z.object({ query: z.string() }), (request) => {
        const library = cortexStore(state).libraryOf(request.workspace)
        return eventStream(eventsOf(searchResult(library, request, request.body.query)))
      }),
    },
  ]
}

async function* eventsOf(result: { readonly answer: string | null }) {
  // Each word keeps the space after it, so the pieces join up to the answer again, line breaks
  // included. Nine words arrive as pieces of four, four and one.
  const words = result.answer?.match(/\S+\s*/g) ?? []
  for (let at = 0; at < words.length; at += WORDS_PER_PIECE) {
    yield { type: 'answer_delta', text: words.slice(at, at + WORDS_PER_PIECE).join('') }
    await wait(PIECE_PAUSE_MS)
  }
  yield { type: 'result', result }
}

/** Quotes the documents that hold every word of the question. One that the person may not open is named, not quoted. */
function searchResult(library: Library, caller: Caller, query: string) {
  // “How much is the travel allowance?” leaves “travel” and “allowance”: “is” is too short, and
  // the others are filler words.
  const terms = (query.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? []).filter((word) => !FILLER_WORDS.has(word))
  const hitsIn = (text: string) => terms.filter((term) => text.toLowerCase().includes(term)).length
  // Without the check for terms, a question of filler words would match every document, as zero
  // hits equal zero terms. Terms match inside longer words too. Documents with more terms in the
  // title come first, and the cut to three happens before access is checked.
  const found = [...library.documents.values()]
    .filter(({ title, markdown }) => terms.length > 0 && hitsIn(`${title} ${markdown}`) === terms.length)
    .sort((one, other) => hitsIn(other.title) - hitsIn(one.title))
    .slice(0, MAX_CITATIONS)
  const readable = found.filter((document) => library.canOpen(caller, document))
  if (readable.length === 0) return { ...NO_RESULT, refusal: 'None of the documents that you can open answers this.' }

  // It is enough that one of two documents names the other as contradicting it; both are then
  // listed as conflicting. Only documents that the person can open are compared.
  const disagreeing = readable.filter((one) =>
    readable.some((other) => one.contradicts === other.title || other.contradicts === one.title),
  )
  if (disagreeing.length > 0) {
    const refusal = 'These documents give different answers.'
    return { ...NO_RESULT, refusal, conflict: true, conflictingSources: disagreeing.map(citationOf) }
  }

  const quotes = readable.map(({ title, markdown }) => {
    // Headings, list items, quotations and table rows begin with a sign instead of a letter or
    // digit, so they are never quoted.
    const sentences = markdown.split(/(?<=\.) |\n/).filter((line) => /^[\p{L}\d]/u.test(line))
    // The sort is stable, so among equally good sentences the earliest wins. A document without a
    // usable sentence is answered by its title.
    return sentences.sort((one, other) => hitsIn(other) - hitsIn(one))[0] ?? `See “${title}”.`
  })
  return {
    ...NO_RESULT,
    answer: quotes.join('\n'),
    citations: found.map(citationOf),
    deniedDocumentIds: found.filter((document) => !readable.includes(document)).map(({ slug }) => slug),
  }
}

function citationOf({ slug, title, source }: StoredDocument) {
  const sourceUrl = source.kind === 'link' ? source.url : null
  return { documentSlug: slug, documentTitle: title, sourceKind: source.kind, sourceUrl }
}
