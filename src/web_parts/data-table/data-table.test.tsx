import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { drawnOrder, movedOrder, orderAfterChange } from './columns/column-order'
import { Table } from './table'
import { bodyItemsOf, type TableColumn } from './table-model'
import { useColumnSort } from './use-column-sort'
import { useRowSelection } from './use-row-selection'

type Row = { readonly id: string; readonly value?: string | number | null }
const rowsOf = (...ids: string[]): Row[] => ids.map((id) => ({ id }))
const entriesOf = (rows: readonly Row[]) => rows.map((row) => ({ id: row.id, row }))

test('a collapsed section keeps the places of its rows among the entries', () => {
  const sections = [
    { key: 'a', rows: rowsOf('1', '2', '3'), header: 'A', footer: 'end', collapsed: true },
    { key: 'b', rows: rowsOf('4'), footer: null, footerHeight: 20 },
  ]
  const items = bodyItemsOf(sections, entriesOf(sections.flatMap(({ rows }) => rows)), { rowHeight: 40 })
  expect(items.map(({ key, entryIndex, size }) => [key, entryIndex, size])).toEqual([
    ['header:a', -1, 40],
    ['row:4', 3, 40],
    ['footer:b', -1, 20],
  ])
})

test.each([
  { values: [10, 9], asc: [9, 10] },
  { values: ['9', '10'], asc: ['10', '9'] },
  { values: [null, 2, '', 1], asc: [1, 2, null, ''] },
])('$values are sorted to $asc, and stay in their order after the third press', ({ values, asc }) => {
  const entries = entriesOf(values.map((value, index) => ({ id: String(index), value })))
  const columns: TableColumn<Row>[] = [{ key: 'value', header: 'Value' }]
  const { result } = renderHook(() => useColumnSort(entries, columns, {}))
  const shown = () => result.current.sortedEntries.map(({ row }) => row.value)
  act(() => result.current.toggleSort('value'))
  expect(shown()).toEqual(asc)
  act(() => result.current.toggleSort('value'))
  act(() => result.current.toggleSort('value'))
  expect([result.current.sort, shown()]).toEqual([null, values])
})

test('selecting all takes the shown rows, and leaves the others as they are', () => {
  const onSelectionChange = vi.fn()
  const options = { defaultSelectedRowIds: ['elsewhere', 'a'], onSelectionChange }
  const { result } = renderHook(() => useRowSelection(entriesOf(rowsOf('a', 'b')), options))
  expect([result.current.allSelected, result.current.someSelected]).toEqual([false, true])
  act(() => result.current.toggleAll())
  act(() => result.current.toggleAll())
  expect(onSelectionChange.mock.calls).toEqual([[['elsewhere', 'a', 'b']], [['elsewhere']]])
})

test('a column moves between its walls', () => {
  const columns = ['a', 'title', 'b', 'c', 'd'].map((key) => ({ key, reorderable: key !== 'title' }))
  const moves = [
    ['d', 'b'],
    ['d', 'a'],
    ['a', 'd'],
    ['title', 'b'],
  ] as const
  const moved = ['a', 'title', 'd', 'b', 'c']
  expect(moves.map(([key, target]) => movedOrder(columns, key, target))).toEqual([moved, moved, null, null])
})

test('the person’s order outlasts added and removed columns, but not a new order of the caller', () => {
  const own = ['c', 'a', 'b']
  const added = orderAfterChange(own, ['a', 'b', 'c'], ['a', 'new', 'b', 'c'])
  expect(drawnOrder(added, ['a', 'new', 'b', 'c'])).toEqual(['c', 'a', 'new', 'b'])
  expect(orderAfterChange(own, ['a', 'b', 'c'], ['b', 'a', 'c'])).toEqual(['b', 'a', 'c'])
})

test('a click activates the row, but not on a control or in a cell that owns its clicks', async () => {
  const onRowActivate = vi.fn()
  const columns: TableColumn<Row>[] = [
    { key: 'id', header: 'Name' },
    { key: 'link', header: 'Link', cell: () => <button type="button">Call</button> },
    { key: 'own', header: 'Own', cell: () => 'quiet', ownsClicks: true },
  ]
  render(
    <Table
      ariaLabel="People"
      columns={columns}
      data={rowsOf('Ada')}
      getRowId={(row) => row.id}
      {...{ onRowActivate }}
    />,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Call' }))
  await userEvent.click(screen.getByText('quiet'))
  expect(onRowActivate).not.toHaveBeenCalled()
  await userEvent.click(screen.getByText('Ada'))
  expect(onRowActivate).toHaveBeenCalledWith('Ada')
})

test('a column is called by its name, not by the tools in its header', () => {
  const columns: TableColumn<Row>[] = [{ key: 'id', header: <i>Name, as text</i>, label: 'Name' }]
  render(<Table ariaLabel="People" columns={columns} data={[]} getRowId={(row) => row.id} resizable />)
  screen.getByRole('columnheader', { name: 'Name' })
})

test('a cell takes every key, whenever its caller answers, and the totals name their row', async () => {
  const onCellEdit = vi.fn()
  const columns: TableColumn<Row>[] = [
    { key: 'id', header: 'Name' },
    { key: 'value', header: 'Note', editable: true },
  ]
  const summaryRow = { label: 'Total', cells: { id: 'never shown' } }
  render(
    <Table
      ariaLabel="Notes"
      columns={columns}
      data={rowsOf('Ada')}
      getRowId={(row) => row.id}
      {...{ onCellEdit, summaryRow }}
    />,
  )
  await userEvent.type(screen.getByRole('textbox', { name: 'value for row 1' }), 'abc')
  expect(onCellEdit.mock.lastCall).toEqual(['Ada', 'value', 'abc'])
  const totals = screen.getByRole('rowheader', { name: 'Total' }).closest('tr')
  expect(totals && within(totals).queryByText('never shown')).toBeNull()
})

test('a selection stays while the table scrolls, and is copied with the rows between its ends', () => {
  const data = Array.from({ length: 2000 }, (_, place) => ({ id: `row-${place}` }))
  const columns: TableColumn<Row>[] = [{ key: 'id', header: 'Name' }]
  const copies: TableColumn<Row>[] = [{ key: 'id', header: 'Name', cell: ({ id }) => `copy of ${id}` }]
  const summaryRow = { label: 'All rows', cells: {} }
  render(
    <div data-testid="box" style={{ overflowY: 'auto' }}>
      <Table ariaLabel="Rows" getRowId={({ id }) => id} {...{ data, columns, summaryRow }} />
      <Table ariaLabel="Copies" getRowId={({ id }) => id} data={data} columns={copies} />
    </div>,
  )
  const select = (from: string, to: string) =>
    getSelection()?.setBaseAndExtent(screen.getByText(from), 0, screen.getByText(to), 0)
  const box = screen.getByTestId('box')
  function scrollTo(row: number) {
    box.scrollTop = row * 40
    fireEvent.scroll(box)
  }
  const isRendered = (...rows: number[]) => rows.map((row) => screen.queryByText(`row-${row}`) !== null)

  select('row-4', 'row-4') // A click. Shift+click selects from there.
  scrollTo(300)
  expect(isRendered(3, 4, 5, 300)).toEqual([false, true, false, true])
  select('row-4', 'row-300')
  scrollTo(600)
  expect(isRendered(3, 4, 150, 300, 600)).toEqual([false, true, false, true, true])
  fireEvent.copy(box)
  expect(isRendered(3, 4, 150, 300, 301)).toEqual([false, true, true, true, false])
  expect(screen.queryByText('copy of row-300')).toBeNull()
  select('row-600', 'All rows')
  fireEvent.copy(box)
  expect(isRendered(300, 600, 1000, 1999)).toEqual([false, true, false, true])
  getSelection()?.removeAllRanges()
  scrollTo(610)
  expect(isRendered(600, 1999)).toEqual([true, false])
})
