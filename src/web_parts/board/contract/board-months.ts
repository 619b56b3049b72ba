import { formatYmd, shiftMonth } from '../../../renderer/shared/dates/day-text'

/** Steps between months that are written "2026-03". Such texts sort by time. A text that is no month comes back as it is. */

const MONTH_SHAPE = /^(\d{4})-(0[1-9]|1[0-2])$/

export function isMonth(text: string): boolean {
  return MONTH_SHAPE.test(text)
}

export function previousMonthOf(month: string): string {
  return monthsLater(month, -1)
}

export function nextMonthOf(month: string): string {
  return monthsLater(month, 1)
}

export function sameMonthLastYearOf(month: string): string {
  return monthsLater(month, -12)
}

/** With both ends. Nothing when the first is after the last. */
export function monthsFromTo(from: string, to: string): string[] {
  const months: string[] = []
  for (let month = from; isMonth(month) && month <= to; month = nextMonthOf(month)) months.push(month)
  return months
}

/** The calendar quarter before the one that holds a month. */
export function previousQuarterOf(month: string): { readonly label: string; readonly months: readonly string[] } {
  const monthsIntoQuarter = (Number(month.slice(5, 7)) - 1) % 3
  const first = monthsLater(month, -3 - monthsIntoQuarter)
  return {
    label: `Q${Math.ceil(Number(first.slice(5, 7)) / 3)} ${first.slice(0, 4)}`,
    months: [first, monthsLater(first, 1), monthsLater(first, 2)],
  }
}

function monthsLater(month: string, delta: number): string {
  const [, year, number] = MONTH_SHAPE.exec(month) ?? []
  if (!year || !number) return month
  const moved = shiftMonth(Number(year), Number(number), delta)
  return formatYmd(moved.year, moved.month, 1).slice(0, 7)
}
