/*
 * Lets a person bind one field to all spots of a find in two steps. A pick in the field picker is
 * kept as pending and previewed, and only the confirming verb commits it with the number of spots.
 * Fixed text and dismissal are committed at once. The pending pick remembers the decision it was
 * made against, so it lapses when that decision changes.
 */
import { useId, useRef, useState } from 'react'
import { useReview } from '../review-context'
import type { RowDisposition } from '../session/review-proposal'
import {
  ACTION_COPY,
  bindAllChangePrompt,
  bindAllConfirmPrompt,
  bindAllFeedforward,
  bindAllLabel,
  NO_POSITION_FALLBACK,
  perSlideBreakdown,
} from './action-copy'
import { DecisionFrame, Explanation, FieldPicker, UndecidedVerb, Verb } from './decision-parts'
import { type BindingActionsProps, useBindingDecision } from './use-binding-decision'

/** A picked field that waits for its confirmation, and the decision that was held at that time. */
interface PendingPick {
  readonly token: string
  /**
   * Kind and token together identify the held decision. The kind alone would miss a change from
   * one bound field to another.
   */
  readonly againstKind: RowDisposition['kind']
  readonly againstToken: string | null
}

type BindAllActionsProps = BindingActionsProps & { readonly spotCount: number }

/** Binds one field to every spot of a find. A pick is only shown until it is confirmed. */
export function BindAllActions(props: BindAllActionsProps) {
  const { disposition, spotCount } = props
  const { allowDismiss, dismissConsequence, conflictPartner, perSlideSpots = [] } = useReview()
  const decision = useBindingDecision(props)
  const { isPickerOpen, setPickerOpen, pickerVerbRef, commitDisposition, allows } = decision
  const [pending, setPending] = useState<PendingPick | null>(null)
  const confirmRef = useRef<HTMLButtonElement>(null)
  const id = useId()

  const committedToken = disposition.kind === 'bind_all' ? disposition.token : null
  // A stale pick is ignored while rendering, so no effect is needed to clear it. Without a pick
  // the left side is undefined, which equals no kind.
  const isCurrent = pending?.againstKind === disposition.kind && pending.againstToken === committedToken
  const pendingToken = isCurrent ? pending.token : null
  // The held field comes first: while a change waits, the preview still names what is bound now,
  // and the prompt below it names the new field.
  const feedforwardToken = committedToken ?? pendingToken
  // Picking the field that is already bound leaves nothing to confirm, so the confirming verb
  // stays away.
  const awaitingConfirm = pendingToken !== null && pendingToken !== committedToken

  function previewPick(token: string) {
    const isAllowed = allows(token)
    // A field that isn’t allowed also clears an earlier pick, so that one can’t be confirmed after
    // the refusal.
    setPending(isAllowed ? { token, againstKind: disposition.kind, againstToken: committedToken } : null)
  }
  function confirm() {
    const token = pendingToken ?? committedToken
    if (token === null) return
    setPending(null)
    // The number of spots that the person saw in the prompt goes along with the decision.
    commitDisposition({ kind: 'bind_all', token, confirmedOccurrences: spotCount })
  }
  function decide(kind: 'literal' | 'dismiss') {
    // Cleared outright, not left to lapse: a pick made while undecided would count as current
    // again if the person later went back to undecided.
    setPending(null)
    commitDisposition({ kind })
  }

  return (
    <DecisionFrame props={props} decision={decision} refusalId={`${id}-refusal`}>
      <div className="flex flex-wrap gap-1">
        <UndecidedVerb props={props} decision={decision} />
        <Verb ref={pickerVerbRef} expanded={isPickerOpen} onPress={() => setPickerOpen(!isPickerOpen)}>
          {feedforwardToken === null ? bindAllLabel(spotCount) : ACTION_COPY.changeField}
        </Verb>
        {!conflictPartner && (
          <Verb
            selected={disposition.kind === 'literal'}
            describedBy={[`${id}-literal`]}
            onPress={() => decide('literal')}
          >
            {ACTION_COPY.literal}
          </Verb>
        )}
        {allowDismiss && (
          <Verb
            selected={disposition.kind === 'dismiss'}
            describedBy={[`${id}-dismiss`]}
            onPress={() => decide('dismiss')}
          >
            {ACTION_COPY.dismiss}
          </Verb>
        )}
      </div>
      {feedforwardToken !== null && (
        <div role="status" className="grid gap-1">
          <p>{bindAllFeedforward(feedforwardToken, spotCount)}</p>
          <p className="text-secondary type-caption">
            {perSlideSpots.length > 0 ? perSlideBreakdown(perSlideSpots, spotCount) : NO_POSITION_FALLBACK}
          </p>
          {awaitingConfirm && (
            <p>
              {committedToken === null ? bindAllConfirmPrompt(spotCount) : bindAllChangePrompt(pendingToken, spotCount)}
            </p>
          )}
        </div>
      )}
      {awaitingConfirm && (
        <div>
          <Verb ref={confirmRef} prominent onPress={confirm}>
            {ACTION_COPY.confirmBindAll}
          </Verb>
        </div>
      )}
      <Explanation id={`${id}-literal`} shown>
        {ACTION_COPY.literalDescription}
      </Explanation>
      {allowDismiss && (
        <Explanation id={`${id}-dismiss`} shown>
          {dismissConsequence ?? ACTION_COPY.dismissConsequence}
        </Explanation>
      )}
      <FieldPicker
        {...{ props, decision }}
        nextRef={confirmRef}
        selectedToken={pendingToken ?? committedToken}
        onPreview={previewPick}
        onSelect={(token) => {
          // Both state changes are batched into one render, so the confirming verb appears as the
          // picker goes and can take the focus through `nextRef`.
          previewPick(token)
          setPickerOpen(false)
        }}
      />
    </DecisionFrame>
  )
}
