/*
 * Computes the net profit margin from a QuickBooks reading, with missing and marked readings
 * handled by fromReading.
 */
import { roundRatio } from '../../../kit/rounding'
import { computed, EMPTY_RESULT, type MetricProvenance, type MetricResult, ZERO_DENOMINATOR } from '../metric-result'
import type { OracleInputs } from '../oracle-inputs'
import { fromReading } from './readings'

const PNL_QUERY = 'profit_and_loss'
const PROFIT_AND_LOSS: readonly MetricProvenance[] = [{ connector: 'quickbooks', query: PNL_QUERY }]

/** In percent: 12.5 is an eighth. */
export function computeQuickbooksNetProfitMargin(quickbooks: OracleInputs['quickbooks']): MetricResult {
  // The defaults turn an undefined figure into null, so one check covers both.
  return fromReading(quickbooks, ({ netIncome = null, income = null }) => {
    if (netIncome === null || income === null) return EMPTY_RESULT
    if (income === 0) return ZERO_DENOMINATOR
    // A loss gives a negative margin: -50 on an income of 200 is -25.
    return computed(roundRatio((netIncome / income) * 100), 'percent', PROFIT_AND_LOSS)
  })
}
