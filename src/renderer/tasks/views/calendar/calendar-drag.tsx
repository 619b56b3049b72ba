/*
 * Runs the drag of a task to another day, by pointer or by keyboard. A start stores a `Drag` in
 * the `latest` ref; arrow keys move its `keyTarget`, and `targetDay` answers from that or from the
 * cell under the pointer. Collision detection and the drop both ask `targetDay`, so they follow
 * one rule. The announcements read the same ref, which is why the drop writes `droppedOn` there
 * before its sentence is told. The `held` state only drives the moving copy.
 */
import {
  type Announcements,
  type CollisionDetection,
  DndContext,
  type DragStartEvent,
  type KeyboardCoordinateGetter,
  type Over,
  useDraggable,
  useDroppable,
} from '@dnd-kit/core'
import { type ReactNode, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import { addDays } from '../../../shared/dates/day-text'
import { MovingCopy } from '../../../shared/drag/moving-copy'
import { AUTO_SCROLL, type Point, revealTarget, useDragSensors } from '../../../shared/drag/use-drag-sensors'
import {
  CALENDAR_DRAG_COPY,
  calendarCancelled,
  calendarDropAnnouncement,
  calendarOverAnnouncement,
  calendarPickedUp,
  spokenTitle,
} from './calendar-copy'

/**
 * The grid has seven days in a row, so up and down go a week.
 */
const DAY_STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }
/**
 * Keeps the copy near the top of a tall cell. A copy 40 px high sits 26 px down in a cell of 92
 * px, which is the centre, but 32 px down in one of 500 px, where the centre would be 230.
 */
const COPY_MAX_TOP_PX = 32

type Drag = {
  readonly task: Task
  readonly fromDay: string
  /** Null in a drag by pointer. */
  keyTarget: string | null
  leftHome: boolean
  droppedOn: string | null
}

type CalendarDragProps = {
  readonly tasks: readonly Task[]
  readonly days: readonly string[]
  readonly onMove: (task: Task, day: string) => void
  readonly renderCopy: (task: Task) => ReactNode
  readonly children: ReactNode
}

/** Moves chips between days. A chip's drag id is its task's id, and a day's drop id is the day. */
export function CalendarDrag({ tasks, days, onMove, renderCopy, children }: CalendarDragProps) {
  const [held, setHeld] = useState<Task | null>(null)
  // It outlasts the drop, which is announced afterwards.
  const latest = useRef<Drag | null>(null)

  const step: KeyboardCoordinateGetter = (event, { context }) => {
    const drag = latest.current
    const by = DAY_STEPS[event.code]
    if (!by || !drag?.keyTarget) return
    event.preventDefault()
    const next = addDays(drag.keyTarget, by)
    // A step out of the shown days is ignored: with 2026-03-08 as the last day, ArrowRight stays
    // there. The cell is still revealed below.
    if (days.includes(next)) drag.keyTarget = next
    const cell = revealTarget(context, drag.keyTarget)
    const copy = context.collisionRect
    if (!cell || !copy) return
    return {
      x: cell.left + (cell.width - copy.width) / 2,
      y: cell.top + Math.min((cell.height - copy.height) / 2, COPY_MAX_TOP_PX),
    }
  }
  const { sensors, pointer } = useDragSensors(step)

  /** The keyboard's day, or the one that shows under the real pointer. */
  const targetDay = () => latest.current?.keyTarget ?? dayAt(pointer())
  const collisionDetection: CollisionDetection = () => {
    // An empty list makes the kit's `over` null, so no day is marked as the target.
    const day = targetDay()
    return day === null ? [] : [{ id: day }]
  }

  function onDragStart({ active, activatorEvent }: DragStartEvent) {
    const task = tasks.find(({ id }) => id === active.id)
    // Cleared first, so that a start without a task or a due day leaves no earlier drag for the
    // drop or the announcements to find.
    latest.current = null
    if (!task?.dueDay) return
    // A start by key aims at the task's own day, so the first arrow counts from there.
    const keyTarget = activatorEvent instanceof KeyboardEvent ? task.dueDay : null
    latest.current = { task, fromDay: task.dueDay, keyTarget, leftHome: false, droppedOn: null }
    setHeld(task)
  }

  function onDragEnd() {
    const drag = latest.current
    setHeld(null)
    if (!drag) return
    const day = targetDay()
    drag.droppedOn = day
    // A drop on its own day, or on none, saves nothing.
    if (day !== null && day !== drag.fromDay) onMove(drag.task, day)
  }

  const tell = (text: (title: string, drag: Drag) => string | undefined) =>
    latest.current ? text(spokenTitle(latest.current.task.title), latest.current) : undefined
  const announcements: Announcements = {
    onDragStart: () => tell((title, { fromDay }) => calendarPickedUp(title, fromDay)),
    onDragOver: ({ over }) =>
      tell((_title, drag) => {
        // Once true it stays true. That tells the quiet start over the own day from a return to
        // it, which is announced.
        drag.leftHome ||= dayOf(over) !== drag.fromDay
        return calendarOverAnnouncement(drag.fromDay, dayOf(over), drag.leftHome)
      }),
    onDragEnd: () => tell((title, { fromDay, droppedOn }) => calendarDropAnnouncement(title, fromDay, droppedOn)),
    onDragCancel: () => tell((title, { fromDay }) => calendarCancelled(title, fromDay)),
  }

  return (
    <DndContext
      {...{ sensors, collisionDetection, onDragStart, onDragEnd }}
      onDragCancel={() => setHeld(null)}
      autoScroll={AUTO_SCROLL}
      accessibility={{
        container: document.body,
        restoreFocus: false, // The chips do that themselves.
        announcements,
        screenReaderInstructions: { draggable: CALENDAR_DRAG_COPY.instructions },
      }}
    >
      {children}
      <MovingCopy>{held && renderCopy(held)}</MovingCopy>
    </DndContext>
  )
}

/** The chip stays a plain button: of the kit's attributes it takes only those that explain the drag. */
export function useCalendarChipDrag(taskId: string, disabled: boolean) {
  const { setNodeRef, attributes, listeners, isDragging } = useDraggable({ id: taskId, disabled })
  const explained = {
    'aria-describedby': attributes['aria-describedby'],
    'aria-roledescription': attributes['aria-roledescription'],
  }
  // A fixed chip gets neither the listeners nor the texts that explain a drag, since it can't be
  // picked up.
  return { setNodeRef, isDragging, dragProps: disabled ? {} : { ...explained, ...listeners } }
}

export function useCalendarDayDrop(day: string) {
  // The id has to be the bare day, because that is what collision detection returns.
  const { setNodeRef, isOver } = useDroppable({ id: day })
  return { setNodeRef, isTarget: isOver }
}

const dayOf = (over: Over | null) => (over ? String(over.id) : null)

/** Null where something, such as the weekday heads, covers the day. */
function dayAt(point: Point | null): string | null {
  // A chip lies inside its cell, so `closest` climbs from the topmost element at the point to the
  // day that holds it.
  const cell = point && document.elementFromPoint(point.x, point.y)?.closest('[data-calendar-day]')
  return cell?.getAttribute('data-calendar-day') ?? null
}
