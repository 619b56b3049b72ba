/*
 * Checks which presses `guardDoubleClicks` drops, in three groups: the second half of a double
 * click that hits something else, the marking of words, and a control that gives way under a
 * resting pointer. Time stamps and positions are set by hand, so nothing waits and no layout is
 * needed. The guard listens on the window, so each test has to stop its own before the next one
 * starts.
 */
import { fireEvent, getByText } from '@testing-library/dom'
import { afterEach, expect, test, vi } from 'vitest'
import { guardDoubleClicks } from './guard-double-clicks'

/**
 * Does nothing until a test puts its guard's stop function here.
 */
let stop = () => {}
afterEach(() => {
  stop()
  vi.restoreAllMocks()
})

/**
 * An event's `timeStamp` is read-only, so it is redefined on the event itself.
 */
const sentAt = (timeStamp: number, event: Event) => Object.defineProperty(event, 'timeStamp', { value: timeStamp })

// The limits are 500 ms, and 4 px for a mouse or 24 px for a finger. So 12 px is elsewhere for the
// mouse but the same place for a finger, and 550 ms is too late for a double click.
test.each([
  { what: 'another control that came under the pointer', second: 'Next', afterMs: 200, moved: 2, acts: false },
  { what: 'the space around a dialog that opened', second: 'Dialog', afterMs: 200, moved: 2, acts: false },
  { what: 'the same control', second: 'Remove', afterMs: 200, moved: 2, acts: true },
  { what: 'another control elsewhere', second: 'Next', afterMs: 200, moved: 12, acts: true },
  { what: 'another control by finger', second: 'Next', afterMs: 200, moved: 12, by: 'touch', acts: false },
  { what: 'another control later', second: 'Next', afterMs: 550, moved: 2, acts: true },
])('after a press, a click on $what acts: $acts', ({ second, afterMs, moved, by = 'mouse', acts }) => {
  stop = guardDoubleClicks()
  const clicked: string[] = []
  // The dialog stands for the space around its box: a press whose target is the dialog itself
  // counts as one on a control.
  const buttons = ['Remove', 'Next', 'Dialog'].map((name) => {
    const button = document.body.appendChild(document.createElement(name === 'Dialog' ? 'dialog' : 'button'))
    button.onclick = () => clicked.push(name)
    return [name, button] as const
  })
  // The press at 1,000 is the first half. Later ones have a `detail` of 2, without which the guard
  // would let them through.
  const press = (name: string, at: number, x: number) => {
    const button = new Map(buttons).get(name) ?? document.body
    fireEvent(button, sentAt(at, new PointerEvent('pointerdown', { bubbles: true, clientX: x, pointerType: by })))
    fireEvent.click(button, { detail: at === 1_000 ? 1 : 2 })
  }
  press('Remove', 1_000, 10)
  press(second, 1_000 + afterMs, 10 + moved)
  // `fireEvent` returns false if the default was prevented, which is how a dropped event shows.
  expect(fireEvent.dblClick(new Map(buttons).get(second) ?? document, { detail: 2 }), 'opens what it hit').toBe(acts)
  press(second, 1_000 + afterMs + 100, 10 + moved) // A third click shares the second one's fate.
  expect(clicked).toEqual(acts ? ['Remove', second, second] : ['Remove'])

  clicked.length = 0
  // A dropped half doesn't restart the clock: 1,800 is 800 ms after the first press, so this one
  // counts even with a `detail` of 2.
  press(second, 1_800, 10 + moved)
  expect(clicked, 'a press somewhat later').toEqual([second])
})

// A paragraph is no control, yet the guard keeps its words from being marked. In a text field,
// marking a word is left alone.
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

/**
 * Moves Oak by 40 px, far more than the 4 px that count as standing still. The mocked box below
 * reads this attribute.
 */
const pushDown = (oak: HTMLElement) => oak.setAttribute('data-top', '40')
/**
 * Once detached, Oak has a box of width 0, which the guard takes as gone.
 */
const leave = (oak: HTMLElement) => oak.closest('li')?.remove()
/**
 * The old button is gone here too, but the new one is in none of the other rows, so the press
 * counts.
 */
const mountAnew = (of: 'li' | 'button') => (oak: HTMLElement) => {
  const element = document.createElement(of)
  element.innerHTML = of === 'li' ? '<button>Same</button>' : 'Same'
  oak.closest(of)?.replaceWith(element)
}
const leaveWithList = (oak: HTMLElement) => oak.closest('ul')?.remove()
/**
 * Only a scroll of something that contains Oak makes the guard forget it. The button after the
 * list doesn't.
 */
const scroll = (what: string) => (oak: HTMLElement) => {
  fireEvent.scroll(document.querySelector(what) ?? document)
  pushDown(oak)
}
/**
 * Meta and Alt don't make the guard forget what the pointer rested on, as other keys do.
 */
const pressKey = (key: string) => (oak: HTMLElement) => {
  fireEvent.keyDown(document.body, { key })
  pushDown(oak)
}

// Unless a row says otherwise, Elm came under the mouse 200 ms before the press, which is 3 px
// from where the pointer rested. That is within the limits of 600 ms and 4 px, so `change`
// decides.
test.each([
  { what: 'was pushed down', change: pushDown, acts: false },
  { what: 'was pushed down a second ago', change: pushDown, beforeMs: 1_000, acts: true },
  { what: 'was pushed down while something else scrolled', change: scroll('ul + button'), acts: false },
  { what: 'was scrolled away', change: scroll('ul'), acts: true },
  { what: 'has left the list', change: leave, acts: false },
  { what: 'was pushed down while another window was in front', change: pressKey('Meta'), acts: false },
  { what: 'was replaced with its whole list', change: leaveWithList, pressed: 'Other', acts: true },
  { what: 'was mounted anew with its row', change: mountAnew('li'), pressed: 'Same', acts: true },
  { what: 'was mounted anew in its row', change: mountAnew('button'), pressed: 'Same', acts: true },
  { what: 'still stands there', change: () => {}, acts: true },
  { what: 'was pushed down, but is still under the pointer', change: pushDown, pressed: 'Oak', acts: true },
  { what: 'was pushed down by a key press', change: pressKey('Escape'), acts: true },
  { what: 'was pushed down, and the pointer went on', change: pushDown, moved: 12, acts: true },
  { what: 'was pushed down, and a finger presses', change: pushDown, by: 'touch', acts: true },
  { what: 'was pressed before, and has left the list', change: leave, pressedBefore: true, acts: true },
  { what: 'was pushed down by what was dragged there', change: pushDown, draggedBy: 30, acts: true },
  { what: 'was pushed down after a hand had slipped in its last press', change: pushDown, draggedBy: 10, acts: false },
])('where the control under the resting pointer $what, a click acts: $acts', (row) => {
  const { change, beforeMs = 200, pressed = 'Elm', moved = 3, by = 'mouse', pressedBefore, draggedBy, acts } = row
  document.body.innerHTML =
    '<ul><li><button data-top="0">Oak</button></li><li><button data-top="20">Elm</button></li></ul><button>Other</button>'
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return (this.isConnected ? { x: 0, y: Number(this.dataset.top), width: 20 } : { x: 0, y: 0, width: 0 }) as DOMRect
  })
  stop = guardDoubleClicks()
  const clicked: string[] = []
  // Returns whether the mousedown kept its default, by which a browser moves the focus.
  const press = (name: string, clientX: number, at: number, detail = 1) => {
    const button = getByText(document.body, name)
    fireEvent(button, sentAt(at, new PointerEvent('pointerdown', { bubbles: true, clientX, pointerType: by })))
    const takesFocus = fireEvent.mouseDown(button, { detail })
    fireEvent.click(button, { detail })
    return takesFocus
  }
  // Listens on the document, so that it also hears buttons that `change` mounts later.
  document.onclick = ({ target }) => void (target instanceof Element && clicked.push(target.textContent ?? ''))
  const oak = getByText(document.body, 'Oak')
  if (pressedBefore) press('Oak', 50, 0)
  // Past 24 px with a button held is a drag, after which what comes under the pointer counts. So
  // 30 px is one, and 10 px is a slip.
  if (draggedBy) {
    press('Other', 50, 0)
    fireEvent(oak, new PointerEvent('pointermove', { bubbles: true, clientX: 50 + draggedBy, buttons: 1 }))
  }
  // Has to come before `change`, because the guard notes here where Oak stands and which rows are
  // beside it.
  fireEvent(oak, new PointerEvent('pointermove', { bubbles: true, clientX: 100 }))
  change(oak)
  // Tells the guard since when the pressed control has been under the pointer: 800 by default, or
  // 0 for a change a second ago.
  fireEvent(
    getByText(document.body, pressed),
    sentAt(1_000 - beforeMs, new PointerEvent('pointerover', { bubbles: true })),
  )
  clicked.length = 0
  expect(press(pressed, 100 + moved, 1_000), 'takes the focus').toBe(acts)
  press(pressed, 100 + moved, 1_400, 2) // The second half of a double click shares the first one's fate.
  expect(clicked).toEqual(acts ? [pressed, pressed] : [])

  clicked.length = 0
  // 800 ms after the missed press, and the pointer hasn't rested on anything new since, so it
  // counts.
  press(pressed, 100 + moved, 1_800, 3)
  expect(clicked, 'the next press').toEqual([pressed])
})
