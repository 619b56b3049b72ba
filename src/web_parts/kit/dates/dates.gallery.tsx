/*
 * Shows the calendar parts and the date labels side by side, with fixed dates so that they look
 * the same on any day. `DayPicker` joins the month layout to the quick dates. It holds the picked
 * day and the month shown apart: the arrows turn the month and leave the pick alone, while a pick
 * goes through `pick`, which sets both.
 */
import { useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { buildMonthMatrix, type MonthCell, resolveQuickDate } from '../../../renderer/shared/dates/date-picking'
import { type Month, monthLabel, parseYmd, shiftMonth } from '../../../renderer/shared/dates/day-text'
import { mediumUtcDay } from '../../../renderer/shared/dates/utc-day'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { CalendarMonthAnatomy, CalendarQuickOptions } from './calendar'
import { DateLabel, DateRangeLabel } from './date-label'

const TODAY = '2026-04-14'
/**
 * Without a zone this is read as local time, and so are the times below, so the distances between
 * them don't depend on where the gallery runs.
 */
const NOW = new Date(`${TODAY}T15:00:00`)
/**
 * From 30 seconds to twelve days before `NOW`. Each string is also a React key, so none may occur
 * twice.
 */
const RECENT_TIMES = [
  `${TODAY}T14:59:30`,
  `${TODAY}T14:48:00`,
  `${TODAY}T12:00:00`,
  '2026-04-13T18:00',
  '2026-04-02T09:00',
]

export const TITLE = 'Calendar and date labels'

export function Section() {
  return (
    <div className="flex flex-wrap gap-12">
      <Specimen title="A month with quick dates">
        <DayPicker />
      </Specimen>
      <div className="grid content-start gap-8 [&_section>div]:gap-6">
        <Specimen title="As written, short, medium, empty">
          <DateLabel iso="2026-03-05T23:30:00Z" />
          <DateLabel iso="2026-03-05T23:30:00Z" format="short" />
          <DateLabel iso="2026-03-05T23:30:00Z" format="medium" />
          <DateLabel iso={null} />
        </Specimen>
        <Specimen title="Relative">
          {RECENT_TIMES.map((iso) => (
            <DateLabel key={iso} iso={iso} format="relative" now={NOW} />
          ))}
        </Specimen>
        <Specimen title="Ranges: both ends, one, none">
          <DateRangeLabel startIso="2026-03-03" endIso="2026-03-09" />
          <DateRangeLabel startIso={null} endIso="2026-03-09" />
          <DateRangeLabel startIso={null} endIso={null} />
        </Specimen>
      </div>
    </div>
  )
}

function DayPicker() {
  const [picked, setPicked] = useState<string | null>('2026-04-17')
  // Months count from 1, so 4 is April, the month of the day picked above.
  const [{ year, month }, setMonth] = useState<Month>({ year: 2026, month: 4 })

  function pick(ymd: string | null) {
    setPicked(ymd)
    // Picking a day of a neighbouring month turns to that month: 1 May stands in April's last row
    // and leads to May. Without a day the month stays as it is.
    setMonth(parseYmd(ymd ?? '') ?? { year, month })
  }

  function renderDay({ ymd, day, inMonth }: MonthCell) {
    // Days outside the month are only paler and can still be picked.
    const restingInk = inMonth ? 'text-primary' : 'text-muted hover:text-secondary'
    // Today's accent wins over the paler ink, and the look of a picked day replaces both.
    const ink = ymd === TODAY ? 'font-semibold text-accent' : restingInk
    return (
      // biome-ignore lint/a11y/useSemanticElements: a cell that is pressed.
      <button
        type="button"
        role="gridcell"
        aria-label={mediumUtcDay(ymd) ?? ymd}
        aria-selected={ymd === picked}
        onClick={() => pick(ymd)}
        className={cx(
          'h-11 rounded-control tabular-nums',
          ymd === picked ? 'bg-dark text-on-dark' : `${ink} hover:bg-hover`,
        )}
      >
        {day}
      </button>
    )
  }

  // The quick dates below count from `TODAY`, not from the clock.
  return (
    <div className="grid w-88 gap-2 rounded-menu border border-border bg-elevated p-2">
      <CalendarMonthAnatomy
        heading={monthLabel(year, month)}
        gridLabel={monthLabel(year, month)}
        onPrevious={() => setMonth(shiftMonth(year, month, -1))}
        onNext={() => setMonth(shiftMonth(year, month, 1))}
        weeks={buildMonthMatrix(year, month)}
        renderDay={renderDay}
      />
      <CalendarQuickOptions onSelect={(kind) => pick(resolveQuickDate(kind, TODAY))} />
    </div>
  )
}
