/*
 * Renders `DataView` on small hand-made datasets and checks the text, roles and focus that a
 * reader would meet. The table tests read the rows through `rowTexts`, which joins the cells of a
 * row without a gap, so the expected strings are joined too. Most cases start from the shared
 * `props` and `SHEET` and override `data` where they need other rows. Columns are named by key in
 * some places and by label in others, and the expectations hold for both.
 */
import { cleanup, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'
import type { DatasetRow } from '../../data/datasets/tabular-dataset'
import { DataView } from '../data-view'

afterEach(cleanup)

const COLUMNS = [
  { key: 'project', label: 'project_name', type: 'string' },
  { key: 'level', label: 'Level', type: 'string' },
  { key: 'hours', label: 'Hours', type: 'number' },
]
/**
 * `more` is spread last, so an extra key can be added beside the three columns or replace one of
 * them.
 */
const row = (project: string, level: string, hours: number | null, more = {}): DatasetRow => {
  return { project, level, hours, ...more }
}
/**
 * The third row has no hours but carries a word under `#word:hours`. The table shows that word in
 * the cell, and the missing number is what makes a total of Hours impossible.
 */
const SHEET = {
  dataset: {
    columns: COLUMNS,
    rows: [
      row('Hall', 'Project', 12),
      row('Hall', 'Task', 9),
      row('Hall', 'Task', null, { '#word:hours': 'pending' }),
      row('School', 'Project', 30),
    ],
  },
}
const props = { source: 'dataset.user', data: SHEET, title: 'Hours' } as const
/**
 * Queries the document afresh at each call, so it can be called again after a click. Index 0 is
 * the header row.
 */
const rowTexts = () =>
  within(screen.getByRole('table'))
    .getAllByRole('row')
    .map((element) => element.textContent)

test('sorts by a header, and goes back to the order of the file', async () => {
  render(<DataView {...props} kind="table" totals={['hours', 'Nothing']} />)
  const file = rowTexts()
  // The slice skips the header and stops after the four data rows, which keeps whatever follows
  // them out of the comparison.
  expect(file.slice(1, 5)).toEqual(['HallProject12', 'HallTask9', 'HallTaskpending', 'SchoolProject30'])
  expect(screen.getByText(/No total for Hours: Some rows have no value/)).toBeTruthy()
  expect(screen.getByText(/No total for "Nothing"/)).toBeTruthy()
  const header = screen.getByRole('button', { name: 'Hours' })
  await userEvent.click(header)
  expect(rowTexts()[1]).toBe('SchoolProject30')
  expect(screen.getByRole('columnheader', { name: 'Hours' }).getAttribute('aria-sort')).toBe('descending')
  // The first click sorted downwards. Two more clicks complete the cycle, and the whole table has
  // to equal the text read before sorting.
  await userEvent.click(header)
  await userEvent.click(header)
  expect(rowTexts()).toEqual(file)
})

test('folds the details of a group', async () => {
  const rowGroups = { by: 'project', parent: { column: 'Level', in: ['Project'] } }
  render(<DataView {...props} kind="table" rowGroups={rowGroups} />)
  // Hall has two Task rows under its Project row, while School has a Project row alone and so gets
  // no toggle.
  expect(screen.getAllByTestId('genui-table-group-toggle')).toHaveLength(1)
  await userEvent.click(screen.getByRole('button', { name: 'Hall details' }))
  expect(rowTexts().slice(1)).toEqual(['HallProject12', 'SchoolProject30'])
})

test('turns pages without leaving the focus on a disabled button', async () => {
  // At 25 rows a page, 30 rows leave 5 for the second page, which is also the last.
  const rows = Array.from({ length: 30 }, (_, index) => row(`Room ${index}`, 'Task', index))
  render(<DataView {...props} data={{ dataset: { columns: COLUMNS, rows } }} kind="table" />)
  expect(screen.getByRole('status').textContent).toBe('Rows 1–25 of 30')
  await userEvent.click(screen.getByRole('button', { name: 'Next page' }))
  expect(screen.getByRole('status').textContent).toBe('Rows 26–30 of 30')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Previous page' }))
})

test('says why there is no figure, and why there are rows in place of a chart', () => {
  render(<DataView {...props} kind="metric" column="Revnue" aggregate="total" />)
  expect(screen.getByText(/^Revnue: "Revnue" is not a column/)).toBeTruthy()
  // Without this the earlier card would still be in the document when the next one is queried.
  cleanup()
  render(<DataView {...props} kind="bar" groupBy="Country" metric="Hours" />)
  expect(screen.getByText(/^Shown as a table: "Country" does not name a column/)).toBeTruthy()
  cleanup()
  render(<DataView {...props} kind="table" data={{ dataset: 'cut' }} />)
  expect(screen.getByText(/^This dataset could not be read/)).toBeTruthy()
})

test('a folded table adds neither the sums of groups nor the file’s own total', () => {
  // The right total is 30. Adding the four rows would give 90, and adding the parent row to the
  // file's own Total row would give 60.
  const rows = [row('Hall', 'Project', 30), row('Hall', 'Task', 10), row('Hall', 'Task', 20), row('Total', '', 30)]
  const rowGroups = { by: 'project', parent: { column: 'Level', in: ['Project'] } }
  render(
    <DataView
      {...props}
      data={{ dataset: { columns: COLUMNS, rows } }}
      kind="table"
      {...{ rowGroups }}
      totals={['hours']}
    />,
  )
  // `\D` asks for a non-digit before the 30, so a sum such as 130 does not pass.
  expect(rowTexts().at(-1)).toMatch(/\D30$/)
})

test('a figure is compared with an earlier period without its total, too', () => {
  const days = { start: '2026-03-01', end: '2026-03-31' }
  // 10 and 20 make 30, and counting the Total row would make 60. The earlier period uses the same
  // rows, so "no change" appears only if that row is treated alike on both sides.
  const rows = [row('Hall', 'Task', 10), row('Barn', 'Task', 20), row('Total', '', 30)]
  const previous = { start: '2026-02-01', end: '2026-02-28', benchmark: 'previous_period', rows }
  const data = { dataset: { columns: COLUMNS, rows }, window: { kind: 'applied', ...days, previous } }
  render(<DataView {...props} data={data} kind="metric" column="hours" aggregate="total" />)
  expect(document.body.textContent).toContain('30')
  expect(document.body.textContent).toMatch(/no change/i)
})

test('a price is divided by another', () => {
  const price = (key: string, label: string) => ({ key, label, type: 'number' })
  const columns = [price('unit_price', 'Unit price'), price('unit_cost', 'Unit cost')]
  const data = { dataset: { columns, rows: [{ unit_price: 12, unit_cost: 4 }] } }
  const rates = [{ label: 'Markup', numerator: 'Unit price', denominator: 'Unit cost' }]
  render(<DataView {...props} data={data} kind="table" rates={rates} />)
  // The cells are 12, 4 and the rate 12 / 4, printed as 3.00.
  expect(rowTexts()[1]).toBe('1243.00')
})
