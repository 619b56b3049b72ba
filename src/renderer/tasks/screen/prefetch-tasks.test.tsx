/*
 * Checks that a prefetch and the page opened after it make one read of the tree and one of the
 * view between them, whichever of the four tabs is stored. The provider is mounted first with the
 * page closed, the prefetch runs on its kept pages, and then the page opens under the same
 * provider.
 */
import { act, render } from '@testing-library/react'
import { assert, expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { AuthUser } from '../../../bridge/account/auth-state'
import { type KeptPages, KeptPagesProvider, useKeptPages } from '../../shared/reads/kept-pages'
import { TREE_FIXTURE } from '../common/task-fixtures'
import { TasksPage } from '../tasks-page'
import { listScope } from './placed-scope'
import { prefetchTasks } from './prefetch-tasks'
import { taskPlaceStorageKey } from './tasks-place'

const USER = { id: 'ada' } as AuthUser // The page reads only the id.

/**
 * Carries the kept pages out of the render: the hook works only inside a component, while the test
 * calls `prefetchTasks` outside one.
 */
type Seen = { kept: KeptPages | null }

function Area({ isOpen, seen }: { isOpen: boolean; seen: Seen }) {
  seen.kept = useKeptPages()
  return isOpen && <TasksPage user={USER} />
}

test.each(['list', 'board', 'calendar', 'timeline'])('the %s shares the reads of the prefetch', async (tab) => {
  localStorage.setItem(taskPlaceStorageKey(USER.id), JSON.stringify({ ...listScope('Projects', 'Hall'), tab }))
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  const seen: Seen = { kept: null }
  const app = (isOpen: boolean) => (
    <KeptPagesProvider userId={USER.id}>
      <Area isOpen={isOpen} seen={seen} />
    </KeptPagesProvider>
  )
  const readCounts = () => [bridge.requests('tasks.tree').length, bridge.requests('tasks.view').length]

  const { rerender } = render(app(false))
  await act(async () => {})
  assert(seen.kept)
  prefetchTasks(seen.kept, '', USER.id)
  expect(readCounts()).toEqual([1, 1])
  await act(async () => rerender(app(true)))
  await bridge.answer('tasks.tree', { status: 'ok', spaces: TREE_FIXTURE })
  // The view is still unanswered here, so this covers a page that joins a read in flight.
  expect(readCounts()).toEqual([1, 1])
})
