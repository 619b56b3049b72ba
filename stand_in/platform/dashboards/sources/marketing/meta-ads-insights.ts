/*
 * Derives advertising rows from the shop ledger: the spend of a date comes from adSpendCents, the
 * clicks from the sessions of its Paid Social visits, and the impressions from the clicks.
 */
import { type BoardSource, bound } from '../../board-source'
import { byPeriod, storesToRead } from '../../shop/shop-figures'
import { shopLedger } from '../../shop/shop-ledger'
import { adSpendCents } from '../../shop/shop-marketing'
import { visitsOf } from '../../shop/shop-visits'

/** One row for each day with an advertisement. Meta writes its figures as texts. */
export const SOURCE: BoardSource = {
  id: 'meta.ads_insights',
  read(read) {
    const days = shopLedger(read.state).days(read.days, storesToRead(read))
    const data = byPeriod(days).flatMap(([date, of]) => {
      const spend = of.reduce((sum, day) => sum + adSpendCents(day), 0)
      const visits = of.flatMap(visitsOf).filter(({ channel }) => channel === 'Paid Social')
      const clicks = visits.reduce((sum, { sessions }) => sum + sessions, 0)
      // A date without paid sessions gets no row, even if it had spend; flatMap drops the empty
      // array.
      if (clicks === 0) return []
      // With 10 clicks and 1250 cents this gives '10', '830' and '12.50'.
      const figures = { clicks: String(clicks), impressions: String(clicks * 83), spend: (spend / 100).toFixed(2) }
      return [{ account_currency: 'EUR', ...figures, date_start: date, date_stop: date }]
    })
    return bound({ source: 'meta.ads_insights', since: read.days.start, until: read.days.end, data })
  },
}
