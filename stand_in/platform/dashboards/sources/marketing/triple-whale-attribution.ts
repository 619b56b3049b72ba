/*
 * Reports revenue, spend and orders by channel for the last whole week beside the week before. The
 * days of the read play no part: both weeks are counted back from the ledger's today. The model
 * decides only how much email revenue moves to Organic Search, so spend and orders are the same
 * under each model.
 */
import { addDays } from '../../../../../src/renderer/shared/dates/day-text'
import { TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS } from '../../../../../src/web_parts/board/contract/control-values'
import { weekEndOf, weekStartOf } from '../../../../../src/web_parts/board/series/weeks/iso-weeks'
import { type BoardSource, bound, controlOf } from '../../board-source'
import { grouped, storesToRead } from '../../shop/shop-figures'
import { type Days, type ShopDay, shopLedger } from '../../shop/shop-ledger'
import { adSpendCents } from '../../shop/shop-marketing'
import { type ShopVisits, visitsOf } from '../../shop/shop-visits'

const MODEL_LABELS = { last_click: 'Last click', first_click: 'First click', linear: 'Linear' } as const
/** How much of what an email sold goes to the search that first led there. */
const MOVED_TO_SEARCH = { last_click: 0, first_click: 0.5, linear: 0.25 } as const

/** The last whole week by channel, beside the week before. */
export const SOURCE: BoardSource = {
  id: 'triple_whale.attribution',
  read(read) {
    const ledger = shopLedger(read.state)
    // A model picked in the board's control goes before the one in the params, and an id that is
    // not in the list becomes last_click.
    const asked = controlOf(read.controls, 'attributionModel')?.model ?? read.params.model
    const model = TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS.find((id) => id === asked) ?? 'last_click'
    // Going back seven days from the start of the current week leaves the unfinished week out. If
    // today is Wednesday the 17th and weeks start on Monday, the week runs from the 8th to the
    // 14th and the prior one from the 1st to the 7th.
    const start = addDays(weekStartOf(ledger.today()), -7)
    const week = { start, end: weekEndOf(start) }
    const priorWeek = { start: addDays(start, -7), end: addDays(start, -1) }
    const daysOf = (days: Days) => ledger.days(days, storesToRead(read))
    const now = revenueByChannel(daysOf(week), MOVED_TO_SEARCH[model])
    const before = revenueByChannel(daysOf(priorWeek), MOVED_TO_SEARCH[model])
    const spend = daysOf(week).reduce((sum, day) => sum + adSpendCents(day), 0)
    const orders = grouped(daysOf(week).flatMap(visitsOf), (visits) => visits.channel)
    // The rows follow this week's channels, so a channel seen only in the week before gets no row.
    const rows = [...now].map(([channel, cents]) => {
      // Paid Social carries the whole ad spend. The other channels cost 0 and get a null roas,
      // which avoids a division by zero.
      const cost = channel === 'Paid Social' ? spend : 0
      // A channel that is new this week counts as 0 before, and its change is then null. A rise
      // from 10000 to 12000 cents gives 20.
      const last = before.get(channel) ?? 0
      return {
        ...{
          channel,
          channel_id: channel.toLowerCase().replaceAll(' ', '_'),
          spend: cost / 100,
          this_week: cents / 100,
        },
        roas: cost > 0 ? cents / cost : null,
        orders: ordersIn(orders.get(channel) ?? []),
        last_week: last / 100,
        revenue_wow_pct: last > 0 ? (cents / last - 1) * 100 : null,
      }
    })
    const revenue = [...now.values()].reduce((sum, cents) => sum + cents, 0)
    return bound({
      ...{ source: 'triple_whale.attribution', model, model_label: MODEL_LABELS[model], currency: 'EUR' },
      ...{ week, prior_week: priorWeek, rows },
      totals: {
        spend: spend / 100,
        this_week: revenue / 100,
        roas: spend > 0 ? revenue / spend : null,
        orders: ordersIn([...orders.values()].flat()),
      },
    })
  },
}

function ordersIn(visits: readonly ShopVisits[]): number {
  return visits.reduce((sum, { purchases }) => sum + purchases, 0)
}

/** In cents. The channels add up to the same revenue under every model. */
function revenueByChannel(days: readonly ShopDay[], movedToSearch: number): Map<string, number> {
  const revenue = new Map<string, number>()
  const add = (channel: string, cents: number) => revenue.set(channel, (revenue.get(channel) ?? 0) + cents)
  for (const { channel, revenueCents } of days.flatMap(visitsOf)) {
    // The moved part is rounded once and then subtracted, so both parts are whole cents and still
    // add up. Of 999 cents at 0.25, 250 move and 749 stay.
    const moved = channel === 'Email' ? Math.round(revenueCents * movedToSearch) : 0
    add(channel, revenueCents - moved)
    // Without this check, last_click would add an Organic Search entry of 0 even when no visit
    // came from there.
    if (moved > 0) add('Organic Search', moved)
  }
  return revenue
}
