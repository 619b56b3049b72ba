/*
 * Checks that the store and client figures on each page of a board agree with one another. The
 * pages are read from a started platform, and their bound data then goes through the same
 * functions that the board's own blocks use for cards, lines and totals. Sales of stores are
 * compared first, then e-mail revenue of clients, each as card against line and as sum against
 * total.
 */
import { expect, test } from 'vitest'
import { klaviyoClientCards } from '../../../src/web_parts/board/blocks/clients/client-card-plan'
import { webShopifyStoreCards } from '../../../src/web_parts/board/blocks/stores/store-card-plan'
import { resolveA2uiBoundSource } from '../../../src/web_parts/board/contract/bound-answer'
import { extractKlaviyoRevenueTotals } from '../../../src/web_parts/board/data/klaviyo/klaviyo-revenue'
import { extractShopifyOrders } from '../../../src/web_parts/board/data/shopify/shopify-orders'
import { normalizeLineMeasureSeries } from '../../../src/web_parts/board/series/lines/line-series'
import type { TrendSeries } from '../../../src/web_parts/board/series/trends/trend-series'
import { readDesktopBoardDraw } from '../../../src/web_parts/board/surface/read-board-draw'
import { PEOPLE } from '../company/people'
import { startPlatform } from '../start-platform'
import { BOARD } from './boards/stores-and-clients'

/**
 * Gaps count as 0, so a line with missing days can still be added up.
 */
const sum = (values: readonly (number | null | undefined)[]) =>
  values.reduce<number>((all, value) => all + (value ?? 0), 0)
/**
 * A card without a trend adds 0 to a sum of cards.
 */
const sumOfLine = (trend: TrendSeries | null | undefined) => sum(trend?.points.map(({ value }) => value) ?? [])

/** What the lines of a chart add up to, by name. */
function linesOf(source: string, data: unknown, measure: string): Readonly<Record<string, number>> {
  const lines = normalizeLineMeasureSeries(source, data, [measure], 'day', 100)
  // Throwing here names the measure that gave no lines, where an empty record would only show up
  // later as figures that don't match.
  if (lines?.kind !== 'series') throw new Error(`No lines of ${measure}`)
  return Object.fromEntries(
    lines.series.map(({ measure: name, slices }) => [name, sum(slices.map(({ value }) => value))]),
  )
}

test('a store or client has one figure on its card, in its line and in the total, whatever the view', async () => {
  const platform = await startPlatform({ plain: true })
  const caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' } as const
  for (const { read } of BOARD.pages) {
    const page = readDesktopBoardDraw((await read(platform, caller)).draw)?.page
    if (page?.format !== 'a2ui') throw new Error('The page can’t be read')
    // Gives null for a key that isn't bound or whose source failed. The checks below then throw,
    // or compare with -1, so absent data doesn't pass as a match.
    const dataOf = (key: string) => {
      const entry = resolveA2uiBoundSource(page.bound, key)
      return entry?.ok ? entry.data : null
    }
    const revenue = extractShopifyOrders(dataOf('orders'))?.totals.grossRevenue
    const stores = linesOf('shopify.orders', dataOf('orders'), 'revenue')
    const storeCards = webShopifyStoreCards('shopify.orders', dataOf('stores'))
    if (storeCards.kind !== 'cards') throw new Error('No store cards')
    // Exactly two stores have to lack sales on every page. This keeps the loop below honest, as it
    // skips cards without a trend.
    expect(storeCards.cards.map(({ salesMissing }) => salesMissing).filter(Boolean)).toHaveLength(2)
    // Cards and lines are matched by the store's label. A label without a line is compared with
    // -1, and a difference below half a cent passes.
    for (const { label, trend } of storeCards.cards)
      if (trend) expect(sumOfLine(trend)).toBeCloseTo(stores[label] ?? -1, 2)
    // Cards without a trend add 0, so the remaining ones must make up the whole revenue. A store
    // that is in the total but has lost its trend would fail here.
    expect(sum(storeCards.cards.map(({ trend }) => sumOfLine(trend)))).toBeCloseTo(revenue ?? -1, 2)
    expect(stores.Total).toBeCloseTo(revenue ?? -1, 2)

    const emails = extractKlaviyoRevenueTotals(dataOf('emails'))?.klaviyoRevenue
    const clients = linesOf('klaviyo.revenue', dataOf('emails'), 'klaviyo_revenue')
    const clientCards = klaviyoClientCards('klaviyo.revenue', dataOf('emails'))
    if (clientCards.kind !== 'cards') throw new Error('No client cards')
    // Collects the clients offered by the page's view controls; other kinds of control add
    // nothing.
    const inView = Object.values(page.bound.controls ?? {}).flatMap((it) => (it.kind === 'view' && it.clients) || [])
    // Each card's client must be one that the view offers. The reverse isn't required: the view
    // may offer clients without a card.
    expect(inView.map(({ id }) => id)).toEqual(expect.arrayContaining(clientCards.cards.map(({ id }) => id)))
    for (const { name, trend } of clientCards.cards)
      if (trend) expect(sumOfLine(trend)).toBeCloseTo(clients[name] ?? -1, 2)
    expect(sum(clientCards.cards.map(({ trend }) => sumOfLine(trend)))).toBeCloseTo(emails ?? -1, 2)
  }
  await platform.stop()
})
