/*
 * Checks that addresses survive the trip to a web URL and back, and that policy sources are mapped
 * one way. Schemes are registered first, because unregistered ones are left alone.
 */
import { expect, test } from 'vitest'
import { customSchemes, toAppUrl, toWebPolicy, toWebUrl } from './custom-schemes'

customSchemes.add('vemra').add('vemra-clip')

// The last row stays unchanged both ways: with one label before .invalid, there is no host and
// scheme to split.
test.each([
  { app: 'vemra://app/index.html#settings', web: 'https://app.vemra.invalid/index.html#settings' },
  { app: 'vemra-clip://local/7.mp4?at=3', web: 'https://local.vemra-clip.invalid/7.mp4?at=3' },
  { app: 'https://files.example/vemra://app', web: 'https://files.example/vemra://app' },
  { app: 'https://updates.invalid/latest', web: 'https://updates.invalid/latest' },
])('$app', ({ app, web }) => {
  expect(toWebUrl(app)).toBe(web)
  expect(toAppUrl(web)).toBe(app)
})

test("a content security policy's sources are mapped like URLs", () => {
  expect(toWebPolicy("media-src 'self' blob: vemra-clip: https://a.example; frame-src vemra-clip://local")).toBe(
    "media-src 'self' blob: https://*.vemra-clip.invalid https://a.example; frame-src https://local.vemra-clip.invalid",
  )
})
