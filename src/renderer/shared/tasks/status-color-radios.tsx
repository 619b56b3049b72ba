/*
 * Renders the status colours as a grid of buttons that act as one radio group. The parent owns the
 * choice: `checked` comes in, a click reports through `onPick`, and nothing is stored here. Key
 * presses bubble up to the group, where `moveFocus` shifts the focus without picking.
 */
import type { KeyboardEvent } from 'react'
import type { StatusColor } from '../../../bridge/tasks/task-colors'
import { cx } from '../cx'
import { nextRovingIndex } from '../focus/next-roving-index'
import { CallIcon } from '../icons/call-icon'
import { STATUS_COLOR_FILL, STATUS_COLOR_NAMES, TASK_STATUS_COLORS } from './status-colors'

const LABEL = 'Colors'

type StatusColorRadiosProps = {
  readonly checked: StatusColor | null
  readonly onPick: (color: StatusColor) => void
  readonly disabled?: boolean
  readonly compact?: boolean
  readonly testId?: string
}

/** The named colours of a status. The arrow keys only move the focus, because a pick closes what holds them. */
export function StatusColorRadios(props: StatusColorRadiosProps) {
  const { checked, onPick, disabled = false, compact = false, testId } = props
  // With nothing checked, the first colour takes the tab stop. Otherwise each button would have a
  // `tabIndex` of -1, and Tab would skip the group.
  const tabStop = checked ?? TASK_STATUS_COLORS[0]
  return (
    <div
      role="radiogroup"
      aria-label={LABEL}
      onKeyDown={moveFocus}
      className={cx('grid w-max grid-cols-5', !compact && 'gap-1')}
    >
      {TASK_STATUS_COLORS.map((color) => (
        // biome-ignore lint/a11y/useSemanticElements: the arrow keys of native radios would pick.
        <button
          key={color}
          type="button"
          role="radio"
          aria-checked={color === checked}
          aria-label={STATUS_COLOR_NAMES[color]}
          data-tip={STATUS_COLOR_NAMES[color]}
          tabIndex={color === tabStop ? 0 : -1}
          disabled={disabled}
          data-testid={testId && `${testId}-color-${color}`}
          onClick={() => onPick(color)}
          className={cx(
            'grid place-items-center rounded-full -outline-offset-2 usable:hover:bg-selected unusable:opacity-50',
            compact ? 'touch-target size-7' : 'size-8 any-pointer-coarse:size-11',
          )}
        >
          <span className={cx('grid size-5.5 place-items-center rounded-full text-surface', STATUS_COLOR_FILL[color])}>
            {color === checked && <CallIcon name="check" className="size-3.5" />}
          </span>
        </button>
      ))}
    </div>
  )
}

function moveFocus(event: KeyboardEvent<HTMLElement>) {
  // Document order is the order of `TASK_STATUS_COLORS`, so neighbouring indexes are neighbours in
  // the grid.
  const radios = [...event.currentTarget.querySelectorAll('button')]
  const current = radios.findIndex((radio) => radio.contains(document.activeElement))
  const next = nextRovingIndex(event.key, current, radios.length)
  // Null leaves the key its default action. For a key that moves the focus, that action is
  // cancelled, so an arrow doesn't scroll as well.
  if (next === null) return
  event.preventDefault()
  // `tabIndex` doesn't follow the focus: tabbing back in lands on the checked colour again.
  radios[next]?.focus()
}
