/*
 * Checks what the copy handler puts on the clipboard when a selected line has no element in the
 * list. The fixture leaves out the third of five lines, and a helper fires a copy event and
 * returns the text that was set, if any.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { ShownLine } from './transcript-line'
import { useCopyLines } from './use-copy-lines'

const TEXTS = ['One', 'Two', 'Three', 'Four', 'Five']
/** Nobody knows who said "Three". */
const LINES = TEXTS.map((text) => {
  const row = { speaker: text === 'Three' ? null : 'Mara', text }
  // "One" starts no turn here, yet it is copied with a name, because the first copied line gets
  // one.
  return { row, startsTurn: text === 'Three' || text === 'Four' } as ShownLine
})

/** "Three" has been scrolled out of the rendered part. */
function Transcript() {
  return (
    <>
      <p>Title</p>
      <ol {...useCopyLines(LINES)}>
        {TEXTS.map((text, index) => {
          if (text === 'Three') return null
          return (
            <li key={text} data-item-key={text} data-index={index}>
              {text}
            </li>
          )
        })}
      </ol>
    </>
  )
}

/** Empty if the browser copies what is selected. */
function copiedSelection(): string {
  const setData = vi.fn()
  // Fired inside the list, so that it bubbles to the handler wherever the selection lies.
  fireEvent.copy(screen.getByText('Two'), { clipboardData: { setData } })
  return setData.mock.lastCall?.[1] ?? ''
}

test.each([
  { from: 'Two', to: 'Four', copied: 'Mara\nTwo\nUnknown speaker\nThree\nMara\nFour' },
  { from: 'Four', to: 'Two', copied: 'Mara\nTwo\nUnknown speaker\nThree\nMara\nFour' },
  { from: 'One', to: 'Two', copied: '' },
  { from: 'Title', to: 'Four', copied: '' },
])('a selection from $from to $to is copied with the lines that are not rendered', ({ from, to, copied }) => {
  render(<Transcript />)
  // The range of a selection is in document order, so selecting backwards gives the same text.
  getSelection()?.setBaseAndExtent(screen.getByText(from), 0, screen.getByText(to), 1)
  expect(copiedSelection()).toBe(copied)
})

test('Control+A selects every line, and a cursor between the lines none', () => {
  render(<Transcript />)
  fireEvent.keyDown(screen.getByText('Two'), { key: 'a', code: 'KeyA', ctrlKey: true })
  expect(copiedSelection()).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour\nFive')
  // Both ends now lie outside the lines, as after Control+A. Only the check for a collapsed
  // selection keeps this from copying everything.
  getSelection()?.collapse(screen.getByRole('list'), 1)
  expect(copiedSelection()).toBe('')
})
