/*
 * Runs the query hooks, the cache wrapper and the key families against real query clients, mostly
 * inside a workspace provider. The tests follow an answer from its key through the read to the
 * cache entry, then check when it may be read again, trimmed or dropped. Keys decide most
 * outcomes: the workspace in them fences access, and the rest selects the rule for reading. Cases
 * about time use a fake clock, which is put back after each test.
 */
import { QueryObserver } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { RequestFailure } from '../failures/request-failure'
import { createAppQueryCache } from './create-app-query-cache'
import { familyRuleFor } from './query-families'
import { queryKeys } from './query-keys'
import {
  useAppMutation,
  useAppPrefetch,
  useAppQuery,
  useAppQueryCache,
  useOptionalAppQueryCache,
} from './use-app-query'
import {
  createAppQueryClient,
  useWorkspaceId,
  WorkspaceQueryProvider,
  WorkspaceQueryScope,
} from './workspace-query-provider'
import { isWorkspaceChangedRead, workspaceStampedPath } from './workspace-stamp'

/**
 * Renders a hook under a provider whose workspace can change. The wrapper reads the variable each
 * time it renders, so switchTo only has to assign it and render again; the hook stays the same
 * while the provider gets a new id.
 */
function renderInWorkspace<Result>(useHook: () => Result) {
  let workspaceId = 'north'
  const wrapper = ({ children }: { children: ReactNode }) => (
    <WorkspaceQueryProvider workspaceId={workspaceId}>{children}</WorkspaceQueryProvider>
  )
  const { result, rerender } = renderHook(useHook, { wrapper, reactStrictMode: true })
  function switchTo(next: string) {
    workspaceId = next
    return act(async () => rerender())
  }
  return { result, switchTo }
}

afterEach(() => vi.useRealTimers())

test('after a change of workspace no answer of the old one can be read, not even a late one', async () => {
  // Holds the resolver of each workspace's read, so the test decides when an answer arrives, even
  // after the workspace has changed.
  const answerers = new Map<string, (roster: string) => void>()
  const { result, switchTo } = renderInWorkspace(() => {
    const workspaceId = useWorkspaceId()
    const queryFn = () => new Promise<string>((resolve) => answerers.set(workspaceId, resolve))
    const { data } = useAppQuery({ queryKey: queryKeys.team.roster(workspaceId), queryFn })
    return { data, cache: useAppQueryCache() }
  })
  // Taken before the switch, because result.current will then give the new workspace's cache.
  const oldCache = result.current.cache
  const oldDocument = queryKeys.documents.detail('north', 'd1')
  oldCache.setQueryData(oldDocument, 'Plans')
  await act(async () => {})
  expect([oldCache.isReleased(), oldCache.getQueryData(oldDocument)]).toEqual([false, 'Plans'])

  await switchTo('south')
  // The old read is answered only now, with "south" mounted, to show that a late answer reaches
  // neither the screen nor the old cache.
  await act(async () => answerers.get('north')?.('North people'))
  expect(result.current.data).toBeUndefined()
  // The old cache still accepts keys of "north", so the empty list means that the entries are
  // gone, not that access was refused. The two-part key covers both the roster and the document
  // set by hand.
  expect([oldCache.isReleased(), oldCache.entriesUnder(['ws', 'north'])]).toEqual([true, []])
  expect(() => result.current.cache.getQueryData(oldDocument)).toThrow('another workspace ("north", mounted: "south")')

  await act(async () => answerers.get('south')?.('South people'))
  await waitFor(() => expect(result.current.data).toBe('South people'))
})

test('every way into the cache refuses the key of another workspace', () => {
  const foreign = queryKeys.team.roster('south')
  const queryFn = async () => ''
  // Takes out the two members that accept no key. Whatever is left gets tested, so an operation
  // added later is covered without a change here.
  const { workspaceId, isReleased, ...operations } = createAppQueryCache(createAppQueryClient(), 'north')
  for (const operation of Object.values(operations)) {
    // The 1 serves as data, options or count, depending on the operation. It is a valid count for
    // keepOnly, so the only error to expect is the one about the key.
    expect(() => Reflect.apply(operation, null, [foreign, 1])).toThrow('another workspace')
    expect(() => Reflect.apply(operation, null, [['team', 'north'], 1])).toThrow('Not a cache key')
  }
  expect(() => renderInWorkspace(() => useAppQuery({ queryKey: foreign, queryFn }))).toThrow('another workspace')
  expect(() => renderInWorkspace(() => useAppMutation({ mutationKey: foreign }))).toThrow('another workspace')
  // Rendering this hook succeeds; the refusal comes when the function it returns is called with
  // the key.
  expect(() => renderInWorkspace(useAppPrefetch).result.current(foreign, queryFn)).toThrow('another workspace')
  expect(() => queryKeys.team.roster('')).toThrow('a workspace id is required')
  expect(() => renderHook(useAppQueryCache)).toThrow('useAppQueryCache must be used inside')
  expect(renderHook(useOptionalAppQueryCache).result.current).toBeNull()
})

test('a client is cleared only when its last scope has gone', async () => {
  const client = createAppQueryClient()
  const wrapper = ({ children }: { children: ReactNode }) => (
    <WorkspaceQueryScope workspaceId="north" client={client}>
      {children}
    </WorkspaceQueryScope>
  )
  const first = renderHook(useAppQueryCache, { wrapper })
  // A second, separate tree on the same client, so unmounting the first must not release what this
  // one still uses.
  const second = renderHook(useAppQueryCache, { wrapper })
  await act(async () => first.unmount())
  expect(first.result.current.isReleased()).toBe(false)
  await act(async () => second.unmount())
  // The result keeps its last value after unmounting, which is how late code can still ask whether
  // its client is released.
  expect(first.result.current.isReleased()).toBe(true)
})

test('the keys that are read have a family, and group keys have none', () => {
  const { documents, documentFiles, pageLinks, team, briefs, runs } = queryKeys
  const readable = [
    documents.detail('w', 'd'),
    documentFiles.source('w', 'd', 'v1'),
    pageLinks.search('w', null, ''),
    pageLinks.names('w', 'a,b'),
    team.roster('w'),
    briefs.revisions('w', 'list', 'l'),
    briefs.revision('w', 'list', 'l', null),
    runs.steps('w', 'r'),
  ]
  // Rules are returned by reference, so a set as large as the list proves that no two of these
  // keys share a family.
  expect(new Set(readable.map((key) => familyRuleFor(key, 'test'))).size).toBe(readable.length)
  // The first two keys have too few parts. The third has the right number, but 7 is neither text
  // nor null.
  for (const key of [documents.all('w'), documentFiles.one('w', 'd'), ['ws', 'w', 'documents', 7]]) {
    expect(() => familyRuleFor(key, 'useAppQuery')).toThrow('useAppQuery: this key matches no family')
  }
})

test.each([
  { name: 'a stale roster', key: queryKeys.team.roster('north'), reads: 2 },
  { name: 'a fresh roster', key: queryKeys.team.roster('north'), awayMs: 60_000, reads: 1 },
  { name: 'a held roster', key: queryKeys.team.roster('north'), isHeld: true, reads: 1 },
  { name: 'a roster that failed', key: queryKeys.team.roster('north'), fails: true, reads: 1 },
  { name: 'a stale document', key: queryKeys.documents.detail('north', 'd1'), reads: 1 },
])('after a return to the window, $name was read $reads times', async (row) => {
  // The default absence of ten minutes exceeds the roster's five minutes of freshness, while one
  // minute doesn't. The document is stale too, after 30 seconds, but its family never reads again
  // on a return.
  const { key, awayMs = 600_000, isHeld = false, fails = false, reads } = row
  // Comes before the render, so that the answer's age is measured on the fake clock.
  vi.useFakeTimers()
  const queryFn = vi.fn(() => (fails ? Promise.reject(new Error('Down')) : Promise.resolve('Answer')))
  renderInWorkspace(() => useAppQuery({ queryKey: key, queryFn, holdOnTabReturn: () => isHeld }))
  await act(() => vi.advanceTimersByTimeAsync(awayMs))
  window.dispatchEvent(new Event('focus'))
  await act(() => vi.advanceTimersByTimeAsync(1_000))
  expect(queryFn).toHaveBeenCalledTimes(reads)
})

test.each([
  { count: 3, kept: ['shown', 'newer', 'in flight'] },
  { count: 4, kept: ['shown', 'older', 'newer', 'in flight'] },
  { count: 0, kept: ['shown'] },
])('keepOnly $count keeps $kept', ({ count, kept }) => {
  const client = createAppQueryClient()
  const cache = createAppQueryCache(client, 'north')
  const file = (version: string) => queryKeys.documentFiles.source('north', 'd1', version)
  cache.setQueryData(file('shown'), '', { updatedAt: 1 })
  // A disabled observer makes the entry count as on screen without fetching it. Its date of 1 is
  // the oldest, so only the observer can keep it.
  new QueryObserver(client, { queryKey: file('shown'), enabled: false }).subscribe(() => {})
  // Creates an entry with no data and no fetch, which ranks last and is dropped in every row.
  client.getQueryCache().build(client, { queryKey: file('idle') })
  cache.setQueryData(file('older'), '', { updatedAt: 5 })
  cache.setQueryData(file('newer'), '', { updatedAt: 9 })
  // The promise never settles, so the entry stays in flight and ranks as the newest.
  void client.prefetchQuery({ queryKey: file('in flight'), queryFn: () => new Promise(() => {}) })

  const files = queryKeys.documentFiles.all('north')
  expect(() => cache.keepOnly(files, 1.5)).toThrow('got 1.5')
  // With a count of 3, the shown entry takes one place and leaves two, for "in flight" and
  // "newer". A count of 4 adds "older". A count of 0 leaves no room, yet "shown" stays.
  cache.keepOnly(files, count)
  // The entries come back in the order they were created, not by age, and the expected lists
  // follow that order.
  expect(client.getQueriesData({ queryKey: files }).map(([key]) => key.at(-1))).toEqual(kept)
})

test('a read names its workspace, and its refusal is told apart from other conflicts', () => {
  expect(workspaceStampedPath('/api/team/members', 'w1')).toBe('/api/team/members?workspaceId=w1')
  // A path that already has a query gets "&" instead of "?", and the id is encoded so that its own
  // "&" can't begin another parameter.
  expect(workspaceStampedPath('/search?q=a', 'a/b&c')).toBe('/search?q=a&workspaceId=a%2Fb%26c')
  const isChanged = (status: number, error: string) => isWorkspaceChangedRead(new RequestFailure(status, { error }))
  expect(isChanged(409, 'workspace_changed')).toBe(true)
  // Status and error code must both match; either one alone isn't enough.
  expect([isChanged(409, 'conflict'), isChanged(400, 'workspace_changed')]).toEqual([false, false])
})
