// What the calendar's and the timeline's header bars share.
import type { ComponentProps, ReactNode } from 'react'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { TaskIcon } from '../common/task-icon'
import { taskCount } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { ToolWord } from '../common/tool-word'

/**
 * Shared by the button's visible word and its spoken label, so the two can't drift apart.
 */
export const NO_DATE = 'No date'

/**
 * The number beside the word is hidden from screen readers, so the label has to carry the count
 * itself.
 */
const noDateButtonLabel = (total: number) => `${NO_DATE}, ${taskCount(total)}`
export const noDateShowingFirst = (shown: number, total: number) => `Showing the first ${shown} of ${total}.`

type DaysBarProps = {
  /** Names the days on screen. */
  readonly title: string
  /**
   * `move` names the group of three buttons, while `back` and `forward` name the arrows. They come
   * from the caller because the size of a step depends on the view.
   */
  readonly labels: { readonly move: string; readonly back: string; readonly forward: string }
  readonly onToday: () => void
  /**
   * Gives a direction, not a number of days: -1 for back and 1 for forward. The caller decides how
   * far that goes.
   */
  readonly onStep: (by: -1 | 1) => void
  /** The view's own controls, at the bar's end. */
  readonly children: ReactNode
}

/**
 * The title is a polite live region, so after a step the new days are read out while the focus
 * stays on the button that was pressed.
 */
export function DaysBar({ title, labels, onToday, onStep, children }: DaysBarProps) {
  return (
    <div className="flex flex-wrap items-center gap-2 px-4 pb-2 sm:px-8">
      <fieldset aria-label={labels.move} className="flex items-center gap-1">
        <Button variant="secondary" size="small" onClick={onToday}>
          {TASKS_COPY.today}
        </Button>
        <IconButton label={labels.back} size="icon-small" onClick={() => onStep(-1)}>
          <TaskIcon name="prev" />
        </IconButton>
        <IconButton label={labels.forward} size="icon-small" onClick={() => onStep(1)}>
          <TaskIcon name="next" />
        </IconButton>
      </fieldset>
      <h2 aria-live="polite" className="min-w-32 grow type-heading">
        {title}
      </h2>
      {children}
    </div>
  )
}

/**
 * Takes what `Button` takes, so a caller can add its own click handler, tip or popup role.
 */
type NoDateButtonProps = ComponentProps<typeof Button> & { readonly count: number; readonly open: boolean }

/**
 * The caller's props are spread after the defaults and win over them: a passed `aria-label` would
 * replace the one with the count. `count` and `open` are taken out first, so they don't reach
 * `Button` as props.
 */
export function NoDateButton({ count, open, ...button }: NoDateButtonProps) {
  return (
    <Button
      variant="quiet"
      size="bar"
      className="relative"
      aria-label={noDateButtonLabel(count)}
      aria-expanded={open}
      {...button}
    >
      <TaskIcon name="date" />
      <ToolWord>{NO_DATE}</ToolWord>{' '}
      <span aria-hidden className="rounded-full bg-selected px-1.5 tabular-nums type-caption">
        {count}
      </span>
    </Button>
  )
}
