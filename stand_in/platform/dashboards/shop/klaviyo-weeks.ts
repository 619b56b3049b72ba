/*
 * Sums up email results week by week, with last year's rows beside them if `lastYearOf` returns
 * any. The asked range is first turned into whole weeks, and those, not the asked days, set what
 * is read and which bounds are reported. Both years go through `weekSums`, so their figures are
 * worked out alike.
 */
import type { KlaviyoWeekSums } from '../../../../src/web_parts/board/series/trends/weekly-report'
import type { BoardRead } from '../board-source'
import { lastYearOf, wholeWeeksOf } from '../earlier-periods'
import { byPeriod, storesToRead } from './shop-figures'
import { type Days, type ShopDay, shopLedger } from './shop-ledger'
import { emailSumsOf } from './shop-marketing'

/** The weekly form of "klaviyo.revenue", for an entry whose `grain` is "week". */
export function klaviyoWeeks(read: BoardRead) {
  const ledger = shopLedger(read.state)
  const { days, record } = wholeWeeksOf(read.days, ledger.today())
  const stores = storesToRead(read)
  const daysOf = (range: Days) => ledger.days(range, stores)
  const weeks = byPeriod(daysOf(days), 'week').map(([period, of]) => ({ period, sums: weekSums(of) }))
  const periods = weeks.map(({ period }) => period)
  // The callback leaves the choice of ranges to `lastYearOf` but keeps the stores and the sums the
  // same. Without a result, the payload has no `compare`.
  const lastYear = lastYearOf(read, 'week', periods, (range) => weekSums(daysOf(range)))
  return {
    source: 'klaviyo.revenue',
    grain: 'week',
    today: ledger.today(),
    since: days.start,
    until: days.end,
    currency: 'EUR',
    weeks,
    notes: Object.values(record).flatMap(({ notes }) => notes),
    ...(lastYear && {
      compare: {
        ...{ ok: true, since: lastYear.since, until: lastYear.until },
        weeks: lastYear.rows.map(({ values, ...row }) => ({ ...row, sums: values })),
      },
    }),
  }
}

function weekSums(days: readonly ShopDay[]): KlaviyoWeekSums {
  const sums = days.map(emailSumsOf)
  // Revenue is added up in cents and divided once at the end, which keeps rounding errors of
  // fractions out of the sum.
  const sum = (key: keyof (typeof sums)[number]) => sums.reduce((all, day) => all + day[key], 0)
  return {
    revenue: sum('revenueCents') / 100,
    delivered: sum('delivered'),
    opened: sum('opened'),
    clicked: sum('clicked'),
    ordered: sum('ordered'),
  }
}
