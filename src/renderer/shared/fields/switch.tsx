/*
 * Draws a checkbox as a switch, whose thumb is the `before` element. It is controlled: a click
 * only reports the wanted state, and the thumb stays over once the parent passes the new
 * `checked`.
 */
import { heldBack } from '../controls/held-back'
import { cx } from '../cx'

type SwitchProps = {
  id?: string
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  /** Why it can't be changed now. Unlike `disabled`, it keeps the focus. */
  disabledReason?: string | null
  /** The id of its description. */
  describedBy?: string
}

/**
 * With a `disabledReason`, the change handler drops the new state, so the parent never hears of
 * the click. An empty reason counts as none there.
 */
export function Switch({ id, checked, onChange, disabled = false, disabledReason, describedBy }: SwitchProps) {
  return (
    <input
      type="checkbox"
      role="switch"
      id={id}
      checked={checked}
      aria-checked={checked}
      disabled={disabled}
      aria-describedby={describedBy}
      onChange={(event) => !disabledReason && onChange(event.target.checked)}
      {...heldBack(disabledReason)}
      className={cx(
        'touch-target h-6 w-9 shrink-0 appearance-none rounded-full bg-edge transition-colors duration-80 checked:bg-dark disabled:cursor-not-allowed disabled:opacity-50',
        'before:mx-0.5 before:my-1 before:block before:size-4 before:rounded-full before:bg-on-dark checked:before:translate-x-4',
        'motion-safe:before:transition-transform motion-safe:before:duration-120 motion-safe:before:ease-settle',
      )}
    />
  )
}
