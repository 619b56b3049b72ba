/*
 * Supplies the shared pieces of the decision controls: verbs, the frame with its notices,
 * explanations and the field picker. They get the same pair of props and decision, read the rest
 * from the review context, and commit through the decision, whose open state and verb ref also
 * drive the picker. The conflict notice can open that picker as well, so it and the verbs work on
 * one state. The picker appears inline or anchored to its verb, and the inline form hands the
 * focus back when it goes.
 */
import { Check, RotateCcw } from 'lucide-react'
import { type ReactNode, type Ref, useLayoutEffect } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { restoreFocus } from '../../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { InlineRebindPicker, RebindPicker } from '../picker/rebind-picker'
import { RebindPickerContent, type RebindPickerContentProps } from '../picker/rebind-picker-content'
import { useReview } from '../review-context'
import { boundToken, UNRESOLVED } from '../session/review-proposal'
import { ACTION_COPY } from './action-copy'
import { ConflictResolution } from './conflict-resolution'
import { RefusalNotice } from './review-notices'
import type { BindingActionsProps, BindingDecision } from './use-binding-decision'

interface VerbProps {
  /**
   * Reaches the button through the remaining props, as does `disabledReason`. The picker relies on
   * it for its anchor and for the return of the focus.
   */
  readonly ref?: Ref<HTMLButtonElement>
  /** Whether it is the decision that is held. */
  readonly selected?: boolean
  /** The main thing to do here. */
  readonly prominent?: boolean
  /** For a verb that opens something. */
  readonly expanded?: boolean
  readonly disabledReason?: string | null
  /** Ids, or nothing. */
  readonly describedBy?: readonly (string | false | undefined)[]
  readonly onPress: () => void
  readonly children: string
}

export function Verb({ selected = false, prominent, expanded, describedBy, onPress, children, ...rest }: VerbProps) {
  // A verb with `expanded` is a disclosure and reports that state alone. The others are toggles
  // and report whether they are pressed. Ids that are false or missing are filtered out, and an
  // empty result becomes undefined, so the button never points to an empty id.
  return (
    <FoundationButton
      {...rest}
      size="sm"
      tone={prominent ? 'primary' : 'neutral'}
      aria-pressed={expanded === undefined ? selected : undefined}
      aria-expanded={expanded}
      describedById={describedBy?.filter(Boolean).join(' ') || undefined}
      onClick={onPress}
      className="max-w-full shrink text-start wrap-anywhere"
    >
      {selected && <StripIcon icon={Check} size={14} className="shrink-0" />}
      {children}
    </FoundationButton>
  )
}

type DecisionProps = { readonly props: BindingActionsProps; readonly decision: BindingDecision }

export function UndecidedVerb({ props: { disposition }, decision }: DecisionProps) {
  // Stays in place while nothing is decided, disabled with a reason, so the row of verbs doesn’t
  // shift.
  return (
    <FoundationButton
      iconOnly
      size="sm"
      aria-label={ACTION_COPY.undecided}
      data-tip={ACTION_COPY.undecided}
      disabledReason={disposition.kind === 'unresolved' ? ACTION_COPY.alreadyUndecided : null}
      onClick={() => decision.commitDisposition(UNRESOLVED)}
    >
      <StripIcon icon={RotateCcw} size={14} />
    </FoundationButton>
  )
}

type DecisionFrameProps = DecisionProps & { readonly refusalId: string; readonly children: ReactNode }

/** The notices stand above the verbs. */
export function DecisionFrame({ props, decision, refusalId, children }: DecisionFrameProps) {
  // The reason that no field can be bound reaches the conflict notice only when
  // `constructiveWithdrawn` is set. Otherwise its button still opens the picker.
  const { conflictPartner, constructiveWithdrawn, bindingUnavailableReason } = useReview()
  return (
    <div className="grid gap-2">
      {conflictPartner && (
        <ConflictResolution
          {...conflictPartner}
          token={boundToken(props.proposal, props.disposition)}
          onRebindThisRow={() => decision.setPickerOpen(true)}
          onKeepLiteral={() => decision.commitDisposition({ kind: 'literal' })}
          rebindThisRowUnavailableReason={constructiveWithdrawn ? bindingUnavailableReason : undefined}
        />
      )}
      {decision.refusal && <RefusalNotice id={refusalId} message={decision.refusal} />}
      {children}
    </div>
  )
}

/** An explanation under the verbs. When it isn't shown, screen readers still find it by its id. */
export function Explanation({ id, shown, children }: { id: string; shown: boolean; children: string }) {
  // The paragraph is rendered in both cases, because a verb that names its id in `describedBy`
  // needs the element to exist.
  return (
    <p id={id} className={cx(shown ? 'text-secondary type-caption' : 'sr-only')}>
      {children}
    </p>
  )
}

/**
 * `availability` is left out because the picker takes it from the props of the decision, so a
 * caller can’t pass a second one.
 */
type FieldPickerProps = Omit<RebindPickerContentProps, 'availability'> &
  DecisionProps & {
    /** Gets the focus when the picker closes, in place of the verb that opened it. */
    readonly nextRef?: { readonly current: HTMLElement | null }
  }

export function FieldPicker({ props, decision, nextRef, ...rest }: FieldPickerProps) {
  const { avoidRefs, safeBoundsRef } = useReview()
  const { proposal, availability, claimedByToken, pickerMode } = props
  const { isPickerOpen, setPickerOpen, pickerVerbRef, disabledTokens } = decision
  // Both forms of the picker get this same content. What the caller passes is spread last, so it
  // would win over a key of the same name.
  const content = {
    includeBrandTokens: true,
    ownFind: proposal.find,
    spotSuggestions: proposal.suggestions,
    ...{ availability, claimedByToken, disabledTokens },
    ...rest,
  }
  const close = () => setPickerOpen(false)
  // Without a mode the anchored form is used too. It stays mounted and is told by `open` whether
  // to show.
  if (pickerMode !== 'inline') {
    return (
      <RebindPicker
        {...content}
        {...{ avoidRefs, safeBoundsRef }}
        open={isPickerOpen}
        onClose={close}
        anchorRef={pickerVerbRef}
      />
    )
  }
  // The inline form is mounted only while it is open. Its unmounting is what triggers
  // `FocusReturn`, so hiding it by style instead would leave the focus behind.
  if (!isPickerOpen) return null
  return (
    <InlineRebindPicker onDismiss={close}>
      <FocusReturn to={() => nextRef?.current ?? pickerVerbRef.current} />
      <RebindPickerContent {...content} />
    </InlineRebindPicker>
  )
}

/**
 * Renders nothing and works through the cleanup of its effect. The target is a function, so the
 * refs are read on the way out: a confirming verb that didn’t exist when the picker opened can
 * still be found.
 */
function FocusReturn({ to }: { readonly to: () => HTMLElement | null }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the picker goes.
  useLayoutEffect(() => () => restoreFocus(to), [])
  return null
}
