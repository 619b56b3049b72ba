/*
 * Works out which drawings a card's data allows, which it rules out and why, and which one to
 * recommend. The card's family gives the candidates, each candidate is tested against the source,
 * its parameters and, when there is any, the data, and those without a refusal become options. A
 * card that was switched from another drawing takes its family, measure and grouping from that
 * origin, because a table by itself has none of them. Refusals are plain sentences or null, and
 * null means that the drawing is allowed.
 */
import { chartFallbackCause, groupedChartFallbackCause, TREND_SIBLING_WORDING } from '../../contract/chart-fallback'
import { TREND_CHART_MAX_POINTS } from '../../contract/trend-point-caps'
import { pieRefusalReason } from '../../series/categories/category-cuts'
import {
  categoryAxisRefusalReason,
  chartMarkFor,
  normalizeCategorySeries,
} from '../../series/categories/category-outcome'
import { normalizeGroupedBarSeries } from '../../series/measures/grouped-bar-series'
import { normalizeTrendSeries, trendRefusalReason } from '../../series/trends/normalize-trend-series'
import { a2uiDataCapability, a2uiFeedAdmits } from '../capabilities/data-capabilities'
import type { A2uiComponent } from '../catalogue/component-schema'
import { a2uiDataViewKind } from '../data-view-kinds'
import { TILE_LINK_CHARTS } from '../profile/tile-links'
import { a2uiSplitOf } from '../split-of'
import type { A2uiVariantComponent, A2uiVariantOption, A2uiVariantOrigin } from './draw-plan'
import {
  type A2uiVariantFamily,
  a2uiRememberedWayBack,
  a2uiVariantFamilyOf,
  bindVariantToken,
  categoryAxisFor,
  isVariantComponent,
  measuresOf,
  type NodeMeasures,
  RAW_ROWS_MEMBER,
} from './variant-families'

/** The drawings that a card's data allows. */
export type A2uiVariantOffer = {
  readonly nodeId: string
  /** The recommended one first. */
  readonly options: readonly A2uiVariantOption[]
  /**
   * Holds just the candidates that were tested. A member that `candidatesFor` leaves out is in
   * neither list.
   */
  readonly refusals: readonly { readonly component: A2uiVariantComponent; readonly reason: string }[]
  /** Why the data can't be drawn as the card is now. */
  readonly currentRefusal: string | null
  /** The data was there to test against. */
  readonly dataEvaluated: boolean
}

export type VariantInput = {
  readonly node: A2uiComponent
  readonly source: string
  /**
   * Read for the source's preconditions as well as for building the series.
   */
  readonly params: Readonly<Record<string, unknown>> | undefined
  /** Nothing before the data is there. */
  readonly data: unknown
  readonly wide: boolean
  /** What the card was before somebody chose another drawing. */
  readonly origin: A2uiVariantOrigin | undefined
  /** A figure's tick box shows the card. */
  readonly linked: boolean
}

/**
 * Judges the candidates first and only then picks the recommendation, since that depends on which
 * of them passed. The card itself isn't changed.
 */
export function honestVariantsFor(input: VariantInput): A2uiVariantOffer {
  const { node, source, wide, linked } = input
  const dataEvaluated = hasData(input)
  const origin = a2uiRememberedWayBack(node, input.origin)
  const family = a2uiVariantFamilyOf(node.component) ?? (origin && a2uiVariantFamilyOf(origin.component))
  const current = node.component
  // A card without alternatives gets an empty offer with no refusal, so a caller that looks at
  // `currentRefusal` leaves it as it is. This covers a table without an origin, a split card and a
  // component outside the families.
  if (!family || !isVariantComponent(current) || a2uiSplitOf(node)) {
    return { nodeId: node.id, options: [], refusals: [], currentRefusal: null, dataEvaluated }
  }

  const measures = origin ? { measures: [origin.metric], groupBy: origin.groupBy } : measuresOf(node)
  const axis = categoryAxisFor(node, origin)
  const judged = candidatesFor(family, current, linked).map((component) => {
    return { component, reason: refusalFor(component, input, measures, axis) }
  })
  const honest = judged.filter(({ reason }) => reason === null).map(({ component }) => component)
  const refusals = judged.flatMap(({ component, reason }) => (reason === null ? [] : [{ component, reason }]))
  // The card's own drawing wins while it is allowed, then the family's fallback, then the rows.
  // For a pie over the values -3 and 5, the pie is refused and BarChart is recommended. If none of
  // the three passed, the first allowed candidate is taken below.
  const recommended = [current, family.fallback, RAW_ROWS_MEMBER].find((name) => honest.some((each) => each === name))
  // An option needs another read exactly when its token differs from that of the current drawing.
  const currentToken = bindVariantToken(current, measures, source)
  const options = honest.map((component) => ({
    component,
    recommended: component === (recommended ?? honest[0]),
    current: component === current,
    rebinds: bindVariantToken(component, measures, source) !== currentToken,
    surfaceNote: surfaceNoteFor(component, wide),
    oneWayNote: oneWayNoteFor(component, node),
  }))
  // The sort is stable, so the recommended option moves to the front and the others keep the order
  // of the family.
  return {
    nodeId: node.id,
    options: options.toSorted((a, b) => Number(b.recommended) - Number(a.recommended)),
    refusals,
    currentRefusal: refusals.find(({ component }) => component === current)?.reason ?? null,
    dataEvaluated,
  }
}

function hasData({ data }: VariantInput): boolean {
  return data !== undefined && data !== null
}

/** A chart that a figure's tick box shows stays a chart over time: anything else would break that link. */
function candidatesFor(
  { members, offeredOnlyToItself }: A2uiVariantFamily,
  current: A2uiVariantComponent,
  linked: boolean,
): readonly A2uiVariantComponent[] {
  // The current drawing stays a candidate whatever the other conditions say. Without it, its
  // refusal would never be found and `currentRefusal` would stay null.
  return members.filter((member) => {
    if (member === current) return true
    return !offeredOnlyToItself.includes(member) && (!linked || TILE_LINK_CHARTS.includes(member))
  })
}

/** Why a card's data can't be drawn in this way. */
function refusalFor(
  candidate: A2uiVariantComponent,
  input: VariantInput,
  { measures, compare }: NodeMeasures,
  axis: string | undefined,
): string | null {
  const { source, params, data } = input
  const capability = a2uiDataCapability(candidate)
  // Only the preconditions for this source count. Missing parameters compare as undefined, so they
  // don't meet a condition that requires a value.
  const isUnmet = capability.preconditions.some(
    (condition) => condition.source === source && params?.[condition.param] !== condition.requiredValue,
  )
  // Needs no data, so an unsuitable source is refused even before anything has been read.
  if (!a2uiFeedAdmits(capability, source) || isUnmet) return fallbackSentenceFor(candidate)
  // Rows need no series. Without data the other drawings pass too, and `dataEvaluated` tells the
  // caller that this was not a test of the values.
  if (candidate === RAW_ROWS_MEMBER || !hasData(input)) return null
  if (candidate === 'GroupedBarChart') {
    const series = normalizeGroupedBarSeries(source, data, measures, axis, compare)
    // No series gives the general sentence, while a result that carries a reason gives its own.
    if (!series) return groupedChartFallbackCause()
    return 'reason' in series ? series.reason : null
  }
  // The drawings below show one measure, so a grouped chart's alternatives are judged by its
  // first.
  const [metric] = measures
  const kind = a2uiDataViewKind(candidate)
  if (kind === 'bar' || kind === 'pie' || kind === 'donut') {
    const series = normalizeCategorySeries(source, data, metric, axis, params)
    // A series is enough for a bar, but a pie or donut must also pass `pieRefusalReason`. That is
    // why negative values can leave the bar allowed and both round charts refused.
    if (series) return kind === 'bar' ? null : pieRefusalReason(series)
    // The reason about this card's column comes first, and the general sentence for the kind of
    // chart is used when there is none.
    return categoryAxisRefusalReason(source, data, axis, metric, chartMarkFor(kind)) ?? chartFallbackCause(kind)
  }
  // The candidates left are those over time: trend chart, sparkline and filled line chart.
  if (normalizeTrendSeries(source, data, metric, { params })) return null
  return trendRefusalReason({ source, data, params }, metric, 'bars') ?? fallbackSentenceFor(candidate)
}

function fallbackSentenceFor(component: A2uiVariantComponent): string {
  const kind = a2uiDataViewKind(component)
  if (kind === 'trend') return chartFallbackCause(kind, TREND_SIBLING_WORDING)
  // The kinds "metric" and "table", and a component without a kind, share the sentence of the
  // grouped chart.
  return kind && kind !== 'metric' && kind !== 'table' ? chartFallbackCause(kind) : groupedChartFallbackCause()
}

/** How a drawing differs on a narrow surface, as a chat message. */
function surfaceNoteFor(component: A2uiVariantComponent, wide: boolean): string | null {
  const isCut = !wide && (component === 'TrendChart' || component === 'AreaChart')
  return isCut ? `Shows the latest ${TREND_CHART_MAX_POINTS} points here.` : null
}

/**
 * `a2uiVariantOriginOf` remembers a card only when it has a single measure, so a grouped chart
 * with two can't be restored after a switch. With one measure there is no note.
 */
function oneWayNoteFor(component: A2uiVariantComponent, node: A2uiComponent): string | null {
  const losesMeasures = node.component === 'GroupedBarChart' && component !== node.component && node.measures.length > 1
  return losesMeasures ? 'You can’t switch back, since it shows fewer figures.' : null
}
