import { isRecord } from '../../contract/bound-answer'
import { datedSpanLabel, daySpanLabel, isCalendarDate } from '../weeks/calendar-days'
import { COMPARISON_COPY } from './comparison-copy'
import { a2uiChangePercentText, movement, NAMED_UNITS, type PeriodComparison } from './movement'
import {
  BENCHMARK_UNSUPPORTED_KEY,
  BESIDE_LAST_YEAR_KEY,
  ownUnavailableReason,
  type Period,
  pairOf,
  readA2uiPeriodNotice,
  readBenchmarkNoData,
  readMeasureName,
  readMeasureUnit,
  readPeriod,
} from './period-pair'

/** The change of a payload's figure against its earlier period, or the one sentence that says why there is none. */
export function resolveA2uiPeriodComparison(
  data: unknown,
  source: string,
  measure?: string | null,
  relativePercent = false,
): PeriodComparison {
  if (!isRecord(data)) return refused(COMPARISON_COPY.noPeriodPair)
  const payloadReason = ownUnavailableReason(data)
  if (payloadReason) return refused(payloadReason)
  if (data[BENCHMARK_UNSUPPORTED_KEY] === true) return refused(COMPARISON_COPY.previousPeriodOnly)
  if (data[BESIDE_LAST_YEAR_KEY] === true) return refused(COMPARISON_COPY.besideLastYear)

  const notice = readA2uiPeriodNotice(data)
  const withNotice = (reason: string) => refused(notice ? `${reason} ${notice.text}` : reason)

  const benchmark = readBenchmarkNoData(data)
  if (benchmark) return withNotice(COMPARISON_COPY.benchmarkNoData(benchmark))
  const pair = pairOf(data, measure)
  if (!pair) return withNotice(COMPARISON_COPY.measureHasNoPair)
  const pairReason = ownUnavailableReason(pair)
  if (pairReason) return withNotice(pairReason)

  const current = readPeriod(pair.currentPeriod)
  const prior = readPeriod(pair.priorPeriod)
  if (!current || !prior) {
    const isSubstituted = notice?.kind === 'substituted'
    return withNotice(isSubstituted ? COMPARISON_COPY.noComparison : COMPARISON_COPY.noPeriodPair)
  }
  const unit = readMeasureUnit(pair.measureUnit)
  const withYears = current.startDate.slice(0, 4) !== prior.startDate.slice(0, 4)
  const currentWindow = windowOf(current, withYears)
  const priorWindow = windowOf(prior, withYears)
  if (!currentWindow || !priorWindow) return withNotice(COMPARISON_COPY.windowUnreadable)

  if (prior.gross === null) {
    const { priorUnmeasured, priorUnmeasuredTail } = COMPARISON_COPY
    return withNotice(noOrders(prior, priorWindow) ?? `${priorUnmeasured} ${priorWindow}, ${priorUnmeasuredTail}`)
  }
  if (current.gross === null) {
    return withNotice(noOrders(current, currentWindow) ?? `${COMPARISON_COPY.currentUnmeasured} ${currentWindow}.`)
  }
  if (unit === 'money' && (current.currency === null || current.currency !== prior.currency)) {
    return withNotice(COMPARISON_COPY.currencyMismatch)
  }
  if (pair.comparable !== true) return withNotice(COMPARISON_COPY.notComparable)

  const isRelative = relativePercent && unit !== 'percent'
  if (isRelative && prior.gross === 0) return withNotice(COMPARISON_COPY.priorZero)
  if (isRelative && prior.gross < 0) return withNotice(COMPARISON_COPY.priorNegative)

  const windows = `${currentWindow} vs ${priorWindow}`
  const change = movement(current.gross, prior.gross, {
    source,
    polarityMeasure: typeof pair.measureId === 'string' ? pair.measureId : measure,
    unit,
    measureName: NAMED_UNITS.has(unit) ? readMeasureName(pair.measureName) : null,
    currency: current.currency,
    windowText: notice ? `${windows}. ${notice.text}` : windows,
  })
  if (!isRelative) return change
  return { ...change, percentText: a2uiChangePercentText(current.gross - prior.gross, prior.gross), percentNote: null }
}

/** "Mar 2–8", and with years "Mar 2–8, 2026". */
function windowOf({ startDate, endDate }: Period, withYears: boolean): string | null {
  if (!isCalendarDate(startDate) || !isCalendarDate(endDate)) return null
  return withYears ? datedSpanLabel(startDate, endDate) : daySpanLabel(startDate, endDate)
}

function noOrders({ unmeasuredReason }: Period, window: string): string | null {
  return unmeasuredReason ? `${COMPARISON_COPY.noOrdersIn} ${window}, ${COMPARISON_COPY.noOrdersTail}` : null
}

function refused(reason: string): PeriodComparison {
  return { kind: 'refused', reason }
}
