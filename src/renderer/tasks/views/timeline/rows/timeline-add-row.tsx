/*
 * Renders the row that adds to a list, with buttons in the name cell and a lane that takes the
 * mouse. Moving over the lane shows a dashed bar, pressing and dragging shows a solid one with its
 * dates, and releasing leaves a bar that the add panel is anchored to. These three stages are
 * separate states, each holding a pair of days rather than pixels, so that the bars stay on their
 * days when the axis moves. Click, drawing and button all end in `onAddTask` with a preset of list
 * and days.
 */
import { type MouseEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { TaskList } from '../../../../../bridge/tasks/task'
import { Button } from '../../../../shared/controls/button'
import { cx } from '../../../../shared/cx'
import { addDays } from '../../../../shared/dates/day-text'
import { dateRange } from '../../../../shared/tasks/date-range'
import { useLatest } from '../../../../shared/use-latest'
import { TaskIcon } from '../../../common/task-icon'
import { addTaskTo } from '../../../common/task-labels'
import { TASKS_COPY } from '../../../common/tasks-copy'
import type { TaskAdding } from '../../../data/use-task-work'
import type { Adding } from '../../../screen/task-overlays'
import { dayAt, type TimelineAxis, timelineMark } from '../axis/timeline-axis'
import { TIMELINE_COPY } from '../timeline-copy'
import { DRAG_SLOP_PX, useMouseGesture } from '../use-mouse-gesture'
import { NAME_CELL_CLASS, ROW_CLASS } from './row-look'
import { TimelineMilestoneAdd } from './timeline-milestone-add'
import { type RowShared, TodayLine } from './timeline-row'

/** A new task that wasn't drawn ends so many days after it starts. */
const DEFAULT_EXTRA_DAYS = 2
/**
 * Without pointer events, the bars never become the target of the mouse in place of the lane.
 */
const BAR_CLASS =
  'pointer-events-none absolute top-1.5 flex h-6 min-w-2 items-center justify-center rounded-control border'
const SOLID_BAR_CLASS = `${BAR_CLASS} border-accent bg-accent/25`

/**
 * `startDay` is never after `dueDay`, since `drawnDays` makes every such pair.
 */
type DrawnDays = { readonly startDay: string; readonly dueDay: string }

export type AddRowProps = {
  readonly list: TaskList
  readonly shared: RowShared
  readonly today: string
  /** A version is previewed. */
  readonly locked: boolean
  /** The element that the add panel is open at. */
  readonly addingAnchor: HTMLElement | null
  readonly onAddTask: (preset: Adding) => void
  readonly added: TaskAdding
}

/** The last row of a list: its buttons add a task or a milestone, and a new task can be drawn on its lane. */
export function TimelineAddRow({ list, shared, today, locked, addingAnchor, onAddTask, added }: AddRowProps) {
  const { axis } = shared
  const latestAxis = useLatest(axis) // Scrolling can move the axis in the middle of a drawing.
  const [hover, setHover] = useState<DrawnDays | null>(null)
  const [drawing, setDrawing] = useState<DrawnDays | null>(null)
  // Isn't cleared when the panel closes: the bar then turns invisible, until the next drawing
  // gives it other days.
  const [drawn, setDrawn] = useState<DrawnDays | null>(null)
  const newBar = useRef<HTMLSpanElement>(null)
  const follow = useMouseGesture()
  // The list id tells this row's bar from that of another list, and from the add button, which can
  // be an anchor too.
  const isOpenAtBar = addingAnchor !== null && addingAnchor.dataset.newBar === list.id
  const canDraw = list.canAdd && !locked && !isOpenAtBar
  const lockedReason = locked ? TIMELINE_COPY.previewLocked : null
  // A list that refuses tasks gives its own reason, even while a version is previewed.
  const offReason = list.canAdd ? lockedReason : TASKS_COPY.addRefused

  function onMouseMove({ currentTarget, clientX }: MouseEvent) {
    if (canDraw && !drawing) setHover(clickDays(drawDayAt(currentTarget, clientX, axis)))
  }
  function onMouseDown(event: MouseEvent) {
    if (!canDraw || event.button !== 0) return
    // Kept in a variable because React clears `currentTarget` once the handler has returned, and
    // the gesture goes on after that.
    const lane = event.currentTarget
    const pressed = drawDayAt(lane, event.clientX, axis)
    // Plain variables rather than state, so that `onEnd` reads the values of the last move without
    // waiting for a render.
    let current = pressed
    let moved = false
    setHover(null)
    setDrawing(drawnDays(pressed, pressed))
    follow(event, {
      onMove({ clientX }) {
        current = drawDayAt(lane, clientX, latestAxis.current)
        // Stays true once set. Reaching another day counts as a drawing even below the slop, and
        // so does enough travel within one day.
        moved ||= current !== pressed || Math.abs(clientX - event.clientX) >= DRAG_SLOP_PX
        setDrawing(drawnDays(pressed, current))
        return moved
      },
      onEnd(release) {
        setDrawing(null)
        // The gesture can end without a release. The drawing is then removed and nothing is added.
        if (!release) return
        // A click on the 10th gives the 10th to the 12th. Drawing away and back to the 10th gives
        // that single day, because `moved` is still true.
        const days = moved ? drawnDays(pressed, current) : clickDays(pressed)
        flushSync(() => setDrawn(days)) // The panel needs the bar to stand at.
        // The ref is filled when the bar is committed. With an ordinary state update it would
        // still be null here for the first bar.
        if (newBar.current) onAddTask({ anchor: newBar.current, listId: list.id, ...days })
      },
    })
  }

  return (
    <div className={ROW_CLASS}>
      <div className={NAME_CELL_CLASS}>
        <Button
          variant="quiet"
          size="small"
          className="mr-auto -ml-2.5"
          aria-label={addTaskTo(list.name)}
          disabledReason={offReason}
          {...(offReason === null && {
            // The button has no drawn days, so it presets the same length as a click, starting
            // today.
            onClick: ({ currentTarget: anchor }) => onAddTask({ anchor, listId: list.id, ...clickDays(today) }),
          })}
        >
          <TaskIcon name="plus" />
          {TASKS_COPY.addTask}
        </Button>
        <TimelineMilestoneAdd {...{ list, today, offReason, added }} />
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard adds through the buttons before it. */}
      <div
        aria-hidden
        data-draw-lane={list.id}
        {...{ onMouseMove, onMouseDown }}
        onMouseLeave={() => setHover(null)}
        style={shared.grid}
        className={cx('relative', canDraw && 'cursor-crosshair')}
      >
        <TodayLine at={shared.todayAt} />
        {hover && canDraw && (
          <span style={barStyle(hover, axis)} className={cx(BAR_CLASS, 'border-edge border-dashed text-muted')}>
            <TaskIcon name="plus" />
          </span>
        )}
        {drawing && (
          <span style={barStyle(drawing, axis)} className={SOLID_BAR_CLASS}>
            <span className="absolute bottom-full z-20 mb-1 whitespace-nowrap rounded-control bg-dark px-2 py-0.5 text-on-dark type-caption">
              {dateRange(drawing.startDay, drawing.dueDay)}
            </span>
          </span>
        )}
        {drawn && (
          <span
            ref={newBar}
            data-new-bar={list.id}
            style={barStyle(drawn, axis)}
            className={cx(SOLID_BAR_CLASS, !isOpenAtBar && 'invisible')}
          />
        )}
      </div>
    </div>
  )
}

/** The day under the pointer, held inside the lane. */
function drawDayAt(lane: Element, clientX: number, axis: TimelineAxis): string {
  return dayAt(axis, clientX - lane.getBoundingClientRect().left)
}

function drawnDays(a: string, b: string): DrawnDays {
  // Drawing to the left swaps the two: pressed on the 10th and released on the 7th, the task runs
  // from the 7th to the 10th.
  return a <= b ? { startDay: a, dueDay: b } : { startDay: b, dueDay: a }
}

function clickDays(day: string): DrawnDays {
  return drawnDays(day, addDays(day, DEFAULT_EXTRA_DAYS))
}

function barStyle(days: DrawnDays, axis: TimelineAxis) {
  const mark = timelineMark({ ...days, milestone: false }, axis)
  // Days for which the axis gives no bar hide the element but leave it in the DOM, where the ref
  // still finds it.
  return mark?.kind === 'bar' ? { left: `${mark.left}%`, width: `${mark.width}%` } : { display: 'none' }
}
