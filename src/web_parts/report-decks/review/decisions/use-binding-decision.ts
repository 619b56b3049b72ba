import { useMemo, useRef, useState } from 'react'
import type { MetricAvailability } from '../picker/picker-options'
import { useReview } from '../review-context'
import type { ReviewProposal, RowDisposition } from '../session/review-proposal'
import { pickerDisabledTokensFor, refusalText } from './refuse-binding'

export interface BindingActionsProps {
  readonly proposal: ReviewProposal
  /** The decision that is held now. */
  readonly disposition: RowDisposition
  readonly availability: MetricAvailability
  /** How many spots the find has, when they are decided together. */
  readonly spotCount?: number
  readonly claimedByToken?: ReadonlyMap<string, readonly string[]>
  /** Gets every decision. Nothing is written here. */
  readonly onDisposition: (disposition: RowDisposition) => void
  /** "inline" opens the field picker between the verbs, for use in a popover. */
  readonly pickerMode?: 'inline'
}

/** What both ways to decide share: the picker, and the refusal of the last pick. */
export function useBindingDecision({ proposal, onDisposition }: BindingActionsProps) {
  const { refuseBinding, pickerUnavailableTokens } = useReview()
  const [isPickerOpen, setPickerOpen] = useState(false)
  const [refusal, setRefusal] = useState<string | null>(null)
  /** The verb that opens the picker, and gets the focus back from it. */
  const pickerVerbRef = useRef<HTMLButtonElement>(null)
  const disabledTokens = useMemo(
    () => pickerUnavailableTokens ?? pickerDisabledTokensFor(refuseBinding),
    [pickerUnavailableTokens, refuseBinding],
  )
  return {
    isPickerOpen,
    setPickerOpen,
    pickerVerbRef,
    refusal,
    disabledTokens,
    acceptRefusal: refusalOf(proposal.token),
    commitDisposition(disposition: RowDisposition) {
      setPickerOpen(false)
      setRefusal(null)
      onDisposition(disposition)
    },
    /** Whether the field may be bound here. If not, the notice says why. */
    allows(token: string): boolean {
      const message = refusalOf(token)
      setRefusal(message)
      return message === null
    },
  }

  function refusalOf(token: string | null): string | null {
    const code = token === null ? null : refuseBinding?.(token)
    return token !== null && code ? refusalText(token, code) : null
  }
}

export type BindingDecision = ReturnType<typeof useBindingDecision>
