/*
 * Turns a task's due date text into a day, a state and the content of a cell. The text is first
 * checked and cut to its day, then that day is compared with today, and the resulting state picks
 * the look. The plain text and the editor both read today from one hook and hand the same value to
 * the state and to the drawn face, so the two can't disagree about the day.
 */
import { cx } from '../../renderer/shared/cx'
import { daysInMonth, parseYmd } from '../../renderer/shared/dates/day-text'
import { useToday } from '../../renderer/shared/dates/local-day'
import { CardDue } from '../../renderer/shared/tasks/card-due'
import { dayMonthLabel, isLate } from '../../renderer/shared/tasks/days'
import { DatePicker } from './date-picker'
import { ReadOnlyFace } from './read-only-face'
import { useRowReadOnly, useTaskRowV9 } from './row-look'
import { isTerminalStatus, type StatusColumn } from './status-vocabulary'

const DUE_COPY = {
  label: 'Due date',
  clear: (title: string) => `Clear due date for ${title}`,
  overdue: 'overdue',
  none: '—',
}

export type DueState = 'none' | 'overdue' | 'today' | 'planned'

/** The day as it is written, or null for a text that names no day. */
export function dueDay(iso: string | null | undefined): string | null {
  const parts = parseYmd(iso ?? '')
  // The month is checked before `daysInMonth` is asked about it, so that function gets a month
  // from 1 to 12.
  if (!iso || !parts || parts.month < 1 || parts.month > 12) return null
  // A day that its month lacks gives null: 2023-02-29 fails because that February has 28 days.
  // Cutting the text, instead of going through a `Date`, keeps a time zone from moving the day.
  return parts.day >= 1 && parts.day <= daysInMonth(parts.year, parts.month) ? iso.slice(0, 10) : null
}

export function dueState(iso: string | null | undefined, today: string, finished: boolean): DueState {
  const day = dueDay(iso)
  if (!day) return 'none'
  if (isLate(day, today, finished)) return 'overdue'
  // With today at 2024-05-10, an open task due that day is 'today', and a finished one is
  // 'planned', so it gets no warning look.
  return day === today && !finished ? 'today' : 'planned'
}

type XeluDueValueProps = { readonly iso: string; readonly state: DueState; readonly todayIso: string }

function XeluDueValue({ iso, state, todayIso }: XeluDueValueProps) {
  const isV9 = useTaskRowV9()
  const day = dueDay(iso)
  if (!day) return null
  // `CardDue` gets this as `closed`, so a planned day of an open task is drawn like that of a
  // finished one.
  const isPlain = state !== 'overdue' && state !== 'today'
  return (
    <span data-due-state={state} className="truncate">
      {isV9 ? (
        <span
          className={cx(
            !isPlain && 'font-semibold',
            state === 'overdue' && 'text-destructive',
            state === 'today' && 'text-warning',
          )}
        >
          {dayMonthLabel(day)}
          {state === 'overdue' && <span className="sr-only"> {DUE_COPY.overdue}</span>}
        </span>
      ) : (
        <CardDue day={day} closed={isPlain} today={todayIso} />
      )}
    </span>
  )
}

/** The due date of a row that shows it without a picker. */
export function XeluDueText({ iso, finished }: { readonly iso: string; readonly finished: boolean }) {
  const today = useToday()
  return <XeluDueValue iso={iso} state={dueState(iso, today, finished)} todayIso={today} />
}

type DueDateEditorProps = {
  readonly task: {
    readonly id: string
    readonly title: string
    readonly status: string
    readonly dueDate: string | null
  }
  /** Gets noon of the picked day, or null. */
  readonly onCommit: (iso: string | null) => void
  readonly statusColumns: readonly StatusColumn[]
}

export function DueDateEditor({ task, onCommit, statusColumns }: DueDateEditorProps) {
  const { id, title, status, dueDate } = task
  const today = useToday()
  const isV9 = useTaskRowV9()
  const isReadOnly = useRowReadOnly()
  const state = dueState(dueDate, today, isTerminalStatus(status, statusColumns))
  const empty = isV9 ? null : (
    <span aria-hidden className="text-muted">
      {DUE_COPY.none}
    </span>
  )
  // A text that names no day has the state 'none' and looks like a missing date, though the picker
  // still gets the raw text.
  const value = dueDate && state !== 'none' ? <XeluDueValue iso={dueDate} state={state} todayIso={today} /> : empty
  if (isReadOnly) return <ReadOnlyFace kind="due-date">{value}</ReadOnlyFace>
  return (
    <DatePicker
      anchored
      value={dueDate}
      onChange={onCommit}
      label={DUE_COPY.label}
      clearLabel={DUE_COPY.clear(title)}
      triggerTestId={`task-row-due-date-${id}`}
      triggerClassName="flex h-full min-h-7 w-full min-w-0 items-center rounded-control text-left text-secondary -outline-offset-2"
      triggerNameSuffix={state === 'overdue' ? DUE_COPY.overdue : undefined}
      // An empty cell is still something to press.
      renderValue={() => value ?? <span />}
    />
  )
}

/** From this day on a task isn't late yet. */
export const overdueCutoffDay = (viewerToday: string | null, pageToday: string) => viewerToday ?? pageToday
