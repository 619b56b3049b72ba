import { expect, test } from 'vitest'
import { isSearchShortcut } from './search-shortcut'

const PRESS = {
  key: 'k',
  code: 'KeyK',
  metaKey: false,
  ctrlKey: false,
  altKey: false,
  shiftKey: false,
  isComposing: false,
}

test.each([
  { name: 'Command+K', frame: 'mac', press: { metaKey: true }, opens: true },
  { name: 'Control+K, which deletes to the end of the line', frame: 'mac', press: { ctrlKey: true }, opens: false },
  { name: 'Command+Shift+K', frame: 'mac', press: { metaKey: true, shiftKey: true }, opens: false },
  { name: 'Control+K', frame: 'windows', press: { ctrlKey: true }, opens: true },
  { name: 'Control+Meta+K', frame: 'plain', press: { ctrlKey: true, metaKey: true }, opens: false },
  { name: 'Control+Л on a Cyrillic keyboard', frame: 'plain', press: { ctrlKey: true, key: 'л' }, opens: true },
  { name: 'Control+T on a Dvorak keyboard', frame: 'plain', press: { ctrlKey: true, key: 't' }, opens: false },
  { name: 'a K that completes a word', frame: 'plain', press: { ctrlKey: true, isComposing: true }, opens: false },
] as const)('$name ($frame)', ({ frame, press, opens }) => {
  expect(isSearchShortcut({ ...PRESS, ...press }, frame)).toBe(opens)
})
