/*
 * Decides whether a column of a board's rows can have a total, and answers with the figure or with
 * a decline that carries a code and a sentence. `columnTotal` first rules out sources without
 * columns, empty rows, percentages and mixed currencies, then settles how the figure is shown. A
 * total reported by the source wins. Without one, the column's facts must allow adding and the
 * rows must be complete before `sumOf` adds them up.
 */
import { isRecord } from '../../contract/bound-answer'
import type { FigureFormat } from '../../contract/figure-format'
import { numericCell } from '../../contract/payload-readers'
import { isTabularSourceId } from '../datasets/tabular-sources'
import { columnFacts, isMoneyColumn } from '../measures/column-facts'
import { NON_CATEGORICAL_SOURCES } from '../sources/non-categorical-sources'
import {
  decline,
  NO_SUM_OF_A_PART,
  NO_SUM_OF_PEOPLE,
  NO_SUM_OVER_BLANKS,
  reportedTotal,
  SHOWS_CENTS_AS_MONEY,
  SOURCE_COLUMN_PRESENTATION,
  type TotalDecline,
} from './source-totals'

export type ColumnTotalRequest = {
  readonly source: string
  /** The payload that the rows came in. */
  readonly data: unknown
  readonly rows: readonly unknown[]
  readonly column: string
  /** What the payload was read with. */
  readonly params?: Readonly<Record<string, unknown>> | undefined
  /** As the column declares it. */
  readonly format?: string | undefined
  /** The sum will be averaged. An average of ratios says something, where their sum doesn't. */
  readonly isAveraged?: boolean
}

export type ColumnTotal = {
  readonly column: string
  readonly value: number
  /** "source": the source reported it. */
  readonly origin: 'source' | 'rows'
  readonly format: FigureFormat
  /** 100 for a column of cents. */
  readonly minorPerMajor: number | null
  readonly currency: string | null
  /**
   * Null where the source reported the value, since no rows were added for it.
   */
  readonly rowsSummed: number | null
  readonly fractionDigits?: number
}

export type ColumnTotalOutcome = { readonly ok: true; readonly total: ColumnTotal } | TotalDecline

const RATE_COLUMN = decline(
  'rate-column',
  'This measure is a rate, so a column of them has no total — each value is already a share of its own base.',
)

/** Years, ranks and prices are no rates. */
const COLUMN_WITHOUT_SUM = decline('rate-column', "Values like these don't add up, so this column has no total.")

/** The total of a column, or why it has none. One that could be short is never shown. */
export function columnTotal(request: ColumnTotalRequest): ColumnTotalOutcome {
  const { source, data, rows, column, params, format, isAveraged = false } = request
  if (NON_CATEGORICAL_SOURCES.has(source)) {
    return decline(
      'source-has-no-columns',
      'There is no column here to total — this data comes back as a single figure or a grid of cells, not rows with named columns.',
    )
  }
  if (rows.length === 0) return decline('no-rows', 'There are no rows here to total.')
  const facts = columnFacts(source, data, column, params)
  const { currencies, adds, completeness } = facts
  if (facts.kind?.format === 'percent' || format === 'percent') return RATE_COLUMN
  // Mixed currencies stop money columns only: with USD and EUR accounts, a column of counts still
  // goes on.
  if (currencies.length > 1 && isMoneyColumn(source, column)) {
    return decline(
      'different-currencies',
      `These accounts are in different currencies (${currencies.join(', ')}), so this column has no total — amounts in different currencies can't be added together.`,
    )
  }
  // A table without a view of its own shows cents as they are.
  const showsCents = facts.kind?.minorPerMajor && !isTabularSourceId(source) && !SHOWS_CENTS_AS_MONEY.has(source)
  // Dropping the whole kind loses its format and its divisor together. 12345 cents then stay
  // 12345, with `minorPerMajor` null, and don't take a money format from the kind.
  const kind = showsCents ? null : facts.kind
  const currency = currencies[0] ?? null
  const presentation = SOURCE_COLUMN_PRESENTATION.get(source)?.(column, currency)
  const shape = {
    column,
    // Boards bring the format as text, and the formatter takes any.
    format: (format ?? presentation?.format ?? kind?.format ?? 'number') as FigureFormat,
    minorPerMajor: kind?.minorPerMajor ?? null,
    currency,
    ...(presentation && { fractionDigits: presentation.fractionDigits }),
  }
  const reported = reportedTotal(source, data, column)
  // Tested against undefined, so a reported 0 is a total. It returns ahead of the checks below
  // because they concern adding up these rows, which a reported figure doesn't need.
  if (reported !== undefined) {
    return { ok: true, total: { ...shape, value: reported, origin: 'source', rowsSummed: null } }
  }
  // Averaged rates pass here and are summed for the average. The people check below has no such
  // exception.
  if (adds === 'rate' && !isAveraged) return COLUMN_WITHOUT_SUM
  if (adds === 'people') return decline('people-column', NO_SUM_OF_PEOPLE)
  if (completeness === 'truncated') return decline('rows-truncated', NO_SUM_OF_A_PART)
  if (completeness === 'unknown') {
    return decline(
      'completeness-unknown',
      'There is no reported total for this measure, and these rows may not be all of them — so any total shown here could be short.',
    )
  }
  const sum = sumOf(rows, column)
  // Only a decline has a `code`. `sumOf` gives a value only if every row held a number, so
  // `rows.length` is the count of rows added.
  return 'code' in sum
    ? sum
    : { ok: true, total: { ...shape, value: sum.value, origin: 'rows', rowsSummed: rows.length } }
}

/**
 * Adds the column up, or declines if any row lacks a number. For 10, null and 5 it finds two
 * numbers in three rows, and declines with 'partial-column' instead of returning 15.
 */
function sumOf(rows: readonly unknown[], column: string): { readonly value: number } | TotalDecline {
  let value = 0
  let numbers = 0
  let present = 0
  for (const row of rows) {
    // Looks at own properties only, so a column called "constructor" doesn't find what objects
    // inherit. A row that is no record counts as blank.
    const cell = isRecord(row) && Object.hasOwn(row, column) ? row[column] : null
    if (cell === null || cell === undefined) continue
    present += 1
    const number = numericCell(cell)
    if (number === undefined) continue
    numbers += 1
    value += number
  }
  // Has to come before the test of `numbers`, which is 0 here as well and would give the wrong
  // reason.
  if (present === 0) {
    return decline('unknown-column', 'These rows carry no value in this column, so there is nothing to total.')
  }
  if (numbers === 0) return decline('non-numeric-column', 'This column does not hold numbers, so it has no total.')
  if (numbers === rows.length) return { value }
  return decline('partial-column', NO_SUM_OVER_BLANKS)
}
