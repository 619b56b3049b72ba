/*
 * Drives a store from createPendingNavigationStore under a fake clock, with a fixed page location
 * in place of the browser's. Starts, commits and claims go in, and the snapshot, the listener
 * calls and the timers left over show the outcome. The last start sets the 10 s limit, while the
 * first of a run sets the 80 ms one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPendingNavigationStore } from './pending-navigation'

/**
 * The trailing slash and the bare "view" make the cases below depend on both sides being
 * normalized before they are compared.
 */
const createStore = () =>
  createPendingNavigationStore(() => ({ origin: 'https://app.test', pathname: '/spaces/', search: '?view' }))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('a run turns slow 80 ms after its first start, and is dropped 10 s after its last', () => {
  const store = createStore()
  const listener = vi.fn()
  store.subscribe(listener)
  store.start('/a', 'push')
  vi.advanceTimersByTime(50)
  // The relative address resolves against "/spaces", so "x/../b" gives "/b". This start replaces
  // the first at 50 ms but keeps the run's beginning at 0.
  store.start('x/../b?q', 'replace')
  vi.advanceTimersByTime(29)
  expect(store.getSnapshot()).toMatchObject({ targetPathname: '/b', targetSearch: 'q=', slow: false })
  vi.advanceTimersByTime(1)
  expect(store.getSnapshot()?.slow).toBe(true)
  // The clock now stands at 10,049 ms, one short of 50 + 10,000. The listener's four calls are two
  // starts, the turn to slow and the drop.
  vi.advanceTimersByTime(9_969)
  expect(store.getSnapshot()).not.toBeNull()
  vi.advanceTimersByTime(1)
  expect([store.getSnapshot(), listener.mock.calls.length]).toEqual([null, 4])
})

type Store = ReturnType<typeof createStore>

// The last column is the path still pending after the step; undefined means that the wait has
// ended and its timers are cleared.
test.each<[string, (store: Store) => void, string | undefined]>([
  ['a start back to the page', (store) => store.start('/spaces?view=', 'push'), undefined],
  ['a start to another origin', (store) => store.start('https://other.test/b', 'push'), '/a'],
  ['a commit of the page that is being left', (store) => store.commit('spaces', 'view'), '/a'],
  ['a commit of any other page', (store) => store.commit('/redirected', ''), undefined],
])('after %s', (_name, step, pendingPathname) => {
  const store = createStore()
  store.start('/a', 'push')
  step(store)
  expect(store.getSnapshot()?.targetPathname).toBe(pendingPathname)
  expect(vi.getTimerCount() > 0).toBe(pendingPathname !== undefined)
})

test('a claim serves one start, within a second', () => {
  const store = createStore()
  store.claimOnScreen('?week=2')
  store.start('/spaces?week=2', 'replace')
  expect(store.getSnapshot()).toBeNull()
  store.start('/spaces?week=2', 'replace')
  expect(store.getSnapshot()).not.toBeNull()

  store.claimOnScreen('?week=3')
  // A claim still holds at exactly 1,000 ms, so one more is needed to outlast it.
  vi.advanceTimersByTime(1_001)
  store.start('/spaces?week=3', 'replace')
  expect(store.getSnapshot()?.targetSearch).toBe('week=3')
})
