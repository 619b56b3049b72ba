/*
 * Sends one keydown for each case and checks the key name that a listener on the field reads, and
 * whether the default action was prevented. The renaming happens at the window in the capture
 * phase, before the event gets to the field.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { nameComposingKeys } from './name-composing-keys'

test.each([
  { what: 'Enter accepts a word', press: { key: 'Enter', isComposing: true }, heard: 'Process' },
  { what: "Enter belongs to the input method's own window", press: { key: 'Enter', keyCode: 229 }, heard: 'Process' },
  {
    what: 'Escape takes a word back',
    press: { key: 'Escape', isComposing: true },
    heard: 'Process',
    isPrevented: true,
  },
  { what: 'Command+Enter', press: { key: 'Enter', isComposing: true, metaKey: true }, heard: 'Enter' },
  { what: 'Enter', press: { key: 'Enter', keyCode: 13 }, heard: 'Enter' },
])('$what: the field hears of "$heard"', ({ press, heard, isPrevented = false }) => {
  // Runs for every case without a stop function. The same function added again with the same
  // capture flag isn't registered twice.
  nameComposingKeys()
  document.body.innerHTML = '<input>'
  const field = document.querySelector('input') ?? document.body
  const onKeyDown = vi.fn()
  field.addEventListener('keydown', ({ key }) => onKeyDown(key))
  // `keyDown` returns false once the default is prevented, hence the negation.
  expect(fireEvent.keyDown(field, press)).toBe(!isPrevented)
  expect(onKeyDown).toHaveBeenCalledExactlyOnceWith(heard)
})
