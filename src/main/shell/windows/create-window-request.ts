/** Something the main window is to show. It waits until the window's page takes it, and is carried out once. */
export function createWindowRequest() {
  const listeners = new Set<() => void>()
  let waiting = false
  return {
    ask() {
      waiting = true
      for (const listener of listeners) listener()
    },
    take() {
      const wasWaiting = waiting
      waiting = false
      return wasWaiting
    },
    clear() {
      waiting = false
    },
    onAsked(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
