import type { DataViewKind } from '../../contract/chart-fallback'
import { sourceEntryOf } from '../../data/registry/source-registry'
import type { ShopifyPeriodComparison } from '../../series/shopify/shopify-periods'
import { A2UI_DATA_CAPABILITIES, type A2uiDataCapability, a2uiDataCapability } from '../capabilities/data-capabilities'
import { A2UI_CATALOG } from '../catalogue/catalogue'
import type { A2uiComponent, A2uiComponentName } from '../catalogue/component-schema'
import { a2uiCategoryAxis } from '../category-axis'
import { a2uiSplitOf } from '../split-of'
import type { A2uiVariantComponent, A2uiVariantOrigin } from './draw-plan'

/** Drawings that answer the same question of one payload, so that each can stand in for another. */
export type A2uiVariantFamily = {
  readonly id: 'category' | 'time'
  readonly members: readonly A2uiVariantComponent[]
  /** They draw several measures, which a card with one can't become. */
  readonly offeredOnlyToItself: readonly A2uiVariantComponent[]
  /** What is recommended when the card's own drawing is refused. */
  readonly fallback: A2uiVariantComponent
}

/** It can always show the rows, so it ends each family and belongs to none. */
export const RAW_ROWS_MEMBER = 'DataTable'

const VARIANT_COMPONENTS: readonly A2uiVariantComponent[] = [
  'TrendChart',
  'Sparkline',
  'AreaChart',
  'BarChart',
  'GroupedBarChart',
  'PieChart',
  'DonutChart',
  RAW_ROWS_MEMBER,
]
const CATEGORY_VIEW_KINDS: readonly (DataViewKind | undefined)[] = ['bar', 'pie', 'donut']
const TIME_VIEW_KINDS: readonly (DataViewKind | undefined)[] = ['trend', 'sparkline', 'area']

const A2UI_VARIANT_FAMILIES: readonly A2uiVariantFamily[] = [
  { id: 'category', fallback: 'BarChart', ...membersOf('category') },
  { id: 'time', fallback: 'TrendChart', ...membersOf('time') },
]

export function isVariantComponent(component: A2uiComponentName): component is A2uiVariantComponent {
  return VARIANT_COMPONENTS.some((name) => name === component)
}

function familyIdOfCapability({ component, series, viewKind }: A2uiDataCapability): A2uiVariantFamily['id'] | null {
  if (series === 'none' || A2UI_CATALOG[component].isStandalone) return null
  if (series === 'multi-measure' || CATEGORY_VIEW_KINDS.includes(viewKind)) return 'category'
  return TIME_VIEW_KINDS.includes(viewKind) ? 'time' : null
}

function membersOf(id: A2uiVariantFamily['id']): Pick<A2uiVariantFamily, 'members' | 'offeredOnlyToItself'> {
  const capabilities = A2UI_DATA_CAPABILITIES.filter((capability) => familyIdOfCapability(capability) === id)
  const namesOf = (found: typeof capabilities) => found.map(({ component }) => component).filter(isVariantComponent)
  return {
    members: [...namesOf(capabilities), RAW_ROWS_MEMBER],
    offeredOnlyToItself: namesOf(capabilities.filter(({ series }) => series === 'multi-measure')),
  }
}

export function a2uiVariantFamilyOf(component: A2uiComponentName): A2uiVariantFamily | null {
  const id = familyIdOfCapability(a2uiDataCapability(component))
  return A2UI_VARIANT_FAMILIES.find((family) => family.id === id) ?? null
}

export type NodeMeasures = {
  readonly measures: readonly string[]
  readonly groupBy?: string | undefined
  readonly compare?: ShopifyPeriodComparison | undefined
}

export function measuresOf(node: A2uiComponent): NodeMeasures {
  if (node.component === 'GroupedBarChart') {
    return { measures: node.measures, groupBy: node.groupBy, compare: node.compare }
  }
  return 'metric' in node && 'groupBy' in node && node.metric
    ? { measures: [node.metric], groupBy: node.groupBy }
    : { measures: [] }
}

/** What to remember of a card when somebody switches it to another drawing. */
export function a2uiVariantOriginOf(node: A2uiComponent): A2uiVariantOrigin | null {
  const { component } = node
  if (!isVariantComponent(component) || !a2uiVariantFamilyOf(component) || a2uiSplitOf(node)) return null
  const { measures, groupBy } = measuresOf(node)
  const [metric, ...others] = measures
  return metric && groupBy && others.length === 0 ? { component, metric, groupBy } : null
}

/** The earlier drawing of a card, while it can still go back to it. A chart that was edited since can't. */
export function a2uiRememberedWayBack(
  node: A2uiComponent,
  origin: A2uiVariantOrigin | undefined,
): A2uiVariantOrigin | null {
  if (!origin || !isVariantComponent(node.component) || a2uiSplitOf(node)) return null
  if (node.component === RAW_ROWS_MEMBER) return origin
  const { measures, groupBy } = measuresOf(node)
  const isUnchanged = measures.join() === origin.metric && groupBy === origin.groupBy
  return isUnchanged && a2uiVariantFamilyOf(node.component) === a2uiVariantFamilyOf(origin.component) ? origin : null
}

/** The column that a card's alternatives group by. */
export function categoryAxisFor(node: A2uiComponent, origin: A2uiVariantOrigin | null): string | undefined {
  const isByCategory = origin && a2uiVariantFamilyOf(origin.component)?.id === 'category'
  return a2uiCategoryAxis(node) ?? (isByCategory ? origin.groupBy : undefined)
}

/** Names the read that a drawing needs. Drawings with one name are drawn from the same read. */
export function bindVariantToken(
  component: A2uiVariantComponent,
  { measures, groupBy }: NodeMeasures,
  source: string,
): string {
  const { payloadIgnoresBlockShape, payloadIgnoresBlockMeasure, payloadIgnoresChartKind } = sourceEntryOf(source) ?? {}
  if (payloadIgnoresBlockShape) return 'payload'
  if (component === RAW_ROWS_MEMBER) return 'table'
  const isOverTime = a2uiVariantFamilyOf(component)?.id === 'time'
  const kind = payloadIgnoresChartKind ? 'chart' : isOverTime ? 'trend' : 'category'
  return payloadIgnoresBlockMeasure ? kind : `${kind}:${measures[0] ?? ''}:${groupBy ?? ''}`
}
