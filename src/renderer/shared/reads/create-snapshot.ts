/** An immutable value that a plain store replaces, and that React follows with `useSyncExternalStore`. */
export function createSnapshot<State extends object>(initial: State) {
  let state = initial
  const listeners = new Set<() => void>()
  return {
    get: () => state,
    change(fields: Partial<State>) {
      state = { ...state, ...fields }
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

/** A copy of the map with one entry replaced, or removed for `undefined`. */
export function withEntry<Value>(map: ReadonlyMap<string, Value>, key: string, value: Value | undefined) {
  if (map.get(key) === value) return map
  const copy = new Map(map)
  if (value === undefined) copy.delete(key)
  else copy.set(key, value)
  return copy
}
