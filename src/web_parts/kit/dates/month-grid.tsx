/*
 * Adds keyboard focus to the shared month layout. Only the button of `focusedDay` has a `tabIndex`
 * of 0, and `focusCurrentDay` finds it by that attribute. The month shown must therefore contain
 * the focused day, or Tab could not reach the grid's days. A pick is only reported, as the caller
 * holds `pickedDay`.
 */
import { type KeyboardEvent, type RefObject, useLayoutEffect, useRef, useState } from 'react'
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
import { CalendarMonthAnatomy } from './calendar'

const ARROW_DAYS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

type MonthGridProps = {
  readonly pickedDay: string | null
  readonly today: string
  readonly gridRef: RefObject<HTMLDivElement | null>
  readonly onPick: (day: string) => void
  readonly labelOf: (day: string) => string
  /** The height of a day. */
  readonly dayClassName: string
  /** Turning the month puts the focus on its day, not only the arrow keys. */
  readonly focusFollowsMonth?: boolean
}

/** A month whose days are one stop for Tab. The arrows move between them, and Enter or Space picks one. */
export function MonthGrid(props: MonthGridProps) {
  const { pickedDay, today, gridRef, onPick, labelOf, dayClassName, focusFollowsMonth = false } = props
  // Read on mount only: a later change of `pickedDay` marks another day but doesn't move the Tab
  // stop.
  const [focusedDay, setFocusedDay] = useState(pickedDay ?? today)
  const [{ year, month }, setMonth] = useState(() => monthOf(focusedDay))

  const shown = `${year}-${month}`
  // Starts with the month shown, so the effect takes no focus on mount.
  const focusedFor = useRef(shown)
  useLayoutEffect(() => {
    if (focusedFor.current === shown) return
    focusedFor.current = shown
    if (focusFollowsMonth) focusCurrentDay(gridRef.current)
  }, [shown, focusFollowsMonth, gridRef])

  function turnMonth(delta: number) {
    const next = shiftMonth(year, month, delta)
    // From 31 January the next month gives 28 or 29 February, and the one after keeps that day
    // rather than going back to 31.
    const day = Math.min(Number(focusedDay.slice(-2)), daysInMonth(next.year, next.month))
    setMonth(next)
    setFocusedDay(formatYmd(next.year, next.month, day))
  }

  function onKeyDown(event: KeyboardEvent, day: string) {
    const isPick = event.key === 'Enter' || event.key === ' '
    const step = ARROW_DAYS[event.key]
    if (event.defaultPrevented || (!isPick && !step)) return
    // Otherwise Enter would also click the button and pick twice, and the arrows would scroll the
    // page.
    event.preventDefault()
    if (step) moveFocus(addDays(focusedDay, step))
    // A key that is still down from opening the calendar picks nothing.
    else if (!event.repeat) pick(day)
  }

  function moveFocus(day: string) {
    // The new day has to be in the DOM before it can take the focus. Down from 30 April leads to 7
    // May, which April's rows may lack.
    flushSync(() => {
      setFocusedDay(day)
      setMonth(monthOf(day))
    })
    focusCurrentDay(gridRef.current)
  }

  function pick(day: string) {
    // Makes a clicked day the Tab stop. The month doesn't turn, even for a day of a neighbouring
    // one.
    setFocusedDay(day)
    onPick(day)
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
        aria-label={labelOf(ymd)}
        aria-selected={ymd === pickedDay}
        aria-current={ymd === today ? 'date' : undefined}
        className={cx('rounded-control tabular-nums', dayClassName, dayClass(cell, pickedDay, today))}
        onKeyDown={(event) => onKeyDown(event, ymd)}
        onClick={() => pick(ymd)}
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

/**
 * Relies on the attributes that `renderDay` sets, and does nothing without a grid.
 */
export function focusCurrentDay(grid: HTMLElement | null): void {
  grid?.querySelector<HTMLElement>('[data-ymd][tabindex="0"]')?.focus()
}

/**
 * Cuts the text instead of parsing a date, so no time zone can shift the day: "2026-04-17" gives
 * 2026 and 4.
 */
function monthOf(ymd: string): Month {
  return { year: Number(ymd.slice(0, 4)), month: Number(ymd.slice(5, 7)) }
}

/**
 * The first match wins, so a picked today looks picked.
 */
function dayClass({ ymd, inMonth }: MonthCell, pickedDay: string | null, today: string): string {
  if (ymd === pickedDay) return 'bg-dark font-semibold text-on-dark'
  if (ymd === today) return 'font-semibold text-accent hover:bg-hover'
  return inMonth ? 'text-primary hover:bg-hover' : 'text-muted hover:bg-hover hover:text-secondary'
}
