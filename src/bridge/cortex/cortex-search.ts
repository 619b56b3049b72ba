import { z } from 'zod'
import { readableList } from '../readable-list'

const citations = readableList(
  z.object({
    documentSlug: z.string(),
    documentTitle: z.string(),
    sourceKind: z.string(),
    sourceUrl: z.string().nullable().default(null),
  }),
).default([])

const resultSchema = z.object({
  answer: z.string().nullable().default(null),
  /** Why there is no answer, or a note on the conflict. */
  refusal: z.string().nullable().default(null),
  /** The documents disagree: `conflictingSources` are shown instead of an answer. */
  conflict: z.boolean().default(false),
  citations,
  conflictingSources: citations,
  /** The slugs among the sources that the person may not open. */
  deniedDocumentIds: z.string().array().default([]),
})

export const eventSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('answer_delta'), text: z.string() }),
  z.object({ type: z.literal('result'), result: resultSchema }),
  z.object({ type: z.literal('error'), code: z.string(), message: z.string() }),
])
export type CortexSearchEvent = Readonly<z.infer<typeof eventSchema>>

/** "ended" comes last, exactly once. */
export type CortexSearchPiece =
  { readonly kind: 'event'; readonly event: CortexSearchEvent } | { readonly kind: 'ended' }

/** The page makes up `requestId`, and finds its pieces by it. */
export type CortexSearchCall = { readonly requestId: string; readonly body: { readonly query: string } }

export type CortexSearchStart =
  | { readonly status: 'streaming' | 'unreachable' | 'needs-newer' }
  /** Anything but an event stream, as the web part would have received it. */
  | { readonly status: 'answer'; readonly code: number; readonly body: string }
