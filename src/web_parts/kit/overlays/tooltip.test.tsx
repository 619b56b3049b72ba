/*
 * Taps two triggers in a row, with `Tooltips` rendered beside them to show what their attributes
 * ask for.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Tooltips } from '../../../renderer/shared/overlays/tooltips'
import { Tooltip } from './tooltip'

/**
 * Undefined when no tooltip is shown.
 */
const tip = () => screen.queryByRole('tooltip')?.textContent

function tap(element: Element) {
  fireEvent.pointerDown(element, { pointerType: 'touch' })
  // Built by hand, because the event of `fireEvent.click` is a MouseEvent and carries no
  // `pointerType`.
  fireEvent(element, new PointerEvent('click', { bubbles: true, pointerType: 'touch' }))
}

test('a tap shows the tooltips that ask for it, and the next tap hides them', () => {
  render(
    <>
      <Tooltip label="Whole weeks only" tapToOpen>
        <button type="button">Orders</button>
      </Tooltip>
      <Tooltip label="Closes the board">
        <button type="button">Close</button>
      </Tooltip>
      <Tooltips />
    </>,
  )
  const orders = screen.getByRole('button', { name: 'Orders' })
  tap(orders)
  expect(tip()).toBe('Whole weeks only')
  tap(orders)
  expect(tip()).toBeUndefined()
  tap(orders)
  expect(tip()).toBe('Whole weeks only')
  tap(screen.getByRole('button', { name: 'Close' }))
  expect(tip()).toBeUndefined()
  // The tap on Close has hidden this tooltip, so one tap must show it again.
  tap(orders)
  expect(tip()).toBe('Whole weeks only')
})
