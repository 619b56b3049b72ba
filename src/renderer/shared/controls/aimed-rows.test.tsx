import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { AimedRows } from './aimed-rows'

const ROW_PX = 40

afterEach(() => vi.restoreAllMocks())

test.each([
  { what: 'a row that has just come', pressed: 'Approve Yew', acts: false },
  { what: 'a row that came 0.3 s ago', pressed: 'Approve Yew', afterMs: 300, acts: true },
  { what: 'the row in the place of the one pressed last', pressed: 'Approve Ash', acts: true },
  { what: 'a row that stayed where it was', pressed: 'Approve Oak', acts: true },
  { what: 'a row that has just come, to open it', pressed: 'Open Yew', acts: true },
  { what: 'a row that has just come, with the keyboard', pressed: 'Approve Yew', detail: 0, acts: true },
  { what: 'a row that was scrolled there', pressed: 'Approve Yew', isScrolled: true, acts: true },
])('a press on $what acts: $acts', ({ pressed, afterMs = 200, detail = 1, isScrolled, acts }) => {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return new DOMRect(0, ROW_PX * [...(this.parentElement?.children ?? [])].indexOf(this), 0, ROW_PX)
  })
  const onClick = vi.fn()
  const rows = (...names: string[]) => (
    <AimedRows>
      <ul>
        {names.map((name) => (
          <li key={name}>
            <button type="button" aria-expanded={false} onClick={onClick}>{`Open ${name}`}</button>
            <button type="button" onClick={onClick}>{`Approve ${name}`}</button>
          </li>
        ))}
      </ul>
    </AimedRows>
  )
  /** Returns whether the button took the focus. */
  function press(name: string, laterMs: number, detail: number) {
    const button = screen.getByText(name)
    const clientY = (button.closest('li')?.getBoundingClientRect().top ?? 0) + ROW_PX / 2
    const down = new MouseEvent('mousedown', { bubbles: true, cancelable: true, clientY, detail })
    Object.defineProperty(down, 'timeStamp', { value: performance.now() + laterMs })
    const takesFocus = detail === 0 || fireEvent(button, down)
    fireEvent.click(button, { detail })
    return takesFocus
  }

  const { rerender } = render(rows('Oak', 'Elm', 'Ash', 'Yew'))
  press('Approve Elm', 0, 1)
  onClick.mockClear()
  rerender(rows('Oak', 'Ash', 'Yew'))
  if (isScrolled) fireEvent.wheel(screen.getByText('Open Oak'))
  expect(press(pressed, afterMs, detail), 'takes the focus').toBe(acts)
  expect(onClick).toHaveBeenCalledTimes(acts ? 1 : 0)

  press(pressed, 400, 2)
  expect(onClick, 'the second half of a double click').toHaveBeenCalledTimes(acts ? 2 : 0)
})
