/*
 * Checks which clicks `AimedRows` lets through after a list has moved up. Each case presses Elm,
 * renders the list without it, and then presses a row at its new place, followed by the second
 * half of a double click.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { AimedRows } from './aimed-rows'

const ROW_PX = 40

afterEach(() => vi.restoreAllMocks())

// The default of 300 ms is within the 700 ms in which a row counts as new. A `detail` of 0 is what
// a click by keyboard has.
test.each([
  { what: 'a row that has just come', pressed: 'Approve Yew', acts: false },
  { what: 'a row that came 0.7 s ago', pressed: 'Approve Yew', afterMs: 700, acts: true },
  { what: 'the row in the place of the one pressed last', pressed: 'Approve Ash', acts: true },
  { what: 'a row that stayed where it was', pressed: 'Approve Oak', acts: true },
  { what: 'a row that has just come, to open it', pressed: 'Open Yew', acts: true },
  { what: 'a row that has just come, with the keyboard', pressed: 'Approve Yew', detail: 0, acts: true },
  { what: 'a row that was scrolled there', pressed: 'Approve Yew', isScrolled: true, acts: true },
])('a press on $what acts: $acts', ({ pressed, afterMs = 300, detail = 1, isScrolled, acts }) => {
  // Boxes follow from the order of the rows: without Elm, Yew goes from 120–160 to 80–120, where
  // Ash has just stood.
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
  // Clicks at the middle of the row's present box, with a time stamp in the future instead of a
  // wait.
  function click(name: string, laterMs: number, detail: number) {
    const button = screen.getByText(name)
    const clientY = (button.closest('li')?.getBoundingClientRect().top ?? 0) + ROW_PX / 2
    const event = new MouseEvent('click', { bubbles: true, cancelable: true, clientY, detail })
    Object.defineProperty(event, 'timeStamp', { value: performance.now() + laterMs })
    fireEvent(button, event)
  }

  const { rerender } = render(rows('Oak', 'Elm', 'Ash', 'Yew'))
  // Makes Elm the row clicked last, so that Ash may be pressed in its place at once.
  click('Approve Elm', 0, 1)
  onClick.mockClear()
  rerender(rows('Oak', 'Ash', 'Yew'))
  if (isScrolled) fireEvent.wheel(screen.getByText('Open Oak'))
  click(pressed, afterMs, detail)
  expect(onClick).toHaveBeenCalledTimes(acts ? 1 : 0)

  click(pressed, 500, 2)
  expect(onClick, 'the second half of a double click').toHaveBeenCalledTimes(acts ? 2 : 0)
})
