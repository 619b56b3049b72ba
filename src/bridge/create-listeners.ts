/** The listeners of one event, for a service's `onX` or a store's `subscribe`. */
export function createListeners<Value = void>() {
  const listeners = new Set<(value: Value) => void>()
  return {
    /** Returns the function that removes the listener. */
    add(listener: (value: Value) => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    /** A listener that is added or removed by an earlier one isn't called. */
    notify(value: Value) {
      for (const listener of [...listeners]) if (listeners.has(listener)) listener(value)
    },
  }
}
