import { createListeners } from '../../bridge/create-listeners'
import type { QuitHooks, ShutdownTask } from './quit-hooks'

/** For tests: the hooks that a service gets, and a quit that runs what it registered. */
export function fakeQuit() {
  const tasks: ShutdownTask[] = []
  const stayOpen = createListeners()
  const hooks: QuitHooks = { onShutdown: (task) => void tasks.push(task), onStayOpen: stayOpen.add }
  return { hooks, shutDown: () => Promise.all(tasks.map((task) => task())), stayOpen: () => stayOpen.notify() }
}
