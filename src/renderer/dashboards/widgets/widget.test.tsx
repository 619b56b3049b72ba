/*
 * Renders whole widgets and checks what a reader gets: the table's rows, the tick labels, the
 * pointer readout and the note below a cut table. The trend tests share one widget whose
 * comparison has a null value and one point more than there are periods.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'
import { Widget } from './widget'

const point = (label: string, value: number) => ({ label, value, display: `${value} kg` })
const TREND: DashboardWidget = {
  id: 'trend',
  kind: 'trend',
  title: 'Panels',
  points: [point('Mon', 1), point('Tue', 2)],
  comparison: {
    label: 'Last week',
    currentLabel: null,
    points: [
      { value: 3, display: '3 kg' },
      { value: null, display: null },
      { value: 900, display: '900 kg' },
    ],
  },
  style: 'bars',
  empty: null,
  notes: [],
}

test('a comparison beyond the last period is in neither the drawing nor the table', () => {
  const { container } = render(<Widget widget={TREND} webLink={null} />)
  const cells = screen.getAllByRole('row').map(({ textContent }) => textContent)
  expect(cells).toEqual(['PeriodThis periodLast week', 'Mon1 kg3 kg', 'Tue2 kg—'])
  const ticks = [...container.querySelectorAll('svg text')].map(({ textContent }) => textContent)
  // With the 900 on the axis, the ticks would be 0, 250, 500, 750 and 1K, and there would be no 3.
  expect(ticks).toContain('3')
  expect(ticks).not.toContain('900')
})

test('the pointer reads out the nearest period', () => {
  const { container } = render(<Widget widget={TREND} webLink={null} />)
  // The last svg is the pointer layer, which has the handlers; the one before it is the drawing.
  const drawing = [...container.querySelectorAll('svg')].at(-1) as SVGSVGElement // It has just been rendered.
  // At the assumed width of 560 the bars stand at 176 and 424, so 60 is nearest to Mon and 540 to
  // Tue.
  fireEvent.pointerMove(drawing, { clientX: 60 })
  expect(screen.getByText('Mon: 1 kg · 3 kg')).toBeTruthy()
  fireEvent.pointerMove(drawing, { clientX: 540 })
  expect(screen.getByText('Tue: 2 kg')).toBeTruthy()
  fireEvent.pointerLeave(drawing)
  expect(screen.queryByText('Tue: 2 kg')).toBeNull()
})

test('a table that is cut says how many rows it shows', () => {
  const table: DashboardWidget = {
    id: 'table',
    kind: 'table',
    title: 'Clients',
    columns: [
      { label: 'Name', numeric: false },
      { label: 'Visits', numeric: true },
    ],
    rows: [['Harbour Hall']],
    totalRows: 1200,
  }
  render(<Widget widget={table} webLink="https://vemra.example/dashboards" />)
  expect(screen.getByText('Showing 1 of 1,200 rows')).toBeTruthy()
  expect(screen.getByRole('link', { name: 'Open on the web' })).toBeTruthy()
})
