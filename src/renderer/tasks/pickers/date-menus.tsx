/*
 * Shows cards for choosing the days of a task: one for a single day, and one for a start and a due
 * day that must stay in order. Both share a month grid and a row of shortcut buttons. The cards
 * don't keep the chosen days: a pick goes out through `onPick`, and the marks change when new
 * props come back. Days are year-first text of fixed width, such as 2025-03-07, so comparing them
 * as strings also compares them in time.
 */
import { useState } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { addDays } from '../../shared/dates/day-text'
import { daysOfMonth, daysSinceMonday, monthStart, monthTitle, shortDay } from '../../shared/tasks/days'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { TaskIcon } from '../common/task-icon'
import { TASKS_COPY, WEEKDAYS } from '../common/tasks-copy'
import { type Anchored, PickerCard } from './picker-card'

/**
 * Counted from Monday as 0, to match `daysSinceMonday`. On a Saturday, which is 5, the shortcut
 * works out (4 - 5 + 7) % 7 = 6 days ahead; the added 7 keeps the remainder from going negative.
 * On a Friday it gives 0, so today.
 */
const FRIDAY = 4
/**
 * Sets the order of the two field buttons. The names also look up the days and the button
 * captions, so they have to match those keys.
 */
const DATE_FIELDS = ['start', 'due'] as const

type DateField = (typeof DATE_FIELDS)[number]
/**
 * The outcome of a pick as a value, so that the order rule stays free of state and the menu
 * decides whether to show or to write.
 */
type RangePick =
  | { readonly kind: 'refuse'; readonly message: string }
  | { readonly kind: 'write'; readonly field: DateField; readonly day: string }

type DueMenuProps = Anchored & {
  readonly day: string | null
  readonly today: string
  readonly onPick: (day: string | null) => void
  readonly label?: string
  /** Names the clear button, and shows it even without a day. */
  readonly clearLabel?: string
}

/** Picks one day. */
export function TaskDueMenu({ day, today, onPick, label = TASKS_COPY.dueDate, clearLabel, ...card }: DueMenuProps) {
  // The shortcuts count from `today`, not from the chosen day. Clearing reports null through the
  // same `onPick` as a day.
  return (
    <PickerCard {...card} label={label} width="w-78" tall>
      <div className="grid gap-2 p-3">
        <div className="flex flex-wrap gap-1">
          <QuickDay label={TASKS_COPY.today} onClick={() => onPick(today)} />
          <QuickDay label={TASKS_COPY.tomorrow} onClick={() => onPick(addDays(today, 1))} />
          <QuickDay label={TASKS_COPY.nextWeekDay} onClick={() => onPick(addDays(today, 7))} />
          {(day !== null || clearLabel) && (
            <QuickDay label={clearLabel ?? TASKS_COPY.clear} onClick={() => onPick(null)} />
          )}
        </div>
        <MonthCalendar startDay={null} dueDay={day} today={today} onPick={onPick} />
      </div>
    </PickerCard>
  )
}

type DatesMenuProps = Anchored & {
  readonly startDay: string | null
  readonly dueDay: string | null
  readonly today: string
  readonly onPick: (field: DateField, day: string | null) => void
}

/** Picks the start and the due day. It stays open after a pick. */
export function TaskDatesMenu({ startDay, dueDay, today, onPick, ...card }: DatesMenuProps) {
  // The field that the next day, shortcut or clear applies to.
  const [field, setField] = useState<DateField>('due')
  const [refusal, setRefusal] = useState<string | null>(null)
  const days = { start: startDay, due: dueDay }

  // A refusal concerns the field it was raised for, so it goes when the field changes.
  function turnTo(next: DateField) {
    setField(next)
    setRefusal(null)
  }
  // Calendar days and shortcuts both come through here, so neither can get around the order rule.
  // A refused day leaves the field as it was, ready for another try. After a written start day the
  // next pick sets the due day.
  function pick(day: string) {
    const picked = rangePick(field, day, startDay, dueDay)
    if (picked.kind === 'refuse') return setRefusal(picked.message)
    onPick(picked.field, picked.day)
    turnTo('due')
  }
  // Skips `rangePick`, because a missing day can't be out of order. The focus moves to the card
  // before the change is reported: a removed button would lose it, and the card's Escape and Tab
  // handling needs the focus inside.
  function clear(button: HTMLElement) {
    button.closest<HTMLElement>('[data-picker-card]')?.focus() // The button is about to go.
    setRefusal(null)
    onPick(field, null)
  }
  const quickDay = (label: string, daysAhead: number) => (
    <QuickDay label={label} onClick={() => pick(addDays(today, daysAhead))} />
  )

  // Next Monday is at least one day ahead: on a Sunday 7 - 6 = 1, and on a Monday 7 - 0 = 7, a
  // full week.
  return (
    <PickerCard {...card} label={PANEL_COPY.datesLabel} width="w-78" tall>
      <div className="grid gap-2 p-3">
        <div className="grid grid-cols-2 gap-2">
          {DATE_FIELDS.map((name) => (
            <button
              key={name}
              type="button"
              aria-pressed={name === field}
              onClick={() => turnTo(name)}
              className="flex min-h-8 items-center justify-between rounded-control border border-border px-2.5 transition-colors duration-80 hover:border-edge chosen:border-primary any-pointer-coarse:min-h-11"
            >
              <span className="text-secondary type-caption">{PANEL_COPY[name]}</span>{' '}
              {shortDay(days[name] ?? PANEL_COPY.noDate)}
            </button>
          ))}
        </div>
        <MonthCalendar startDay={startDay} dueDay={dueDay} today={today} onPick={pick} />
        {/* Its room is kept, so that the days stay under the pointer. */}
        <div className="min-h-[1lh] type-caption">
          {refusal && (
            <p role="alert" className="text-destructive">
              {refusal}
            </p>
          )}
        </div>
        <div className="flex flex-wrap gap-1">
          {quickDay(TASKS_COPY.today, 0)}
          {quickDay(TASKS_COPY.tomorrow, 1)}
          {quickDay(PANEL_COPY.thisFriday, (FRIDAY - daysSinceMonday(today) + 7) % 7)}
          {quickDay(PANEL_COPY.nextMonday, 7 - daysSinceMonday(today))}
          {quickDay(PANEL_COPY.inOneWeek, 7)}
          {days[field] !== null && <QuickDay label={TASKS_COPY.clear} onClick={clear} />}
        </div>
      </div>
    </PickerCard>
  )
}

/** A task may start and be due on the same day. */
export function rangePick(field: DateField, day: string, startDay: string | null, dueDay: string | null): RangePick {
  // With a due day of 2025-03-07, a start on 2025-03-10 is refused and one on 2025-03-07 passes.
  // Without a due day there is nothing to compare.
  if (field === 'start' && dueDay !== null && day > dueDay) {
    return { kind: 'refuse', message: PANEL_COPY.startAfterDue(shortDay(dueDay)) }
  }
  if (field === 'due' && startDay !== null && day < startDay) {
    return { kind: 'refuse', message: PANEL_COPY.dueBeforeStart(shortDay(startDay)) }
  }
  return { kind: 'write', field, day }
}

/**
 * Hands its own element to the handler, which clearing needs to find the card around it.
 */
function QuickDay({ label, onClick }: { label: string; onClick: (button: HTMLElement) => void }) {
  return (
    <button
      type="button"
      onClick={({ currentTarget }) => onClick(currentTarget)}
      className="min-h-7 rounded-full border border-border px-2 text-secondary transition-colors duration-80 type-caption hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11"
    >
      {label}
    </button>
  )
}

type MonthCalendarProps = {
  readonly startDay: string | null
  readonly dueDay: string | null
  readonly today: string
  readonly onPick: (day: string) => void
}

/**
 * Only the first of the month gets a grid column, and the other days flow on after it. A month
 * that begins on a Wednesday starts in column 2 + 1 = 3.
 */
function MonthCalendar({ startDay, dueDay, today, onPick }: MonthCalendarProps) {
  // Read once, at mount, so a later pick doesn't turn the page. The due day decides the month
  // first, then the start day, then today.
  const [month, setMonth] = useState(() => monthStart(dueDay ?? startDay ?? today))
  const isPicked = (day: string) => day === startDay || day === dueDay
  // Leaves out both ends, which have the picked look. With either day missing there is no range,
  // as in the single-day card.
  const isInRange = (day: string) => startDay !== null && dueDay !== null && day > startDay && day < dueDay
  // The order matters: a picked day wins over the range, and today's accent shows only on a day
  // that is neither.
  function lookOf(day: string) {
    if (isPicked(day)) return 'bg-dark text-on-dark'
    if (isInRange(day)) return 'bg-selected'
    return cx('hover:bg-hover', day === today && 'font-semibold text-accent')
  }

  return (
    <div>
      <div className="flex items-center justify-between">
        <IconButton size="icon-small" label={TASKS_COPY.previousMonth} onClick={() => setMonth(monthStart(month, -1))}>
          <TaskIcon name="prev" />
        </IconButton>
        <span aria-live="polite" className="type-strong">
          {monthTitle(month)}
        </span>
        <IconButton size="icon-small" label={TASKS_COPY.nextMonth} onClick={() => setMonth(monthStart(month, 1))}>
          <TaskIcon name="next" />
        </IconButton>
      </div>
      {/* Always six weeks high, so that the month buttons stay under the pointer. */}
      <div className="grid grid-cols-7 grid-rows-7 gap-0.5 text-center">
        {WEEKDAYS.map((weekday) => (
          <span key={weekday} aria-hidden className="self-center text-muted type-caption">
            {weekday}
          </span>
        ))}
        {daysOfMonth(month).map((day) => (
          <button
            key={day}
            type="button"
            aria-pressed={isPicked(day)}
            aria-current={day === today ? 'date' : undefined}
            data-in-range={isInRange(day) || undefined}
            onClick={() => onPick(day)}
            style={day === month ? { gridColumnStart: daysSinceMonday(day) + 1 } : undefined}
            className={cx('relative min-h-7 rounded-control tabular-nums any-pointer-coarse:min-h-11', lookOf(day))}
          >
            <span aria-hidden>{Number(day.slice(8))}</span>
            <span className="sr-only">{day}</span>
          </button>
        ))}
      </div>
    </div>
  )
}
