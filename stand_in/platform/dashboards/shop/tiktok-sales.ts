/*
 * Works out advertising cost, sales, orders and return from the mobile visits of paid social
 * channels. tiktokDays gets the ledger days, tiktokVisits narrows one day's groups, and
 * tiktokFigures adds them up over the days it is given.
 */
import type { BoardRead } from '../board-source'
import { storesToRead } from './shop-figures'
import { type Days, type ShopDay, shopLedger } from './shop-ledger'
import { adSpendCents } from './shop-marketing'
import { type ShopVisits, visitsOf } from './shop-visits'

/** TikTok's part of the shop: the orders from advertisements in social networks that came from a telephone. */

export function tiktokDays(read: BoardRead, days: Days): readonly ShopDay[] {
  return shopLedger(read.state).days(days, storesToRead(read))
}

export function tiktokVisits(day: ShopDay): ShopVisits[] {
  return visitsOf(day).filter(({ channel, device }) => channel === 'Paid Social' && device === 'mobile')
}

export function tiktokFigures(days: readonly ShopDay[]) {
  const visits = days.flatMap(tiktokVisits)
  // Rounded for each day before adding, so the parts add up to the total: two days of 101 cents
  // cost 40 + 40 = 80, where rounding the sum would give 81.
  const costCents = days.reduce((sum, day) => sum + Math.round(adSpendCents(day) * 0.4), 0)
  const salesCents = visits.reduce((sum, { revenueCents }) => sum + revenueCents, 0)
  const orders = visits.reduce((sum, { purchases }) => sum + purchases, 0)
  // A ratio and not a percentage: sales of 300 on a cost of 150 give 2. Without cost there is no
  // ratio, hence null.
  return { costCents, salesCents, orders, roi: costCents > 0 ? salesCents / costCents : null }
}
