import { decimalsOf } from '../../../kit/rounding'
import {
  digitsOfComputed,
  type Figure,
  formatDurationSeconds,
  moneyFigure,
  presentScalarCell,
} from '../../contract/figure-format'
import {
  GA4_METRIC_PRESENTATIONS,
  type Ga4MetricKind,
  type Ga4MetricPresentation,
} from '../../data/ga4/ga4-metric-presentations'
import { GA4_PERCENT_DIGITS } from '../../data/ga4/ga4-metric-unit'
import { ga4MetricBaseName, ga4NumericString } from '../../data/ga4/ga4-report'
import { fieldLabel } from '../../data/labels/field-label'
import { columnFacts } from '../../data/measures/column-facts'
import type { ValueFormat } from './category-series'
import { ratioToPercent } from './ratio-to-percent'

const GA4_RATIO_DIGITS = 2
/** Of money whose report names no currency. */
const MONEY_DIGITS = 2

const RATE_SUFFIX_RE = /Rate$/
const DURATION_SUFFIX_RE = /Duration$/
const PER_SESSION_OR_USER_SUFFIX_RE = /Per(?:Session|User)$/
const REVENUE_COST_OR_AMOUNT_SUFFIX_RE = /(?:Revenue|Cost|Amount)$/
const LEADING_REVENUE_OR_COST_RE = /^(?:revenue|cost)/

/** What a metric of Google Analytics is called, and what its values are. */
export function ga4MetricPresentation(metric: string): Ga4MetricPresentation {
  const name = metric.trim()
  const base = ga4MetricBaseName(name)
  const event = name.slice(base.length + 1)
  const known = GA4_METRIC_PRESENTATIONS.get(base)
  if (!known) return { label: fieldLabel(name), kind: kindByName(base) }
  return event ? { ...known, label: `${known.label} (${event})` } : known
}

export function kindByName(name: string): Ga4MetricKind {
  if (RATE_SUFFIX_RE.test(name)) return 'percent'
  if (DURATION_SUFFIX_RE.test(name)) return 'duration'
  if (PER_SESSION_OR_USER_SUFFIX_RE.test(name)) return 'ratio'
  const isMoney = REVENUE_COST_OR_AMOUNT_SUFFIX_RE.test(name) || LEADING_REVENUE_OR_COST_RE.test(name)
  return isMoney ? 'currency' : 'count'
}

/** The digits after the point that a metric has on every card. The others have their own. */
export function ga4MetricDecimals(metric: string): number | undefined {
  const { kind } = ga4MetricPresentation(metric)
  if (kind === 'percent') return GA4_PERCENT_DIGITS
  return kind === 'ratio' ? GA4_RATIO_DIGITS : undefined
}

/** How the values of a metric read on every chart. Money is money where its report names one currency. */
export function ga4ValueFormat(report: unknown, metric: string): ValueFormat {
  const { kind } = ga4MetricPresentation(metric)
  if (kind !== 'currency') {
    const format = kind === 'percent' || kind === 'duration' ? kind : 'number'
    return { format, currency: null, decimals: ga4MetricDecimals(metric) }
  }
  const { currencies } = columnFacts('ga4.report', report, metric)
  const currency = currencies.length === 1 ? (currencies[0] ?? null) : null
  return currency ? { format: 'currency', currency } : { format: 'number', currency, decimals: MONEY_DIGITS }
}

/** What a cell of a report shows under its metric. */
export function ga4CellFigure(metric: string | null | undefined, raw: string, currencyCode?: string | null): Figure {
  const { figure, numeric } = presentScalarCell(raw)
  const value = ga4NumericString(raw)
  if (!numeric || value === null || !metric?.trim()) return figure
  const { kind } = ga4MetricPresentation(metric)
  if (kind === 'percent') {
    return { value: ratioToPercent(value), format: 'percent', fractionDigits: GA4_PERCENT_DIGITS }
  }
  if (kind === 'ratio') return { value, format: 'number', fractionDigits: GA4_RATIO_DIGITS }
  if (kind === 'duration') return { text: formatDurationSeconds(value) }
  if (kind === 'currency') return moneyFigure(value, currencyCode ?? null)
  // Google divides a key event among the channels that led to it.
  return { value, format: 'number', fractionDigits: digitsOfComputed(value) ?? decimalsOf(value) }
}
