import { STATUS_NAME_MAX } from '../../../bridge/tasks/task-bulk'
import type { StatusColumn } from '../status-vocabulary'

export const STATUS_NAME_TOO_LONG = `A name has at most ${STATUS_NAME_MAX} characters.`

/** Writes one list's statuses, and says itself what failed. The new statuses come back with the caller's data. */
export type StatusEditor = {
  /** Gets any name that was typed. False puts the old one back. */
  readonly rename: (key: string, name: string) => Promise<boolean>
  /** Gets the stored colour. */
  readonly recolor: (key: string, color: string) => Promise<unknown>
  readonly remove: (key: string) => Promise<boolean>
  /** Gets all keys of the list. */
  readonly reorder: (keys: readonly string[]) => Promise<unknown>
}

export type StatusEdit = { readonly editor: StatusEditor; readonly columns: readonly StatusColumn[] }
