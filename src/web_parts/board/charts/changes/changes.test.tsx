/*
 * Checks the wording of changes: the compact text of a movement, what a refused comparison shows
 * and says, how a table cell's value and display become a change, and how change columns are
 * recognised. The texts are compared exactly, down to the true minus sign, which is not a hyphen.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ShopifyCroPresentationProvider } from '../../contract/card-surroundings'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import type { Movement } from '../../series/comparison/movement'
import { A2uiCompactComparison, a2uiCompactMovementText } from './comparison'
import { tableChangeCell, tableChangeColumnNamer } from './table-changes'

/**
 * A movement upwards without a percentage. A case gives just the fields it is about, and they
 * replace these.
 */
const movement = (change: Partial<Movement>): Movement => ({
  kind: 'movement',
  direction: 'up',
  valence: 'good',
  movementText: 'Up 12 orders',
  percentText: null,
  percentNote: null,
  windowText: 'Mar 2–8 vs Feb 23–Mar 1',
  ...change,
})

test.each([
  [{ percentText: '12.5%' }, '+12.5% vs prior'],
  [{}, '+12 orders vs prior'],
  [{ direction: 'down', movementText: 'Down $40.00' }, '−$40.00 vs prior'],
  [{ direction: 'flat', movementText: 'No change' }, 'No change vs prior'],
] as const)('%o reads "%s"', (change, text) => {
  // A percentage wins over the wording. Without one, the leading "Up" or "Down" becomes a sign,
  // and "No change" stays as it is.
  expect(a2uiCompactMovementText(movement(change), 'vs prior')).toBe(text)
})

test('a short refusal is a dash to see, and a sentence to hear', () => {
  const reason = 'No orders in Mar 2–8.'
  const { container, rerender } = render(
    <A2uiCompactComparison comparison={{ kind: 'refused', reason: COMPARISON_COPY.compareOff }} />,
  )
  // With comparison switched off, the dash stands alone, without "vs prior".
  expect(container.querySelector('[aria-hidden]')?.textContent).toBe('—')
  expect(screen.getByText(COMPARISON_COPY.compareOff)).toBeTruthy()
  rerender(<A2uiCompactComparison comparison={{ kind: 'refused', reason }} />)
  // Outside the provider, any other reason is shown in full, with no dash.
  expect(container.textContent).toBe(reason)
  rerender(
    <ShopifyCroPresentationProvider value>
      <A2uiCompactComparison comparison={{ kind: 'refused', reason }} benchmark="last_year" />
    </ShopifyCroPresentationProvider>,
  )
  // Inside the provider, the same reason shrinks to a dash followed by the benchmark.
  expect(container.querySelector('[aria-hidden]')?.textContent).toBe('— vs last year')
})

test.each([
  [0, '0.0%', '—'],
  [null, null, '—'],
  [0.001, '0.0%', '—'],
  [5, '+5.0%', '▲ 5.0%'],
  [-3, '−3.0%', '▼ 3.0%'],
  [5, null, undefined],
  ['5', '5', undefined],
])('the change %j, shown as %j, reads %j', (value, display, text) => {
  // An undefined expectation means that the result is null, so the value isn't read as a change: a
  // number without a display, or a number given as a string. A tiny 0.001 shown as "0.0%" counts
  // as no change.
  expect(tableChangeCell(value, display)?.text).toBe(text)
})

test('a change column is named by its key or its label, however it is written', () => {
  const isChange = tableChangeColumnNamer([' Week over Week '])
  // Spaces around a name and capitals make no difference. The last call fails because "wow" isn't
  // in the list and no label is given.
  expect([isChange('week over week'), isChange('wow', 'Week Over Week'), isChange('wow')]).toEqual([true, true, false])
})
