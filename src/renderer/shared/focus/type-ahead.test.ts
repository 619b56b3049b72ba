/*
 * Tests `typeAhead`, which keeps what is typed until a text field has the focus and then puts it
 * in there. Each test starts with the focus on a button, types, and focuses the box later. The
 * text in the box and the clicks on the button tell which keys were kept and which got through.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { typeAhead } from './type-ahead'

const onClick = vi.fn()
const box = document.createElement('textarea')

beforeEach(async () => {
  // jsdom has none.
  document.execCommand = (_command, _showUi, text = '') => {
    // Adds the text at the end of the box, wherever the caret is.
    box.setRangeText(text, box.value.length, box.value.length)
    return true
  }
  const button = document.createElement('button')
  button.addEventListener('click', onClick)
  box.value = ''
  // Also clears away what an earlier test added to the body.
  document.body.replaceChildren(button, box)
  // With the focus here, a space or Enter that isn't held back clicks the button.
  button.focus()
  onClick.mockClear()
})

test('what is typed before the field is there goes into it, and presses nothing', async () => {
  typeAhead(Promise.resolve(true))
  // Backspace takes back the "g" of "tg", so "t" and "he plan" make "the plan". Enter becomes a
  // line break, since letters are already waiting.
  await userEvent.keyboard('{Shift>}S{/Shift}ee tg{Backspace}he plan{Enter}of it')
  expect(onClick).not.toHaveBeenCalled()
  box.focus()
  await vi.waitFor(() => expect(box.value).toBe('See the plan\nof it'))
})

test('a shortcut for texts, or another press on the button that is still busy, gives up nothing', async () => {
  typeAhead()
  await userEvent.keyboard('a{Control>}s{/Control}')
  const button = screen.getByRole('button')
  // Marks the button as still busy. Without that, a press of the mouse gives up the letters, as a
  // later test shows.
  button.ariaBusy = 'true'
  await userEvent.click(button)
  box.focus()
  await vi.waitFor(() => expect(box.value).toBe('a'))
})

test('a space or Enter before any letter presses the button', async () => {
  // This promise never settles, so the opening stays pending for the whole test.
  typeAhead(new Promise(() => {}))
  await userEvent.keyboard(' {Enter}a')
  // One click for the space and one for Enter. Neither is kept, so the box gets only the "a".
  expect(onClick).toHaveBeenCalledTimes(2)
  box.focus()
  await vi.waitFor(() => expect(box.value).toBe('a'))
})

test('presses into the text that the field will replace, and around it, give up nothing, not even a first space', async () => {
  const text = document.body.appendChild(document.createElement('p'))
  // The second argument is the text that the field will replace.
  typeAhead(new Promise(() => {}), text)
  await userEvent.click(text)
  await userEvent.keyboard(' a')
  await userEvent.click(document.body)
  await userEvent.keyboard('b')
  box.focus()
  await vi.waitFor(() => expect(box.value).toBe(' ab'))
})

test('a field that loses the focus at once gets no letters', async () => {
  typeAhead()
  await userEvent.keyboard('a')
  // The focus comes and goes in one go, before the waiting letters could be inserted.
  await act(async () => {
    box.focus()
    box.blur()
  })
  expect(box.value).toBe('')
})

test.each<[string, () => unknown]>([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['Tab', () => userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}')],
  ['a shortcut', () => userEvent.keyboard('{Control>}k{/Control}')],
  ['a press of the mouse', () => userEvent.click(document.body)],
  ['another text that is opened', () => typeAhead()],
])('%s gives up what was typed', async (_, act) => {
  typeAhead()
  await userEvent.keyboard('lost')
  await act()
  box.focus()
  await userEvent.keyboard('kept')
  // "kept" is typed straight into the focused box, so any leftover of "lost" would show beside it.
  expect(box.value).toBe('kept')
})

// Two kinds of refusal: a promise of false, and a rejected one.
test.each([async () => false, () => Promise.reject(new Error('offline'))])(
  'a refusal frees the button',
  async (open) => {
    typeAhead(open())
    await userEvent.keyboard('ab')
    await userEvent.keyboard('{Enter}')
    // Enter clicks although "ab" was typed before it, so nothing is held back any more.
    expect(onClick).toHaveBeenCalledOnce()
  },
)

test('a field that opens behind another window gets the letters with the return, however late', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  typeAhead()
  fireEvent.keyDown(document.body, { key: 'a' })
  // Swallows the first `focusin`, as if the window were in the background when the box got the
  // focus.
  window.addEventListener('focusin', (event) => event.stopPropagation(), { capture: true, once: true })
  box.focus()
  vi.advanceTimersByTime(60_000)
  // The event that comes with the return to the window, a minute later on the fake clock.
  await act(async () => void fireEvent.focusIn(box))
  expect(box.value).toBe('a')
})
