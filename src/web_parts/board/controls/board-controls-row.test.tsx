/*
 * Checks the row of board controls as a viewer meets it, by accessible names, focus and keyboard,
 * and then the functions that word weeks, captions, history lines and date buttons. The row's
 * tests render through `show`, which returns the spy that receives each change as a control's key
 * and its new value. The spy feeds nothing back, so the row goes on showing the controls it was
 * drawn with, even after a pick. Dates that count as today are passed in as text, which keeps the
 * expected labels independent of the day of the run.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { DeclaredControls } from '../contract/declared-controls'
import type { ResolvedControls } from '../contract/resolved-controls'
import { A2uiBoardControlsRow } from './board-controls-row'
import { describeChange } from './controls-history'
import { a2uiSourceCaption, dateRangeButtonLabel, weekLabel } from './picker-labels'
import { weekChoices } from './pickers/week-range-picker'

const STORES = ['a.example', 'b.example']
/**
 * The state that most tests start from. The dates agree with their preset: 18 days from February
 * 11 and 10 in March make 28. `store: null` stands for all stores, and only `b.example` has a name
 * of its own. `satisfies` checks the shape but keeps the exact types, so that a test can spread
 * `drawn.store` and change one field.
 */
const drawn = {
  dates: { kind: 'dateRange', preset: 'last_28_days', start: '2026-02-11', end: '2026-03-10' },
  compare: { kind: 'compare', on: true },
  store: { kind: 'store', store: null, choices: STORES, names: { 'b.example': 'Shop B' } },
  client: {
    ...{ kind: 'client', client: 'c1', name: 'Harbour Hall' },
    choices: [
      { id: 'c1', name: 'Harbour Hall' },
      { id: 'c2', name: 'Museum of Tides' },
    ],
  },
  view: { kind: 'view', view: 'all', clients: [] },
} satisfies ResolvedControls

/**
 * `kinds` decides which controls appear, so `drawn` can hold more than a test declares. An empty
 * `disabledReason` leaves the pickers open.
 */
function show(kinds: DeclaredControls, { resolved = drawn as ResolvedControls, disabledReason = '' } = {}) {
  const onChange = vi.fn()
  const controls = { declared: kinds, resolved, values: {}, disabledReason, onChange }
  render(<A2uiBoardControlsRow controls={{ ...controls, canEdit: true, history: null, showsStoreScope: true }} />)
  return onChange
}
/**
 * Declared together, these three share a single button.
 */
const pill = { dates: { kind: 'dateRange' }, compare: { kind: 'compare' }, store: { kind: 'store' } } as const
/**
 * Reads the `aria-label` alone: an element named by its text content gives `undefined` or `null`
 * here.
 */
const focusedName = () => document.activeElement?.getAttribute('aria-label')

test('one button carries dates, comparison and store, and hands on only what was changed', async () => {
  const onChange = show(pill)
  expect(screen.getAllByRole('button')).toHaveLength(1)
  const name = 'Figures shown: Last 28 days vs the previous period · All stores'
  await userEvent.click(screen.getByRole('button', { name }))
  // Opening moves the focus to the choice in force, not merely to the first one.
  expect(document.activeElement).toBe(screen.getByRole('radio', { name: 'Last 28 days' }))
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  // Applying an untouched form must report nothing, or each look at the dialog would count as a
  // change.
  expect(onChange).not.toHaveBeenCalled()
  expect(focusedName()).toBe(name)

  // Works only because the focus has come back to the button, as the line before makes sure.
  await userEvent.keyboard('{Enter}')
  await userEvent.click(screen.getByRole('radio', { name: 'Last year' }))
  await userEvent.click(screen.getByRole('radio', { name: 'Shop B' }))
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  // Comparing the whole list of calls also proves that the untouched dates were not handed on. The
  // labels come back as values: "Shop B" as `b.example`.
  expect(onChange.mock.calls).toEqual([
    ['compare', { benchmark: 'last_year' }],
    ['store', { store: 'b.example' }],
  ])
})

test('a board of one store goes back to all stores', async () => {
  const onChange = show(pill, { resolved: { ...drawn, store: { ...drawn.store, store: 'b.example' } } })
  await userEvent.click(screen.getByRole('button'))
  await userEvent.click(screen.getByRole('radio', { name: 'All stores' }))
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  // All stores is handed on as a bare `null`, not as `{ store: null }`.
  expect(onChange.mock.calls).toEqual([['store', null]])
})

test('days of one’s own are applied once they are right', async () => {
  const onChange = show({ dates: { kind: 'dateRange' } })
  await userEvent.click(screen.getByRole('button'))
  await userEvent.click(screen.getByRole('radio', { name: 'Custom dates' }))
  const end = screen.getByLabelText('To')
  // Only the end is emptied. The start keeps the drawn 2026-02-11, which is why the expected
  // change has a start that nobody typed.
  await userEvent.clear(end)
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  expect(screen.getByRole('alert').textContent).toBe('Pick both a start and an end date.')
  await userEvent.type(end, '2026-02-20')
  // The message goes as soon as the date is filled in, before the next Apply.
  expect(screen.queryByRole('alert')).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  expect(onChange).toHaveBeenCalledWith('dates', { start: '2026-02-11', end: '2026-02-20' })
})

test('a client is found and picked by keyboard alone', async () => {
  const onChange = show({ client: { kind: 'client' } })
  await userEvent.tab()
  await userEvent.keyboard('{ArrowDown}')
  // The search ignores case and the spaces around the text, so " TIDES " leaves "Museum of Tides"
  // for Enter to pick.
  await userEvent.keyboard(' TIDES {Enter}')
  expect(onChange).toHaveBeenCalledWith('client', { client: 'c2' })
  // Still the old client, since the spy doesn't change what the row was drawn with. What counts
  // here is that the focus is back on the button.
  expect(focusedName()).toBe('Client: Harbour Hall')
  await userEvent.keyboard('{ArrowDown}')
  const list = screen.getByRole('listbox')
  // One more than the two clients in `choices`. A search text kept from the first opening would
  // have left fewer.
  expect(within(list).getAllByRole('option')).toHaveLength(3)
  await userEvent.keyboard('{Enter}')
  // The one call is the earlier pick: Enter on the choice already in force adds none.
  expect(onChange).toHaveBeenCalledTimes(1)
})

test('a reason closes every picker but the viewer’s own choice of a store', async () => {
  const disabledReason = 'Only the owner can change this'
  show(pill, { disabledReason })
  await userEvent.click(screen.getByRole('button'))
  // The focus skips the dates, which are closed, and lands on the first group that can still be
  // used.
  expect(document.activeElement).toBe(screen.getByRole('radio', { name: 'All stores' }))
  const dates = screen.getByRole<HTMLInputElement>('radio', { name: 'Last 28 days' })
  // The fieldset is asked because a radio's own `disabled` stays false when only the fieldset
  // around it is disabled. Without a fieldset this gives `undefined`, and the test fails.
  expect(dates.closest('fieldset')?.disabled).toBe(true)
})

test('a control that can’t be read costs its own picker', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // `clients` has to be a list or `null`, so 3 fails the schema. The cast gets it past the
  // compiler, as data from a server would come.
  const broken = { ...drawn, view: { kind: 'view', view: 'all', clients: 3 } } as unknown as ResolvedControls
  show({ view: { kind: 'view' }, client: { kind: 'client' }, weeks: { kind: 'weekRange' } }, { resolved: broken })
  expect(screen.getByText('View: couldn’t be shown')).toBeTruthy()
  expect(screen.getByRole('button', { name: 'Client: Harbour Hall' })).toBeTruthy()
})

test('weeks reach back to those of the range, and carry another year', () => {
  const weeks = weekChoices({ start: '2012-10-08', end: '2026-03-11' }, '2026-03-11')
  // From 2012-10-08 to 2026-03-09 is 700 weeks, so a list without gaps would have 701 entries. 522
  // means that weeks in between are left out while the range's own first week stays. The last
  // entry is the Monday of the week that today, a Wednesday, falls in.
  expect([weeks.length, weeks[0], weeks.at(-1)]).toEqual([522, '2012-10-08', '2026-03-09'])
  // The month is repeated only when the week crosses into another, and the year appears only when
  // it differs from today's.
  expect(weekLabel('2026-03-30', '2026-04-20')).toBe('Mar 30 – Apr 5')
  expect(weekLabel('2025-03-03', '2026-04-20')).toBe('Mar 3–9, 2025')
})

test('captions and the history name what was chosen', () => {
  const source = { kind: 'source', source: 'shopify', choices: [] } satisfies ResolvedControls[string]
  const scope = 'Shopify · Harbour Hall, All stores'
  expect(a2uiSourceCaption({ source, ...drawn }, '2026-03-11')).toBe(`${scope} · Feb 11 – Mar 10, 2026`)
  // Without dates the caption falls back to the last full week: today is Wednesday, March 11, so
  // Monday the 2nd to Sunday the 8th.
  expect(a2uiSourceCaption({ source }, '2026-03-11')).toBe('Shopify · Mar 2–8')
  const weeks = { kind: 'weekRange', start: 'soon', end: 'soon', selectedWeekStart: 'soon' } as const
  // Dates that can't be read lead to the same fallback instead of an error.
  expect(a2uiSourceCaption({ source, weeks }, '2026-03-11')).toBe('Shopify · Mar 2–8')
  // No source control, no caption, whatever else the board was drawn with.
  expect(a2uiSourceCaption(drawn, '2026-03-11')).toBeNull()
  const change = { id: '1', changedAt: '2026-03-05T09:00:00Z', changedBy: 'Maren', previousValue: null }
  // Builds a history line from a key and a new value. The previous value is `null` throughout,
  // which reads as "the default".
  const line = (controlKey: string, newValue: Parameters<typeof describeChange>[0]['newValue']) =>
    describeChange({ ...change, controlKey, newValue }, { ...pill, client: { kind: 'client' } }, drawn)
  // The change holds only the id `c2`; the name comes from the choices in `drawn`.
  expect(line('client', { client: 'c2' })).toBe('Mar 5, 2026, Maren: Client from the default to Museum of Tides')
  expect(line('compare', false)).toBe('Mar 5, 2026, Maren: Compared with from the default to Nothing')
})

// Running periods end yesterday. On January 2 this month is January 1 alone; on January 1 it has
// no finished day, so the whole period before is shown and the preset's name is dropped.
// `last_quarter` keeps its name on that day, as it still fits.
test.each([
  ['month_to_date', '2027-01-02', 'This month · Jan 1, 2027'],
  ['month_to_date', '2027-01-01', 'Dec 1–31, 2026'],
  ['this_quarter', '2027-01-01', 'Oct 1 – Dec 31, 2026'],
  ['last_quarter', '2027-01-01', 'Last quarter · Oct 1 – Dec 31, 2026'],
] as const)('%s on %s reads "%s"', (preset, today, label) => {
  // Only the preset is passed, without a start or an end, so the days in the label are worked out
  // from `today`.
  expect(dateRangeButtonLabel({ preset }, today, null)).toBe(label)
})
