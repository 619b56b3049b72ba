import { createListeners } from '../../../bridge/create-listeners'

/** Something the main window is to show. It waits until the window's page takes it, and is carried out once. */
export function createWindowRequest() {
  const listeners = createListeners()
  let waiting = false
  return {
    ask() {
      waiting = true
      listeners.notify()
    },
    take() {
      const wasWaiting = waiting
      waiting = false
      return wasWaiting
    },
    clear() {
      waiting = false
    },
    onAsked: listeners.add,
  }
}
