import { createContext, useContext } from 'react'
import type { ElementRef } from '../../kit/overlays/place-anchored-panel'
import type { DeckBrief } from '../resolver/label-records'
import type { ConflictCluster } from './decisions/conflict-resolution'
import type { RefuseBinding } from './decisions/refuse-binding'
import type { SlideSpots } from './session/review-proposal'

/** What a person writes for each report. Their names follow from the keys. */
const HUMAN_INPUT_SLOTS: ReadonlySet<string> = new Set([
  'summary_of_the_month',
  'what_went_well',
  'what_to_improve',
  'next_steps',
])

/** What the page of a review tells the decision verbs of a spot. Each spot can have a provider of its own. */
export interface ReviewContextValue {
  /** What the slides of the deck repeat on every page. */
  readonly brief?: DeckBrief
  /** The texts that a person writes for each report of this type. By default, all. */
  readonly humanSlotTokens?: ReadonlySet<string>
  readonly refuseBinding?: RefuseBinding
  /** Fields that the picker can't choose, with the reason. By default, those that `refuseBinding` refuses for their unit. */
  readonly pickerUnavailableTokens?: ReadonlyMap<string, string>
  /** Offers to declare the text no spot at all. */
  readonly allowDismiss?: boolean
  readonly dismissConsequence?: string
  readonly allowHumanInput?: boolean
  /** Why no field can fill the spot. */
  readonly bindingUnavailableReason?: string
  /** Then no other field can be chosen either. */
  readonly constructiveWithdrawn?: boolean
  /** Present when the spot collides with others that read the same text. */
  readonly conflictPartner?: ConflictCluster
  /** The verbs don't name the field. */
  readonly uniformAcceptLabel?: boolean
  /** A spot without a match that stands out on its slide isn't dismissed without a question. */
  readonly prominentUnmatchedFriction?: boolean
  /** Shows an accept verb without anything to accept as disabled. Otherwise it is left out. */
  readonly showUnavailableAccept?: boolean
  /** Shows what dismissing does. Otherwise only screen readers hear it. */
  readonly proseBlock?: boolean
  /** Where the find occurs. */
  readonly perSlideSpots?: readonly SlideSpots[]
  /** What popovers keep clear of, and stay inside. */
  readonly avoidRefs?: readonly ElementRef[]
  readonly safeBoundsRef?: ElementRef
}

export const ReviewContext = createContext<ReviewContextValue>({})

export function useReview(): ReviewContextValue {
  return useContext(ReviewContext)
}

export function useHumanSlotTokens(): ReadonlySet<string> {
  return useReview().humanSlotTokens ?? HUMAN_INPUT_SLOTS
}

export function useDeckBrief(): DeckBrief | undefined {
  return useReview().brief
}
