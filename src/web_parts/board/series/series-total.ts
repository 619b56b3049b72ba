import { isOver, isSumOf, roundingSlack, roundSum } from '../../kit/rounding'
import { type ColumnAdds, columnFacts } from '../data/measures/column-facts'
import { NO_SUM_OF_A_PART, NO_SUM_OF_PEOPLE, NO_SUM_OVER_BLANKS, reportedTotal } from '../data/totals/source-totals'

/** What a chart knows of its total. */
export type TotalFacts = {
  /** Absent for values that add up. */
  readonly adds?: Exclude<ColumnAdds, 'yes'>
  /** Nobody can say that these are all rows. */
  readonly isPartial?: true
  /** Some rows have no value, so none of the values stands for them. */
  readonly hasBlanks?: true
  /** The rows of a file that have a blank are left out, and the others have a total all the same. */
  readonly skipsBlanks?: true
  /** As the source reports it, over everything that it matched. Tables show the same. */
  readonly reportedTotal?: number
}

export type SeriesTotal = {
  /** Nothing where a sum would be wrong. */
  readonly value: number | null
  readonly hasShares: boolean
  /** Why there is no sum, or why it isn't that of the values. */
  readonly note: string | null
}

export type Params = Readonly<Record<string, unknown>>
/** A payload, and what it was read with. */
export type PayloadRead = { readonly source: string; readonly data: unknown; readonly params?: Params | undefined }

/** Whether a figure is missing between others. Those before the first and after the last aren't drawn. */
export function hasBlankBetween(values: readonly (number | null | undefined)[]): boolean {
  const isKnown = (value: number | null | undefined) => typeof value === 'number'
  return !values.slice(values.findIndex(isKnown), values.findLastIndex(isKnown) + 1).every(isKnown)
}

/** `convert` turns the column's figures into those that are drawn. */
export function totalFacts(
  { source, data, params }: PayloadRead,
  column: string,
  convert: (value: number) => number = (value) => value,
): TotalFacts {
  const { adds, completeness } = columnFacts(source, data, column, params)
  const reported = adds === 'rate' ? undefined : reportedTotal(source, data, column)
  return {
    ...(adds !== 'yes' && { adds }),
    ...(completeness !== 'complete' && { isPartial: true }),
    ...(reported !== undefined && { reportedTotal: convert(reported) }),
  }
}

/** The values of a series as a whole. */
export function seriesTotal(
  { adds, isPartial, hasBlanks, skipsBlanks, reportedTotal }: TotalFacts,
  values: readonly number[],
): SeriesTotal {
  if (adds === 'rate') return { value: null, hasShares: false, note: null }
  const sum = roundSum(
    values.reduce((total, value) => total + value, 0),
    values,
  )
  const slack = reportedTotal === undefined ? 0 : roundingSlack([...values, reportedTotal])
  const isShort = adds !== 'people' && reportedTotal !== undefined && isOver(reportedTotal, sum + slack)
  // A read that stopped at its limit has all rows after all if they add up to the total. A blank is a 0 then.
  const isWhole =
    !(isPartial || hasBlanks) || (adds !== 'people' && reportedTotal !== undefined && isSumOf(reportedTotal, values))
  const total = { value: reportedTotal ?? null, hasShares: isWhole && !isShort }
  if (!total.hasShares) {
    const noSum = isPartial ? NO_SUM_OF_A_PART : NO_SUM_OVER_BLANKS
    return { ...total, note: reportedTotal === undefined ? noSum : PART_OF_TOTAL }
  }
  if (adds === 'people') return { ...total, note: NO_SUM_OF_PEOPLE }
  const overlaps = reportedTotal !== undefined && isOver(sum, reportedTotal + slack)
  const note = overlaps ? MORE_THAN_TOTAL : skipsBlanks ? BLANKS_SKIPPED : null
  return { ...total, value: reportedTotal ?? sum, note }
}

const PART_OF_TOTAL = 'These rows are only part of the set, so they add up to less than the total.'
const BLANKS_SKIPPED = "Rows with a blank aren't in the total."
/** As the tasks of somebody in two teams. */
const MORE_THAN_TOTAL = 'Some of this is counted in several of these rows, so they add up to more than the total.'
