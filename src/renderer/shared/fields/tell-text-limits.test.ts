/*
 * Checks when a field's `maxLength` brings up the message about cut text. The events are sent by
 * hand and change no text themselves, so the tests set `value` where it matters.
 */
import { act, screen } from '@testing-library/react'
import { expect, onTestFinished, test } from 'vitest'
import { tellTextLimits } from './tell-text-limits'

test('a text that a field cuts is told, once for all keys that are typed on', async () => {
  // Starts listening now, and stops at the end, so that the listeners don't pile up over the
  // tests.
  onTestFinished(tellTextLimits())
  const field = document.body.appendChild(document.createElement('input'))
  field.maxLength = 3
  const insert = (inputType: string, data: string) =>
    act(async () => void field.dispatchEvent(new InputEvent('beforeinput', { inputType, data, bubbles: true })))
  const message = () => screen.queryByText(/takes 3 characters/)

  await insert('insertFromPaste', 'Hal')
  expect(message()).toBeNull()
  // 0 + 4 characters are more than 3.
  await insert('insertFromPaste', 'Hall')
  const shown = message()
  expect(shown).not.toBeNull()
  field.value = 'Hal'
  await insert('insertText', 'l')
  // The same element: another typed key in the same field within 8 seconds brings no new message.
  expect(message()).toBe(shown)
})

test('a composed text that a field has cut is told at its end', async () => {
  onTestFinished(tellTextLimits())
  const field = document.body.appendChild(document.createElement('input'))
  field.maxLength = 2
  const compose = (written: string, kept: string) =>
    act(async () => {
      field.value = kept
      field.dispatchEvent(new CompositionEvent('compositionend', { data: written, bubbles: true }))
    })
  const message = () => screen.queryByText(/takes 2 characters/)

  await compose('日本', '日本')
  expect(message()).toBeNull()
  // The text before the caret, "日本", doesn't end with the whole composed word, so something was
  // cut.
  await compose('日本語', '日本')
  expect(message()).not.toBeNull()
})
