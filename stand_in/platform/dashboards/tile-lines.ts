/*
 * Works out the small line for a figure card by repeating the card's read with a split by time.
 * The tile's feed plans the read, `read` fetches the answer, and the result becomes a series of
 * points. Null means that the card has no line, and several checks come before the read so that no
 * request is made in vain.
 */
import type { A2uiBound } from '../../../src/web_parts/board/contract/bound-answer'
import type { A2uiNode } from '../../../src/web_parts/board/contract/surface-spec'
import { FEEDS, type FeedTile } from '../../../src/web_parts/board/data/totals/tile-feeds'
import { normalizeTrendSeries } from '../../../src/web_parts/board/series/trends/normalize-trend-series'
import { fillDayGrid } from '../../../src/web_parts/board/series/trends/trend-prior-period'
import type { Days } from './shop/shop-ledger'

type Line = NonNullable<A2uiBound['sparklines']>[string]
type Read = (params: Readonly<Record<string, unknown>>) => Promise<unknown>

/** More than any board reads. */
const MOST_DAYS = 800

/** The small line under a figure card, which the server reads day by day. */
export async function tileLineOf(
  node: A2uiNode,
  tile: FeedTile,
  { start, end }: Days,
  read: Read,
): Promise<Line | null> {
  if (node.component !== 'MetricCard' || !('sparkline' in node && node.sparkline)) return null
  const plan = FEEDS[tile.source]?.plan(tile)
  // A trend adds the values of a day up.
  if (!plan?.ok || (plan.read.aggregate ?? 'total') !== 'total') return null
  const { metric, groupBy, missingIsZero } = plan.read
  // Google Analytics takes the split as a `date` dimension, the others as a grain. Either one
  // replaces a parameter of the same name in the tile.
  const byDay = tile.source === 'ga4.report' ? { dimensions: ['date'] } : { grain: groupBy }
  const series = normalizeTrendSeries(tile.source, await read({ ...tile.params, ...byDay }), metric)
  if (!series) return null
  // Days are filled in only where the plan says that a missing one means zero. Otherwise, or if
  // the grid can't be filled, the points stay as they were read.
  const everyDay = missingIsZero && fillDayGrid(series.points, { startDate: start, endDate: end }, MOST_DAYS)
  return { series: { ...series, points: everyDay || [...series.points], notes: undefined }, grain: groupBy }
}
