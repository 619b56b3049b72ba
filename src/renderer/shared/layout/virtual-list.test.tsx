/*
 * Scrolls a long list far down inside its box and checks which rows are in the document.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { VirtualList } from './virtual-list'

const ROWS = Array.from({ length: 10_000 }, (_, place) => ({ key: `row-${place}` }))

test('renders a few of ten thousand rows, and keeps the focused one at any scroll position', () => {
  render(
    <div data-testid="box" style={{ overflowY: 'auto' }}>
      <VirtualList label="Rows" items={ROWS} sizeOf={() => 40}>
        {({ key }) => <button type="button">{key}</button>}
      </VirtualList>
    </div>,
  )
  const row = screen.getByRole('button', { name: 'row-3' })
  row.focus()
  fireEvent.blur(row) // The window has lost the focus, and the row is still the active element.
  const box = screen.getByTestId('box')
  // Row 5000 starts here: 5000 × 40 pixels. The scroll event has to be sent by hand for the
  // virtualizer to read the new position.
  box.scrollTop = 200_000
  fireEvent.scroll(box)

  expect(screen.getByRole('button', { name: 'row-5000' })).toBeTruthy()
  expect(document.activeElement).toBe(row)
  // Without layout the box measures zero, so the window's height counts as the viewport. Its rows
  // of 40 pixels and 12 more beyond each edge stay below this bound.
  expect(screen.getAllByRole('button').length).toBeLessThan(80)

  act(() => row.blur())
  expect(screen.queryByRole('button', { name: 'row-3' })).toBeNull()
})
