import { type ComponentProps, type KeyboardEvent, type ReactNode, useId } from 'react'
import type { ProposalAction } from '../../../../bridge/chat/proposal-action'
import { Button, type ButtonProps } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import type { Proposal, ProposalState } from './create-proposal'

export const FORM_FIELD_CLASS = cx(FIELD_CLASS, 'min-h-9 w-full min-w-0')

/** What a card gives its forms and pickers while the proposal waits for a decision. */
export type ProposalEditing = {
  readonly proposal: Proposal
  readonly state: ProposalState
  readonly action: ProposalAction
}

type FormProps = {
  readonly label: string
  readonly onSubmit: () => void
  readonly onClose: () => void
  readonly children: ReactNode
}

/** A form inside a card. Escape closes it, and doesn't reach the window around it. */
export function CardForm({ label, onSubmit, onClose, children }: FormProps) {
  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    onClose()
  }
  return (
    <form
      aria-label={label}
      noValidate
      onKeyDown={onKeyDown}
      onSubmit={(event) => {
        event.preventDefault()
        onSubmit()
      }}
      className="flex scroll-mb-4 flex-col gap-2.5 border-border border-t pt-3"
    >
      {children}
    </form>
  )
}

type FieldProps = {
  readonly label: string
  readonly hint?: string
  /** Stands in place of the hint. */
  readonly error?: string | null
  readonly children: (control: Pick<ComponentProps<'input'>, 'id' | 'aria-describedby' | 'aria-invalid'>) => ReactNode
}

export function CardField({ label, hint, error, children }: FieldProps) {
  const id = useId()
  const note = error ?? hint
  return (
    <div className="flex flex-col gap-1.5">
      <label htmlFor={id} className="type-strong">
        {label}
      </label>
      {children({ id, ...(note && { 'aria-describedby': `${id}-note` }), ...(error && { 'aria-invalid': true }) })}
      {note && (
        <p id={`${id}-note`} className={cx('type-caption', error ? 'text-destructive' : 'text-muted')}>
          {note}
        </p>
      )}
    </div>
  )
}

/** While the card is busy it only looks disabled, and keeps the focus: the proposal itself ignores a second press. */
export function CardButton({ state, className, ...rest }: ButtonProps & { readonly state: ProposalState }) {
  return (
    <Button
      variant="secondary"
      size="small"
      aria-disabled={state.running !== null}
      className={cx('max-w-full', className)}
      {...rest}
    />
  )
}
