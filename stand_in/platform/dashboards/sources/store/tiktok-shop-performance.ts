/*
 * Reports TikTok sales as totals, by day, by channel and by content type, all from the same
 * visits. The visitor's country stands for the channel and the landing page for the content type,
 * so the two lists are separate splits of the same money and must not be added together. The
 * insights cover the seven days before today, whichever days were chosen.
 */
import { addDays } from '../../../../../src/renderer/shared/dates/day-text'
import { type BoardSource, bound } from '../../board-source'
import { byPeriod } from '../../shop/shop-figures'
import { type ShopDay, shopLedger } from '../../shop/shop-ledger'
import { tiktokDays, tiktokVisits } from '../../shop/tiktok-sales'

/**
 * No page appears twice, so a visit counts for one content type at most. A visit to a page outside
 * these lists is still part of the totals.
 */
const CONTENT = [
  { id: 'video', label: 'Video', pages: ['/', '/guides/quiet-classrooms'] },
  { id: 'product_card', label: 'Product card', pages: ['/panels', '/measuring-kits'] },
  { id: 'live', label: 'LIVE', pages: ['/sale'] },
] as const
/** Whose video, card or stream it was. */
const CHANNELS = [
  { id: 'creator', label: 'Creator', countries: ['Germany', 'Norway'] },
  { id: 'seller', label: 'Seller', countries: ['Netherlands', 'Spain'] },
  { id: 'shop_tab', label: 'Shop tab', countries: ['United Kingdom', 'Singapore'] },
] as const

export const SOURCE: BoardSource = {
  id: 'tiktok_shop.performance',
  read(read) {
    const days = tiktokDays(read, read.days)
    const visits = days.flatMap(tiktokVisits)
    const sales = (of: typeof visits) => of.reduce((sum, { revenueCents }) => sum + revenueCents, 0) / 100
    const gmv = (of: typeof visits) => sales(of).toFixed(2)
    // The dates come from all the days and not from the filtered visits, so each trend has the
    // same points and a date without sales shows 0.
    const trendOf = (of: typeof visits) =>
      byPeriod(days).map(([date]) => ({ date, value: sales(of.filter((visit) => visit.date === date)) }))
    // Ends yesterday: if today is the 15th, it runs from the 8th to the 14th.
    const week = {
      start: addDays(shopLedger(read.state).today(), -7),
      end: addDays(shopLedger(read.state).today(), -1),
    }
    return bound({
      ...{ source: 'tiktok_shop.performance', state: 'ok', currency: 'EUR', provisional: false },
      totals: totalsOf(days),
      daily: byPeriod(days).map(([date, of]) => ({ date, gmv: totalsOf(of).gmv, orders: totalsOf(of).orders })),
      channels: CHANNELS.map(({ id, label, countries }) => {
        // A visit from a country that no channel lists counts in the totals but in none of the
        // channels.
        const of = visits.filter(({ country }) => countries.some((name) => name === country))
        const isLive = ({ landingPage }: (typeof visits)[number]) => landingPage === '/sale'
        // Whatever did not land on '/sale' counts as video here, product pages included, so the
        // two parts cover the whole channel.
        const parts = [
          { id: 'video', label: 'Video', gmv: gmv(of.filter((visit) => !isLive(visit))) },
          { id: 'live', label: 'LIVE', gmv: gmv(of.filter(isLive)) },
        ]
        return { id, label, gmv: gmv(of), trend: trendOf(of), ...(id !== 'shop_tab' && { parts }) }
      }),
      contentTypes: CONTENT.map(({ id, label, pages }) => {
        const of = visits.filter(({ landingPage }) => pages.some((page) => page === landingPage))
        return { id, label, gmv: gmv(of), trend: trendOf(of) }
      }),
      insights: { state: 'ok', range: week, currency: 'EUR', provisional: true, ...totalsOf(tiktokDays(read, week)) },
    })
  },
}

/** Every order is a buyer's own, and some are for two pieces. */
function totalsOf(days: readonly ShopDay[]) {
  // The sums are made in cents, and gmv leaves as a text with two decimals while the counts stay
  // numbers. Items are rounded up: 3 orders give ceil(4.2) = 5.
  const visits = days.flatMap(tiktokVisits)
  const orders = visits.reduce((sum, { purchases }) => sum + purchases, 0)
  const cents = visits.reduce((sum, { revenueCents }) => sum + revenueCents, 0)
  return { gmv: (cents / 100).toFixed(2), orders, itemsSold: Math.ceil(orders * 1.4), customers: orders }
}
