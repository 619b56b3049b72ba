/*
 * Checks that callers of `learnWebOrigin` share a request, and that main isn't asked again once an
 * origin is known.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { learnWebOrigin, webOrigin, webOriginKnown } from './web-origin'

test('callers share one request, which is repeated only until an origin is known', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const info = { version: '1', logsFolder: '', system: 'plain' } as const

  await Promise.all([learnWebOrigin(), learnWebOrigin(), bridge.fail('app.getInfo')])
  await Promise.all([learnWebOrigin(), bridge.answer('app.getInfo', { ...info, webOrigin: null })])
  expect(webOriginKnown()).toBe(false)
  await Promise.all([learnWebOrigin(), bridge.answer('app.getInfo', { ...info, webOrigin: 'https://example.com' })])
  await learnWebOrigin()
  expect(webOrigin()).toBe('https://example.com')
  // Five calls make three requests: the shared one fails, the second finds null, the third finds
  // an origin, and the last call gets the third one's promise.
  expect(bridge.requests('app.getInfo')).toHaveLength(3)
})
