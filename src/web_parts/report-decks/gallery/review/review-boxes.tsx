/*
 * Draws the boxes over one slide's figures and connects them to the review. Each spot gets its own
 * context, with what may be decided and any conflict partners, and a box that reports back through
 * review.decide or review.register. Claims, headings and conflicts are worked out from the spots
 * of the whole deck, and only then are the boxes cut down to the current slide. Which box is open
 * belongs to the parent, so every handler that settles something also calls onOpen with null.
 */
import { useMemo } from 'react'
import { metricIdentity, metricOptionsFor } from '../../registry/metric-registry'
import type { ConflictCluster } from '../../review/decisions/conflict-resolution'
import { fieldLabelWithSource } from '../../review/field-labels'
import type { EditorActions } from '../../review/overlay/editor-buttons'
import { OverlayBox, overlayBoxKey } from '../../review/overlay/overlay-box'
import { ReviewContext, type ReviewContextValue } from '../../review/review-context'
import { boundToken, perSlideSpotsFor } from '../../review/session/review-proposal'
import { deckText, type ReviewSpot } from './deck-rows'
import { DECK_BRIEF } from './sample-deck'
import type { useSampleReview } from './use-sample-review'

/** What other pages that show a review may set. */
export const REVIEW_SWITCHES = {
  friction: 'Ask before a prominent figure is dismissed',
  unavailable: 'No field can be bound',
  withoutDismiss: 'Every text is a spot',
  editor: 'Change the fields in the finished deck',
  busy: 'The deck is being changed',
} as const
/**
 * Derived from the texts above, so a switch added there is required wherever all switches are
 * listed.
 */
export type ReviewSwitches = Readonly<Record<keyof typeof REVIEW_SWITCHES, boolean>>

/** This workspace has no bookkeeping. */
const AVAILABILITY = new Map(
  metricOptionsFor().flatMap(({ metricKey }) =>
    metricIdentity(metricKey)?.connector === 'quickbooks' ? [[metricKey, { status: 'unavailable' }] as const] : [],
  ),
)

/**
 * The hook is imported only as a type, so its return value sets the shape of the review without
 * this module loading it.
 */
interface ReviewBoxesProps {
  readonly review: ReturnType<typeof useSampleReview>
  readonly slideIndex: number
  readonly switches: ReviewSwitches
  readonly openSpotId: string | null
  readonly onOpen: (spotId: string | null) => void
  /** Also turns to its slide. */
  readonly onShow: (spot: ReviewSpot) => void
}

/** The spots of one slide. Each has a context of its own, since what can be decided differs between them. */
export function ReviewBoxes({ review, slideIndex, switches, openSpotId, onOpen, onShow }: ReviewBoxesProps) {
  const { spots, changes } = review
  // Built from all spots, so a field that is used on another slide counts as claimed here too.
  const claimedByToken = useMemo(() => claims(spots), [spots])
  const headingIndex = useMemo(
    () => new Map(spots.flatMap(({ proposal: { token } }) => (token ? [[token, fieldLabelWithSource(token)]] : []))),
    [spots],
  )

  // Partners are found by comparing proposals by identity, which works because reviewSpots gives
  // all siblings the same object. A partner may be on another slide, so its label names the slide,
  // counted from 1: index 2 reads "slide 3".
  function conflictOf(spot: ReviewSpot): ConflictCluster | undefined {
    if (spot.state !== 'conflict') return undefined
    const cluster = spots.filter(({ proposal, state }) => proposal === spot.proposal && state === 'conflict')
    const others = cluster.filter(({ id }) => id !== spot.id)
    const token = boundToken(spot.proposal, spot.disposition)
    return {
      otherFinds: others.map(({ proposal }) => proposal.find),
      partners: others.map(({ figure, proposalIndex, spotIndex, slideIndex: at }) => ({
        label: `${figure.label} on slide ${at + 1}`,
        proposalIndex,
        spotIndex,
      })),
      // The partners all belong to one find, so spotIndex tells those apart that are decided one
      // by one. onShow then turns to the slide where the partner stands.
      onJumpToPartner(partner) {
        const other = others.find(({ spotIndex }) => spotIndex === partner.spotIndex)
        if (other) onShow(other)
      },
      // Binds the whole cluster to this spot's field in one decision, the spot itself included.
      // Without a bound field nothing is decided, and the box just closes.
      onUseSameField() {
        if (token !== null) review.decide(cluster, { kind: 'rebind', token })
        onOpen(null)
      },
    }
  }
  // A figure's own lock reason goes before the general one from the switch, since it is the more
  // specific. Only the lock also withdraws the constructive choices.
  function contextOf(spot: ReviewSpot): ReviewContextValue {
    const { lockedReason } = spot.figure
    const unavailable = switches.unavailable ? 'The deck has reached its limit of fields.' : undefined
    return {
      brief: DECK_BRIEF,
      refuseBinding: spot.refuseBinding,
      allowDismiss: !switches.withoutDismiss,
      allowHumanInput: true,
      bindingUnavailableReason: lockedReason ?? unavailable,
      constructiveWithdrawn: lockedReason !== undefined,
      conflictPartner: conflictOf(spot),
      prominentUnmatchedFriction: switches.friction,
      showUnavailableAccept: switches.friction,
      perSlideSpots: perSlideSpotsFor(spot.siblings),
    }
  }
  // The editor's actions exist only while its switch is on and the figure is registered as a
  // field. Until then the box gets undefined here.
  function editorActionsOf({ id, figure }: ReviewSpot): EditorActions | undefined {
    if (!switches.editor || !changes.registrations.has(id)) return undefined
    // The figure's own field is left out, so that it isn't reported as claimed by another. The
    // pairs are then turned round, from figure and token to token and figure.
    const others = [...changes.registrations].filter(([figureId]) => figureId !== id)
    return {
      claimedTargets: new Map(others.map(([figureId, token]) => [token, figureId])),
      onRemap(tokenName, token) {
        review.register(tokenName, token)
        onOpen(null)
      },
      onRemove(tokenName) {
        // Null in place of a token is what sets a removal apart from a remap.
        review.register(tokenName, null)
        onOpen(null)
      },
      busy: switches.busy,
      find: figure.find,
      liveDeckText: deckText(changes),
    }
  }

  return spots
    .filter((spot) => spot.slideIndex === slideIndex)
    .map((spot) => {
      // An undefined spotIndex marks a find that is decided as a whole. Only then does the box get
      // a spotCount, the number of places that one decision covers.
      const { id, proposalIndex, ordinal, spotIndex, proposal, disposition, state, rect, verifiedProof } = spot
      // With no open box, none has an emphasis. Once one is open it is active and the others are
      // dimmed.
      const isOpen = id === openSpotId
      return (
        <ReviewContext key={id} value={contextOf(spot)}>
          <OverlayBox
            boxKey={overlayBoxKey(proposalIndex, ordinal)}
            {...{ proposalIndex, ordinal, spotIndex, proposal, disposition, state, verifiedProof }}
            {...{ headingIndex, claimedByToken }}
            availability={AVAILABILITY}
            boundingBox={rect}
            spotCount={spotIndex === undefined ? spot.siblings.length : undefined}
            emphasis={openSpotId === null ? undefined : isOpen ? 'active' : 'dimmed'}
            active={isOpen}
            raceSafeScroll
            open={isOpen}
            onOpen={() => onOpen(id)}
            onClose={() => onOpen(null)}
            onDisposition={(decided) => {
              // Passes this one spot even for a whole find, since its row already lists the
              // siblings that the decision covers.
              review.decide([spot], decided)
              onOpen(null)
            }}
            editorActions={editorActionsOf(spot)}
          />
        </ReviewContext>
      )
    })
}

/** The finds that each field fills. */
function claims(spots: readonly ReviewSpot[]): ReadonlyMap<string, readonly string[]> {
  // A Set per field keeps a find from being listed twice: three spots that print "4.2%" and share
  // a field give one entry.
  const finds = new Map<string, Set<string>>()
  for (const { proposal, disposition, state } of spots) {
    const token = boundToken(proposal, disposition)
    // Spots without a bound field are skipped, as are those whose state isn't in FILLED, so a mere
    // proposal doesn't count as a claim. FILLED may stand below because this runs only at render,
    // after the module has loaded.
    if (token === null || !FILLED.includes(state)) continue
    finds.set(token, (finds.get(token) ?? new Set()).add(proposal.find))
  }
  return new Map([...finds].map(([token, found]) => [token, [...found]]))
}

/**
 * Typed as plain strings, so that includes accepts any overlay state and not just the ones listed.
 */
const FILLED: readonly string[] = ['pre-accepted', 'pre-accepted-verified', 'conflict', 'bound']
