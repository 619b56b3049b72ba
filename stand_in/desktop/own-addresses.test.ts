/*
 * Checks that addresses of registered schemes turn into https ones and back, and that policies
 * follow the same mapping. The schemes enter the shared set while the module loads, before a test
 * body runs.
 */
import { expect, test } from 'vitest'
import { ownSchemes, toOwnAddress, toWebAddress, toWebPolicy } from './own-addresses'

ownSchemes.add('vemra').add('vemra-clip')

// The last two rows must stay as they are: one has its scheme in the middle, the other has a
// single label before `.invalid`, where the way back needs two.
test.each([
  { own: 'vemra://app/index.html#settings', web: 'https://app.vemra.invalid/index.html#settings' },
  { own: 'vemra-clip://local/7.mp4?at=3', web: 'https://local.vemra-clip.invalid/7.mp4?at=3' },
  { own: 'https://files.example/vemra://app', web: 'https://files.example/vemra://app' },
  { own: 'https://updates.invalid/latest', web: 'https://updates.invalid/latest' },
])('$own', ({ own, web }) => {
  expect(toWebAddress(own)).toBe(web)
  expect(toOwnAddress(web)).toBe(own)
})

test("a policy's sources lead where the pages' addresses lead", () => {
  expect(toWebPolicy("media-src 'self' blob: vemra-clip: https://a.example; frame-src vemra-clip://local")).toBe(
    "media-src 'self' blob: https://*.vemra-clip.invalid https://a.example; frame-src https://local.vemra-clip.invalid",
  )
})
