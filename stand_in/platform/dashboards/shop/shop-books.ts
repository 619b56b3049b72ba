/*
 * Works out income, expenses and net from the ledger's days, as monthly series, plain totals or a
 * nested report. Two tables hold one function per line, and the sums of all three forms come from
 * running those functions over a set of days, so a line added to a table changes them all. Amounts
 * stay in cents until the output, and refunds count as negative income.
 */
import { daysInMonth, parseYmd } from '../../../../src/renderer/shared/dates/day-text'
import type { BoardRead } from '../board-source'
import { byPeriod, storesToRead } from './shop-figures'
import { type Days, type ShopDay, shopLedger } from './shop-ledger'
import { adSpendCents } from './shop-marketing'

/** What QuickBooks makes of the shop's orders: a profit and loss. */

const MATERIALS_SHARE = 0.52
const SHIPPING_CENTS = 690

const INCOME: Readonly<Record<string, (days: readonly ShopDay[]) => number>> = {
  Sales: (days) => sumOf(days, ({ orders }) => orders.reduce((sum, { amountCents }) => sum + amountCents, 0)),
  Refunds: (days) => -sumOf(days, ({ orders }) => orders.reduce((sum, { refundedCents }) => sum + refundedCents, 0)),
}
const EXPENSES: typeof INCOME = {
  // Materials follow gross sales, so a refund doesn't lower them: a panel sold for 12900 cents
  // costs 6708, even if it was paid back. Rounding happens once per set of days, so the months can
  // differ by a few cents from the same days taken together.
  Materials: (days) => Math.round((INCOME.Sales?.(days) ?? 0) * MATERIALS_SHARE),
  // Counted by order, whatever its units: three units in one order cost 690 cents, not 2070.
  Shipping: (days) => sumOf(days, ({ orders }) => orders.length * SHIPPING_CENTS),
  Advertising: (days) => sumOf(days, adSpendCents),
}

/** For charts: whole months, up to today. */
export function booksByMonth(read: BoardRead) {
  const months = byPeriod(daysIn(read, monthsAround(read.days)), 'month')
  const total = (lines: typeof INCOME) => months.map(([, days]) => totalOf(lines, days) / 100)
  const [income, expenses] = [total(INCOME), total(EXPENSES)]
  return {
    months: months.map(([month]) => month),
    currency: 'EUR',
    series: {
      income,
      expenses,
      net: months.map(([, days]) => (totalOf(INCOME, days) - totalOf(EXPENSES, days)) / 100),
    },
    lines: Object.entries({ ...INCOME, ...EXPENSES }).map(([label, of]) => {
      return { label, figures: months.map(([, days]) => of(days) / 100) }
    }),
  }
}

/** For cards: the sums of exactly the days that are asked for. */
export function booksTotals(read: BoardRead) {
  const days = daysIn(read, read.days)
  const [income, expenses] = [totalOf(INCOME, days), totalOf(EXPENSES, days)]
  return { income: income / 100, expenses: expenses / 100, net: (income - expenses) / 100 }
}

/** The same days, as QuickBooks writes its reports. */
export function booksReport(read: BoardRead) {
  const days = daysIn(read, read.days)
  const cells = (label: string, cents: number) => ({ ColData: [{ value: label }, { value: (cents / 100).toFixed(2) }] })
  const section = (label: string, lines: typeof INCOME) => ({
    Header: { ColData: [{ value: label }, { value: '' }] },
    Rows: { Row: Object.entries(lines).map(([name, of]) => cells(name, of(days))) },
    Summary: cells(`Total ${label}`, totalOf(lines, days)),
  })
  // Net has only a summary and no rows, unlike the two sections before it.
  const net = { Summary: cells('Net Income', totalOf(INCOME, days) - totalOf(EXPENSES, days)) }
  return {
    Columns: { Column: [{ ColTitle: '' }, { ColTitle: 'Total' }] },
    Rows: { Row: [section('Income', INCOME), section('Expenses', EXPENSES), net] },
  }
}

function daysIn(read: BoardRead, days: Days): ShopDay[] {
  return shopLedger(read.state).days(days, storesToRead(read))
}

/**
 * Widens a range to full calendar months: 2026-03-10 to 2026-04-05 becomes 2026-03-01 to
 * 2026-04-30. The end may lie after today, because the ledger itself stops there.
 */
function monthsAround({ start, end }: Days): Days {
  const { year = 0, month = 1 } = parseYmd(end) ?? {}
  return { start: `${start.slice(0, 7)}-01`, end: `${end.slice(0, 7)}-${daysInMonth(year, month)}` }
}

function totalOf(lines: typeof INCOME, days: readonly ShopDay[]): number {
  return Object.values(lines).reduce((sum, of) => sum + of(days), 0)
}

function sumOf(days: readonly ShopDay[], cents: (day: ShopDay) => number): number {
  return days.reduce((sum, day) => sum + cents(day), 0)
}
