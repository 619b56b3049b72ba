/*
 * Runs the web helpers against a fake bridge and stubbed browser globals. Links are followed from
 * the request for the origin to `window.open` or an error on the page, signals from their dispatch
 * to a mounted hook, and the theme from a media query's change event to a new render.
 */
import { act, renderHook, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { openWebLink } from './open-web-link'
import { useDark } from './use-dark'
import { useRefreshOnWebChange, useReloadOnWebRequest, webRefresh, webReload } from './web-signals'

const INFO = { version: '1.0.0', logsFolder: '', system: 'plain' } as const

afterEach(() => vi.unstubAllGlobals())

test('a link opens once the origin is known, and says so when it cannot', async () => {
  const bridge = fakeBridge()
  const open = vi.fn()
  vi.stubGlobal('open', open)

  void openWebLink('/settings/billing')
  await bridge.answer('app.getInfo', { ...INFO, webOrigin: null })
  await screen.findByText(/has no address/)

  // The null answer cleared the stored request, so these two calls ask again, and share that one
  // request.
  void openWebLink('/settings/billing')
  void openWebLink('/spaces?view=board')
  await bridge.answer('app.getInfo', { ...INFO, webOrigin: 'https://app.vemra.test' })
  await openWebLink('https://other.test/page')
  // This parses as a full address, so it is `isSafeExternalUrl` that refuses it, not a missing
  // origin.
  await act(() => openWebLink('javascript:alert(1)'))
  await screen.findByText(/can't be opened/)

  expect(bridge.requests('app.getInfo')).toHaveLength(2)
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    'https://app.vemra.test/settings/billing',
    'https://app.vemra.test/spaces?view=board',
    'https://other.test/page',
  ])
})

test('a screen hears the signals while it is mounted', () => {
  const heard: string[] = []
  const { unmount } = renderHook(() => {
    useRefreshOnWebChange(() => heard.push('refresh'))
    useReloadOnWebRequest(() => heard.push('reload'))
  })
  webReload()
  webRefresh()
  unmount()
  webRefresh()
  expect(heard).toEqual(['reload', 'refresh'])
})

test('useDark follows the theme', () => {
  // Each `matchMedia` call returns this one object, so the hook reads the changed `matches` when
  // the event arrives.
  const scheme = Object.assign(new EventTarget(), { matches: false })
  vi.stubGlobal('matchMedia', () => scheme)
  const { result } = renderHook(useDark)
  scheme.matches = true
  act(() => void scheme.dispatchEvent(new Event('change')))
  expect(result.current).toBe(true)
})
