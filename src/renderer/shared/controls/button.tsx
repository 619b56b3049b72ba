import type { ComponentProps } from 'react'
import { cx } from '../cx'
import { Spinner } from '../states/spinner'
import { type ButtonSize, type ButtonVariant, buttonClass } from './button-class'
import { heldBack, preventClick } from './held-back'

export type ButtonProps = ComponentProps<'button'> & {
  variant?: ButtonVariant
  size?: ButtonSize
  /** Its action is running: it shows a spinner and ignores presses. */
  busy?: boolean
  /** Why it can't be used now. It ignores presses and shows the reason as a tooltip. */
  disabledReason?: string | null
}

/** `className` is for layout (margins, flex), never for appearance. */
export function Button(props: ButtonProps) {
  const { variant, size, busy = false, disabledReason, className, children, ...rest } = props
  return (
    <button
      type="button"
      {...rest}
      className={cx(buttonClass(variant, size), className)}
      // Not `disabled` while busy, which would drop the focus.
      {...(busy && { 'aria-busy': true, 'aria-disabled': true, onClick: preventClick })}
      {...heldBack(disabledReason)}
    >
      {busy && <Spinner size="small" />}
      {children}
    </button>
  )
}
