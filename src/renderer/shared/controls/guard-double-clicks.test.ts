import { fireEvent } from '@testing-library/dom'
import { afterEach, expect, test, vi } from 'vitest'
import { guardDoubleClicks } from './guard-double-clicks'

let stop = () => {}
afterEach(() => {
  stop()
  vi.restoreAllMocks()
})

test.each([
  { what: 'another control that came under the pointer', second: 'Next', afterMs: 200, moved: 2, acts: false },
  { what: 'the space around a dialog that opened', second: 'Dialog', afterMs: 200, moved: 2, acts: false },
  { what: 'the same control', second: 'Remove', afterMs: 200, moved: 2, acts: true },
  { what: 'another control elsewhere', second: 'Next', afterMs: 200, moved: 12, acts: true },
  { what: 'another control by finger', second: 'Next', afterMs: 200, moved: 12, by: 'touch', acts: false },
  { what: 'another control later', second: 'Next', afterMs: 600, moved: 2, acts: true },
])('after a press, a click on $what acts: $acts', ({ second, afterMs, moved, by = 'mouse', acts }) => {
  stop = guardDoubleClicks()
  const clicked: string[] = []
  const buttons = ['Remove', 'Next', 'Dialog'].map((name) => {
    const button = document.body.appendChild(document.createElement(name === 'Dialog' ? 'dialog' : 'button'))
    button.onclick = () => clicked.push(name)
    return [name, button] as const
  })
  const press = (name: string, at: number, x: number) => {
    const button = new Map(buttons).get(name) ?? document.body
    const down = new PointerEvent('pointerdown', { bubbles: true, clientX: x, pointerType: by })
    Object.defineProperty(down, 'timeStamp', { value: at })
    fireEvent(button, down)
    fireEvent.click(button, { detail: at === 1_000 ? 1 : 2 })
  }
  press('Remove', 1_000, 10)
  press(second, 1_000 + afterMs, 10 + moved)
  press(second, 1_000 + afterMs + 100, 10 + moved) // A third click shares the second one's fate.
  expect(clicked).toEqual(acts ? ['Remove', second, second] : ['Remove'])
})

test.each([
  { opened: 'p', marks: false },
  { opened: 'textarea', marks: true },
])('the second half of a double click marks a word of a $opened that came under it: $marks', ({ opened, marks }) => {
  stop = guardDoubleClicks()
  const row = document.body.appendChild(document.createElement('button'))
  const page = document.body.appendChild(document.createElement(opened))
  fireEvent(row, new MouseEvent('pointerdown', { bubbles: true }))
  fireEvent(page, new MouseEvent('pointerdown', { bubbles: true }))
  expect(fireEvent.mouseDown(page, { detail: 2 })).toBe(marks)
})
