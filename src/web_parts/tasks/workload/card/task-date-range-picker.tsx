/*
 * Shows a task's start and due day on a button, which opens a calendar for changing either. The
 * dates belong to the parent: each accepted pick goes out through onChange, and the new day shows
 * once it comes back in the props. The calendar itself remembers which of the two fields is being
 * picked, the month in view and the last refused pick. Every picked day is tested against the
 * other date before it is reported.
 */
import { CalendarDays } from 'lucide-react'
import { useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { cx } from '../../../../renderer/shared/cx'
import {
  buildMonthMatrix,
  type MonthCell,
  type QuickDateKind,
  resolveQuickDate,
  resolveRangePick,
} from '../../../../renderer/shared/dates/date-picking'
import {
  dateInputToIso,
  type Month,
  monthLabel,
  parseYmd,
  shiftMonth,
  toDateInputValue,
} from '../../../../renderer/shared/dates/day-text'
import { useToday } from '../../../../renderer/shared/dates/local-day'
import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { shortDay } from '../../../../renderer/shared/tasks/days'
import { PANEL_COPY } from '../../../../renderer/shared/tasks/panel-copy'
import { CalendarMonthAnatomy, CalendarQuickOptions } from '../../../kit/dates/calendar'
import { DateLabel, DateRangeLabel } from '../../../kit/dates/date-label'
import { Popover } from '../../../kit/overlays/anchored-popover'

const DATES_COPY = { setDates: 'Set dates', calendar: 'Calendar', done: 'Done' }
/**
 * The order is that of the two buttons. The names also serve as keys of `days` and PANEL_COPY, so
 * they must match there.
 */
const FIELDS = ['start', 'due'] as const
type DateField = (typeof FIELDS)[number]

type TaskDateRangePickerProps = {
  readonly startIso: string | null
  readonly dueIso: string | null
  /** Gets noon of the picked day, or null. The new day shows at once. */
  readonly onChange: (field: DateField, iso: string | null) => void
}

/** The dates of a task, and a calendar in which both are picked. A task is never due before it starts. */
export function TaskDateRangePicker({ startIso, dueIso, onChange }: TaskDateRangePickerProps) {
  // Anchors the popover, and takes the focus back after Done.
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="-mx-1.5 inline-flex min-h-7 items-center gap-1.5 rounded-control px-1.5 -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
      >
        <StripIcon icon={CalendarDays} size={14} className="shrink-0 text-secondary" />
        {startIso || dueIso ? (
          <DateRangeLabel startIso={startIso} endIso={dueIso} />
        ) : (
          <span className="text-muted">{DATES_COPY.setDates}</span>
        )}
      </button>
      <Popover
        anchorRef={triggerRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        align="start"
        ariaLabel={PANEL_COPY.datesLabel}
        className="w-85"
      >
        <DateRangeCalendar
          {...{ startIso, dueIso, onChange }}
          onDone={() => {
            setOpen(false)
            // The pressed Done button goes away with the popover, so the focus is put on the
            // trigger.
            triggerRef.current?.focus()
          }}
        />
      </Popover>
    </>
  )
}

type DateRangeCalendarProps = TaskDateRangePickerProps & { readonly onDone: () => void }

/**
 * Works on days as text, not on instants: the dates are converted once on the way in, and a pick
 * is converted back only when it is reported.
 */
function DateRangeCalendar({ startIso, dueIso, onChange, onDone }: DateRangeCalendarProps) {
  const today = useToday()
  const days = { start: toDateInputValue(startIso), due: toDateInputValue(dueIso) }
  // Begins with the due date, and comes back to it after each accepted pick.
  const [field, setField] = useState<DateField>('due')
  // Holds a pick only if it was refused; an accepted one sets it to null.
  const [lastPick, setLastPick] = useState<{ readonly field: DateField; readonly ymd: string } | null>(null)
  // Worked out only at mounting: the month of the due day, else of the start, else of today. Later
  // picks don't turn the page. January 1970 stands in if the text can't be parsed.
  const [{ year, month }, setMonth] = useState<Month>(
    () => parseYmd(days.due || days.start || today) ?? { year: 1970, month: 1 },
  )

  // Tests a pick against the dates in the current props, with null for an unset one. It changes
  // nothing, so it can run both at the click and at each render.
  const outcomeOf = (pick: NonNullable<typeof lastPick>) =>
    resolveRangePick({ ...pick, startYmd: days.start || null, dueYmd: days.due || null })
  // Tested again each time, since the dates may have changed.
  const refused = lastPick && outcomeOf(lastPick)

  // A refused day is kept for the message and goes no further: onChange isn't called and the field
  // stays, so another day can be tried at once. After an accepted start the field moves on to due,
  // so two clicks set the whole range.
  function pick(ymd: string) {
    const next = { field, ymd }
    const isRefused = outcomeOf(next).kind === 'refuse'
    setLastPick(isRefused ? next : null)
    if (isRefused) return
    onChange(field, dateInputToIso(ymd))
    setField('due')
  }
  function pickQuick(kind: QuickDateKind) {
    const ymd = resolveQuickDate(kind, today)
    // A quick choice that gives a day goes through the same test as a click in the calendar.
    if (ymd) return pick(ymd)
    // No day means that the field is cleared. An unset date has nothing to conflict with, so there
    // is no test, and the field stays chosen.
    setLastPick(null)
    onChange(field, null)
  }

  function renderDay({ ymd, day, inMonth }: MonthCell) {
    // Either end counts as picked, whichever field is being changed.
    const isPicked = ymd === days.start || ymd === days.due
    // Days written as year, month, day sort as text in the order of time. Both ends are left out:
    // from 2024-05-06 to 2024-05-09, only the 7th and 8th are in range. With one date unset there
    // is no range.
    const isInRange = days.start !== '' && days.due !== '' && ymd > days.start && ymd < days.due
    // Days of the neighbouring months are only paler; they can be picked like the others.
    const ink = inMonth ? 'text-primary' : 'text-muted hover:text-secondary'
    return (
      // biome-ignore lint/a11y/useSemanticElements: a cell that is pressed.
      <button
        type="button"
        role="gridcell"
        aria-label={mediumUtcDay(ymd) ?? ymd}
        aria-selected={isPicked}
        aria-current={ymd === today ? 'date' : undefined}
        onClick={() => pick(ymd)}
        className={cx(
          'h-9 rounded-control tabular-nums any-pointer-coarse:h-11',
          isPicked ? 'bg-dark text-on-dark' : cx(ink, isInRange ? 'bg-selected' : 'hover:bg-hover'),
          ymd === today && !isPicked && 'font-semibold text-accent!',
        )}
      >
        {day}
      </button>
    )
  }

  return (
    <div className="grid gap-2">
      <div className="grid grid-cols-2 gap-2">
        {FIELDS.map((name) => (
          <button
            key={name}
            type="button"
            aria-pressed={name === field}
            onClick={() => {
              setField(name)
              // A refusal belongs to the field it was tried for, so its message goes when a field
              // is chosen.
              setLastPick(null)
            }}
            className="flex min-h-8 items-center justify-between rounded-control border border-border px-2.5 hover:border-edge chosen:border-primary any-pointer-coarse:min-h-11"
          >
            <span className="text-secondary type-caption">{PANEL_COPY[name]}</span>{' '}
            <DateLabel iso={days[name]} format="short" />
          </button>
        ))}
      </div>
      <CalendarMonthAnatomy
        heading={monthLabel(year, month)}
        gridLabel={DATES_COPY.calendar}
        onPrevious={() => setMonth(shiftMonth(year, month, -1))}
        onNext={() => setMonth(shiftMonth(year, month, 1))}
        weeks={buildMonthMatrix(year, month)}
        renderDay={renderDay}
      />
      {/* Its room is kept, so that the days stay under the pointer. */}
      <div className="min-h-[1lh] type-caption">
        {refused?.kind === 'refuse' && (
          <p role="alert" className="text-destructive">
            {refused.reason === 'start-after-due'
              ? PANEL_COPY.startAfterDue(shortDay(refused.dueYmd))
              : PANEL_COPY.dueBeforeStart(shortDay(refused.startYmd))}
          </p>
        )}
      </div>
      <CalendarQuickOptions onSelect={pickQuick}>
        <Button variant="secondary" size="small" className="grow basis-1/4" onClick={onDone}>
          {DATES_COPY.done}
        </Button>
      </CalendarQuickOptions>
    </div>
  )
}
