/*
 * Decides whether a card can follow a week-range or date-range control, and words the refusal when
 * it can't. The accounting books are the special case: a chart that asks for them by whole months
 * is refused for both controls. Its message names the components that could show the same figures,
 * a list worked out once at load from the catalogue and the data capabilities. For other cards
 * only a date range is questioned further, by asking whether the source honours it.
 */
import type { A2uiSourceLeaf } from '../../contract/surface-spec'
import { quickbooksReportAsksForMonths } from '../../data/quickbooks-months'
import {
  A2UI_QUICKBOOKS_WEEK_RANGE_REPORT,
  type DateRangeReadKind,
  honoursDateRange,
} from '../../data/registry/source-follows'
import { A2UI_CATALOG, A2UI_COMPONENT_NAMES } from '../catalogue/catalogue'
import type { A2uiComponentName } from '../catalogue/component-schema'
import { a2uiDataCapability, a2uiFeedAdmits } from './data-capabilities'

/** Which cards can follow the dates of a board. */

type DateControlKind = 'weekRange' | 'dateRange'

const BOOKS = 'quickbooks.report'

/** Whether a card charts the accounting books month by month. */
function a2uiChartsBooksInWholeMonths(
  component: A2uiComponentName,
  source: string,
  params: A2uiSourceLeaf['params'],
): boolean {
  const { bindKind } = A2UI_CATALOG[component]
  // A component without a `bindKind` requests no data, so it charts no books. The test also
  // narrows the type for the call after it.
  return bindKind !== null && source === BOOKS && quickbooksReportAsksForMonths(params?.report, bindKind)
}

/** The cards that read the books for any dates. */
const A2UI_WEEK_RANGE_BOOKS_FOLLOWERS = A2UI_COMPONENT_NAMES.filter((component) => {
  const { bindKind, allowedSources } = A2UI_CATALOG[component]
  const canDrawBooks = bindKind !== null && (!allowedSources || allowedSources.includes(BOOKS))
  const isByMonth = a2uiChartsBooksInWholeMonths(component, BOOKS, { report: A2UI_QUICKBOOKS_WEEK_RANGE_REPORT })
  // The catalogue's list isn't enough by itself: a component can shut the books out in its own
  // declaration, as DeltaBadge does, and only the resolved feed shows that.
  return canDrawBooks && !isByMonth && a2uiFeedAdmits(a2uiDataCapability(component), BOOKS)
})

/**
 * Joined into the middle of a sentence, in the form "a X or a Y", so it carries no capital and no
 * full stop.
 */
function followerList(): string {
  return A2UI_WEEK_RANGE_BOOKS_FOLLOWERS.map((component) => `a ${component}`).join(' or ')
}

function weekRangeBooksChartRefusal(component: string, key: string): string {
  return `${component} charts the books month by month, so it cannot follow the week-range control "${key}": QuickBooks reports whole months, and a week range would cut the first and last months short while still labelling them as whole months. Over the books a week picker can drive ${followerList()} — show the figures there, or take "dependsOnControls" off this chart's source.`
}

function dateRangeBooksChartRefusal(component: string, key: string): string {
  return `${component} charts the books month by month, so it cannot follow the date-range control "${key}": QuickBooks reports whole months, and most date ranges would cut the first and last months short while still labelling them as whole months. Over the books a date range can drive ${followerList()} — show the figures there, or take "dependsOnControls" off this chart's source.`
}

function a2uiComponentDateRangeReadKind(component: A2uiComponentName): DateRangeReadKind {
  // Only a 'metric' card reads one figure. The others count as reading rows, including those with
  // no `bindKind`.
  return A2UI_CATALOG[component].bindKind === 'metric' ? 'figure' : 'rows'
}

/** Why a card can't follow the date control that its entry follows. */
export function dateControlCardIssue(
  component: A2uiComponentName,
  { source, params }: A2uiSourceLeaf,
  key: string,
  kind: DateControlKind,
): string | null {
  // Has to come first: the line after this block lets every week range through, so a monthly books
  // chart would pass there.
  if (a2uiChartsBooksInWholeMonths(component, source, params)) {
    const refusal = kind === 'weekRange' ? weekRangeBooksChartRefusal : dateRangeBooksChartRefusal
    return refusal(component, key)
  }
  // A week range needs no word from the source. A date range does, and the answer can depend on
  // whether the card reads a figure or rows.
  if (kind === 'weekRange' || honoursDateRange(source, a2uiComponentDateRangeReadKind(component), params)) return null
  return `${component} cannot follow the date-range control "${key}" over "${source}" — this way of showing it does not change with the dates, so the picker would move nothing. Show it in a MetricCard, or take "dependsOnControls" off this source`
}
