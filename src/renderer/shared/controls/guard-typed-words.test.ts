/*
 * Replays short key sequences on one element and checks whether the last key keeps its default
 * action. The guard compares event times, so each event gets a time of its own instead of a real
 * wait.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, onTestFinished, test } from 'vitest'
import { guardTypedWords } from './guard-typed-words'

const AFTER_A_PAUSE = 2_000

test.each([
  { keys: ['s', ' '], on: 'button', acts: false },
  { keys: ['t', '.', 'Shift', 'Backspace', ' ', ' '], on: 'button', acts: false },
  { keys: [' '], on: 'button', acts: true },
  { keys: ['s', 'Tab', ' '], on: 'button', acts: true },
  { keys: ['s', ' '], on: 'button', waitMs: AFTER_A_PAUSE, acts: true },
  { keys: ['s', ' '], on: 'button', ctrlKey: true, acts: true },
  { keys: ['s', ' '], on: 'input', acts: true },
  { keys: ['k', ' '], on: 'video', acts: true },
  { keys: ['s', 'Enter'], on: 'button', acts: true },
  { keys: ['s', 'Enter'], on: '[role=menuitemradio]', acts: false },
  { keys: ['Enter'], on: '[role=menuitemradio]', acts: true },
])('$keys on $on: the last key acts: $acts', ({ keys, on, waitMs = 100, ctrlKey = false, acts }) => {
  onTestFinished(guardTypedWords())
  document.body.innerHTML = '<button></button><input><video></video><button role="menuitemradio"></button>'
  const results = keys.map((key, index) => {
    const event = new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true, cancelable: true })
    // An own property hides the read-only `timeStamp` that the event inherits.
    Object.defineProperty(event, 'timeStamp', { value: index * waitMs })
    return fireEvent(document.querySelector(on) ?? document.body, event)
  })
  // Earlier keys only set the scene, so their results are ignored.
  expect(results.at(-1)).toBe(acts)
})
