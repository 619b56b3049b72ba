/*
 * Checks what the types of a dataset can't express, such as unique keys and cells that agree with
 * their column, and returns each problem with its path. The checks run in stages: number of rows,
 * columns, cells per row, size as CSV, then the single cells. Too many rows, a repeated column
 * key, an overfull row or too large a size ends the run, because the later stages build on those.
 * All stages write to one list through the `report` callback, and an empty list means that the
 * dataset passes.
 */
import {
  isDatasetRowKey,
  isDateCell,
  isFullCellTextKey,
  isKeptMarkerWordKey,
  isNoValueYetWord,
  isReservedCell,
  shortenCell,
} from './dataset-cells'
import {
  DATASET_ROW_KEY,
  FULL_CELL_TEXT_KEY_PREFIX,
  KEPT_MARKER_WORD_KEY_PREFIX,
  MAX_DATASET_CELL_CHARS,
  MAX_DATASET_CSV_BYTES,
  MAX_DATASET_FULL_CELL_CHARS,
  MAX_DATASET_ROWS,
} from './dataset-limits'
import { csvByteLength } from './dataset-size'
import type { Dataset, DatasetColumn } from './tabular-dataset'

export type DatasetIssue = {
  readonly code: 'custom'
  readonly path: readonly (string | number)[]
  readonly message: string
}

type Report = (path: DatasetIssue['path'], message: string) => void
type Cells = Readonly<Record<string, unknown>>
type TypeByKey = ReadonlyMap<string, DatasetColumn['type']>

/** What is wrong with a dataset whose fields have the right types. One with an issue isn't read. */
export function datasetIssues(dataset: Dataset): DatasetIssue[] {
  const { columns, rows } = dataset
  const issues: DatasetIssue[] = []
  const report: Report = (path, message) => issues.push({ code: 'custom', path, message })
  // Comes before anything that walks the rows, so a huge dataset costs one comparison and gives
  // one issue.
  if (rows.length > MAX_DATASET_ROWS) {
    report(['rows'], `a dataset may hold at most ${MAX_DATASET_ROWS} rows (MAX_DATASET_ROWS)`)
    return issues
  }
  const typeByKey = checkColumns(columns, report)
  // Two columns with the key "name" leave one entry, and 1 < 2 ends the check, as a cell called
  // "name" would have no single type. Other column issues, such as a currency on a text column,
  // leave the size whole, and the rows are still checked.
  if (typeByKey.size < columns.length) return issues
  if (!checkCellCounts(dataset, report)) return issues
  const bytes = csvByteLength(dataset)
  if (bytes > MAX_DATASET_CSV_BYTES) {
    report(['rows'], `dataset is ${bytes} bytes as CSV; the cap is ${MAX_DATASET_CSV_BYTES} (MAX_DATASET_CSV_BYTES)`)
    return issues
  }
  // Shared by all rows and filled by `checkCell`, which is how a row key is compared with those of
  // earlier rows.
  const rowKeys = new Set<string>()
  rows.forEach((row, r) => {
    // Goes by the names in the row and finds those that don't belong. The next loop goes by the
    // columns and finds those that the row lacks. With columns "name" and "sales", the row { name:
    // 'a', x: 1 } has the right number of cells and needs both loops to be caught.
    for (const name of Object.keys(row)) checkCell(row, r, name, { typeByKey, rowKeys, report })
    for (const { key, type } of columns) checkType(row, r, { key, type }, report)
  })
  return issues
}

/** The type of each column. It has fewer entries than there are columns when a key repeats. */
function checkColumns(columns: readonly DatasetColumn[], report: Report): TypeByKey {
  const typeByKey = new Map<string, DatasetColumn['type']>()
  columns.forEach((column, i) => {
    const { key, type } = column
    // The first column keeps its entry, and the repeated one gets no further checks. The map stays
    // smaller than the list of columns, which is the caller's sign to stop.
    if (typeByKey.has(key)) {
      report(['columns', i, 'key'], `duplicate column key "${key}" — keys must be unique within the dataset`)
      return
    }
    typeByKey.set(key, type)
    // The branch after this one is reached with a currency only on a number column, so a text
    // column with a currency gets one issue, not two.
    if (type !== 'number' && (column.format !== undefined || column.currency !== undefined)) {
      const message = `column "${key}" is a ${type} column; format and currency are only allowed on a number column`
      report(['columns', i], message)
    } else if (column.currency !== undefined && column.format !== 'currency') {
      report(['columns', i, 'currency'], `column "${key}" carries a currency but its format is not "currency"`)
    }
    if (column.blockTitles && type !== 'string') {
      const message = `column "${key}" is marked as holding block titles, which only a string column may be`
      report(['columns', i, 'blockTitles'], message)
    }
    // An empty list is truthy and is checked as well: it passes on a text column and is reported
    // on any other.
    const choiceProblem = column.choices && problemOfChoices(column, column.choices)
    if (choiceProblem) report(['columns', i, 'choices'], choiceProblem)
    if (column.unsettledCurrency && (type !== 'number' || column.format === 'currency')) {
      const message = `column "${key}" is marked as having no single currency, which only a number column without a settled currency may be`
      report(['columns', i, 'unsettledCurrency'], message)
    }
  })
  return typeByKey
}

/**
 * Stops at the first problem, so a column gets at most one issue for its choices.
 */
function problemOfChoices({ key, type }: DatasetColumn, choices: readonly string[]): string | null {
  if (type !== 'string') return `column "${key}" is a ${type} column; choices are only allowed on a text column`
  const seen = new Set<string>()
  for (const choice of choices) {
    // Compared without outer spaces: "Done" and "Done " count as the same choice, and one of
    // spaces alone becomes empty and is reported as blank.
    const choiceKey = pickListChoiceKey(choice)
    const lists = `column "${key}" lists ${JSON.stringify(choice)} as a choice`
    if (!choiceKey) return `${lists}, which is blank; each choice is a distinct value`
    if (seen.has(choiceKey)) return `${lists} twice; each choice is a distinct value`
    seen.add(choiceKey)
  }
  return null
}

/** "Done" and "done" are two options of a dropdown. */
function pickListChoiceKey(choice: string): string {
  return choice.trim()
}

/**
 * Compares numbers only and leaves the names to `checkCell`. A row with "#", "name", "sales" and
 * "#word:sales" has 4 names, less 1 word and 1 row key, which makes 2 cells for 2 columns. All
 * rows are gone through before the result is returned, so every overfull row is reported.
 */
function checkCellCounts({ columns, rows }: Dataset, report: Report): boolean {
  const numberColumns = columns.filter((column) => column.type === 'number').length
  const textColumns = columns.filter((column) => column.type === 'string').length
  let allFit = true
  rows.forEach((row, r) => {
    const names = Object.keys(row)
    const words = names.filter(isKeptMarkerWordKey).length
    const fullTexts = names.filter(isFullCellTextKey).length
    const cells = names.length - words - fullTexts - (Object.hasOwn(row, DATASET_ROW_KEY) ? 1 : 0)
    const tooMany = [
      cells > columns.length && `${cells} cells but the dataset has ${columns.length} columns`,
      words > numberColumns && `${words} kept words but the dataset has ${numberColumns} number columns`,
      fullTexts > textColumns && `${fullTexts} full texts but the dataset has ${textColumns} text columns`,
    ]
    for (const what of tooMany) {
      // An entry is `false` where the count fits.
      if (!what) continue
      allFit = false
      report(['rows', r], `row ${r} carries ${what}`)
    }
  })
  return allFit
}

type CellCheck = { readonly typeByKey: TypeByKey; readonly rowKeys: Set<string>; readonly report: Report }

function checkCell(row: Cells, r: number, name: string, { typeByKey, rowKeys, report }: CellCheck): void {
  const cell = row[name]
  const fail = (message: string) => report(['rows', r, name], message)
  // An ordinary name has to be a column. Whether its value suits the column is left to
  // `checkType`, so that a wrong type isn't reported twice.
  if (!isReservedCell(name)) {
    if (!typeByKey.has(name)) fail(`row ${r} carries "${name}", which is not one of the dataset's columns`)
    else if (typeof cell === 'string' && cell.length > MAX_DATASET_CELL_CHARS) {
      fail(`a cell may hold at most ${MAX_DATASET_CELL_CHARS} characters (MAX_DATASET_CELL_CHARS)`)
    }
    return
  }
  if (name === DATASET_ROW_KEY) {
    // A malformed key is reported and not remembered, so its repetition isn't reported as a
    // duplicate.
    if (!isDatasetRowKey(cell)) {
      const forms = 'a row key is "f:<n>" (a file row) or "a:<id>" (an added row)'
      fail(`row ${r} carries the row key ${JSON.stringify(cell)}; ${forms}`)
    } else if (rowKeys.has(cell)) fail(`row ${r} carries the row key "${cell}", which an earlier row already carries`)
    else rowKeys.add(cell)
    return
  }
  // The row key is dealt with above, so a reserved name that isn't a kept word is read as a full
  // text. Cutting the prefix off gives the column: "#word:sales" belongs to "sales".
  const problem = isKeptMarkerWordKey(name)
    ? problemOfKeptWord(row, name.slice(KEPT_MARKER_WORD_KEY_PREFIX.length), cell, typeByKey)
    : problemOfFullText(row, name.slice(FULL_CELL_TEXT_KEY_PREFIX.length), cell, typeByKey)
  if (problem) fail(`row ${r} keeps ${problem}`)
}

function problemOfKeptWord(row: Cells, column: string, word: unknown, typeByKey: TypeByKey): string | null {
  if (typeByKey.get(column) !== 'number') {
    return `a word for "${column}", but "${column}" is not a number column of the dataset`
  }
  if (typeof word !== 'string' || !isNoValueYetWord(word)) {
    const words = 'pending, unverified, n/a, tbd'
    return `${JSON.stringify(word)} for "${column}", which is not one of the words kept for a figure not in yet (${words})`
  }
  // Only `null` counts as empty. A cell that is absent reads as `undefined` and gets this issue
  // besides the one for the missing column.
  if (row[column] === null) return null
  return `a word for "${column}", but that cell is not empty — a word is kept only in place of a missing figure`
}

function problemOfFullText(row: Cells, column: string, text: unknown, typeByKey: TypeByKey): string | null {
  const what = `a full text for "${column}"`
  if (typeByKey.get(column) !== 'string') return `${what}, but "${column}" is not a text column of the dataset`
  // With the next check, this leaves lengths from 501 to 20,000.
  if (typeof text !== 'string' || text.length <= MAX_DATASET_CELL_CHARS) {
    return `${what} that is not longer than ${MAX_DATASET_CELL_CHARS} characters — a full text is kept only for a cell that was shortened`
  }
  if (text.length > MAX_DATASET_FULL_CELL_CHARS) {
    return `${what} of ${text.length} characters; the most kept is ${MAX_DATASET_FULL_CELL_CHARS} (MAX_DATASET_FULL_CELL_CHARS)`
  }
  // Shortens the text again and compares the result with the cell, so changing one of the two
  // without the other makes the dataset fail.
  return row[column] === shortenCell(text) ? null : `${what} that is not what that cell was shortened from`
}

function checkType(row: Cells, r: number, { key, type }: Pick<DatasetColumn, 'key' | 'type'>, report: Report): void {
  const cell = row[key]
  // Looks at the row's own properties, since a key such as "constructor" would otherwise be found
  // on every plain object.
  if (!Object.hasOwn(row, key)) {
    report(['rows', r, key], `row ${r} is missing column "${key}" (an empty cell is null, not absent)`)
  } else if (cell !== null && !cellMatchesType(cell, type)) {
    const wanted =
      type === 'date'
        ? "a date column; cells are a real 'YYYY-MM-DD' day or 'YYYY-MM' month"
        : `a ${type} column; got ${typeof cell}`
    report(['rows', r, key], `row ${r} column "${key}" is ${wanted}`)
  }
}

function cellMatchesType(cell: unknown, type: DatasetColumn['type']): boolean {
  // `Number.isFinite` converts nothing: the text "12" fails, and so do `NaN` and the infinities.
  if (type === 'number') return Number.isFinite(cell)
  return type === 'date' ? isDateCell(cell) : typeof cell === 'string'
}
