/*
 * Turns the figures on the sample slides into review spots, each with its proposal, decision and
 * state. Spots are grouped by their printed text: a group whose figures share one label is decided
 * as a whole, any other spot by spot. Proposals come from the label resolver, or from the
 * registration once a lone figure has become a field. The session and the changes are only read
 * here, so the same input gives spots with the same content.
 */
import { firstOfEach } from '../../../../renderer/shared/first-of-each'
import { ownEntry } from '../../../board/contract/surface-spec'
import { type MetricSuggestion, rankSuggestions } from '../../resolver/label-records'
import { resolveMetricLabel } from '../../resolver/resolve-metric-label'
import { type RefuseBinding, refuseBindingFor } from '../../review/decisions/refuse-binding'
import { fieldLabelWithSource } from '../../review/field-labels'
import { countLiteralOccurrences, templateMarker } from '../../review/overlay/template-marker'
import { conflictingSpots, type OverlayState, overlayStateOf } from '../../review/session/overlay-states'
import type { DecidedRow } from '../../review/session/review-operations'
import {
  boundToken,
  type ProposalStatus,
  type ReviewProposal,
  type RowDisposition,
  UNRESOLVED,
} from '../../review/session/review-proposal'
import type { ReviewSessionPayload } from '../../review/session/session-payload'
import { type DeckChanges, figuresOn, type LocatedFigure, liveTextOf } from './deck-layout'
import { DECK_BRIEF, type DeckFigure, printedFigure, SAMPLE_DECK } from './sample-deck'

export type DeckSpot = LocatedFigure & { readonly slideIndex: number }

/** One box on a slide, with all that is known of it. */
export interface ReviewSpot extends DeckSpot {
  /**
   * The id of the figure, which is also the key under which a decision on a single spot is held.
   */
  readonly id: string
  readonly proposalIndex: number
  readonly ordinal: number
  /** Absent where the find is decided as a whole. */
  readonly spotIndex?: number
  readonly proposal: ReviewProposal
  readonly disposition: RowDisposition
  readonly state: OverlayState
  readonly verifiedProof?: string
  readonly refuseBinding: RefuseBinding
  /** All spots of the find. */
  readonly siblings: readonly DeckSpot[]
  /** What a decision on it covers. */
  readonly row: DecidedRow
}

/** Every figure that is on the slides now, also those that aren't in the review. */
export function deckSpots(changes: DeckChanges): readonly DeckSpot[] {
  return SAMPLE_DECK.flatMap((slide, slideIndex) =>
    figuresOn(slide, changes).map((located) => ({ ...located, slideIndex })),
  )
}

/**
 * A figure flagged as missed joins the review only once the session has a spot added under its id.
 * The others are in from the start.
 */
export function isInReview({ figure }: DeckSpot, { addedSpots }: ReviewSessionPayload): boolean {
  return !figure.isMissed || addedSpots.some(({ id }) => id === figure.id)
}

/** What stands in the whole deck, with the markers of its fields. */
export function deckText(changes: DeckChanges): string {
  return SAMPLE_DECK.flatMap(({ texts }) => texts.map((element) => liveTextOf(element, changes))).join('\n')
}

export function reviewSpots(
  spots: readonly DeckSpot[],
  changes: DeckChanges,
  session: ReviewSessionPayload,
): readonly ReviewSpot[] {
  const text = deckText(changes)
  const included = spots.filter((spot) => isInReview(spot, session))
  // A Set keeps the order of first appearance, so proposalIndex follows the deck. The index shifts
  // when an earlier find leaves the slides and so doesn't identify a find for good.
  const finds = new Set(included.map(({ figure }) => figure.find))
  return [...finds].flatMap((find, proposalIndex) => {
    const siblings = included.filter(({ figure }) => figure.find === find)
    const labels = new Set(siblings.map(({ figure }) => figure.label))
    // A registration replaces the proposal only where the find has a single spot. With more, the
    // siblings share one proposal, which couldn't name a field for just one of them.
    const registered = siblings.length === 1 ? changes.registrations.get(siblings[0]?.figure.id ?? '') : undefined
    const proposal = registered === undefined ? proposalOf(find, siblings) : registeredProposal(find, registered)
    // One text for different things can't be decided as a whole.
    const isWholeFind = labels.size === 1
    const decided = siblings.map(({ figure: { id } }) => {
      // Decisions sit in two places: by find for a whole find, and by find and then figure id for
      // single spots. Both are read as own entries, because a find is free text.
      const held = isWholeFind ? ownEntry(session.byFind, find) : ownEntry(ownEntry(session.spotsByFind, find), id)
      return { id, proposal, disposition: held ?? UNRESOLVED, held }
    })
    // Conflicts arise between siblings, so all their dispositions must be gathered before the
    // state of any one can be told.
    const conflicting = conflictingSpots(decided)
    const refuseBinding = refuseBindingFor(find)
    return siblings.map((spot, ordinal): ReviewSpot => {
      const { id } = spot.figure
      const { disposition = UNRESOLVED, held } = decided[ordinal] ?? {}
      const token = boundToken(proposal, disposition)
      // Verified means that the field prints exactly the text on the slide. A field printing
      // "1,200.00" doesn't verify a find of "1,200".
      const isVerified = token !== null && printedFigure(token) === find
      // isMarkerInDeck has three answers: undefined for a figure that isn't registered, and
      // otherwise whether the marker still stands anywhere in the deck's text.
      const state = overlayStateOf({
        proposal,
        disposition,
        isVerified,
        isLocked: spot.figure.lockedReason !== undefined,
        isInConflict: conflicting.has(id),
        isMarkerInDeck:
          registered === undefined ? undefined : countLiteralOccurrences(text, templateMarker(registered)) > 0,
      })
      // spotIndex is set only where spots are decided one by one, and row names the ids that a
      // decision covers: every sibling, or just this spot.
      return {
        ...spot,
        ...{ id, proposalIndex, ordinal, proposal, disposition, state, refuseBinding, siblings },
        ...(!isWholeFind && { spotIndex: ordinal }),
        ...(state === 'pre-accepted-verified' && {
          verifiedProof: `Checked: ${fieldLabelWithSource(token ?? '')} was ${find} in March 2026.`,
        }),
        row: { find, isWholeFind, held, spotIds: isWholeFind ? siblings.map(({ figure }) => figure.id) : [id] },
      }
    })
  })
}

/**
 * A registered field is already settled, so it counts as matched and needs no suggestions.
 */
function registeredProposal(find: string, token: string): ReviewProposal {
  return { find, token, status: 'matched', suggestions: [] }
}

/**
 * Kept for the life of the module, so the resolver runs once per find and set of labels. It also
 * returns the same object each time, which suits comparisons by identity.
 */
const proposals = new Map<string, ReviewProposal>()

function proposalOf(find: string, spots: readonly DeckSpot[]): ReviewProposal {
  // Leaves one figure per label. Where several share a label, the last one stands for them, in the
  // place of the first.
  const labels = [...new Map(spots.map(({ figure }) => [figure.label, figure])).values()]
  // JSON keeps the parts apart, so a comma or space within a label can't make two different lists
  // look alike.
  const key = JSON.stringify([find, ...labels.map(({ label }) => label)])
  const known = proposals.get(key)
  if (known) return known
  const answers = labels.map((figure) => answerFor(find, figure))
  const [answer] = answers
  // Several labels mean that one text stands for different things. No token is proposed then, and
  // the suggestions of all labels are offered together.
  const proposal: ReviewProposal =
    answer && answers.length === 1
      ? { find, ...answer }
      : { find, token: null, status: 'ambiguous', suggestions: joined(answers.flatMap((one) => one.suggestions)) }
  proposals.set(key, proposal)
  return proposal
}

function answerFor(find: string, { label, columnHeader }: DeckFigure) {
  const answer = resolveMetricLabel({ label, context: { brief: DECK_BRIEF }, facts: { value: find, columnHeader } })
  const { best, suggestions } = answer
  // A resolved label counts as matched only with exact or strong confidence, and as likely below
  // that. The other verdicts ignore the confidence.
  const isSure = best?.confidence === 'exact' || best?.confidence === 'strong'
  const statuses = { resolved: isSure ? 'matched' : 'likely', ambiguous: 'ambiguous', 'no-fit': 'unmatched' } as const
  const status: ProposalStatus = statuses[answer.verdict]
  return { token: best?.token ?? null, status, suggestions }
}

/**
 * Ranking comes first, so that the order by rank decides which of several suggestions for one
 * token is kept.
 */
function joined(suggestions: readonly MetricSuggestion[]): readonly MetricSuggestion[] {
  return firstOfEach(rankSuggestions(suggestions), ({ token }) => token)
}
