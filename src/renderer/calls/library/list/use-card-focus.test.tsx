/*
 * Checks that useCardFocus refocuses a card remounted in another row, and leaves the focus alone
 * after a blur.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useCardFocus } from './use-card-focus'

function Rows({ rows }: { rows: readonly string[][] }) {
  return (
    <div {...useCardFocus()}>
      {rows.map((calls, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: as in the list, a row is known by its place.
        <div key={place}>
          {calls.map((id) => (
            <article key={id} data-call-id={id}>
              <button type="button" data-open-call>
                {id}
              </button>
            </article>
          ))}
        </div>
      ))}
    </div>
  )
}

test('keeps focus on a card that a new call pushes into another row, only if it had focus', () => {
  const { rerender } = render(<Rows rows={[['a', 'b'], ['c']]} />)
  screen.getByText('b').focus()
  // The call moves from the first row to the second. React doesn't move nodes between parents, so
  // its focused button is destroyed and a new one is made.
  rerender(
    <Rows
      rows={[
        ['new', 'a'],
        ['b', 'c'],
      ]}
    />,
  )
  expect(document.activeElement?.textContent).toBe('b')
  // This clears the remembered call, so the next render has nothing to restore although the card
  // changes rows again.
  screen.getByText('b').blur()
  rerender(<Rows rows={[['a', 'b'], ['c']]} />)
  expect(document.activeElement).toBe(document.body)
})
