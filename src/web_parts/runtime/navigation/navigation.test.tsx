import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { WebLocationProvider } from '../../../renderer/shared/web/web-location'
import { Link, useLinkStatus } from './link'
import { reportNavigationStart } from './navigation-start-bus'
import { isLeavingPage, pendingNavigation } from './pending-navigation'
import { useInstantSearchParams } from './use-instant-search-params'

beforeEach(() => {
  pendingNavigation.commit('/elsewhere', '') // Ends what an earlier test left pending.
  pendingNavigation.commit('/board', '')
})

test('a link moves its host to the path, unless its own handler objects', () => {
  const navigate = vi.fn()
  render(
    <WebLocationProvider pathname="/board" search="" navigate={navigate}>
      <Link href={{ pathname: '/spaces' }} replace>
        Spaces
      </Link>
      <Link href="/held" onClick={(event) => event.preventDefault()}>
        Held
      </Link>
    </WebLocationProvider>,
  )
  const isDefaultAllowed = fireEvent.click(screen.getByRole('link', { name: 'Spaces' }), { metaKey: true })
  fireEvent.click(screen.getByRole('link', { name: 'Held' }))
  expect(navigate.mock.calls).toEqual([['/spaces', { replace: false }]])
  expect([isDefaultAllowed, isLeavingPage('/board')]).toEqual([false, false])
  expect(renderHook(useLinkStatus).result.current.pending).toBe(false)
})

/** A host that reports its navigations, and renders a search only when the test says so. */
function renderOnSlowHost() {
  let search = ''
  const navigate = vi.fn((href: string) => reportNavigationStart({ href, navigationType: 'replace' }))
  const wrapper = ({ children }: { children: ReactNode }) => (
    <WebLocationProvider pathname="/board" search={search} navigate={navigate}>
      {children}
    </WebLocationProvider>
  )
  const { result, rerender } = renderHook(useInstantSearchParams, { wrapper })
  return {
    navigate,
    shown: () => result.current.searchParams.toString(),
    set: (name: string, options?: Parameters<typeof result.current.updateSearchParams>[1]) =>
      act(async () => result.current.updateSearchParams((params) => params.set(name, '1'), options)),
    hostRenders(next: string) {
      search = next
      rerender()
    },
  }
}

test('quick changes show at once and build on each other, until the host has caught up', async () => {
  const { navigate, shown, set, hostRenders } = renderOnSlowHost()
  await set('a')
  await set('b', { addHistoryEntry: true })
  expect(await set('b')).toBe(false)
  expect(navigate.mock.calls).toEqual([
    ['/board?a=1', { replace: true }],
    ['/board?a=1&b=1', { replace: false }],
  ])
  hostRenders('a=1')
  expect(shown()).toBe('a=1&b=1')
  hostRenders('a=1&b=1')
  hostRenders('a=1')
  expect(shown()).toBe('a=1')
})

test('a search that nobody asked for supersedes the changes', async () => {
  const { shown, set, hostRenders } = renderOnSlowHost()
  await set('a')
  hostRenders('other=1')
  expect(shown()).toBe('other=1')
})

test('a change that waits for the server shows only once it is rendered', async () => {
  const { shown, set, hostRenders } = renderOnSlowHost()
  await set('a')
  expect([await set('b', { waitForServer: true }), shown()]).toEqual([true, 'a=1'])
  hostRenders('a=1&b=1')
  expect(shown()).toBe('a=1&b=1')
})

test('a navigation to another page drops the changes and allows no more', async () => {
  const { shown, set } = renderOnSlowHost()
  await set('a')
  act(() => reportNavigationStart({ href: '/spaces', navigationType: 'push' }))
  expect([shown(), await set('b')]).toEqual(['', false])
})

test('changes answered on screen are not pending, until one in the chain was not', async () => {
  const { set } = renderOnSlowHost()
  await set('a', { answeredOnScreen: true })
  expect(pendingNavigation.getSnapshot()).toBeNull()
  await set('b')
  await set('c', { answeredOnScreen: true })
  expect(pendingNavigation.getSnapshot()?.targetSearch).toBe('a=1&b=1&c=1')
})
