/*
 * Small rounded buttons for filters and choices, which share one base class. `FilterChip` and
 * `ChoicePill` are single buttons that pass on their other props, while `SetFilterChip` wraps a
 * label and a separate remove button. Only the first two can be held back with a reason.
 */
import type { ComponentProps, ReactNode } from 'react'
import { cx } from '../cx'
import { CallIcon } from '../icons/call-icon'
import { Spinner } from '../states/spinner'
import { heldBack } from './held-back'

/**
 * Sets no colours, so each kind of chip adds its own.
 */
const CHIP_CLASS =
  'inline-flex min-h-7 max-w-full select-none items-center gap-1.5 rounded-full border px-2.5 type-caption transition-colors duration-80 unusable:cursor-not-allowed unusable:opacity-50 any-pointer-coarse:min-h-11 [&>svg]:size-3'

/** For buttons of a group that aren't a `ChoicePill`. */
export const CHOICE_PILL_CLASS = cx(
  CHIP_CLASS,
  'border-border text-secondary usable:hover:text-primary chosen:border-primary chosen:text-primary',
)

/**
 * The other button props go to the element itself.
 */
type ChipProps = ComponentProps<'button'> & {
  /** Why it can't be used now. */
  disabledReason?: string | null
}

/** Offers a filter that is not set. */
export function FilterChip({ disabledReason, className, ...rest }: ChipProps) {
  // `heldBack` is spread last, so that no prop of the caller replaces what it sets. `type` comes
  // first and can be overridden.
  return (
    <button
      type="button"
      {...rest}
      className={cx(
        CHIP_CLASS,
        'border-border text-secondary usable:hover:bg-hover chosen:bg-selected chosen:text-primary',
        className,
      )}
      {...heldBack(disabledReason)}
    />
  )
}

/**
 * Without `onOpen` the label is plain text, and only the remove button can be pressed.
 */
type SetFilterProps = {
  children: ReactNode
  icon?: ReactNode
  /** Opens the filter for editing. */
  onOpen?: () => void
  /**
   * Names the button for screen readers and in its tip, as it shows just an icon.
   */
  removeLabel: string
  onRemove: () => void
}

/** An active filter, with a button that removes it. */
export function SetFilterChip({ children, icon, onOpen, removeLabel, onRemove }: SetFilterProps) {
  // The outer element is a span because a button must not contain another button.
  return (
    <span className={cx(CHIP_CLASS, 'tone-green border-transparent pr-0.5')}>
      {icon}
      {onOpen ? (
        <button type="button" onClick={onOpen} dir="auto" data-tip-cut className="truncate">
          {children}
        </button>
      ) : (
        <span dir="auto" data-tip-cut className="truncate">
          {children}
        </span>
      )}
      <button
        type="button"
        aria-label={removeLabel}
        data-tip={removeLabel}
        onClick={onRemove}
        className="grid size-5.5 shrink-0 place-items-center rounded-full hover:bg-selected any-pointer-coarse:size-11"
      >
        <CallIcon name="x" className="size-3" />
      </button>
    </span>
  )
}

/**
 * The parent owns `chosen`; a press changes nothing here by itself.
 */
type ChoicePillProps = ChipProps & {
  chosen: boolean
  /** The choice is being saved. */
  busy?: boolean
}

/**
 * Unlike in `Button`, `busy` alone doesn't hold back presses: it adds the spinner and `aria-busy`.
 */
export function ChoicePill({ chosen, busy, disabledReason, className, children, ...rest }: ChoicePillProps) {
  return (
    <button
      type="button"
      aria-pressed={chosen}
      aria-busy={busy}
      {...rest}
      className={cx(CHOICE_PILL_CLASS, className)}
      {...heldBack(disabledReason)}
    >
      {busy && <Spinner size="small" />}
      {children}
    </button>
  )
}
