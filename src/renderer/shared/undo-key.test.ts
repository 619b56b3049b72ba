/*
 * Checks which key presses count as undo across keyboard layouts.
 */
import { expect, test } from 'vitest'
import { isUndoKey } from './undo-key'

// A typed "y" or "z" decides, whatever `code` says; the Cyrillic letter leaves it to `code`.
test.each([
  { layout: 'Russian', key: 'я', code: 'KeyZ', undoes: true },
  { layout: 'French', key: 'z', code: 'KeyW', undoes: true },
  { layout: 'German', key: 'y', code: 'KeyZ', undoes: false },
])('Control+$key on a $layout keyboard undoes: $undoes', ({ key, code, undoes }) => {
  expect(isUndoKey(new KeyboardEvent('keydown', { key, code, ctrlKey: true }))).toBe(undoes)
})
