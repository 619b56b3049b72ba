/*
 * Lays out the verbs for one spot and turns presses and picks into dispositions. SpotActions takes
 * the picker and refusal state from useBindingDecision once and hands it to one of two rows,
 * depending on allowDismiss, and to the picker below them. Choices made here go through
 * commitDisposition, which closes the picker, clears the refusal and passes the decision to the
 * owner. Which verb looks selected is read from the disposition prop, so it changes only once the
 * owner passes the new decision back. The one state kept here is whether the dismissal question is
 * open.
 */
import { useId, useState } from 'react'
import { fieldLabelWithSource } from '../field-labels'
import { useHumanSlotTokens, useReview } from '../review-context'
import { boundToken } from '../session/review-proposal'
import { ACTION_COPY } from './action-copy'
import { DecisionFrame, Explanation, FieldPicker, UndecidedVerb, Verb } from './decision-parts'
import { DismissConfirm } from './review-notices'
import { type BindingActionsProps, type BindingDecision, useBindingDecision } from './use-binding-decision'

/** The verbs for one spot. Where a text may be declared no spot at all, the rarer verbs move into the picker. */
export function SpotActions(props: BindingActionsProps) {
  const { proposal, disposition } = props
  const review = useReview()
  const { allowDismiss = false, allowHumanInput = false } = review
  const humanSlotTokens = useHumanSlotTokens()
  const decision = useBindingDecision(props)
  const { commitDisposition, setPickerOpen, allows } = decision
  const [isConfirmOpen, setConfirmOpen] = useState(false)
  const id = useId()
  // The rows name these ids in describedBy, while the explanations that carry them are rendered
  // below. The useId prefix keeps them apart when several spots are on the page.
  const ids: Ids = {
    refusal: `${id}-refusal`,
    hint: `${id}-hint`,
    unavailable: `${id}-unavailable`,
    humanInput: `${id}-human`,
    literal: `${id}-literal`,
    dismiss: `${id}-dismiss`,
  }
  const { kind } = disposition
  const bound = boundToken(proposal, disposition)
  const { bindingUnavailableReason } = review
  // A literal needs no field. When binding is unavailable, the reason for that is shown in place
  // of the hint to pick a field.
  const noFieldBound = bound === null && kind !== 'literal' && !bindingUnavailableReason
  // A human_input decision has two sources. If its token is one of humanSlotTokens, it was picked
  // as a row of the picker and isn't manual. With another token it is a field that was handed to a
  // person, which counts as manual, as a literal does.
  const manualSelected = kind === 'literal' || (kind === 'human_input' && !humanSlotTokens.has(disposition.token))
  const row = { props, decision, ids, bound, noFieldBound }

  function onPickSelect(token: string) {
    // Human slots are tested first, so they are never put to refuseBinding. For other tokens,
    // allows also sets or clears the refusal notice. A refused pick commits nothing and the former
    // decision stays. The picker must be closed by hand then, because only commitDisposition does
    // it otherwise.
    const isHumanSlot = humanSlotTokens.has(token)
    if (isHumanSlot || allows(token)) commitDisposition({ kind: isHumanSlot ? 'human_input' : 'rebind', token })
    else setPickerOpen(false)
  }
  // Keeps the bound field where it can: with "orders" bound and human input allowed, the result is
  // human_input with the token "orders". With nothing bound, or without human input, it becomes a
  // literal, which has no token.
  function onHandleIt() {
    commitDisposition(bound !== null && allowHumanInput ? { kind: 'human_input', token: bound } : { kind: 'literal' })
  }

  return (
    <DecisionFrame {...{ props, decision }} refusalId={ids.refusal}>
      {allowDismiss ? (
        <DecisionVerbRow {...row} isConfirmOpen={isConfirmOpen} setConfirmOpen={setConfirmOpen} />
      ) : (
        <PlainVerbRow {...row} />
      )}
      {noFieldBound && !allowDismiss && (
        <Explanation id={ids.hint} shown>
          {ACTION_COPY.needsFieldHint}
        </Explanation>
      )}
      {bindingUnavailableReason && (
        <Explanation id={ids.unavailable} shown>
          {bindingUnavailableReason}
        </Explanation>
      )}
      <Explanation id={ids.humanInput} shown={kind === 'human_input'}>
        {ACTION_COPY.humanInputDescription}
      </Explanation>
      <Explanation id={ids.literal} shown={kind === 'literal'}>
        {ACTION_COPY.literalDescription}
      </Explanation>
      {allowDismiss && (
        <Explanation id={ids.dismiss} shown={review.proseBlock ?? false}>
          {review.dismissConsequence ?? ACTION_COPY.dismissConsequence}
        </Explanation>
      )}
      <FieldPicker
        {...{ props, decision }}
        selectedToken={bound}
        onSelect={onPickSelect}
        includeHumanSlots={allowHumanInput}
        {...(allowDismiss && { onHandleIt, manualSelected })}
      />
    </DecisionFrame>
  )
}

type Ids = Readonly<Record<'refusal' | 'hint' | 'unavailable' | 'humanInput' | 'literal' | 'dismiss', string>>

interface VerbRowProps {
  readonly props: BindingActionsProps
  readonly decision: BindingDecision
  readonly ids: Ids
  readonly bound: string | null
  readonly noFieldBound: boolean
}

/**
 * The row for reviews without dismissal, where each decision has its own verb. Human input needs a
 * bound token to hand over, so it is disabled until there is one, and its handler checks again.
 * The literal is left out while there is a conflictPartner. The picker's verb stays usable when
 * binding is unavailable, unless constructiveWithdrawn is set as well.
 */
function PlainVerbRow({ props, decision, ids, bound, noFieldBound }: VerbRowProps) {
  const { proposal, disposition } = props
  const { allowHumanInput, bindingUnavailableReason, constructiveWithdrawn, conflictPartner } = useReview()
  const { isPickerOpen, setPickerOpen, pickerVerbRef, commitDisposition, acceptRefusal } = decision
  // Matches the condition under which SpotActions renders the hint, so describedBy doesn't point
  // to an element that isn't there.
  const hint = noFieldBound && ids.hint
  // acceptRefusal is null for a missing token, because only real tokens are judged. Without a
  // reason of its own, that case would look acceptable.
  const whyNotAccept = proposal.token === null ? ACTION_COPY.noMatchToAcceptTitle : acceptRefusal
  return (
    <div className="flex flex-wrap gap-1">
      <UndecidedVerb {...{ props, decision }} />
      <Verb
        selected={disposition.kind === 'accept'}
        disabledReason={bindingUnavailableReason ?? whyNotAccept}
        describedBy={[bindingUnavailableReason ? ids.unavailable : hint]}
        onPress={() => commitDisposition({ kind: 'accept' })}
      >
        {withField(ACTION_COPY.accept, proposal.token)}
      </Verb>
      <Verb
        ref={pickerVerbRef}
        expanded={isPickerOpen}
        disabledReason={constructiveWithdrawn ? bindingUnavailableReason : null}
        describedBy={[bindingUnavailableReason && ids.unavailable]}
        onPress={() => setPickerOpen(!isPickerOpen)}
      >
        {ACTION_COPY.rebind}
      </Verb>
      {allowHumanInput && (
        <Verb
          selected={disposition.kind === 'human_input'}
          disabledReason={bound === null ? ACTION_COPY.bindFieldFirst : null}
          describedBy={[ids.humanInput, hint]}
          onPress={() => bound !== null && commitDisposition({ kind: 'human_input', token: bound })}
        >
          {ACTION_COPY.humanInput}
        </Verb>
      )}
      {!conflictPartner && (
        <Verb
          selected={disposition.kind === 'literal'}
          describedBy={[ids.literal]}
          onPress={() => commitDisposition({ kind: 'literal' })}
        >
          {ACTION_COPY.literal}
        </Verb>
      )}
    </div>
  )
}

type DecisionVerbRowProps = VerbRowProps & {
  readonly isConfirmOpen: boolean
  readonly setConfirmOpen: (isOpen: boolean) => void
}

/**
 * The row for reviews with dismissal. Human input has no verb here: it is reached through the
 * picker's onHandleIt. The literal gets its own verb only when binding is unavailable, human input
 * is off and there is no conflictPartner.
 */
function DecisionVerbRow(row: DecisionVerbRowProps) {
  const { props, decision, ids, isConfirmOpen, setConfirmOpen } = row
  const { proposal, disposition } = props
  const { kind } = disposition
  const { allowHumanInput, bindingUnavailableReason, constructiveWithdrawn, conflictPartner, ...review } = useReview()
  const { isPickerOpen, setPickerOpen, pickerVerbRef, commitDisposition } = decision
  // All three must hold before a dismissal is confirmed first. A proposal with a token is
  // dismissed at once, whatever the flags say.
  const asksFirst = Boolean(
    review.prominentUnmatchedFriction && review.showUnavailableAccept && proposal.token === null,
  )
  // bind_all with the proposed token counts as accepting, and AcceptVerb shows it as selected.
  // With "orders" proposed, bind_all of "sessions" selects the verb for choosing a field instead.
  const isOtherBindAll = kind === 'bind_all' && disposition.token !== proposal.token
  const changeResolved = kind === 'rebind' || kind === 'human_input' || kind === 'literal' || isOtherBindAll

  // Both verbs go into an array whose order can flip. The keys let React move the buttons rather
  // than mount them anew, which keeps the focus and pickerVerbRef on the same element.
  const accept = <AcceptVerb key="accept" {...row} />
  const chooseField = (
    <Verb
      key="choose"
      ref={pickerVerbRef}
      expanded={isPickerOpen}
      selected={changeResolved}
      prominent={asksFirst}
      disabledReason={constructiveWithdrawn ? bindingUnavailableReason : null}
      describedBy={[
        kind === 'human_input' && ids.humanInput,
        kind === 'literal' && ids.literal,
        bindingUnavailableReason && ids.unavailable,
      ]}
      onPress={() => {
        // The question and the picker exclude each other: each verb closes the other one's panel
        // before it opens its own.
        setConfirmOpen(false)
        setPickerOpen(!isPickerOpen)
      }}
    >
      {chooseFieldLabel(review.uniformAcceptLabel, proposal.token !== null, asksFirst)}
    </Verb>
  )
  // Choosing leads only when there is nothing to accept and the picker isn't withdrawn. A review
  // with uniform labels keeps its order too.
  const fieldFirst = asksFirst && !constructiveWithdrawn && !review.uniformAcceptLabel
  return (
    <>
      <div className="flex flex-wrap gap-1">
        <UndecidedVerb {...{ props, decision }} />
        {fieldFirst ? [chooseField, accept] : [accept, chooseField]}
        {!allowHumanInput && bindingUnavailableReason && !conflictPartner && (
          <Verb
            selected={kind === 'literal'}
            describedBy={[ids.literal]}
            onPress={() => commitDisposition({ kind: 'literal' })}
          >
            {ACTION_COPY.literal}
          </Verb>
        )}
        <Verb
          selected={kind === 'dismiss'}
          expanded={asksFirst ? isConfirmOpen : undefined}
          describedBy={[ids.dismiss]}
          onPress={() => {
            if (!asksFirst) return commitDisposition({ kind: 'dismiss' })
            setPickerOpen(false)
            setConfirmOpen(true)
          }}
        >
          {ACTION_COPY.dismiss}
        </Verb>
      </div>
      {asksFirst && isConfirmOpen && (
        <DismissConfirm
          onCancel={() => setConfirmOpen(false)}
          onConfirm={() => {
            // commitDisposition knows nothing of this flag. Left set, the question would show
            // again as long as asksFirst holds.
            setConfirmOpen(false)
            commitDisposition({ kind: 'dismiss' })
          }}
        />
      )}
    </>
  )
}

/**
 * Without a proposed token there is nothing to accept, so the verb is left out, or shown disabled
 * if the review gives a reason or asks for it with showUnavailableAccept. With a token it can
 * still be disabled, by the review's reason first and then by the refusal of that token.
 */
function AcceptVerb({ props, decision, ids }: VerbRowProps) {
  const { proposal, disposition } = props
  const { bindingUnavailableReason, uniformAcceptLabel, showUnavailableAccept, conflictPartner } = useReview()
  const { token } = proposal
  if (token === null) {
    if (!bindingUnavailableReason && !showUnavailableAccept) return null
    const reason = bindingUnavailableReason ?? ACTION_COPY.noMatchToAcceptTitle
    return (
      <Verb disabledReason={reason} onPress={() => {}}>
        {ACTION_COPY.accept}
      </Verb>
    )
  }
  const { kind } = disposition
  return (
    <Verb
      selected={kind === 'accept' || (kind === 'bind_all' && disposition.token === token)}
      prominent={kind === 'unresolved' && !conflictPartner}
      disabledReason={bindingUnavailableReason ?? decision.acceptRefusal}
      describedBy={[bindingUnavailableReason && ids.unavailable]}
      onPress={() => decision.commitDisposition({ kind: 'accept' })}
    >
      {uniformAcceptLabel ? ACTION_COPY.accept : withField(ACTION_COPY.useThis, token)}
    </Verb>
  )
}

/**
 * The order decides: a uniform label wins even over a suggestion, and asksFirst matters only when
 * neither applies.
 */
function chooseFieldLabel(isUniform: boolean | undefined, hasSuggestion: boolean, asksFirst: boolean): string {
  if (isUniform) return ACTION_COPY.change
  if (hasSuggestion) return ACTION_COPY.changeIt
  return asksFirst ? ACTION_COPY.pickAMetric : ACTION_COPY.addBinding
}

function withField(verb: string, token: string | null): string {
  return token === null ? verb : `${verb} ${fieldLabelWithSource(token)}`
}
