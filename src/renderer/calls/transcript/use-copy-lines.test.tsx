import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { ShownLine } from './transcript-line'
import { useCopyLines } from './use-copy-lines'

const TEXTS = ['One', 'Two', 'Three', 'Four', 'Five']
/** Nobody knows who said "Three". */
const LINES = TEXTS.map((text) => {
  const row = { speaker: text === 'Three' ? null : 'Mara', text }
  return { row, startsTurn: text === 'Three' || text === 'Four' } as ShownLine
})

/** The first and the last line have been scrolled out of the rendered part. */
function Transcript() {
  return (
    <>
      <p>Title</p>
      <ol {...useCopyLines(LINES)}>
        {TEXTS.slice(0, 4).map((text, index) => (
          <li key={text} data-item-key={text} data-index={index}>
            {text}
            <button type="button" aria-label={`Play ${text}`} />
          </li>
        ))}
      </ol>
    </>
  )
}

function copied(from: Node, to: Node): string {
  getSelection()?.setBaseAndExtent(from, 0, to.firstChild ?? to, 1)
  return copiedSelection()
}

function copiedSelection(): string {
  const setData = vi.fn()
  fireEvent.copy(screen.getByText('Two'), { clipboardData: { setData } })
  return setData.mock.lastCall?.[1] ?? ''
}

test('a Shift+click extends the selection that a click began, in either direction', () => {
  render(<Transcript />)
  const line = (text: string) => screen.getByText(text)
  const list = screen.getByRole('list') // Where the browser moves the start of a selection whose line has gone.
  fireEvent.pointerDown(line('Four'))
  fireEvent.pointerDown(line('Two'), { shiftKey: true })
  expect(copied(list, line('Two'))).toBe('Mara\nTwo\nUnknown speaker\nThree\nMara\nFour')
  fireEvent.pointerDown(line('One'), { shiftKey: true })
  expect(copied(list, line('One'))).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour')
  fireEvent.pointerDown(line('Two'), { button: 2 }) // What is selected stays so.
  expect(copied(list, line('One'))).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour')
  fireEvent.pointerDown(screen.getByRole('button', { name: 'Play Two' }))
  expect(copied(list, line('One'))).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour')
  // The browser can also move the start into the line that was clicked last.
  expect(copied(line('One'), line('One'))).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour')

  const title = screen.getByText('Title')
  getSelection()?.collapse(title)
  fireEvent.pointerDown(line('Three'), { shiftKey: true })
  expect(copied(title, line('Three'))).toBe('') // The browser copies it, with the title.
})

test('Control+A selects every line, also those that are not rendered', () => {
  render(<Transcript />)
  fireEvent.keyDown(screen.getByText('Two'), { key: 'a', code: 'KeyA', ctrlKey: true })
  fireEvent.pointerDown(screen.getByRole('list')) // The scroll bar.
  expect(copiedSelection()).toBe('Mara\nOne\nTwo\nUnknown speaker\nThree\nMara\nFour\nFive')
})
