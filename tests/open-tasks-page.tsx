// For tests of the views: the tasks screen on the place of `data`, with a bridge that the test answers.
import { act, fireEvent, render, screen } from '@testing-library/react'
import { onTestFinished } from 'vitest'
import type { AuthUser } from '../src/bridge/account/auth-state'
import type { TaskViewData } from '../src/bridge/tasks/task-view'
import { setToastPlace } from '../src/renderer/shared/overlays/toast-list'
import { KeptPagesProvider } from '../src/renderer/shared/reads/kept-pages'
import { TREE_FIXTURE } from '../src/renderer/tasks/common/task-fixtures'
import { taskPlaceStorageKey } from '../src/renderer/tasks/screen/tasks-place'
import { TasksPage } from '../src/renderer/tasks/tasks-page'
import { fakeBridge } from './fake-bridge'

const USER = { id: 'ada', email: 'ada@example.com' } as AuthUser // The page reads only the id.

/**
 * The callback is async so that `act` also waits for updates that follow the click in promises.
 */
export const click = (name: string | RegExp, role = 'button') =>
  act(async () => void fireEvent.click(screen.getByRole(role, { name })))

export const titles = () => [...document.querySelectorAll('[data-task-title]')].map(({ textContent }) => textContent)

/**
 * Returns once the tree and the view have been answered, in that order. The test gets the bridge,
 * to answer whatever the page asks next.
 */
export async function openTasksPage(data: TaskViewData) {
  setToastPlace({ userId: USER.id, scope: null, workspaceName: null }) // As the frame does.
  // The toast place is shared by the whole module, so it would otherwise carry over into the next
  // test.
  onTestFinished(() => act(() => setToastPlace(null)))
  // Must be stored before the render, so that the page opens on the scope and tab that `data`
  // belongs to.
  localStorage.setItem(taskPlaceStorageKey(USER.id), JSON.stringify({ ...data.scope, tab: data.view }))
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  render(
    <KeptPagesProvider userId={USER.id}>
      <TasksPage user={USER} />
    </KeptPagesProvider>,
  )
  // Lets the workspace state and the first effects settle before the tree is answered.
  await act(async () => {})
  await bridge.answer('tasks.tree', { status: 'ok', spaces: TREE_FIXTURE })
  await bridge.answer('tasks.view', { status: 'ok', data })
  return bridge
}
