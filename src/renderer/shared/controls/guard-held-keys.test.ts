/*
 * Checks which held keys still get through after focus may have moved. Each case makes a first
 * press to set what the guard remembers, then sends a repeat and reads two signs: `fireEvent`
 * returns false for a prevented event, and a listener on the focused element counts what reached
 * it.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, onTestFinished, test, vi } from 'vitest'
import { guardHeldKeys } from './guard-held-keys'

test.each([
  { key: 'Enter', pressed: 'button', focused: 'button', acts: false },
  { key: 'Enter', pressed: 'button', focused: 'textarea', acts: false },
  { key: 'Enter', pressed: 'input', focused: 'input', acts: false },
  { key: 'Enter', pressed: 'textarea', focused: 'textarea', acts: true },
  { key: 'Escape', pressed: 'button', focused: 'input', acts: false },
  { key: 'Escape', pressed: 'textarea', focused: 'textarea', acts: false },
  { key: 'ArrowDown', pressed: 'button', focused: 'button', acts: true },
])('a held $key that began on a $pressed acts again on a $focused: $acts', ({ key, pressed, focused, acts }) => {
  // The guard starts at once, and the stop function it returns runs when the test ends, so no
  // window listener is left for the next case.
  onTestFinished(guardHeldKeys())
  document.body.innerHTML = '<button></button><input><textarea></textarea>'
  const find = (name: string) => document.querySelector(name) ?? document.body
  fireEvent.keyDown(find(pressed), { key })
  const onKeyDown = vi.fn()
  // Added after the first press, so it counts the repeat alone: 0 calls or 1.
  find(focused).addEventListener('keydown', onKeyDown)
  expect(fireEvent.keyDown(find(focused), { key, repeat: true })).toBe(acts)
  expect(onKeyDown).toHaveBeenCalledTimes(Number(acts))
})

test('a held Escape that has taken a composed word back does nothing else', () => {
  onTestFinished(guardHeldKeys())
  document.body.innerHTML = '<textarea></textarea>'
  const text = document.querySelector('textarea') ?? document.body
  fireEvent.keyDown(text, { key: 'Enter' })
  // A fresh press of a key other than Enter clears the remembered textarea. Otherwise the Escape
  // below, repeated in that same textarea, would pass.
  fireEvent.keyDown(text, { key: 'Process' })
  expect(fireEvent.keyDown(text, { key: 'Escape', repeat: true })).toBe(false)
})
