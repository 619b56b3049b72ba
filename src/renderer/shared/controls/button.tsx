import type { ComponentProps } from 'react'
import { cx } from '../cx'
import { type ButtonSize, type ButtonVariant, buttonClass } from './button-class'
import { heldBack, preventClick } from './held-back'
import { Spinner } from './spinner'

export type ButtonProps = ComponentProps<'button'> & {
  variant?: ButtonVariant
  size?: ButtonSize
  /** What it started still runs: a ring stands before the words, and presses do nothing. */
  busy?: boolean
  /** Why it can't be used now: presses do nothing, and the tooltip tells. */
  disabledReason?: string | null
}

/** `className` is for its place among others (margins, growth), never for its look. */
export function Button(props: ButtonProps) {
  const { variant, size, busy = false, disabledReason, className, children, ...rest } = props
  return (
    <button
      type="button"
      {...rest}
      className={cx(buttonClass(variant, size), className)}
      // Not `disabled` while busy: the keyboard would lose its place.
      {...(busy && { 'aria-busy': true, 'aria-disabled': true, onClick: preventClick })}
      {...heldBack(disabledReason)}
    >
      {busy && <Spinner size="small" />}
      {children}
    </button>
  )
}
