/*
 * Turns short descriptions of cards into a whole surface. `cardOf` makes a card that points at a
 * source by key, and `surfaceOf` puts the cards in one column and works out for each source
 * whether it can follow a date control. As a card's title is its id, titles must differ within a
 * page.
 */
import { type A2uiSourceLeaf, dataPointerOf } from '../../../src/web_parts/board/contract/surface-spec'
import { a2uiSourceDayZone, leafHonoursControlKind } from '../../../src/web_parts/board/data/registry/source-follows'
import { TIKTOK_SHOP_RANGE_TIMEZONE } from '../../../src/web_parts/board/data/tiktok/tiktok-shop-copy'
import { dateControlCardIssue } from '../../../src/web_parts/board/spec/capabilities/date-control-cards'
import type { A2uiComponent, A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'

/** Short forms of the cards that boards with many of them are made of. Each is named by its title. */

type More = Readonly<Record<string, unknown>>
type CardKind = 'MetricCard' | 'DataTable' | 'TrendChart' | 'BarChart' | 'PieChart' | 'FindingsList' | 'FunnelChart'

/**
 * Takes the kind first, so a board can keep one short function per kind. `more` is spread last and
 * can replace any field before it, even `id` or `data`. The cast means the compiler doesn't check
 * these fields.
 */
export const cardOf =
  (component: CardKind) =>
  (title: string, source: string, more: More = {}): A2uiComponent =>
    // `parseA2uiSpec` reads every board in a test.
    ({ id: title, component, title, data: { path: `/sources/${source}` }, ...more }) as unknown as A2uiComponent

/** A page of cards, one after another. Every source that can follow its dates does. */
export function surfaceOf(cards: readonly A2uiComponent[], sources: Readonly<Record<string, SourceOf>>): A2uiSurface {
  const entries = Object.entries(sources).map(([key, of]) => {
    // A bare name leaves `params` undefined, and the spread below then adds no such key to the
    // leaf.
    const [source, params] = typeof of === 'string' ? [of] : of
    const leaf: A2uiSourceLeaf = { source, ...(params && { params }) }
    // A source with a day zone of its own gets a separate control, since its days don't begin and
    // end with those of the other sources.
    const control = a2uiSourceDayZone(source) ? 'shopDates' : 'dates'
    // The source itself must honour a date range, and so must each card that reads it. One card
    // with an issue keeps the source off the control for all its cards, because they share one
    // answer. For a source that no card reads, the first test alone decides.
    const followsDates =
      leafHonoursControlKind(source, params, 'dateRange') &&
      cards
        .filter((card) => dataPointerOf(card) === `/sources/${key}`)
        .every(({ component }) => dateControlCardIssue(component, leaf, control, 'dateRange') === null)
    return [key, followsDates ? { ...leaf, dependsOnControls: [control] } : leaf] as const
  })
  // The second control is added when at least one source depends on it. `dates` is there in any
  // case.
  const usesShopDates = entries.some(([, { dependsOnControls }]) => dependsOnControls?.includes('shopDates'))
  return {
    components: [{ id: 'root', component: 'Column', children: cards.map(({ id }) => id) }, ...cards],
    dataModel: { sources: Object.fromEntries(entries) },
    controls: {
      dates: { kind: 'dateRange' },
      ...(usesShopDates && { shopDates: { kind: 'dateRange', timeZone: TIKTOK_SHOP_RANGE_TIMEZONE } }),
    },
  }
}

type SourceOf = string | readonly [source: string, params: More]
