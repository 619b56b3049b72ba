import { act, screen } from '@testing-library/react'
import { expect, onTestFinished, test } from 'vitest'
import { tellTextLimits } from './tell-text-limits'

test('a text that a field cuts is told, once for all keys that are typed on', async () => {
  onTestFinished(tellTextLimits())
  const field = document.body.appendChild(document.createElement('input'))
  field.maxLength = 3
  const insert = (inputType: string, data: string) =>
    act(async () => void field.dispatchEvent(new InputEvent('beforeinput', { inputType, data, bubbles: true })))
  const message = () => screen.queryByText(/takes 3 characters/)

  await insert('insertFromPaste', 'Hal')
  expect(message()).toBeNull()
  await insert('insertFromPaste', 'Hall')
  const shown = message()
  expect(shown).not.toBeNull()
  field.value = 'Hal'
  await insert('insertText', 'l')
  expect(message()).toBe(shown)
})
