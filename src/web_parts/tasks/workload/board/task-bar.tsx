import { type KeyboardEvent, memo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { useFocusFollows } from '../../../../renderer/shared/focus/use-focus-follows'
import type { WorkloadTask } from '../model/workload-task'
import { barName } from '../workload-copy'
import { BarFace, barLook } from './bar-face'
import { useBarDrag } from './workload-drag'

/** The ids of hidden texts that describe bars. */
export type BarHelp = { readonly canMoveId: string; readonly cantMoveId: string }

type TaskBarProps = {
  readonly task: WorkloadTask
  readonly late: boolean
  /** Null among the people, where nothing is dragged. */
  readonly cellId: string | null
  readonly movable: boolean
  readonly saving: boolean
  /** Its card is open. */
  readonly open: boolean
  readonly help: BarHelp
  /** The same function on every render. */
  readonly onOpen: (taskId: string) => void
}

const ignoreSpace = (event: KeyboardEvent) => event.key === ' ' && event.preventDefault()
/** Space would pick the bar up. While that can't be, it must not open the card, where the next keys would choose. */
const NOT_PICKED_UP = { onKeyDown: ignoreSpace, onKeyUp: ignoreSpace }

/** A task as a button that opens its card. In the grid it can be dragged, unless it is being saved. */
export const TaskBar = memo(function TaskBar(props: TaskBarProps) {
  const { task, late, cellId, movable, saving, open, help, onOpen } = props
  const { id, title, timeEstimateMs, statusCategory, dueDate } = task
  const drag = useBarDrag(task, movable && !saving ? cellId : null)
  useFocusFollows(id, '', '[data-view-area]')
  return (
    <button
      type="button"
      data-testid="workload-bar"
      data-task-id={id}
      aria-label={barName({
        title,
        estimateMs: timeEstimateMs,
        done: statusCategory === 'done',
        lateDue: late ? dueDate : null,
      })}
      aria-haspopup="dialog"
      aria-expanded={open}
      aria-busy={saving || undefined}
      aria-describedby={cellId === null ? undefined : help[movable ? 'canMoveId' : 'cantMoveId']}
      {...(saving && movable && cellId !== null ? NOT_PICKED_UP : drag)}
      onClick={() => onOpen(id)}
      className={barLook(
        task,
        late,
        cx(
          // Out of sight, a bar of the grid isn't laid out. Among the people its text gives it its width.
          cellId === null ? 'max-w-56' : 'w-full [contain-intrinsic-height:auto_2lh] [content-visibility:auto]',
          cellId !== null && movable && !saving && 'cursor-grab touch-manipulation',
          'scroll-mt-12 data-dragged:opacity-40',
        ),
      )}
    >
      <BarFace task={task} saving={saving} />
    </button>
  )
})
