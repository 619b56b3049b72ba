/*
 * Reports TikTok figures for the chosen days beside those of the previous period. Both ranges go
 * through tiktokDays and tiktokFigures, so the two sides are worked out alike.
 */
import { a2uiBenchmarkWindow } from '../../../../../src/web_parts/board/controls/days/benchmarks'
import { type BoardSource, bound } from '../../board-source'
import { tiktokDays, tiktokFigures } from '../../shop/tiktok-sales'

export const SOURCE: BoardSource = {
  id: 'tiktok_ads.gmv_max',
  read(read) {
    // The same window is sent out as previousRange and used to read the earlier days, which keeps
    // label and figures together.
    const previousRange = a2uiBenchmarkWindow(read.days, { kind: 'previous_period' })
    return bound({
      ...{
        source: 'tiktok_ads.gmv_max',
        state: 'ok',
        currency: 'EUR',
        timezone: 'UTC',
        range: read.days,
        previousRange,
      },
      current: tiktokFigures(tiktokDays(read, read.days)),
      previous: { state: 'ok', ...tiktokFigures(tiktokDays(read, previousRange)) },
      ...{ advertiserName: 'Tidewell panels', shopName: 'Tidewell' },
    })
  },
}
