// Which row is the current one, holds the tab stop, and so on. Rows subscribe to this instead of taking props, so that
// a key or a click renders only the rows that it changes, however many there are.
import { useCallback, useLayoutEffect, useState, useSyncExternalStore } from 'react'

/** The key of the row that has each role. `menu` and `add` are the row whose panel of that kind is open. */
type RowRoles = Readonly<Record<'current' | 'tabStop' | 'dropTarget' | 'menu' | 'add', string | null>>

export type RowRolesStore = ReturnType<typeof createRowRolesStore>

/** The store is the same on every render. */
export function useRowRolesStore(roles: RowRoles): RowRolesStore {
  const [store] = useState(() => createRowRolesStore(roles))
  useLayoutEffect(() => store.set(roles))
  return store
}

export function useHasRole(store: RowRolesStore, role: keyof RowRoles, key: string): boolean {
  const subscribe = useCallback((listener: () => void) => store.subscribe(key, listener), [store, key])
  return useSyncExternalStore(subscribe, () => store.get()[role] === key)
}

function createRowRolesStore(initial: RowRoles) {
  const listenersByKey = new Map<string | null, Set<() => void>>()
  let roles = initial
  return {
    get: () => roles,
    set(next: RowRoles) {
      const touched = new Set([...Object.values(roles), ...Object.values(next)])
      roles = next
      for (const key of touched) for (const listener of listenersByKey.get(key) ?? []) listener()
    },
    subscribe(key: string, listener: () => void) {
      const listeners = listenersByKey.get(key) ?? new Set()
      listenersByKey.set(key, listeners.add(listener))
      return () => void listeners.delete(listener)
    },
  }
}
