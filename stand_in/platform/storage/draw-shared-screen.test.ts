/*
 * Compares two corner pixels to show that no strip for faces remains.
 */
import { inflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { drawSharedScreen } from './draw-shared-screen'

test('without faces, the shared screen fills the whole picture', () => {
  const png = drawSharedScreen([], 1)
  // Skips the four letters of the chunk's name to reach the compressed data.
  const pixels = inflateSync(png.subarray(png.indexOf('IDAT') + 4))
  const topLeft = pixels.subarray(1, 4) // After the row's filter byte.
  const bottomRight = pixels.subarray(-3)
  expect(bottomRight).toEqual(topLeft)
})
