import { createListeners } from '../../../bridge/create-listeners'

/** An immutable value that a plain store replaces, and that React follows with `useSyncExternalStore`. */
export function createSnapshot<State extends object>(initial: State) {
  let state = initial
  const listeners = createListeners()
  return {
    get: () => state,
    change(fields: Partial<State>) {
      state = { ...state, ...fields }
      listeners.notify()
    },
    subscribe: listeners.add,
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
