/*
 * Lays the shown days out in rows of seven under a sticky row of weekday names. Each day is a drop
 * target, gets its chips from `chipsOf`, and offers a new task through its button or a click on
 * its empty ground. The cells carry the `data-calendar-day` by which a drag finds the day under
 * the pointer, so the attribute has to match the day's drop id.
 */
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { monthStart } from '../../../shared/tasks/days'
import { TaskIcon } from '../../common/task-icon'
import { taskCount } from '../../common/task-labels'
import { WEEKDAYS } from '../../common/tasks-copy'
import { addTaskOn, dayLabel } from './calendar-copy'
import { type CalendarDays, everyDay, isWeekend } from './calendar-days'
import { useCalendarDayDrop } from './calendar-drag'

/** Only the day under the pointer shows its scrollbar, or a full month would be striped with them. */
const MONTH_CHIPS_CLASS = 'min-h-0 overflow-hidden group-hover/day:overflow-y-auto any-pointer-coarse:overflow-y-auto'
/** A month's day with more than these says how many it has. The add button takes the count's place. */
const MONTH_CHIPS_IN_SIGHT = 2
/**
 * Works through the `group/day` name on the cell, so both have to change together.
 */
const COUNT_YIELDS_CLASS = 'group-focus-within/day:hidden group-hover/day:hidden'
/**
 * The lower edge fades as a sign of more chips, and the padding lets the last one scroll mostly
 * clear of the fade.
 */
const FADE_OUT_CLASS = 'mask-b-from-[calc(100%-1rem)] pb-3'
/**
 * Finds today by the `aria-current` that `DayNumber` sets, so nothing else in a cell may carry
 * that attribute.
 */
const TODAY_CELL = '[data-calendar-day]:has([aria-current])'

type GridProps = {
  readonly days: CalendarDays
  readonly today: string
  /** Null when no list takes new tasks. */
  readonly onAdd: ((anchor: HTMLElement, day: string) => void) | null
  /**
   * Its length is shown as the day's number of tasks, so each node should stand for one.
   */
  readonly chipsOf: (day: string) => readonly ReactNode[]
}

/** A week's days grow with their chips. A month's days share the height that there is, and scroll their own. */
export function CalendarGrid(props: GridProps) {
  const { days } = props
  const box = useRef<HTMLDivElement>(null)
  // Other days start at their top, and a month that doesn't fit shows today. Unit tests run without layout.
  useLayoutEffect(() => {
    // Goes first, so that today is sought from the top. The effect runs only for a new `days`
    // object, which `useCalendarDays` memoises, so a render during a drag doesn't move the scroll.
    box.current?.scrollTo?.({ top: 0 })
    // With `nearest` nothing moves when today is in sight already. The scroll padding of the box
    // keeps the cell out from under the sticky weekday names.
    if (days.range === 'month') box.current?.querySelector(TODAY_CELL)?.scrollIntoView?.({ block: 'nearest' })
  }, [days])

  return (
    <div ref={box} className="flex min-h-0 flex-1 scroll-pt-8 flex-col overflow-y-auto border-border border-t">
      <div aria-hidden className="sticky top-0 z-10 grid shrink-0 grid-cols-7 border-border border-b bg-surface">
        {WEEKDAYS.map((name) => (
          <span key={name} className="px-2.5 py-1.5 text-muted type-label">
            {name}
          </span>
        ))}
      </div>
      <div
        className={cx('grid shrink-0 grow grid-cols-7', days.range === 'month' && 'auto-rows-[minmax(5.75rem,1fr)]')}
      >
        {everyDay(days.days).map((day) => (
          <Day key={day} day={day} {...props} />
        ))}
      </div>
    </div>
  )
}

function Day({ day, days: { range, anchor }, today, onAdd, chipsOf }: GridProps & { readonly day: string }) {
  const { setNodeRef, isTarget } = useCalendarDayDrop(day)
  const chips = chipsOf(day)
  // Three chips in a month's day bring the count and the fade, two bring neither.
  const isFull = range === 'month' && chips.length > MONTH_CHIPS_IN_SIGHT
  function addOnBackground({ target, currentTarget }: MouseEvent<HTMLElement>) {
    // Clicks on a chip or the add button bubble up to the cell and mustn't add a task as well.
    // Here the whole cell is the anchor, while the button passes itself.
    if (target instanceof Element && !target.closest('button, time')) onAdd?.(currentTarget, day)
  }
  // `contain-size` keeps a month's chips from stretching their cell, so the rows stay equal
  // however many tasks a day has. A week goes without it, since its cells take their height from
  // the chips.
  return (
    // biome-ignore lint/a11y/useSemanticElements lint/a11y/useKeyWithClickEvents: the add button has the keys.
    <div
      ref={setNodeRef}
      role="group"
      aria-label={dayLabel(day)}
      data-calendar-day={day}
      data-drop-target={isTarget || undefined}
      onClick={addOnBackground}
      className={cx(
        'group/day flex min-w-0 flex-col border-border border-r border-b nth-[7n]:border-r-0',
        range === 'month' && 'contain-size',
        isWeekend(day) && 'bg-primary/3',
        isTarget && 'inset-ring-2 inset-ring-accent',
      )}
    >
      <div className="relative flex h-8 shrink-0 items-center justify-between px-1">
        <DayNumber day={day} isToday={day === today} isOutside={range === 'month' && monthStart(day) !== anchor} />
        {isFull && (
          <span
            aria-hidden
            className={cx(
              'pointer-events-none absolute right-1.5 text-muted type-caption',
              onAdd && COUNT_YIELDS_CLASS,
            )}
          >
            {taskCount(chips.length)}
          </span>
        )}
        {onAdd && (
          <span className="flex opacity-0 focus-within:opacity-100 group-hover/day:opacity-100">
            <IconButton label={addTaskOn(day)} size="icon-small" onClick={(event) => onAdd(event.currentTarget, day)}>
              <TaskIcon name="plus" />
            </IconButton>
          </span>
        )}
      </div>
      <div
        className={cx(
          'flex grow flex-col gap-1 mx-1 mb-1',
          range === 'month' && MONTH_CHIPS_CLASS,
          isFull && FADE_OUT_CLASS,
        )}
      >
        {chips}
      </div>
    </div>
  )
}

function DayNumber({ day, isToday, isOutside }: { day: string; isToday: boolean; isOutside: boolean }) {
  // The slice takes the day of the month and Number drops its leading zero, so 2026-03-08 shows 8.
  // Today's colours win over the muted one of a neighbouring month.
  return (
    <time
      dateTime={day}
      aria-current={isToday ? 'date' : undefined}
      className={cx(
        'grid size-6 place-items-center rounded-full tabular-nums type-caption',
        isToday ? 'bg-dark text-on-dark' : isOutside && 'text-muted',
      )}
    >
      {Number(day.slice(8))}
    </time>
  )
}
