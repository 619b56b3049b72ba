/*
 * Checks whether the options of a figure card fit together before any file is read, and words the
 * problem so that whoever set the options can mend them. The comparison is checked first, then the
 * card's own figure, and at most one issue comes back, with the option it belongs to as its path.
 * Only the options themselves are looked at, so whether a named column exists is not settled here.
 */
import { DATASET_AGGREGATIONS } from './dataset-aggregations'
import { normalised, quotedList } from './dataset-cells'
import { isTabularSourceId, TABULAR_SOURCE_IDS } from './tabular-sources'

type OptionIssue = { readonly path: readonly string[]; readonly message: string }

/** The options of a figure card that work a figure out of a spreadsheet. */
type FigureOptions = {
  readonly source: string
  readonly column?: string | undefined
  readonly aggregate?: string | undefined
  readonly compareColumn?: string | undefined
  /**
   * Unknown because only its presence counts, not what it holds.
   */
  readonly comparison?: unknown
}

export const TABULAR_IDS_TEXT = quotedList(TABULAR_SOURCE_IDS, ' or ')
/**
 * Reads "count" | "total" | "average", and follows the list when that changes.
 */
const AGGREGATIONS_TEXT = quotedList(DATASET_AGGREGATIONS, ' | ')

/** The first thing wrong with a card's options, or nothing. */
export function datasetFigureIssues(options: FigureOptions): OptionIssue[] {
  // The order matters when "compareColumn" stands alone: its message asks for both "column" and
  // "aggregate" at once, where the other check would find nothing wrong.
  const issue = compareIssue(options) ?? figureIssue(options)
  return issue ? [{ path: [issue[0]], message: issue[1] }] : []
}

function compareIssue(options: FigureOptions): [keyof FigureOptions, string] | null {
  const { source, column, aggregate, compareColumn, comparison } = options
  if (compareColumn === undefined) return null
  if (!isTabularSourceId(source)) {
    return [
      'compareColumn',
      `"compareColumn" names the column of a spreadsheet that holds the previous period's value, so it belongs only on a metric over ${TABULAR_IDS_TEXT} — "${source}" has no columns to name. Use "comparison" for a source that reports its own prior period.`,
    ]
  }
  if (column === undefined || aggregate === undefined) {
    return [
      'compareColumn',
      `"compareColumn" is worked out the same way as the card's own figure, so the card needs "column" and "aggregate" too — name the column holding this period's value in "column" and add "aggregate": ${AGGREGATIONS_TEXT}.`,
    ]
  }
  // Compares the texts alone, so " Sales " equals "sales". A key and a header of one column can't
  // be matched here without the file.
  if (normalised(compareColumn) === normalised(column)) {
    return [
      'compareColumn',
      `"compareColumn" names the same column as "column", so there is nothing to compare — name the column that holds the PREVIOUS period's value.`,
    ]
  }
  // Reached only with a sound "compareColumn"; any "comparison" beside it, even null, is then an
  // issue.
  if (comparison === undefined) return null
  return [
    'comparison',
    `"comparison" reads a prior period the SOURCE reports, and a spreadsheet reports none — for a spreadsheet card, use "compareColumn" alone and leave "comparison" out.`,
  ]
}

/**
 * Neither option is fine, and so are both on a spreadsheet. For another source the issue points at
 * "column" if it is given, else at "aggregate".
 */
function figureIssue({ source, column, aggregate }: FigureOptions): [keyof FigureOptions, string] | null {
  if (column === undefined && aggregate === undefined) return null
  if (!isTabularSourceId(source)) {
    return [
      column === undefined ? 'aggregate' : 'column',
      `"column" and "aggregate" work out one figure from a spreadsheet, so they belong only on a metric over ${TABULAR_IDS_TEXT} — "${source}" reports its own figure and has no columns to name.`,
    ]
  }
  if (aggregate === undefined) {
    return [
      'aggregate',
      `"column" says which column to work out but not what to do with it — add "aggregate": ${AGGREGATIONS_TEXT}.`,
    ]
  }
  if (column !== undefined) return null
  return [
    'column',
    `"aggregate" says what to work out but not from where — add "column", naming a column of the file by its header or its key.`,
  ]
}
