/*
 * Builds the daily revenue payload for two days, today and the first of the month, each with a
 * section for payments and one for open invoices. An order's units decide where it belongs: small
 * ones are payments of their day, large ones are invoices that stay open for a while. Sections get
 * lists of orders joined with their store and turn them into lines through `line`, which also
 * converts cents to euros. Refunds drive the chip, since they are the difference between the two
 * sides.
 */
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import type {
  DailyRevenueChip,
  DailyRevenueLine,
  DailyRevenuePayload,
  DailyRevenueSection,
} from '../../../../src/web_parts/board/leadership/daily-revenue/daily-revenue-payload'
import type { PlatformState } from '../../state'
import { grouped } from './shop-figures'
import { type Days, type ShopOrder, type ShopStore, sellsInOneCurrency, shopLedger } from './shop-ledger'

/**
 * The shop's payments beside the daily report that Daniel keeps by hand. He writes down what was paid, and forgets what
 * was paid back.
 */

const CURRENCY = 'EUR'
/** Large orders are paid by invoice, within a month. */
const INVOICED_UNITS = 3
const INVOICE_DAYS = 30

/**
 * An order doesn't know its store, so the two are joined here for grouping and labels.
 */
type Payment = ShopOrder & { readonly store: ShopStore }

export function dailyRevenue(state: PlatformState): DailyRevenuePayload {
  const ledger = shopLedger(state)
  const today = ledger.today()
  const stores = ledger.stores.filter(sellsInOneCurrency)
  const ordersIn = (days: Days): Payment[] =>
    ledger.days(days, stores).flatMap(({ store, orders }) => orders.map((order) => ({ ...order, store })))
  // The opposite of the test in `collect`, so no order is both a payment and an invoice. Both
  // tests have to use the same limit.
  const paymentsIn = (days: Days) => ordersIn(days).filter(({ units }) => units < INVOICED_UNITS)
  const monthStart = `${today.slice(0, 7)}-01`
  const collect = (day: string) => {
    // An invoice counts as open on its own day and for 30 days after: on 2026-03-31 the oldest one
    // still listed is from 2026-03-01. Anything earlier is taken as paid.
    const orders = ordersIn({ start: addDays(day, -INVOICE_DAYS), end: day })
    const invoices = orders.filter(({ units }) => units >= INVOICED_UNITS)
    return invoicesSection(invoices, day)
  }
  return {
    sheetId: 'tidewell-daily-report',
    view: {
      month: today.slice(0, 7),
      readAt: new Date(state.now()).toISOString(),
      today: [stripeSection(paymentsIn({ start: today, end: today }), paymentsIn(dayBefore(today))), collect(today)],
      startOfMonth: [
        stripeSection(paymentsIn({ start: monthStart, end: monthStart }), paymentsIn(dayBefore(monthStart))),
        collect(monthStart),
      ],
      note: 'The variance is against the day before. The store that ships abroad isn’t part of the report.',
    },
  }
}

function dayBefore(day: string): Days {
  return { start: addDays(day, -1), end: addDays(day, -1) }
}

/**
 * `before` holds the payments of the previous day and serves only the variance and the choice of
 * stores. A store that took 120 euros then and nothing now gets a line with 0 and a variance of
 * -120.
 */
function stripeSection(payments: readonly Payment[], before: readonly Payment[]): DailyRevenueSection {
  // A store that sold nothing on the day still has a variance. Without its line, the column wouldn't add up.
  const stores = [...new Set([...payments, ...before].map(({ store }) => store.label))]
  // These feed both the chip and the second table, which has one line per refunded order with a
  // negative amount, so its total equals the chip's `offBy`.
  const refunds = payments.filter(({ refundedCents }) => refundedCents > 0)
  const ofStore = (label: string, of: readonly Payment[]) => of.filter(({ store }) => store.label === label)
  const counts = (of: readonly Payment[]) => [{ text: String(of.length) }]
  return {
    ...{ id: 'stripe', title: 'Payments', chip: chipOf(refunds) },
    tables: [
      {
        ...{ id: 'payments', title: 'By store', lineHeader: 'Store', columns: ['Payments'] },
        lines: stores.map((name) => {
          // Stores are matched by label, the same value that the list of names was made from.
          const of = ofStore(name, payments)
          const refunded = of.filter(({ refundedCents }) => refundedCents > 0).length
          return line(name, collectedCents(of), {
            ...{ cells: counts(of), before: collectedCents(ofStore(name, before)) },
            note: refunded > 0 ? `${refunded} paid back` : null,
          })
        }),
        empty: 'Nobody has paid on this day.',
        total: line('Total', collectedCents(payments), { cells: counts(payments), before: collectedCents(before) }),
      },
      {
        ...{ id: 'refunds', title: 'Paid back', lineHeader: 'Order', columns: [] },
        lines: refunds.map(({ product, store, refundedCents }) =>
          line(product.title, -refundedCents, { sub: store.label }),
        ),
        empty: 'Nothing was paid back on this day.',
        total: line('Total', -refundedCents(refunds)),
      },
    ],
  }
}

/** The report has the day's payments without the refunds. */
function chipOf(refunds: readonly Payment[]): DailyRevenueChip {
  // Without this, a day with no refunds would be reported as off by zero.
  if (refunds.length === 0) return { state: 'matches', offBy: null, currency: CURRENCY }
  // Only stores with a refund are listed, and their differences add up to `offBy`. One order of
  // 12900 cents paid back gives -129.
  const differences = [...grouped(refunds, ({ store }) => store.label)].map(([name, of]) => {
    return { name, difference: -refundedCents(of) / 100, currency: CURRENCY }
  })
  return { state: 'off', offBy: -refundedCents(refunds) / 100, currency: CURRENCY, differences }
}

/** What is open at the end of a day. */
function invoicesSection(open: readonly Payment[], day: string): DailyRevenueSection {
  // Age of the oldest invoice. Both dates are read as midnight UTC, so the division gives whole
  // days. The list must not be empty, as `Math.max` would return -Infinity; groups have at least
  // one order, and the total leaves this cell null instead.
  const daysOpen = (of: readonly Payment[]) =>
    String(Math.max(...of.map(({ date }) => Math.round((Date.parse(day) - Date.parse(date)) / 86_400_000))))
  return {
    ...{ id: 'still_to_collect', title: 'Still to collect' },
    chip: { state: 'not_in_sheet', offBy: null, currency: CURRENCY },
    tables: [
      {
        ...{ id: 'invoices', title: null, lineHeader: 'Store', columns: ['Invoices', 'Oldest, in days'] },
        lines: [...grouped(open, ({ store }) => store.label)].map(([name, of]) => {
          return line(name, collectedCents(of), { cells: [{ text: String(of.length) }, { text: daysOpen(of) }] })
        }),
        empty: 'Every invoice is paid.',
        total: line('Total', collectedCents(open), { cells: [{ text: String(open.length) }, null] }),
      },
    ],
  }
}

type More = Partial<Pick<DailyRevenueLine, 'sub' | 'cells' | 'note'>> & { readonly before?: number }

function line(
  name: string,
  cents: number,
  { before, sub = null, cells = [], note = null }: More = {},
): DailyRevenueLine {
  // Compares with undefined, not with a falsy value, because a previous day of 0 cents is a real
  // figure: 5000 cents after 0 is a variance of 50. Lines that pass no `before` get null.
  const variance = before === undefined ? null : (cents - before) / 100
  return { ...{ name, sub, cells, variance, note }, amount: cents / 100, currency: CURRENCY }
}

/** Without what was paid back. */
function collectedCents(payments: readonly Payment[]): number {
  return payments.reduce((sum, payment) => sum + payment.amountCents, 0) - refundedCents(payments)
}

/**
 * Returns a positive number. Callers put the minus in front where a refund is shown as a loss.
 */
function refundedCents(payments: readonly Payment[]): number {
  return payments.reduce((sum, payment) => sum + payment.refundedCents, 0)
}
