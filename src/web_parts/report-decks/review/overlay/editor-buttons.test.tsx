/*
 * Renders the two editor buttons and checks the tip that explains a block, and which calls reach
 * the owner.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { RemapBindingButton, RemoveBindingButton } from './editor-buttons'

// A null reason means that removal goes through. The second row shows that a longer token starting
// with "orders" doesn't count as its marker. In the third the marker is there, but the empty find
// blocks removal.
test.each([
  ['507', '{{orders}} and {{orders}}', null],
  ['507', '{{orders_prior_year}}', 'Orders (Shopify) isn’t in the deck any more.'],
  ['', '{{orders}}', 'The text that stood here before isn’t known.'],
])('a binding is removed only from the deck that it knows (%#)', async (find, liveDeckText, reason) => {
  const onRemove = vi.fn()
  render(<RemoveBindingButton tokenName="orders" {...{ find, liveDeckText, onRemove }} busy={false} />)
  const button = screen.getByRole('button')
  expect(button.dataset.tip ?? null).toBe(reason)
  await userEvent.click(button)
  expect(onRemove.mock.calls).toEqual(reason ? [] : [['orders']])
})

test('a binding moves to a field that nothing else stands for, and not while the deck is being changed', async () => {
  const onRemap = vi.fn()
  const button = (busy: boolean) => (
    <RemapBindingButton
      tokenName="orders"
      availability={new Map()}
      claimedTargets={
        new Map(
          [
            ['orders', 'a'],
            ['sessions', 'b'],
          ].map(([token = '', id]) => [token, id]),
        )
      }
      {...{ onRemap, busy }}
    />
  )
  const { rerender } = render(button(false))
  const open = () => userEvent.click(screen.getByText('Choose another field'))
  await open()
  expect(screen.getByLabelText('Orders (Shopify)').dataset.tip).toBe('Stands here now')
  // Another binding claims this field, so the click must not show up among the calls at the end.
  await userEvent.click(screen.getByLabelText('Sessions (Google Analytics)'))
  // Being busy closes the picker for good. Were it merely hidden, the next open() would toggle it
  // shut and the last pick would find no row.
  rerender(button(true))
  expect(screen.queryByRole('dialog')).toBeNull()
  rerender(button(false))
  await open()
  await userEvent.click(screen.getByLabelText('Total Users (Google Analytics)'))
  expect(onRemap.mock.calls).toEqual([['orders', 'total_users']])
})
