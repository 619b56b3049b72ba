import type { StatusColumn } from '../status-vocabulary'

/** Writes one list's statuses, and says itself what failed. The new statuses come back with the caller's data. */
export type StatusEditor = {
  /** False puts the old name back. */
  readonly rename: (key: string, name: string) => Promise<boolean>
  /** Gets the stored colour. */
  readonly recolor: (key: string, color: string) => Promise<unknown>
  readonly remove: (key: string) => Promise<boolean>
  /** Gets all keys of the list. */
  readonly reorder: (keys: readonly string[]) => Promise<unknown>
}

export type StatusEdit = { readonly editor: StatusEditor; readonly columns: readonly StatusColumn[] }
