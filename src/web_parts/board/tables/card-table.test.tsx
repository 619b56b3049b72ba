import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { A2uiBoardProvider } from '../contract/board-context'
import { DataView } from '../views/data-view'
import type { DataViewProps } from '../views/data-view-props'
import { attach, PRINT_FIT_ATTRIBUTE, PRINT_NATURAL_WIDTH_PROPERTY } from './print-fit'

afterEach(() => {
  cleanup()
  localStorage.clear()
  vi.restoreAllMocks()
})

const column = (key: string, label: string, type = 'number') => ({ key, label, type })
const table = (rows: number): DataViewProps => ({
  kind: 'table',
  source: 'dataset.user',
  title: 'Rooms',
  tableId: 'rooms',
  data: {
    dataset: {
      columns: [column('room', 'Room', 'string'), column('hours', 'Hours'), column('planned', 'Hours')],
      rows: Array.from({ length: rows }, (_, index) => ({ room: `Room ${index % 2}`, hours: index, planned: 10 })),
    },
  },
})

function onBoard(dashboardId: string, props: DataViewProps) {
  return (
    <A2uiBoardProvider value={{ dashboardId, viewerScope: 'maren', canEdit: false, selectedWeekStart: '2026-03-02' }}>
      <DataView {...props} />
    </A2uiBoardProvider>
  )
}
const handles = () => screen.getAllByRole('separator', { name: 'Resize Hours' })

test('a column is widened by keyboard, also beside one of the same name, and stays so on its board', async () => {
  const { unmount } = render(onBoard('first', table(3)))
  handles()[1]?.focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  const widened = Number(handles()[1]?.getAttribute('aria-valuenow'))
  expect(widened).toBeGreaterThan(Number(handles()[0]?.getAttribute('aria-valuenow')))
  expect(screen.getAllByRole('columnheader', { name: 'Hours' })[1]?.getAttribute('aria-sort')).toBeNull()
  await waitFor(() => expect(localStorage).toHaveLength(1))
  unmount()
  const again = render(onBoard('first', table(3)))
  expect(handles().map((handle) => Number(handle.getAttribute('aria-valuenow')))[1]).toBe(widened)
  again.unmount()
  render(onBoard('second', table(3)))
  expect(Number(handles()[1]?.getAttribute('aria-valuenow'))).toBeLessThan(widened)
})

test('a drag that the system cancels leaves the width as it was', () => {
  render(onBoard('first', table(3)))
  const handle = handles()[0] ?? document.body
  const before = handle.getAttribute('aria-valuenow')
  fireEvent.pointerDown(handle, { button: 0, clientX: 100 })
  fireEvent.pointerMove(window, { clientX: 300 })
  expect(handle.getAttribute('aria-valuenow')).not.toBe(before)
  fireEvent.pointerCancel(window)
  expect(handle.getAttribute('aria-valuenow')).toBe(before)
  expect(localStorage).toHaveLength(0)
})

test('shows all rows at once on a sheet, and pages of a table that is too large for it', () => {
  const { rerender } = render(<DataView {...table(60)} layout="sheet" />)
  expect(within(screen.getByRole('region', { name: 'Rooms, all rows' })).getAllByRole('row')).toHaveLength(61)
  rerender(<DataView {...table(3000)} layout="sheet" />)
  expect(screen.getAllByRole('row')).toHaveLength(26)
  expect(screen.getByText('This table is too long to show all its rows at once.')).toBeTruthy()
})

test('every press on a header changes the order, and leads to the first page', async () => {
  render(<DataView {...table(60)} sortBy="Room" />)
  const press = async (name: string) => {
    await userEvent.click(screen.getByRole('button', { name }))
    return `${screen.getAllByRole('row')[1]?.textContent} ${screen.getByRole('status').textContent}`
  }
  expect(await press('Next page')).toContain('Rows 26–50 of 60')
  expect(await press('Room')).toContain('Room 0')
  expect(await press('Next page')).toContain('Rows 26–50')
  expect(await press('Room')).toMatch(/^Room 1.* Rows 1–25 /)
  expect(await press('Room')).toMatch(/^Room 0.* Rows 1–25 /)
})

test('rates, colours and totals of a table', async () => {
  const rates = [{ label: 'Share', numerator: 'hours', denominator: 'planned', digits: 1 }]
  const props = { ...table(30), rates, totals: ['hours', 'Share'], rowTintBy: 'Room', sortBy: 'share', limit: 5 }
  const { rerender } = render(<DataView {...props} />)
  expect(screen.getAllByRole('row').map((row) => row.textContent)).toEqual([
    'RoomHoursHoursShare▼',
    ...[29, 28, 27, 26, 25].map((hours) => `Room ${hours % 2}${hours}10${(hours / 10).toFixed(1)}`),
    'Total of all rows 4351.5',
  ])
  expect(within(screen.getByRole('list', { name: 'Row colours by Room' })).getAllByRole('listitem')).toHaveLength(2)
  rerender(<DataView {...props} rowTintBy="hours" changeColumns={['Hours']} />)
  expect(screen.getByText(/^The rows have no colors: Hours shows changes/)).toBeTruthy()
})

test('where styles can’t scale a printed table, a listener does', () => {
  const listeners: ((event: { matches: boolean }) => void)[] = []
  vi.stubGlobal('matchMedia', () => ({
    matches: false,
    addEventListener: (_name: string, listener: (typeof listeners)[number]) => listeners.push(listener),
  }))
  const page = document.createElement('div')
  const wide = document.createElement('table')
  page.append(wide)
  vi.spyOn(page, 'clientWidth', 'get').mockReturnValue(300)
  vi.spyOn(wide, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 600, 10))
  const { detach } = attach(wide)
  expect(wide.style.getPropertyValue(PRINT_NATURAL_WIDTH_PROPERTY)).toBe('600px')
  for (const listener of listeners) listener({ matches: true })
  expect(wide.style.zoom).toBe('0.5')
  detach()
  expect([wide.hasAttribute(PRINT_FIT_ATTRIBUTE), wide.style.zoom]).toEqual([false, ''])
  vi.unstubAllGlobals()
})
