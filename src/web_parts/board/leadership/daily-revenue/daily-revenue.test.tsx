/*
 * Tests the text helpers with plain values and the whole board with raw payloads. The fixtures
 * nest, a line in a table in a section in a view, and leave out fields that the schemas fill in,
 * so the rendering tests depend on those defaults too.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { A2uiDailyRevenueBoard } from '../daily-revenue-board'
import type { DailyRevenueChip } from './daily-revenue-payload'
import { chipText, dailyRevenueRefreshedLabel } from './daily-revenue-texts'

// The Oslo case crosses midnight: 23:30 UTC is 00:30 there, so the day has to move along with the
// hour.
test.each([
  ['2026-03-09T09:05:00Z', 'UTC', '9 Mar 2026, 09:05'],
  ['2026-03-09T23:30:00Z', 'Europe/Oslo', '10 Mar 2026, 00:30'],
  ['yesterday', 'UTC', 'yesterday'],
])('%s in %s reads %s', (readAt, timeZone, label) => {
  expect(dailyRevenueRefreshedLabel(readAt, timeZone)).toBe(label)
})

test.each<{ chip: Partial<DailyRevenueChip>; label: string; tip: string }>([
  { chip: { offBy: -120 }, label: 'Sheet is off $120.00', tip: 'The sheet is $120.00 higher' },
  { chip: { offBy: 5, currency: 'EUR' }, label: 'Sheet is off €5.00', tip: 'The sheet is €5.00 lower' },
  {
    chip: { differences: [{ name: 'Alameda', difference: 5, currency: 'no code' }] },
    label: 'Sheet is off',
    tip: 'Alameda: the sheet is $5.00 lower',
  },
])('$label', ({ chip, ...texts }) => {
  // The spread comes last, so a case overrides just what it names. Where `offBy` stays null, the
  // label has no amount.
  expect(chipText({ state: 'off', offBy: null, currency: 'USD', ...chip })).toEqual(texts)
})

const LINE = { name: 'Alameda', amount: null }
const TABLE = { id: 'all', lineHeader: 'Store', lines: [LINE, { ...LINE, amount: 0, variance: 0 }], total: LINE }
const SECTION = { id: 'stripe', title: 'Payments', chip: { state: 'matches' }, tables: [TABLE] }
const VIEW = { month: '2026-03', readAt: '', today: [SECTION], startOfMonth: [] }

test('a missing amount isn’t a zero', () => {
  render(<A2uiDailyRevenueBoard title="Revenue" data={{ view: VIEW, sheetId: '../../x' }} />)
  // The amount is the last cell of each row. Two lines make four texts, since the header and the
  // total are rows as well.
  const amounts = screen.getAllByRole('row').map((row) => row.lastElementChild?.textContent)
  const none = '—There is no figure for this.'
  // `textContent` joins the dash with the sentence for screen readers, and the zero line's amount
  // with its variance.
  expect(amounts).toEqual(['Amount', none, '$0.00$0.00', none])
  expect(screen.getByText('Sheet agrees')).toBeTruthy()
  expect(screen.queryByRole('link')).toBeNull()
})

test('a word or a time that can’t be read costs only itself', () => {
  // The unknown state turns the chip into null, and the four rows are still drawn.
  const section = { ...SECTION, chip: { state: 'not compared yet' } }
  render(<A2uiDailyRevenueBoard title="Revenue" data={{ view: { ...VIEW, readAt: null, today: [section] } }} />)
  expect(screen.getAllByRole('row')).toHaveLength(4)
  expect(screen.queryByText(/^Sheet|^Read/)).toBeNull()
})

test.each([null, {}, { view: { ...VIEW, today: [{ ...SECTION, tables: [{ ...TABLE, lines: [{}] }] }] } }])(
  'a payload that can’t be read says so',
  (data) => {
    render(<A2uiDailyRevenueBoard title="Revenue" data={data} />)
    screen.getByText(/couldn’t be read/)
  },
)
