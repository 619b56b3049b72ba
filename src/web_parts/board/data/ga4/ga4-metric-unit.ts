import { fieldLabel } from '../labels/field-label'
import { GA4_METRIC_PRESENTATIONS } from './ga4-metric-presentations'
import { ga4MetricBaseName } from './ga4-report'

/** The digits of every Google Analytics percentage. */
export const GA4_PERCENT_DIGITS = 1

/** A metric in the middle of a sentence: "engaged sessions", "key events (purchase)". */
export function ga4MetricUnit(metric: string): string {
  const name = metric.trim()
  const base = ga4MetricBaseName(name)
  const known = GA4_METRIC_PRESENTATIONS.get(base)?.label
  const event = name.slice(base.length + 1)
  const label = known ? `${known}${event && ` (${event})`}` : fieldLabel(name)
  const startsWithAcronym = /^[A-Z]{2}/.test(label)
  return startsWithAcronym ? label : label.charAt(0).toLowerCase() + label.slice(1)
}
