/*
 * Draws a tick box that holds no state: a press reports the opposite of `checked`, and the look
 * changes only when the owner passes new props. An indeterminate box is shown and announced as
 * mixed, whatever `checked` says. The button sits inside the label, so a press on the label's text
 * clicks it as well.
 */
import type { MouseEvent } from 'react'
import { cx } from '../../renderer/shared/cx'

const CHECKBOX_COPY = { selected: 'Selected', partly: 'Partially selected' }

type CheckboxProps = {
  readonly checked: boolean
  /**
   * It isn't called when `onCheckedClick` is given as well.
   */
  readonly onCheckedChange?: (checked: boolean) => void
  /** In place of `onCheckedChange`, for those who need the click. */
  readonly onCheckedClick?: (checked: boolean, event: MouseEvent<HTMLButtonElement>) => void
  readonly disabled?: boolean
  /**
   * It changes only the look and what is announced. The next value still comes from `checked`: a
   * mixed box with `checked` false reports true when pressed.
   */
  readonly indeterminate?: boolean
  /** Beside the box. */
  readonly label?: string
  readonly className?: string
  readonly id?: string
  readonly 'aria-label'?: string
  readonly 'aria-describedby'?: string
}

/** A tick box that is a button, so that its owner learns how it was pressed. */
export function Checkbox(props: CheckboxProps) {
  const { checked, onCheckedChange, onCheckedClick, disabled = false, indeterminate = false, label, className } = props
  // A mixed box is filled like a ticked one, and only the drawn path differs.
  const isMarked = checked || indeterminate
  const tip = indeterminate ? CHECKBOX_COPY.partly : CHECKBOX_COPY.selected

  function onClick(event: MouseEvent<HTMLButtonElement>) {
    // The button carries `aria-disabled` and not `disabled`, so it keeps its focus and still
    // receives clicks. This line is what makes them do nothing.
    if (disabled) return
    // One handler at most is called for a press, with the value that the owner should store next.
    if (onCheckedClick) onCheckedClick(!checked, event)
    else onCheckedChange?.(!checked)
  }
  return (
    <label className={cx('inline-flex items-center gap-2', className)}>
      {/* biome-ignore lint/a11y/useSemanticElements: its owner needs the click. */}
      <button
        type="button"
        role="checkbox"
        id={props.id}
        aria-checked={indeterminate ? 'mixed' : checked}
        aria-label={props['aria-label']}
        aria-describedby={props['aria-describedby']}
        aria-disabled={disabled || undefined}
        data-state={indeterminate ? 'indeterminate' : checked ? 'checked' : 'unchecked'}
        onClick={onClick}
        className={cx(
          'touch-target grid size-5 shrink-0 place-items-center rounded-tick border-2 transition-[background-color,border-color,scale] duration-80 ease-(--ease) unusable:cursor-not-allowed unusable:opacity-60 motion-safe:usable:active:scale-92',
          isMarked ? 'border-dark bg-dark' : 'border-edge bg-surface usable:hover:border-primary',
        )}
      >
        <svg
          key={indeterminate ? 'dash' : 'tick'}
          aria-hidden="true"
          viewBox="0 0 24 24"
          data-tip={isMarked ? tip : undefined}
          className={cx(
            'size-3 fill-none stroke-3 stroke-on-dark transition-[opacity,scale,filter] duration-160 ease-out [stroke-linecap:round] [stroke-linejoin:round] motion-reduce:transition-none',
            !isMarked && 'scale-50 opacity-0 blur-xs',
          )}
        >
          <path
            pathLength={1}
            d={indeterminate ? 'M5 12h14' : 'm4 12.5 5.5 5.5L20 6.5'}
            className={cx(
              '[stroke-dasharray:1.1] motion-reduce:transition-none',
              isMarked
                ? 'transition-[stroke-dashoffset] delay-40 starting:[stroke-dashoffset:1.1] [stroke-dashoffset:0]'
                : '[stroke-dashoffset:1.1]',
              indeterminate ? 'duration-200' : 'duration-300',
            )}
          />
        </svg>
      </button>
      {label}
    </label>
  )
}
