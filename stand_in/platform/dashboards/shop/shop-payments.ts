/*
 * Answers the board's Stripe sources from the ledger's orders: charges, balance, payouts,
 * invoices, subscriptions and pacing. Each of them picks a range of days, reads its orders with
 * `paymentsIn` and, for most, adds them up with `sumsOf`. Only charges and invoices keep strictly
 * to the range of the board; the others look at weeks, months or a year around today. Nothing is
 * stored here, so figures agree because they share the same orders.
 */
import { addDays, daysInMonth, parseYmd } from '../../../../src/renderer/shared/dates/day-text'
import { a2uiBenchmarkWindow } from '../../../../src/web_parts/board/controls/days/benchmarks'
import { weekEndOf, weekStartOf } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import type { BoardRead } from '../board-source'
import { grouped, storesToRead } from './shop-figures'
import { type Days, type ShopOrder, shopLedger } from './shop-ledger'

/** What Stripe makes of the shop's orders: each is one payment, and every Monday pays the week before out. */

function paymentsIn(read: BoardRead, days: Days = read.days): readonly ShopOrder[] {
  // The board's store and client apply whatever range is passed, so figures outside the board's
  // days are still those of its stores.
  return shopLedger(read.state)
    .days(days, storesToRead(read))
    .flatMap((day) => day.orders)
}

function sumsOf(payments: readonly ShopOrder[]) {
  // Amounts are added in cents and divided last. `amount` stays gross, and only `collected` has
  // the refunds taken off.
  const amount = payments.reduce((sum, { amountCents }) => sum + amountCents, 0)
  const refunded = payments.reduce((sum, { refundedCents }) => sum + refundedCents, 0)
  return {
    amount: amount / 100,
    refunded: refunded / 100,
    collected: (amount - refunded) / 100,
    count: payments.length,
  }
}

export function chargesFor(read: BoardRead) {
  const payments = paymentsIn(read)
  // Besides "charge" and "status", any value groups by date, so an unknown one behaves like "day".
  const groupBy = read.params.group_by ?? 'day'
  const statusOf = ({ refundedCents }: ShopOrder) => (refundedCents > 0 ? 'refunded' : 'succeeded')
  const rows =
    groupBy === 'charge'
      ? payments.map((of) => ({ date: of.date, product: of.product.title, status: statusOf(of), ...sumsOf([of]) }))
      : [...grouped(payments, groupBy === 'status' ? statusOf : ({ date }) => date)].map(([key, of]) => {
          return { [groupBy === 'status' ? 'status' : 'date']: key, ...sumsOf(of) }
        })
  return { source: 'stripe.charges', currency: 'EUR', ...sumsOf(payments), rows }
}

export function balanceFor(read: BoardRead) {
  const today = shopLedger(read.state).today()
  // Payments of the last three days, today included, are pending, and earlier ones of this week
  // are available. On a Thursday that makes Monday available and Tuesday to Thursday pending. Up
  // to Wednesday this date falls before Monday: the available range is then empty and gives 0, and
  // pending starts on Monday so that last week isn't counted again.
  const settled = addDays(today, -3)
  const collected = (days: Days) => sumsOf(paymentsIn(read, days)).collected
  return {
    ...{ source: 'stripe.balance', currency: 'EUR' },
    available: collected({ start: weekStartOf(today), end: settled }),
    pending: collected({ start: settled < weekStartOf(today) ? weekStartOf(today) : addDays(settled, 1), end: today }),
  }
}

export function payoutsFor(read: BoardRead) {
  const today = shopLedger(read.state).today()
  const thisWeek = { start: weekStartOf(today), end: today }
  const arrival = addDays(weekEndOf(weekStartOf(today)), 1)
  const rows: { readonly arrival_date: string; readonly amount: number; readonly status: string }[] = []
  const isPaid = (monday: string) => monday <= read.days.end && monday <= today
  // Finds the first Monday on or after the start. Six days after a Monday is the Sunday of the
  // same week, which leads back to that Monday, while six days after a Tuesday is already the next
  // one.
  for (let monday = weekStartOf(addDays(read.days.start, 6)); isPaid(monday); monday = addDays(monday, 7)) {
    // A payout covers the seven days before its Monday, so the first one can include orders from
    // before the board's range.
    const week = { start: addDays(monday, -7), end: addDays(monday, -1) }
    rows.push({ arrival_date: monday, amount: sumsOf(paymentsIn(read, week)).collected, status: 'paid' })
  }
  // Amounts are turned back into whole cents before adding, since sums of euro fractions can
  // drift.
  const cents = rows.reduce((sum, { amount }) => sum + Math.round(amount * 100), 0)
  return {
    ...{ source: 'stripe.payouts', currency: 'EUR', paid: cents / 100, count: rows.length, rows },
    next_payout: sumsOf(paymentsIn(read, thisWeek)).collected,
    next: { arrival_date: arrival, currency: 'EUR' },
    next_payouts: [{ arrival_date: arrival }],
  }
}

/** Large orders are paid by invoice, within a month. */
export function invoicesFor(read: BoardRead) {
  // An invoice from exactly 30 days ago is still open, and one from 31 days ago is paid.
  const due = addDays(shopLedger(read.state).today(), -30)
  const invoices = paymentsIn(read)
    .filter(({ units }) => units >= 3)
    .map((of) => ({
      date: of.date,
      product: of.product.title,
      status: of.date < due ? 'paid' : 'open',
      total: of.amountCents / 100,
    }))
    .filter(({ status }) => typeof read.params.status !== 'string' || ['all', status].includes(read.params.status))
  const cents = invoices.reduce((sum, { total }) => sum + Math.round(total * 100), 0)
  return { source: 'stripe.invoices', currency: 'EUR', total: cents / 100, count: invoices.length, rows: invoices }
}

/** Whoever bought a measuring device in the last year has it calibrated for a monthly fee. */
export function subscriptionsFor(read: BoardRead) {
  const today = shopLedger(read.state).today()
  // The year runs back from today, whatever days the board asks for. Each order that wasn't
  // refunded counts as one subscription, even if it has several units.
  const buyers = paymentsIn(read, { start: addDays(today, -365), end: today }).filter(
    ({ product, refundedCents }) => product.category === 'Measuring' && refundedCents === 0,
  )
  const rows = [...grouped(buyers, ({ product }) => product.title)].map(([title, of]) => {
    return { plan: `Calibration: ${title}`, subscriptions: of.length, mrr: of.length * 9 }
  })
  return { source: 'stripe.subscriptions', currency: 'EUR', mrr: buyers.length * 9, count: buyers.length, rows }
}

/** This month against a forecast: a tenth more than the same month last year. */
export function pacingFor(read: BoardRead) {
  const today = shopLedger(read.state).today()
  const { year = 0, month = 1, day = 1 } = parseYmd(today) ?? {}
  // The range may run past today, because the ledger has no days to come: `collected` is the month
  // so far.
  const whole = { start: `${today.slice(0, 7)}-01`, end: `${today.slice(0, 7)}-${daysInMonth(year, month)}` }
  const collected = sumsOf(paymentsIn(read, whole)).collected
  const forecast = Math.round(
    sumsOf(paymentsIn(read, a2uiBenchmarkWindow(whole, { kind: 'last_year' }))).collected * 1.1,
  )
  // Today counts as a full day, so the share is never 0 and can be divided by. With 3000 collected
  // on day 10 of 30 and a forecast of 12000, the pace to date is 4000, the month is 1000 behind
  // it, and its end is expected at 9000, a gap of -3000.
  const elapsed = day / daysInMonth(year, month)
  const cents = (value: number) => Math.round(value * 100) / 100
  return {
    ...{ source: 'stripe.pacing', currency: 'EUR', collected, forecast },
    variance: cents(collected - forecast),
    variance_pct: forecast > 0 ? (collected / forecast) * 100 : null,
    pace_to_date: cents(forecast * elapsed),
    ahead_of_pace: cents(collected - forecast * elapsed),
    end_of_month_forecast: cents(collected / elapsed),
    gap_to_forecast: cents(collected / elapsed - forecast),
  }
}
