import { z } from 'zod'
import type { MetricSuggestion } from '../../resolver/label-records'

// A find is the text of one figure on a deck's slides. A spot is one place where it occurs. A token is the key of what
// fills it: a metric, a detail of the report or its client, or a text that a person writes for each report.

export type ProposalStatus = 'matched' | 'likely' | 'ambiguous' | 'unmatched'

/** What the generation of the deck found for one find. */
export interface ReviewProposal {
  readonly find: string
  /** Null when nothing was matched. */
  readonly token: string | null
  readonly status: ProposalStatus
  /** Surest first. */
  readonly suggestions: readonly MetricSuggestion[]
}

export const STATUS_COPY: Readonly<Record<ProposalStatus, string>> = {
  matched: 'A field was matched',
  likely: 'A field was found that may fit',
  ambiguous: 'Several fields may fit',
  unmatched: 'No field was matched',
}

const token = z.string().min(1)

export const rowDispositionSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.enum(['accept', 'literal', 'dismiss', 'unresolved']) }),
  /** "human_input": a person writes the value for each report, against this token. */
  z.object({ kind: z.enum(['rebind', 'human_input']), token }),
  /** One token for every spot of the find. The count is what the person confirmed. */
  z.object({ kind: z.literal('bind_all'), token, confirmedOccurrences: z.int() }),
])

/** The decision on a find, or on one of its spots. */
export type RowDisposition = Readonly<z.infer<typeof rowDispositionSchema>>

export const UNRESOLVED: RowDisposition = { kind: 'unresolved' }

export function sameSessionDisposition(a: RowDisposition, b: RowDisposition): boolean {
  switch (a.kind) {
    case 'rebind':
    case 'human_input':
      return b.kind === a.kind && b.token === a.token
    case 'bind_all':
      return b.kind === a.kind && b.token === a.token && b.confirmedOccurrences === a.confirmedOccurrences
    case 'accept':
    case 'literal':
    case 'dismiss':
    case 'unresolved':
      return b.kind === a.kind
  }
}

/** The token under this decision. Of a text that stays fixed, it is the one that was proposed. */
export function boundToken(proposal: ReviewProposal, disposition: RowDisposition): string | null {
  return 'token' in disposition ? disposition.token : proposal.token
}

export interface SlideSpots {
  /** From 0. */
  readonly slideIndex: number
  readonly count: number
}

/** In the order of the slides. */
export function perSlideSpotsFor(
  locations: readonly { readonly slideIndex: number }[] | undefined,
): readonly SlideSpots[] {
  const counts = new Map<number, number>()
  for (const { slideIndex } of locations ?? []) counts.set(slideIndex, (counts.get(slideIndex) ?? 0) + 1)
  return [...counts].map(([slideIndex, count]) => ({ slideIndex, count })).sort((a, b) => a.slideIndex - b.slideIndex)
}
