import { type KeyboardEvent, type RefObject, useState } from 'react'
import { flushSync } from 'react-dom'
import { cx } from '../../../renderer/shared/cx'
import { buildMonthMatrix, type MonthCell } from '../../../renderer/shared/dates/date-picking'
import {
  addDays,
  daysInMonth,
  formatYmd,
  type Month,
  monthLabel,
  shiftMonth,
} from '../../../renderer/shared/dates/day-text'
import { CalendarMonthAnatomy } from '../../kit/dates/calendar'
import { longDayLabel } from './chip-times'

const ARROW_DAYS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

type Props = {
  readonly pickedDay: string
  readonly today: string
  readonly gridRef: RefObject<HTMLDivElement | null>
  readonly onPick: (day: string) => void
}

/** A month whose days are one stop for Tab. The arrows move between them, and Enter or Space picks one. */
export function MentionDatePickerCalendar({ pickedDay, today, gridRef, onPick }: Props) {
  const [{ year, month }, setMonth] = useState(() => monthOf(pickedDay))
  const [focusedDay, setFocusedDay] = useState(pickedDay)

  function turnMonth(delta: number) {
    const next = shiftMonth(year, month, delta)
    const day = Math.min(Number(focusedDay.slice(-2)), daysInMonth(next.year, next.month))
    setMonth(next)
    setFocusedDay(formatYmd(next.year, next.month, day))
  }

  function moveFocus(event: KeyboardEvent) {
    const step = ARROW_DAYS[event.key]
    if (!step) return
    event.preventDefault()
    const day = addDays(focusedDay, step)
    flushSync(() => {
      setFocusedDay(day)
      setMonth(monthOf(day))
    })
    focusCurrentDay(gridRef.current)
  }

  function renderDay(cell: MonthCell) {
    const { ymd } = cell
    return (
      // biome-ignore lint/a11y/useSemanticElements: a cell that is pressed.
      <button
        type="button"
        role="gridcell"
        data-ymd={ymd}
        tabIndex={ymd === focusedDay ? 0 : -1}
        aria-label={longDayLabel(ymd)}
        aria-selected={ymd === pickedDay}
        aria-current={ymd === today ? 'date' : undefined}
        className={cx('h-9 pointer-coarse:h-11 rounded-control tabular-nums', dayClass(cell, pickedDay, today))}
        onKeyDown={moveFocus}
        onClick={() => {
          setFocusedDay(ymd)
          onPick(ymd)
        }}
      >
        {cell.day}
      </button>
    )
  }

  return (
    <CalendarMonthAnatomy
      heading={monthLabel(year, month)}
      gridLabel={monthLabel(year, month)}
      gridRef={gridRef}
      weeks={buildMonthMatrix(year, month)}
      renderDay={renderDay}
      onPrevious={() => turnMonth(-1)}
      onNext={() => turnMonth(1)}
    />
  )
}

export function focusCurrentDay(grid: HTMLElement | null): void {
  grid?.querySelector<HTMLElement>('[data-ymd][tabindex="0"]')?.focus()
}

function monthOf(ymd: string): Month {
  return { year: Number(ymd.slice(0, 4)), month: Number(ymd.slice(5, 7)) }
}

function dayClass({ ymd, inMonth }: MonthCell, pickedDay: string, today: string): string {
  if (ymd === pickedDay) return 'bg-dark text-on-dark'
  if (ymd === today) return 'font-semibold text-accent hover:bg-hover'
  return inMonth ? 'text-primary hover:bg-hover' : 'text-muted hover:bg-hover hover:text-secondary'
}
