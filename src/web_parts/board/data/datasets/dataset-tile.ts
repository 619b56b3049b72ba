/*
 * Works out the one figure of a card and, beside it, its change against either an earlier date
 * window or a second column. The earlier window is read first, because the figure and its
 * counterpart must agree on how percentages are shown before datasetMetric runs. An earlier window
 * goes before a compare column, and a compare switch set to off refuses both. A comparison that
 * can't be made comes back as a refusal with its reason, while null means that none was asked for
 * or that the figure itself failed.
 */
import { roundCents } from '../../../kit/rounding'
import { DEFAULT_CURRENCY, formatFigure, formatMetricValue } from '../../contract/figure-format'
import { COMPARISON_COPY, RATE_CHANGE_UNIT } from '../../series/comparison/comparison-copy'
import { a2uiMovementBetween, type PeriodComparison } from '../../series/comparison/movement'
import { boundTabularDataset } from './bound-tabular-dataset'
import { columnNamed } from './dataset-cells'
import {
  type DatasetFigure,
  type DatasetFigureOutcome,
  type DatasetFigureRequest,
  datasetMetric,
  hasValueBeyondAFraction,
  isPlainNumberColumn,
  plainFigure,
  rowsCarryingAValue,
} from './dataset-metric'
import { datasetWindowCoverageRefusal } from './dataset-window'
import { DATASET_WINDOW_COPY, datasetWindowText } from './dataset-window-copy'
import {
  type AppliedDatasetWindow,
  type DatasetColumn,
  firstDateColumn,
  type PreviousDatasetWindow,
} from './tabular-dataset'

/** The figure of a card over a dataset, and its change. */
export type DatasetTile = { readonly outcome: DatasetFigureOutcome; readonly comparison: PeriodComparison | null }

export type DatasetTileRequest = {
  readonly request: DatasetFigureRequest
  /** The column that holds the value of the period before. */
  readonly compareColumn?: string | undefined
  /** The board's compare control. Absent when the board has none. */
  readonly compareSwitch?: 'on' | 'off' | undefined
}

/**
 * Either both windows, ready to compare, or the reason why they can't be. Where null stands in its
 * place, the payload's window has nothing to compare with.
 */
type WindowPrior =
  | { readonly kind: 'refused'; readonly reason: string }
  | { readonly kind: 'windows'; readonly window: AppliedDatasetWindow; readonly previous: PreviousDatasetWindow }

const DATASET_COMPARISON_PERCENT_DIGITS = 1

const DATASET_COMPARISON_COPY = {
  sameColumn: (header: string) => `No comparison — "${header}" is the card's own column.`,
  noValue: (header: string) => `No comparison — no row has a value in "${header}".`,
  notNumeric: (header: string) => `No comparison — "${header}" does not hold numbers.`,
  differentRows: (own: string, other: string) =>
    `No comparison — "${own}" and "${other}" are not filled in on the same rows.`,
  differentUnits: (own: string, other: string) => `No comparison — "${own}" and "${other}" are in different units.`,
  comparedWith: (header: string) => `vs ${header}`,
}

export function datasetTile({ request, compareColumn, compareSwitch }: DatasetTileRequest): DatasetTile {
  const prior = windowPriorOf(request.data)
  const compared = { prior, compareColumn, compareSwitch }
  // `full` also goes into the comparison, so the second datasetMetric call works with the same
  // flag as the first.
  const full = { ...request, comparisonBeyondAFraction: datasetComparisonBeyondAFraction(request, compared) }
  const outcome = datasetMetric(full)
  return { outcome, comparison: outcome.ok ? datasetTileComparison(full, outcome.figure, compared) : null }
}

type Compared = Pick<DatasetTileRequest, 'compareColumn' | 'compareSwitch'> & { readonly prior: WindowPrior | null }

function datasetTileComparison(
  request: DatasetFigureRequest,
  figure: DatasetFigure,
  { prior, compareColumn, compareSwitch }: Compared,
): PeriodComparison | null {
  if (compareSwitch === 'off') return refused(COMPARISON_COPY.compareOff)
  if (prior) return datasetWindowComparison(request, figure, prior)
  // The control is on but the payload brought no earlier window. The reader gets the reason, and
  // compareColumn is not used in its place even if one was named.
  if (compareSwitch === 'on') {
    const hasDates = firstDateColumn(request.dataset) !== null
    return refused(hasDates ? COMPARISON_COPY.windowUnreadable : DATASET_WINDOW_COPY.noDateColumnCompare)
  }
  return compareColumn === undefined ? null : datasetMetricComparison(request, figure, compareColumn)
}

/** Both figures are shown alike: where one holds whole percentages, so does the other. */
function datasetComparisonBeyondAFraction(
  { format, dataset, column }: DatasetFigureRequest,
  { prior, compareColumn, compareSwitch }: Compared,
): boolean {
  const own = columnNamed(dataset.columns, column)
  // With the control off no second figure is shown, so there is nothing that the card's own figure
  // has to match.
  if (format !== 'percent' || compareSwitch === 'off' || !own || !isPlainNumberColumn(own)) return false
  if (prior?.kind === 'windows') return hasValueBeyondAFraction(prior.previous.rows, own)
  // A prior that is still set here was refused, and a control that is on without a window ends in
  // a refusal too. In both cases compareColumn is never shown and must not change how the figure
  // looks.
  if (prior || compareSwitch === 'on' || compareColumn === undefined) return false
  const other = columnNamed(dataset.columns, compareColumn)
  return other !== null && isPlainNumberColumn(other) && hasValueBeyondAFraction(dataset.rows, other)
}

function windowPriorOf(data: unknown): WindowPrior | null {
  const window = boundTabularDataset(data)?.window
  // Without picked dates there is no period before. That is a refusal only if the payload asked to
  // compare; otherwise null leaves room for compareColumn.
  if (window?.kind === 'whole_file') {
    return window.compare ? { kind: 'refused', reason: DATASET_WINDOW_COPY.pickDatesToCompare } : null
  }
  if (window?.kind !== 'applied' || !window.previous) return null
  const { previous } = window
  // Coverage is checked before the earlier figure is worked out. If the file held only some days
  // of a period, the change would show a gap in the data as a rise or fall.
  const reason = datasetWindowCoverageRefusal(window, previous)
  return reason ? { kind: 'refused', reason } : { kind: 'windows', window, previous }
}

function datasetWindowComparison(
  request: DatasetFigureRequest,
  current: DatasetFigure,
  prior: WindowPrior,
): PeriodComparison {
  if (prior.kind === 'refused') return refused(prior.reason)
  const { window, previous } = prior
  // Only the rows are swapped. Column, aggregation and format stay as in the card's own request,
  // so that the two figures differ by period alone.
  const outcome = datasetMetric({ ...request, dataset: { ...request.dataset, rows: previous.rows } })
  if (!outcome.ok) return refused(`${COMPARISON_COPY.noComparison} ${outcome.reason}`)
  return movementOfFigures(current, outcome.figure, `${datasetWindowText(window)} vs ${datasetWindowText(previous)}`)
}

function datasetMetricComparison(
  request: DatasetFigureRequest,
  current: DatasetFigure,
  compareColumn: string,
): PeriodComparison {
  const { columns, rows } = request.dataset
  const own = columnNamed(columns, request.column)
  const other = columnNamed(columns, compareColumn)
  // Worked out ahead of the checks because an unknown column takes its reason from this outcome.
  // For known columns the more exact reasons below come first, and a failed outcome is reported
  // after them.
  const outcome = datasetMetric({ ...request, column: compareColumn })
  if (!own || !other) return refused(`${COMPARISON_COPY.noComparison} ${outcome.ok ? '' : outcome.reason}`.trim())
  if (other.key === own.key) return refused(DATASET_COMPARISON_COPY.sameColumn(other.label))
  // A count needs neither numbers nor a shared unit, so it can compare text columns and skips the
  // checks on type, filled rows and units.
  const isCount = request.aggregation === 'count'
  if (rowsCarryingAValue(rows, other).length === 0) return refused(DATASET_COMPARISON_COPY.noValue(other.label))
  if (!isCount && other.type !== 'number') return refused(DATASET_COMPARISON_COPY.notNumeric(other.label))
  if (!outcome.ok) return refused(`${COMPARISON_COPY.noComparison} ${other.label}: ${outcome.reason}`)
  if (!isCount) {
    // One row with a value in just one of the two columns is enough to refuse, since the figures
    // would then stand for different rows. With the rows (10, 8) and (5, null), a total would set
    // 15 against 8.
    const isFilledOnce = rows.some((row) => (row[own.key] === null) !== (row[other.key] === null))
    if (isFilledOnce) return refused(DATASET_COMPARISON_COPY.differentRows(own.label, other.label))
    const mismatch = unitMismatch(own, other)
    if (mismatch) return refused(mismatch)
  }
  return movementOfFigures(current, outcome.figure, DATASET_COMPARISON_COPY.comparedWith(other.label))
}

function unitMismatch(own: DatasetColumn, other: DatasetColumn): string | null {
  // A missing format counts as 'number' and a missing currency as DEFAULT_CURRENCY, so a column
  // that leaves them out matches one that states them. Two currency columns must also both have a
  // settled currency, even if the codes are equal.
  const format = own.format ?? 'number'
  if (format !== (other.format ?? 'number')) return DATASET_COMPARISON_COPY.differentUnits(own.label, other.label)
  if (format !== 'currency') return null
  const isSettled = !own.unsettledCurrency && !other.unsettledCurrency
  const isOne = (own.currency ?? DEFAULT_CURRENCY) === (other.currency ?? DEFAULT_CURRENCY)
  return isSettled && isOne ? null : COMPARISON_COPY.currencyMismatch
}

/** A file doesn't say whether a rise is good news. */
function movementOfFigures({ display }: DatasetFigure, prior: DatasetFigure, windowText: string): PeriodComparison {
  const magnitudeText = (size: number) => {
    if (display.format !== 'percent') {
      const text = formatFigure({ ...display, value: size })
      // A small change can round to the same text as 0. plainFigure then writes the size instead,
      // so that a real change doesn't read as none.
      const isLost = display.format === 'number' && text === formatFigure({ ...display, value: 0 })
      return isLost ? formatFigure(plainFigure(size)) : text
    }
    // The change between two percentages is given in points and not as a percentage of a
    // percentage. A size of 2.34 becomes 2.3; Number also drops a trailing zero, so 2.04 becomes
    // 2.
    const points = Number(size.toFixed(DATASET_COMPARISON_PERCENT_DIGITS))
    return `${formatMetricValue(points, 'number')} ${RATE_CHANGE_UNIT}`
  }
  // Money changes by what the two figures show: two averages of €19.99 can differ in a tenth of a cent.
  const shown = (value: number) => (display.format === 'currency' ? roundCents(value) : value)
  return a2uiMovementBetween({
    current: shown(display.value),
    prior: shown(prior.display.value),
    magnitudeText,
    polarity: null,
    windowText,
    isMoney: display.format === 'currency',
    percentDigits: DATASET_COMPARISON_PERCENT_DIGITS,
  })
}

function refused(reason: string): PeriodComparison {
  return { kind: 'refused', reason }
}
