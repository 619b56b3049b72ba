/*
 * Tests the filter rules as plain functions and the chips through the rendered component. The
 * tables cover when a condition is complete, what an operator change does to its value, and how
 * typed numbers are read. The last test follows the keyboard focus as chips go one by one, with a
 * small stateful wrapper standing in for the real filter state.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import type { FilterCondition, FilterFieldType, FilterUnit } from '../../../bridge/tasks/task-filter'
import { conditionReady, filterValueLabel, formatFilterNumber, parseFilterNumber, withOp } from './condition-rules'
import { TaskFilterChips } from './task-filter-chips'
import { fittingChipCount } from './use-chip-fit'

type Value = FilterCondition['value']

test.each<[FilterFieldType, string, Value, boolean]>([
  ['enum', 'any_of', [], false],
  ['enum', 'set', null, false],
  ['date', 'is', '2026-03-07', false],
  ['date', 'on', '2026-03-07', true],
  ['text', 'contains', '  ', false],
  ['number', 'eq', 0, false],
  ['number', 'gt', 0, true],
  ['checkbox', 'checked', null, true],
])('%s %s %j is complete: %s', (type, op, value, isReady) => {
  // Each row uses the field `estimate`, which is why "equals 0" is incomplete while "more than 0"
  // passes. Fields other than numbers are judged by type alone.
  expect(conditionReady({ field: 'estimate', op, value }, type)).toBe(isReady)
})

test.each<[FilterFieldType, string, Value, string, Value]>([
  ['date', 'is', 'today', 'before', ''],
  ['date', 'on', '2026-03-07', 'before', '2026-03-07'],
  ['text', 'set', null, 'contains', ''],
  ['number', 'gt', 3, 'not_set', null],
])('%s %s %j becomes %s %j', (type, op, value, newOp, newValue) => {
  // A day survives the change from `on` to `before`, but a preset such as `today` does not survive
  // leaving `is`, since the other date operators need a day.
  expect(withOp({ field: 'f', op, value }, newOp, type).value).toEqual(newValue)
})

test.each<[string, FilterUnit, number | null]>([
  ['1D', 'hours', 28_800_000],
  ['-1', 'hours', null],
  ['-1', 'plain', -1],
  ['50 %', 'percent', 50],
  ['2h', 'plain', null],
  ['', 'plain', null],
])('"%s" in the unit %s is %s', (text, unit, value) => {
  // "1D" is lowercased and read as 8 hours: 8 × 3,600,000 = 28,800,000 ms. A minus is refused for
  // every unit but `plain`.
  expect(parseFilterNumber(text, unit)).toBe(value)
})

test('every number that is written is read back the same', () => {
  // "2h", the text without decimals, reads back as 7,200,000, so one decimal is added.
  expect(formatFilterNumber(5_400_000, 'hours')).toBe('1.5h')
  // Growing by a factor covers tiny and huge values in few steps, including those that print with
  // an exponent. Hours are rounded first because they are parsed to whole milliseconds.
  for (let value = 1e-9; value < 1e12; value *= 1.07) {
    expect(parseFilterNumber(formatFilterNumber(-value))).toBe(-value)
    expect(parseFilterNumber(formatFilterNumber(value, 'percent'), 'percent')).toBe(value)
    expect(parseFilterNumber(formatFilterNumber(Math.round(value), 'hours'), 'hours')).toBe(Math.round(value))
  }
})

test('a value that the field no longer offers shows as it is', () => {
  const field = { key: 'f', label: 'F', type: 'enum', options: [{ value: 'a', label: 'Stage' }] } as const
  // One value of each kind: an offered option, the marker for none, and one without an option.
  expect(filterValueLabel({ field: 'f', op: 'any_of', value: ['a', 'none', 'gone'] }, field)).toBe('Stage, None, gone')
})

test.each([
  [[80, 90, 100], 286, 3],
  [[80, 90, 100], 200, 1],
  [[300, 10], 200, 0],
])('of the chips %j, a room of %i shows %i', (widths, room, count) => {
  // 286 is exactly 80 + 90 + 100 plus twice 8, so an exact fit still shows all three.
  expect(fittingChipCount(widths, room, 40, 8)).toBe(count)
})

function Chips({ onEmptied }: { onEmptied: () => void }) {
  const [ids, setIds] = useState([...'abc'])
  const ready = ids.map((id) => ({
    condition: { id, field: id, op: 'set', value: null },
    field: { key: id, label: id, type: 'presence' as const },
  }))
  // Removal really changes the state, so that the chip leaves the DOM and the focus has to move.
  const filters = { ready, remove: (id: string) => setIds(ids.filter((other) => other !== id)) }
  return (
    <TaskFilterChips
      filters={filters}
      onOpenChip={vi.fn()}
      onEmptied={onEmptied}
      moreOpen={false}
      onMoreOpen={vi.fn()}
    />
  )
}

test('removing a chip hands the focus to the next, then to the one before, then to the caller', async () => {
  const onEmptied = vi.fn()
  render(<Chips onEmptied={onEmptied} />)
  const remove = (id: string) => screen.getByRole('button', { name: `Remove filter ${id} is set` })

  // With b gone, c follows it and gets the focus. Removing c leaves no chip after it, so a is
  // next; after a there is none, and the caller is told.
  await userEvent.click(remove('b'))
  expect(document.activeElement).toBe(remove('c'))
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(remove('a'))
  await userEvent.keyboard('{Enter}')
  expect(onEmptied).toHaveBeenCalledOnce()
})
