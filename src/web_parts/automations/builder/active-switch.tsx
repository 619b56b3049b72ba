import { cx } from '../../../renderer/shared/cx'

type ActiveSwitchProps = {
  readonly checked: boolean
  readonly disabled?: boolean
  /** The owner changes `checked`. */
  readonly onToggle: () => void
  readonly id?: string
  readonly label: string
  readonly title?: string
  readonly describedById?: string
}

/** Whether a rule is on. It has no state of its own. */
export function ActiveSwitch(props: ActiveSwitchProps) {
  const { checked, disabled = false, onToggle, id, label, title, describedById } = props
  return (
    <button
      type="button"
      role="switch"
      id={id}
      aria-checked={checked}
      aria-label={label}
      aria-describedby={describedById}
      data-tip={title}
      disabled={disabled}
      onClick={onToggle}
      className={cx(
        // Its target is 44 px high for any pointer.
        'relative h-6 w-9 shrink-0 rounded-full transition-colors duration-80 after:absolute after:inset-x-0 after:-inset-y-2.5 disabled:cursor-not-allowed disabled:opacity-50',
        checked ? 'bg-dark' : 'bg-edge',
      )}
    >
      <span
        className={cx(
          'mx-1 block size-4 rounded-full bg-on-dark motion-safe:transition-transform motion-safe:duration-120 motion-safe:ease-settle',
          checked && 'translate-x-3',
        )}
      />
    </button>
  )
}
