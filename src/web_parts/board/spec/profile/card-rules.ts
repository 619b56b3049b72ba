/*
 * Checks each card against the data entry it points to and returns an issue, with the path of the
 * field at fault, for everything the card can't show. Calculated figures are settled first,
 * because they have no source of their own for the later checks to read. For the others the source
 * must be known and accepted by the component before date controls and the card's options are
 * looked at. The checks work on the specification alone, so they can run before any data is read.
 */
import {
  type A2uiSourceLeaf,
  type A2uiSpecIssue,
  a2uiPointerKey,
  dataPointerOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../../contract/surface-spec'
import { A2UI_TILE_TREND_DERIVED_REASON } from '../../contract/tile-line-plan'
import { datasetFigureIssues } from '../../data/datasets/dataset-figure-issues'
import { datasetRowGroupsIssues } from '../../data/datasets/dataset-row-groups'
import { datasetRowsIssues } from '../../data/datasets/dataset-rows-filter'
import { leafHonoursControlKind } from '../../data/registry/source-follows'
import { isDataSourceId, notPlottableReason } from '../../data/registry/source-registry'
import { a2uiTrendCompareRefusal } from '../../data/sources/trend-compare'
import { FEEDS } from '../../data/totals/tile-feeds'
import { shopifyPeriodComparisonIssue } from '../../series/shopify/shopify-period-copy'
import { ga4TrendSwitchIssue } from '../../series/trends/trend-measure-switch'
import { dateControlCardIssue } from '../capabilities/date-control-cards'
import { A2UI_CATALOG, A2UI_DERIVED_BINDABLE } from '../catalogue/catalogue'
import type { A2uiComponent, A2uiComponentOf, A2uiSurface } from '../catalogue/component-schema'

/** What a card can't show of the entry that it names. */
export function a2uiCardIssues(spec: A2uiSurface): readonly A2uiSpecIssue[] {
  return spec.components.flatMap((node) => {
    const key = a2uiPointerKey(dataPointerOf(node) ?? '')
    const entry = ownEntry(spec.dataModel.sources, key)
    // A name without an entry gives no issue here.
    if (!entry) return []
    const at = (field: string, message: string) => ({ path: `components.${node.id}.${field}`, message })
    // Both outcomes return from here, since everything after this block needs `entry.source`,
    // which a calculated figure lacks.
    if (isA2uiDerivedDescriptor(entry)) {
      if (!A2UI_DERIVED_BINDABLE.includes(node.component)) {
        return [
          at('data', `"${key}" is a calculated figure, which only a ${A2UI_DERIVED_BINDABLE.join(' or ')} can show`),
        ]
      }
      // Being able to show the figure doesn't mean being able to draw its line, so the issue is
      // about the sparkline and leaves the data binding alone.
      const hasLine = node.component === 'MetricCard' && node.sparkline
      return hasLine ? [at('sparkline', sparklineRefusal(A2UI_TILE_TREND_DERIVED_REASON))] : []
    }
    // A card over a source that the app doesn't know says so itself.
    if (!isDataSourceId(entry.source)) return []
    const { allowedSources } = A2UI_CATALOG[node.component]
    // Ends the checks for this card, so that a wrong source isn't followed by complaints about
    // options that were judged against it. A component without a list accepts any known source.
    if (allowedSources && !allowedSources.includes(entry.source)) {
      return [at('data', `a ${node.component} reads only ${allowedSources.join(', ')}, got "${entry.source}"`)]
    }
    // These two groups are reported together. An option's path is joined with dots, so ["compare"]
    // on the card "sales" becomes components.sales.compare.
    return [
      ...dateControlIssues(spec, node, entry).map((message) => at('data', message)),
      ...optionIssues(node, entry).map(({ path, message }) => at(path.join('.'), message)),
    ]
  })
}

/** An entry that can't follow a control at all is refused by itself. */
function dateControlIssues({ controls }: A2uiSurface, { component }: A2uiComponent, leaf: A2uiSourceLeaf): string[] {
  return (leaf.dependsOnControls ?? []).flatMap((key) => {
    // A key that no control declares has no kind, so it counts as undated and is skipped.
    const kind = ownEntry(controls, key)?.kind
    const isDated = kind === 'weekRange' || kind === 'dateRange'
    if (!isDated || !leafHonoursControlKind(leaf.source, leaf.params, kind)) return []
    // A message becomes one item of the list, and no message adds nothing.
    return dateControlCardIssue(component, leaf, key, kind) ?? []
  })
}

type OptionIssue = { readonly path: readonly string[]; readonly message: string }

function optionIssues(node: A2uiComponent, { source, params }: A2uiSourceLeaf): readonly OptionIssue[] {
  // Not every component type has `rows`, so the field is tested for before it is read.
  const rows = 'rows' in node ? node.rows : undefined
  switch (node.component) {
    case 'MetricCard':
      // Figure, rows and sparkline are judged independently, so one metric card can return issues
      // from all three.
      return [
        ...datasetFigureIssues({ ...node, source }),
        ...datasetRowsIssues({ source, rows, sparkline: node.sparkline }),
        ...sparklineIssues(node, source, params),
      ]
    case 'DataTable':
      return [...datasetRowsIssues({ source, rows }), ...datasetRowGroupsIssues({ ...node, source })]
    case 'TrendChart':
    case 'AreaChart': {
      // Both charts over time can carry a comparison, while the measure switch below is looked at
      // for TrendChart only.
      const refusal = a2uiTrendCompareRefusal(node, source, params?.grain)
      const hasSwitch = node.component === 'TrendChart' && node.measureSwitch
      const switchIssue = hasSwitch ? ga4TrendSwitchIssue(source, params, node.metric) : null
      return [
        ...(refusal ? [{ path: ['compare'], message: refusal.issue }] : []),
        ...(switchIssue ? [{ path: ['measureSwitch'], message: switchIssue }] : []),
      ]
    }
    case 'GroupedBarChart': {
      // Parameter values are of unknown type. A grain that isn't text is treated as not given.
      const grain = typeof params?.grain === 'string' ? params.grain : undefined
      const refusal = node.compare && shopifyPeriodComparisonIssue(node.component, node.compare, source, grain)
      return refusal ? [{ path: ['compare'], message: refusal.issue }] : []
    }
    // Any other component is checked for its row filter alone.
    default:
      return datasetRowsIssues({ source, rows })
  }
}

function sparklineIssues(
  { sparkline, measure, column, aggregate }: A2uiComponentOf<'MetricCard'>,
  source: string,
  params: A2uiSourceLeaf['params'],
): OptionIssue[] {
  if (!sparkline) return []
  // Settings that the card doesn't have are left out instead of being set to undefined, so the
  // plan sees only what was given.
  const tile = {
    source,
    ...(measure !== undefined && { measure }),
    ...(params && { params }),
    ...(column !== undefined && { column }),
    ...(aggregate !== undefined && { aggregate }),
  }
  // The feed of the source decides whether a line can be drawn and supplies the reason if not. A
  // source without a feed is refused with the reason from the registry.
  const plan = ownEntry(FEEDS, source)?.plan(tile) ?? { ok: false, reason: notPlottableReason(source) }
  return plan.ok ? [] : [{ path: ['sparkline'], message: sparklineRefusal(plan.reason) }]
}

function sparklineRefusal(reason: string): string {
  return `"sparkline" can't be drawn here — ${reason}`
}
