/*
 * Draws the button, text field and choice picker of a board's form. None of them keeps state: they
 * read values, reasons and submission states from the form context and call its `setValue` and
 * `submit`. Both kinds of field share `useField`, which ties a node's pointer to a key of the
 * values. Controls that are held back stay reachable by keyboard and tell their reason, instead of
 * being disabled outright.
 */
import type { KeyboardEvent, MouseEvent, ReactNode } from 'react'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { type FieldStyle, FoundationSelect, FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { ChatCard } from '../../charts/card/chat-card'
import { A2uiLiveActionCard } from '../../charts/card/live-action-card'
import { a2uiPointerKey, ownEntry } from '../../contract/surface-spec'
import type { A2uiComponentOf } from '../../spec/catalogue/component-schema'
import { useA2uiForm } from './form-context'
import { A2UI_SENDING_REASON, A2UI_SENT_LABEL, A2UI_SENT_REASON } from './form-copy'

const FIELD_STYLE: FieldStyle = { size: 'h-9 w-full', padding: 'px-3 py-1' }

/** Sends the form with an agent's action, which somebody then approves. */
export function A2uiButton({ node }: { readonly node: A2uiComponentOf<'Button'> }) {
  const { id, label, actionId, variant } = node
  const { submit, submitStateFor, buttonDisabledReason, buttonFallbackReason } = useA2uiForm()
  const submission = submitStateFor(id)
  const { status } = submission
  // Idle and failed give `null`, so a failed press leaves no reason behind and the button works
  // again under its error message.
  const progress = status === 'submitting' ? A2UI_SENDING_REASON : status === 'submitted' ? A2UI_SENT_REASON : null
  // Read-only comes first. Progress comes before the preview's reason, so a form that was already
  // sent says so in the preview too. `submit` can also be missing without any reason, when there
  // is no provider, and the click handler is then left out.
  const reason = buttonDisabledReason ?? progress ?? buttonFallbackReason
  return (
    <div className="grid h-full min-w-0 grid-cols-[minmax(0,1fr)] gap-2">
      <ChatCard>
        <div className="grid content-start justify-items-start gap-2 p-4">
          <FoundationButton
            tone={variant === 'primary' ? 'primary' : 'neutral'}
            disabledReason={reason}
            onClick={submit && !reason ? () => submit(id, actionId) : undefined}
          >
            {status === 'submitted' ? A2UI_SENT_LABEL : label}
          </FoundationButton>
          {submission.status === 'failed' && (
            <p role="alert" className="text-destructive type-caption">
              {submission.message}
            </p>
          )}
          {progress && (
            <p role="status" className="text-secondary type-caption">
              {progress}
            </p>
          )}
        </div>
      </ChatCard>
      {status === 'submitted' && (
        <A2uiLiveActionCard
          mode="live"
          actionId={actionId}
          fallbackTitle={label}
          {...(buttonDisabledReason && { readOnlyReason: buttonDisabledReason })}
          {...(buttonFallbackReason && { viewModeReason: buttonFallbackReason })}
        />
      )}
    </div>
  )
}

export function A2uiTextField({ node }: { readonly node: A2uiComponentOf<'TextField'> }) {
  const { id, label, value, placeholder, inputType = 'text' } = node
  // The id for the label comes from `attributes`, so the label and the input can't drift apart.
  const { attributes, isHeldBack } = useField(id, value.path)
  return (
    <FieldCard id={attributes.id} label={label}>
      <FoundationTextInput
        {...attributes}
        readOnly={isHeldBack}
        field={FIELD_STYLE}
        type={inputType}
        autoComplete={inputType === 'email' ? 'email' : 'off'}
        placeholder={placeholder}
      />
    </FieldCard>
  )
}

export function A2uiChoicePicker({ node }: { readonly node: A2uiComponentOf<'ChoicePicker'> }) {
  const { id, label, value, options } = node
  const { attributes, isHeldBack } = useField(id, value.path)
  // False for an empty value and for one that the options no longer have. With options 'mon' and
  // 'tue' and the value 'wed', an extra "Choose…" entry carries 'wed', so the select box has a
  // matching option and the form's value stays as it is.
  const isKnown = options.some((option) => option.value === attributes.value)
  return (
    <FieldCard id={attributes.id} label={label}>
      <FoundationSelect {...attributes} {...(isHeldBack && CLOSED_SELECT)} field={FIELD_STYLE}>
        {/* Otherwise the first option would look chosen. */}
        {!isKnown && <option value={attributes.value}>Choose…</option>}
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </FoundationSelect>
    </FieldCard>
  )
}

/** What an input and a select box have in common. One that is held back can be focused, and then says why. */
function useField(nodeId: string, pointer: string) {
  const { values, setValue, fieldDisabledReason } = useA2uiForm()
  // The last word on which value a field shows: two nodes whose pointers give the same key share
  // one value.
  const name = a2uiPointerKey(pointer)
  const attributes = {
    id: `a2ui-${nodeId}`,
    name,
    value: ownEntry(values, name) ?? '',
    // While the field is held back `setValue` is missing and the event does nothing. The input is
    // controlled, so React puts the old value back.
    onChange: (event: { readonly target: { readonly value: string } }) => setValue?.(name, event.target.value),
    ...heldBack(fieldDisabledReason),
  }
  // Returned apart from the attributes because the text field needs `readOnly`, while the select
  // box needs the handlers of `CLOSED_SELECT`.
  return { attributes, isHeldBack: fieldDisabledReason !== null }
}

/** A select box has no `readOnly`. */
const CLOSED_SELECT = {
  onMouseDown(event: MouseEvent<HTMLSelectElement>) {
    // Keeps the list from opening. It also stops the browser from moving the focus, which is why
    // the next line does so by hand.
    event.preventDefault()
    event.currentTarget.focus()
  },
  // Arrow keys and letters would change the choice or open the list. Tab passes, so the keyboard
  // can still leave the field.
  onKeyDown: (event: KeyboardEvent) => event.key !== 'Tab' && event.preventDefault(),
}

type FieldCardProps = { readonly id: string; readonly label: string; readonly children: ReactNode }

/**
 * The `id` has to be that of the control in `children`, or the label names nothing and a click on
 * it doesn't focus the field.
 */
function FieldCard({ id, label, children }: FieldCardProps) {
  return (
    <ChatCard>
      <div className="grid gap-1.5 p-4">
        <label htmlFor={id} className="type-strong">
          {label}
        </label>
        {children}
      </div>
    </ChatCard>
  )
}
