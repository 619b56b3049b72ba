import { ga4MetricBaseName } from '../../data/ga4/ga4-report'
import { ga4MetricPresentation } from '../categories/ga4-metric'

/** An average of money is none of its sums, and "active 7-day users" counts the days before too. */
const AVERAGE_OR_ROLLING = /^average|Per[A-Z]|^active\d+Day/

/** Google leaves out a day on which nothing happened. That is a 0 for counts and sums of money only. */
export function ga4MissingDayIsZero(metric: string): boolean {
  const { kind } = ga4MetricPresentation(metric)
  return (kind === 'count' || kind === 'currency') && !AVERAGE_OR_ROLLING.test(ga4MetricBaseName(metric))
}
