/*
 * Checks that an answer has equal content after `shareLongTexts`.
 */
import { expect, test } from 'vitest'
import { shareLongTexts } from './share-long-texts'

test('an answer stays as it was, whatever it holds', () => {
  const face = 'x'.repeat(5_000)
  // Built anew for each call, since `shareLongTexts` writes into the answer it gets.
  const answer = () => ({
    rows: [
      { face, name: 'Maren' },
      { face: `${face}` },
      { face: null, bytes: new Uint8Array([1, 2]), at: new Date(0) },
    ],
    next: undefined,
  })
  expect(shareLongTexts(answer())).toEqual(answer())
  for (const plain of [undefined, null, 'text', 7]) expect(shareLongTexts(plain)).toBe(plain)
})
