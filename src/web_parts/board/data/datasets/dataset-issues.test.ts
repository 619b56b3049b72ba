/*
 * Runs small datasets through `datasetIssues`, `csvByteLength` and `boundTabularDataset`, and
 * compares what comes back with exact results. Each case of the first test holds a few columns and
 * rows and the messages they must lead to, where an empty list stands for a dataset that passes.
 * The other two tests fix how the size is counted and which payloads are accepted.
 */
import { expect, test } from 'vitest'
import { boundTabularDataset } from './bound-tabular-dataset'
import { datasetIssues } from './dataset-issues'
import { MAX_DATASET_CELL_CHARS } from './dataset-limits'
import { csvByteLength } from './dataset-size'
import type { DatasetColumn, DatasetRow } from './tabular-dataset'

const NAME: DatasetColumn = { key: 'name', label: 'Name', type: 'string' }
const SALES: DatasetColumn = { key: 'sales', label: 'Sales', type: 'number' }
const DAY: DatasetColumn = { key: 'day', label: 'Day', type: 'date' }
/**
 * One character over the cap, the shortest text that may be kept as a full text.
 */
const LONG = 'é'.repeat(MAX_DATASET_CELL_CHARS + 1)
/**
 * 499 letters and the ellipsis make exactly 500 characters, which is what `shortenCell` has to
 * return for `LONG`.
 */
const SHORTENED = `${'é'.repeat(MAX_DATASET_CELL_CHARS - 1)}…`

test.each<[string, DatasetColumn[], Record<string, unknown>[], string[]]>([
  ['a sound row', [NAME, SALES, DAY], [{ '#': 'f:1', name: 'Oslo', sales: null, day: '2024-02' }], []],
  ['a repeated key', [NAME, { ...SALES, key: 'name' }], [{}], ['duplicate column key "name"']],
  ['a cell too many', [NAME], [{ name: 'a', x: 1 }], ['row 0 carries 2 cells but the dataset has 1 columns']],
  [
    'a strange cell in place of another',
    [NAME, SALES],
    [{ name: 'a', x: 1 }],
    ['"x", which is not one of the dataset', 'row 0 is missing column "sales"'],
  ],
  ['a day that does not exist', [DAY], [{ day: '2024-02-30' }], ['row 0 column "day" is a date column']],
  ['a number as text', [SALES], [{ sales: '12' }], ['row 0 column "sales" is a number column; got string']],
  ['a word beside a figure', [SALES], [{ sales: 12, '#word:sales': 'pending' }], ['that cell is not empty']],
  ['a word for a text', [NAME, SALES], [{ name: null, sales: 1, '#word:name': 'tbd' }], ['is not a number column']],
  [
    'a row key twice',
    [SALES],
    [
      { '#': 'a:x', sales: 1 },
      { '#': 'a:x', sales: 1 },
    ],
    ['an earlier row already carries'],
  ],
  ['a full text', [NAME], [{ name: SHORTENED, '#full:name': LONG }], []],
  ['the full text of another cell', [NAME], [{ name: 'é…', '#full:name': LONG }], ['not what that cell was shortened']],
])('%s', (_what, columns, rows, messages) => {
  const issues = datasetIssues({ columns, rows: rows as DatasetRow[] })
  // The length is compared too, since a loop over the expected messages alone would pass over an
  // extra issue. Messages are matched by position, so the order of the checks matters: the unknown
  // "x" comes before the missing "sales".
  expect(issues).toHaveLength(messages.length)
  messages.forEach((message, index) => {
    expect(issues[index]?.message).toContain(message)
  })
})

test('measures a dataset as CSV, with a repeated title once', () => {
  const rows = Array.from({ length: 1000 }, () => ({ a: 'b' }))
  expect(csvByteLength({ columns: [{ key: 'a', label: 'A', type: 'string' }], rows: rows.slice(0, 1) })).toBe(4)
  // One letter more than above in bytes, not in characters: "é" takes two bytes in UTF-8.
  expect(csvByteLength({ columns: [{ key: 'a', label: 'é', type: 'string' }], rows: rows.slice(0, 1) })).toBe(5)
  expect(csvByteLength({ columns: [{ key: 'a', label: 'A', type: 'string', blockTitles: true }], rows })).toBe(4)
})

test('reads a sound payload as itself, and nothing else', () => {
  const payload = { dataset: { columns: [NAME], rows: [{ name: 'Oslo' }] } }
  // `toBe` compares identity, so a copy with equal contents would fail.
  expect(boundTabularDataset(payload)).toBe(payload)
  const task = { id: 't', values: {} }
  const listTasks = { canEdit: true, columns: {}, rows: [task, task] }
  // One task too many: the cells of a row would edit another row's task.
  for (const other of [
    null,
    [],
    'text',
    { dataset: 1 },
    { dataset: { columns: [NAME], rows: [1] } },
    { ...payload, listTasks },
  ]) {
    expect(boundTabularDataset(other)).toBeNull()
  }
})
