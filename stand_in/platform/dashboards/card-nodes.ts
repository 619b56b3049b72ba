import type { A2uiComponent, A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'

/** Short forms of the cards that boards with many of them are made of. Each is named by its title. */

type More = Readonly<Record<string, unknown>>
type CardKind = 'MetricCard' | 'DataTable' | 'TrendChart' | 'BarChart' | 'PieChart' | 'FindingsList' | 'FunnelChart'

export const cardOf =
  (component: CardKind) =>
  (title: string, source: string, more: More = {}): A2uiComponent =>
    // `parseA2uiSpec` reads every board in a test.
    ({ id: title, component, title, data: { path: `/sources/${source}` }, ...more }) as unknown as A2uiComponent

/** A page of cards, one after another, whose sources follow its dates. */
export function surfaceOf(cards: readonly A2uiComponent[], sources: Readonly<Record<string, SourceOf>>): A2uiSurface {
  const follows = { dependsOnControls: ['dates'] }
  return {
    components: [{ id: 'root', component: 'Column', children: cards.map(({ id }) => id) }, ...cards],
    dataModel: {
      sources: Object.fromEntries(
        Object.entries(sources).map(([key, of]) => {
          const [source, params] = typeof of === 'string' ? [of] : of
          return [key, { source, ...(params && { params }), ...follows }]
        }),
      ),
    },
    controls: { dates: { kind: 'dateRange' } },
  }
}

type SourceOf = string | readonly [source: string, params: More]
