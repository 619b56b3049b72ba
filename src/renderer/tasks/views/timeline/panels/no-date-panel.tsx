/*
 * Lists the tasks without a day, grouped by list, and gives them one by mouse drag or by a button
 * that picks today. Both ways end in `onSchedule`; the panel itself changes no task. A drag keeps
 * its state in a hook: each move past the slop asks `dayAtPoint` what lies under the pointer, a
 * floating label shows the answer, and the release asks once more and acts on it. The owner
 * supplies `dayAtPoint`, so the panel knows nothing of the axis or its scroll position.
 */
import { type MouseEvent, useState } from 'react'
import { createPortal } from 'react-dom'
import type { Task, TaskList } from '../../../../../bridge/tasks/task'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { restoreFocus } from '../../../../shared/focus/restore-focus'
import { shortDay } from '../../../../shared/tasks/days'
import { useLatest } from '../../../../shared/use-latest'
import { TaskIcon } from '../../../common/task-icon'
import { listTitle } from '../../../common/task-labels'
import { ToneDot } from '../../../pickers/value-marks'
import { NO_DATE_COPY, TIMELINE_COPY } from '../timeline-copy'
import { DRAG_SLOP_PX, useMouseGesture } from '../use-mouse-gesture'
import { PanelNote, SidePanel } from './side-panel'

/**
 * The label stands this far right of and below the pointer: at (100, 200) its corner is at (108,
 * 208).
 */
const LABEL_OFFSET_PX = 8

type NoDateDragOptions = {
  /** A day, "off" beside the lanes, or null outside the timeline. */
  readonly dayAtPoint: (x: number, y: number) => string | null
  readonly onSchedule: (task: Task, day: string) => void
  /**
   * Called for a release that `dayAtPoint` answers with "off". One outside the timeline calls
   * nothing.
   */
  readonly onMissed: () => void
}

type NoDatePanelProps = NoDateDragOptions & {
  readonly tasks: readonly Task[]
  /**
   * May exceed `tasks.length` when only the first tasks are passed in.
   */
  readonly total: number
  readonly lists: readonly TaskList[]
  readonly today: string
  /** A version is previewed. */
  readonly locked: boolean
  readonly onOpenTask: (taskId: string) => void
  readonly onClose: () => void
}

/** The tasks that have no day yet. The grip answers the mouse; the keyboard schedules for today. */
export function NoDatePanel({ tasks, total, lists, today, locked, onOpenTask, onClose, ...options }: NoDatePanelProps) {
  const drag = useNoDateDrag(options)
  const lockedReason = locked ? TIMELINE_COPY.previewLocked : null

  /** The row leaves the panel, so a neighbour takes the focus. */
  function scheduleToday({ currentTarget }: MouseEvent<HTMLElement>, task: Task) {
    // Collect the buttons before `onSchedule`, while this row is certain to be among them;
    // afterwards its place could no longer be found.
    const panel = currentTarget.closest('aside')
    const buttons = [...(panel?.querySelectorAll<HTMLElement>('[data-schedule]') ?? [])]
    const at = buttons.indexOf(currentTarget)
    options.onSchedule(task, today)
    // Of three rows, scheduling the second focuses the third, and scheduling the third focuses the
    // second. A single row has no neighbour, so the panel itself takes the focus.
    restoreFocus(() => buttons[at + 1] ?? buttons[at - 1] ?? panel)
  }

  function row(task: Task) {
    // Null means that the row can be scheduled. A task that can't be edited gives its own reason
    // even while a preview locks the whole panel. The grip tests this again before it starts a
    // drag.
    const offReason = task.canEdit ? lockedReason : NO_DATE_COPY.cannotSchedule
    return (
      <li key={task.id} data-task-id={task.id} className="flex items-center gap-1.5 rounded-control hover:bg-hover">
        <IconButton
          label={NO_DATE_COPY.grip(task.title)}
          size="icon-small"
          tabIndex={-1}
          disabledReason={offReason}
          onMouseDown={(event) => offReason === null && drag.press(event, task)}
        >
          <TaskIcon name="grip" />
        </IconButton>
        <ToneDot tone={task.status.tone} />
        <button
          type="button"
          dir="auto"
          data-tip-cut
          onClick={() => onOpenTask(task.id)}
          className={cx('min-h-8 min-w-0 grow truncate text-left', task.status.closed && 'text-muted line-through')}
        >
          {task.title}
        </button>
        <IconButton
          data-schedule
          label={NO_DATE_COPY.scheduleTodayFor(task.title)}
          data-tip={NO_DATE_COPY.scheduleToday(shortDay(today))}
          size="icon-small"
          disabledReason={offReason}
          onClick={(event) => scheduleToday(event, task)}
        >
          <TaskIcon name="date" />
        </IconButton>
      </li>
    )
  }

  // With 50 tasks of a total of 80, the note says that the first 50 are shown. The note for an
  // empty panel depends on `total` alone, so it stays away when tasks exist but none were passed
  // in.
  return (
    <SidePanel title={NO_DATE_COPY.title} closeLabel={NO_DATE_COPY.close} onClose={onClose}>
      {byList(tasks, lists).map((group) => (
        <fieldset key={group.id} aria-label={group.name} className="min-w-0 pb-2">
          <h4 className="truncate p-1.5 text-secondary type-caption">{group.name}</h4>
          <ul>{group.tasks.map(row)}</ul>
        </fieldset>
      ))}
      {total === 0 && <PanelNote>{NO_DATE_COPY.none}</PanelNote>}
      {tasks.length > 0 && total > tasks.length && (
        <PanelNote>{NO_DATE_COPY.showingFirst(tasks.length, total)}</PanelNote>
      )}
      {drag.state && <NoDateDragCopy {...drag.state} />}
    </SidePanel>
  )
}

/**
 * Keeps the order of `lists` and, within a group, the order of `tasks`. Groups without tasks are
 * dropped.
 */
function byList(tasks: readonly Task[], lists: readonly TaskList[]) {
  // The set's type admits null so that a task without a list can be looked up too. Such a task,
  // and one whose list isn't in `lists`, goes to the last group instead of vanishing from the
  // panel.
  const listIds = new Set<string | null>(lists.map(({ id }) => id))
  return [
    ...lists.map((list) => ({
      id: list.id,
      name: listTitle(list, lists),
      tasks: tasks.filter(({ listId }) => listId === list.id),
    })),
    { id: '', name: NO_DATE_COPY.noList, tasks: tasks.filter(({ listId }) => !listIds.has(listId)) },
  ].filter((group) => group.tasks.length > 0)
}

/** `over` is what `dayAtPoint` finds under the pointer. */
type NoDateDragState = { readonly task: Task; readonly x: number; readonly y: number; readonly over: string | null }

/**
 * `state` is null until the pointer has gone past the slop, so a plain click on the grip shows no
 * label.
 */
function useNoDateDrag(options: NoDateDragOptions) {
  // The callbacks of a gesture outlive the render in which it began, so they must read the options
  // through this and not through their closure.
  const latest = useLatest(options)
  const [state, setState] = useState<NoDateDragState | null>(null)
  const follow = useMouseGesture()

  function press(event: MouseEvent, task: Task) {
    // Only the main button drags.
    if (event.button !== 0) return
    // Measured in a straight line from the point of the press: 3 pixels across and 4 down count as
    // 5.
    const isPastSlop = (x: number, y: number) => Math.hypot(x - event.clientX, y - event.clientY) >= DRAG_SLOP_PX
    follow(event, {
      onMove({ clientX: x, clientY: y }) {
        if (isPastSlop(x, y)) setState({ task, x, y, over: latest.current.dayAtPoint(x, y) })
        return isPastSlop(x, y)
      },
      onEnd(release) {
        setState(null)
        // Nothing is scheduled when the gesture ends without a release, or when the pointer was
        // brought back to near where it started. That is how a drag can be called off.
        if (!release || !isPastSlop(release.clientX, release.clientY)) return
        // Asked again at the point of release, because `over` in the state belongs to the last
        // move.
        const day = latest.current.dayAtPoint(release.clientX, release.clientY)
        if (day === 'off') latest.current.onMissed()
        else if (day !== null) latest.current.onSchedule(task, day)
      },
    })
  }
  return { state, press }
}

function NoDateDragCopy({ task, x, y, over }: NoDateDragState) {
  // Rendered into the body, so that no element of the panel can clip it or shift its fixed
  // position. `x` and `y` are viewport pixels, as the mouse events give them.
  return createPortal(
    <div
      aria-hidden
      style={{ left: x + LABEL_OFFSET_PX, top: y + LABEL_OFFSET_PX }}
      className="pointer-events-none fixed z-50 flex max-w-72 gap-2 rounded-control bg-dark px-2 py-1 text-on-dark type-caption"
    >
      <span className="truncate">{task.title}</span>
      {over !== null && over !== 'off' && <span className="shrink-0 font-semibold">{shortDay(over)}</span>}
    </div>,
    document.body,
  )
}
