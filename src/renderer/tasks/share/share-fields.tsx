/*
 * Supplies the role select and the e-mail form that the share dialog and its sections are built
 * from. Roles arrive as plain strings and are narrowed to known ones before they are shown or
 * handed on. The form leaves typed and refused addresses to a text queue, and its caller merely
 * reports whether an address was accepted.
 */
import type { FormEvent, ReactNode } from 'react'
import { TASK_ROLES, type TaskRole } from '../../../bridge/tasks/space-tree'
import { Button } from '../../shared/controls/button'
import type { ButtonVariant } from '../../shared/controls/button-class'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { TextField } from '../../shared/fields/text-field'
import { RefusedTexts } from '../common/refused-texts'
import { useTextQueue } from '../common/use-text-queue'
import { ROLE_LABEL, SHARE_COPY } from './share-copy'

/**
 * Used both for the queue and for disabling the button, so the two agree on what counts as blank.
 */
const trimmed = (typed: string) => typed.trim()

type RoleSelectProps = {
  readonly label: string
  /**
   * A plain string, as a member's role is passed on just as it was read.
   */
  readonly role: string
  readonly disabled: boolean
  readonly onChange: (role: TaskRole) => void
  /** As high as the text field that it stands beside. */
  readonly tall?: boolean
}

export function RoleSelect({ label, role, disabled, onChange, tall }: RoleSelectProps) {
  return (
    <select
      aria-label={label}
      value={asRole(role)}
      disabled={disabled}
      onChange={({ target }) => onChange(asRole(target.value))}
      className={cx(FIELD_CLASS, 'w-28 shrink-0', tall ? 'min-h-9' : 'min-h-8')}
    >
      {TASK_ROLES.map((offered) => (
        <option key={offered} value={offered}>
          {ROLE_LABEL[offered]}
        </option>
      ))}
    </select>
  )
}

/**
 * An unknown role falls back to “member”, so the select always has a matching option and the label
 * lookup always finds a text.
 */
export function asRole(role: string): TaskRole {
  return TASK_ROLES.find((known) => known === role) ?? 'member'
}

type EmailFormProps = {
  readonly label: string
  readonly submitLabel: string
  readonly variant: ButtonVariant
  /** Says whether it was done. If not, the address comes back. */
  readonly onSubmit: (email: string) => Promise<boolean>
  /** The field takes the focus when its dialog opens. */
  readonly takesFocus?: boolean
  /** Between the field and the button. */
  readonly children?: ReactNode
}

export function EmailForm({ label, submitLabel, variant, onSubmit, takesFocus, children }: EmailFormProps) {
  // Turns the caller's yes or no into the queue's terms: null for done, a string for refused. The
  // reason isn't given here, because the dialog shows it in its own message area.
  const queue = useTextQueue(async (email) => ((await onSubmit(email)) ? null : ''), trimmed, { comesBack: true })

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load a new page. Pressing Enter on
    // a blank field doesn't get this far, since a disabled submit button blocks implicit
    // submission.
    event.preventDefault()
    queue.submit()
  }

  return (
    <form onSubmit={submit} className="flex flex-wrap items-end gap-2">
      <TextField
        label={label}
        type="email"
        data-autofocus={takesFocus}
        autoComplete="off"
        placeholder={SHARE_COPY.emailPlaceholder}
        value={queue.text}
        onChange={({ target }) => queue.change(target.value)}
        className="min-w-48 flex-1"
      />
      {children}
      <Button type="submit" variant={variant} size="form" disabled={trimmed(queue.text) === ''}>
        {submitLabel}
      </Button>
      <RefusedTexts refused={queue.refused} onRetry={queue.retry} />
    </form>
  )
}
