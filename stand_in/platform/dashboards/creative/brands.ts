/*
 * Turns the shop ledger into the brands of the creative board. Stores are grouped by client, and
 * one helper sums their spend, revenue and purchases over any run of days, for the single weeks
 * and for the last 30 days alike. Sums are kept in euro cents and converted at the end.
 */
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import type { Brand } from '../../../../src/web_parts/board/cockpits/creative/sample/brand-weeks'
import { lastCompleteWeekStarts, weekEndOf } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import type { PlatformState } from '../../state'
import { agencyMonths } from '../agency-months'
import { grouped } from '../shop/shop-figures'
import { type Days, type ShopStore, sellsInOneCurrency, shopLedger } from '../shop/shop-ledger'
import { adSpendCents } from '../shop/shop-marketing'
import { visitsOf } from '../shop/shop-visits'

/** The creative board is in dollars, and the web shop in euros. */
export const DOLLARS_PER_EURO = 1.08
const KNOWN_WEEKS = 13

/**
 * The clients whose shops sell in one currency. What their advertisements cost and brought is what Meta's other cards
 * show of the same days.
 */
export function creativeBrands(state: PlatformState): Brand[] {
  const ledger = shopLedger(state)
  // The current week is left out, as its figures would look low until it ends. The latest complete
  // week comes last.
  const starts = lastCompleteWeekStarts(ledger.today(), KNOWN_WEEKS)
  const lastDay = weekEndOf(starts.at(-1) ?? ledger.today())
  const { accounts } = agencyMonths(state)

  // Spend covers the whole of each day, while revenue and purchases count visits from "Paid
  // Social" alone. Each total is converted once, so rounding doesn't pile up over the days.
  function sumsOf(days: Days, stores: readonly ShopStore[]) {
    const of = ledger.days(days, stores)
    const visits = of.flatMap(visitsOf).filter(({ channel }) => channel === 'Paid Social')
    return {
      spend: inDollars(of.reduce((sum, day) => sum + adSpendCents(day), 0)),
      revenue: inDollars(visits.reduce((sum, { revenueCents }) => sum + revenueCents, 0)),
      purchases: visits.reduce((sum, { purchases }) => sum + purchases, 0),
    }
  }

  // Stores are filtered before they are grouped, so a client without a fitting store isn't listed.
  // A client without an account gets a fee of 0. The 30 days include both ends, hence -29, and end
  // with the last complete week. Weeks without spend are dropped, which can leave the list empty.
  return [...grouped(ledger.stores.filter(sellsInOneCurrency), ({ client }) => client.id)].map(([clientId, stores]) => {
    const weeks = starts.map((start) => ({ start, ...sumsOf({ start, end: weekEndOf(start) }, stores) }))
    return {
      clientId,
      clientName: stores[0]?.client.name ?? '',
      monthlyFeeUsd: (accounts.find(({ client }) => client.id === clientId)?.feeCents ?? 0) / 100,
      spend30: sumsOf({ start: addDays(lastDay, -29), end: lastDay }, stores).spend,
      weeks: weeks.filter(({ spend }) => spend > 0),
    }
  })
}

/**
 * The result is in whole cents of a dollar: 1,000 euro cents give 1,080.
 */
function inDollars(euroCents: number): number {
  return Math.round(euroCents * DOLLARS_PER_EURO)
}
