/*
 * Pins names and ids to fixed colours, so that a change to the hash or to the order of the lists
 * shows up.
 */
import { expect, test } from 'vitest'
import { avatarToneClass, paletteFor } from './avatar-tone-class'

test.each([
  { key: '', tone: 'tone-slate' },
  { key: 'a', tone: 'tone-terra' },
  { key: 'Ann Lee', tone: 'tone-green' },
  { key: 'A name long enough to leave 32 bits behind', tone: 'tone-gray' },
])('"$key" is $tone', ({ key, tone }) => {
  expect(avatarToneClass(key)).toBe(tone)
})

test('an id has a palette, even one whose hash is the smallest 32-bit number', () => {
  // The last id hashes to -2147483648. Its absolute value divided by 5 leaves 3, which is violet.
  expect(['', 'a', 'ab', 'polygenelubricants'].map(paletteFor)).toEqual(['blue', 'rose', 'blue', 'violet'])
})
