/*
 * Checks which pictures a full cache forgets.
 */
import { expect, test } from 'vitest'
import { createPictureReads } from './create-picture-reads'

// Each picture has 10 characters: 30 exceed 25, so "a" goes. Under a cap of 5 the newest still
// stays.
test.each([
  { why: 'many', size: 2, totalChars: 1_000, left: ['b', 'c'] },
  { why: 'long', size: 10, totalChars: 25, left: ['b', 'c'] },
  { why: 'far too long', size: 10, totalChars: 5, left: ['c'] },
])('the oldest pictures are forgotten when they are too $why', async ({ size, totalChars, left }) => {
  const reads = createPictureReads(size, totalChars)
  for (const key of ['a', 'b', 'c']) await reads.get(key, async () => 'x'.repeat(10))
  expect(['a', 'b', 'c'].filter(reads.has)).toEqual(left)
})
