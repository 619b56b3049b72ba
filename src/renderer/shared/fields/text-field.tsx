/*
 * Ties a label, an input and a validation message together by generated ids. Other props go to the
 * input, but `className` goes to the box around all three. An `id` can't be passed, since the
 * label depends on the generated one.
 */
import { type ComponentProps, useId } from 'react'
import { cx } from '../cx'
import { FIELD_CLASS } from './field-class'

type TextFieldProps = Omit<ComponentProps<'input'>, 'id'> & {
  label: string
  /** The validation message. */
  error?: string | null
}

/** As a `ref`: selects the text once, when the field appears. */
export const selectText = (field: HTMLInputElement | null) => field?.select()

export function TextField({ label, error, className, ...rest }: TextFieldProps) {
  const id = useId()
  // While there is an error, this id joins any `aria-describedby` of the caller instead of
  // replacing it.
  const errorId = `${id}-error`
  return (
    <div className={cx('grid gap-1.5', className)}>
      <label htmlFor={id} className="type-strong">
        {label}
      </label>
      <input
        type="text"
        {...rest}
        {...(error && { 'aria-invalid': true, 'aria-describedby': cx(rest['aria-describedby'], errorId) })}
        id={id}
        className={cx(FIELD_CLASS, 'min-h-9 w-full')}
      />
      {error && (
        <p id={errorId} role="alert" className="text-destructive type-caption">
          {error}
        </p>
      )}
    </div>
  )
}
