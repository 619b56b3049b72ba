/** Immutable state outside React. `subscribe` and `get` fit `useSyncExternalStore`. */
export function createStore<State extends object>(initial: State) {
  const listeners = new Set<() => void>()
  let state = initial
  return {
    get: () => state,
    update(changes: Partial<State>) {
      // Replaced before the listeners run, so that one calling `get` reads the new state. The
      // object is new even when no field differs.
      state = { ...state, ...changes }
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
