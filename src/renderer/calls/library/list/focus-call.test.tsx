/*
 * Checks where focusOffGoneCard sends the focus: to the next card, else to the previous one, else
 * to the selected tab.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { focusOffGoneCard } from './focus-call'

test.each([
  { calls: ['a', 'b', 'c'], gone: 'b', next: 'c' },
  { calls: ['a', 'b'], gone: 'b', next: 'a' },
  { calls: ['a'], gone: 'a', next: 'Recordings' },
])('of $calls, $gone is deleted: focus moves to $next', ({ calls, gone, next }) => {
  const { container } = render(
    <>
      <button type="button" role="tab" aria-selected>
        Recordings
      </button>
      {calls.map((id) => (
        <article key={id} data-call-id={id}>
          <button type="button" data-open-call>
            {id}
          </button>
        </article>
      ))}
    </>,
  )
  // The function acts only if the focus is inside the named card, which must still be in the DOM
  // to have neighbours.
  screen.getByText(gone).focus()
  focusOffGoneCard(container, gone)
  expect(document.activeElement?.textContent).toBe(next)
})
