import { A2UI_BENCHMARK_NOUN, type A2uiBenchmarkKind } from '../../contract/control-values'

/** The unit of a change between two rates: a rate that goes from 2% to 3% rises by one point, not by 1%. */
export const RATE_CHANGE_UNIT = 'pts'

/** The words for a change, and for each reason why there is none. */
export const COMPARISON_COPY = {
  noPeriodPair: 'No comparison — this source reports no prior period to compare against.',
  compareOff: 'No comparison is chosen.',
  priorUnmeasured: 'No prior period — nothing was measured for',
  priorUnmeasuredTail: 'which is not the same as a period that measured zero.',
  currentUnmeasured: 'No comparison — nothing was measured for',
  noOrdersIn: 'No orders in',
  noOrdersTail: 'so there is no average to compare.',
  benchmarkNoData: (benchmark: A2uiBenchmarkKind) => `No data for ${A2UI_BENCHMARK_NOUN[benchmark]}.`,
  vsBenchmark: (benchmark: A2uiBenchmarkKind) => `vs ${A2UI_BENCHMARK_NOUN[benchmark]}`,
  previousPeriodOnly: 'This figure only compares with the previous period.',
  besideLastYear: 'No comparison — this figure is compared with the same period last year instead.',
  currencyMismatch: 'No comparison — the two periods are not denominated in one currency.',
  measureHasNoPair: 'No comparison — this source reports no prior period for this figure.',
  notComparable: 'No comparison — this source reports the two periods as not comparable.',
  windowUnreadable: 'No comparison — the compared period could not be read.',
  noComparison: 'No comparison.',
  up: 'Up',
  down: 'Down',
  flat: 'No change',
  priorZero: 'no percentage — the prior period measured zero',
  priorNegative: 'no percentage — the prior period was negative',
} as const
