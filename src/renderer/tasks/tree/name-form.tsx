/*
 * Draws a controlled form with one name field, optional further fields and two buttons. It keeps
 * no state: typing goes out through onName and comes back as name, and the caller decides when it
 * is busy and which error to show.
 */
import type { FormEvent, ReactNode } from 'react'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { selectText } from '../../shared/fields/text-field'

type NameFormProps = {
  readonly label: string
  readonly placeholder: string
  readonly name: string
  readonly maxLength?: number
  /**
   * Makes the field read-only instead of disabled, so it keeps the focus while a request runs.
   */
  readonly busy: boolean
  readonly error: string | null
  readonly backLabel: string
  readonly submitLabel: string
  readonly onName: (name: string) => void
  readonly onBack: () => void
  readonly onSubmit: () => void
  /** Further fields. */
  readonly children?: ReactNode
}

/** The step of a tree popover that asks for a name. */
export function NameForm({ label, placeholder, name, maxLength, busy, error, children, ...form }: NameFormProps) {
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault()
    // Enter in the field submits as well as the button does, so the check that stops a second
    // request sits here, where both arrive.
    if (!busy) form.onSubmit()
  }
  return (
    <form onSubmit={submit} className="grid gap-3">
      <input
        ref={selectText}
        aria-label={label}
        aria-invalid={error ? true : undefined}
        placeholder={placeholder}
        value={name}
        maxLength={maxLength}
        autoComplete="off"
        readOnly={busy}
        onChange={({ target }) => form.onName(target.value)}
        className={cx(FIELD_CLASS, 'min-h-8 w-full')}
      />
      {children}
      {error && <FormError>{error}</FormError>}
      <div className="flex justify-end gap-2">
        <Button variant="secondary" size="small" disabled={busy} onClick={form.onBack}>
          {form.backLabel}
        </Button>
        <Button type="submit" size="small" busy={busy}>
          {form.submitLabel}
        </Button>
      </div>
    </form>
  )
}
