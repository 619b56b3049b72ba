/** The longest search text. */
export const TASK_SEARCH_MAX = 200
/** The most tasks that a search answers. */
export const TASK_SEARCH_LIMIT = 20
/** The most lists that one poll for changes asks about. */
export const LIST_CHANGES_MAX = 50

export type FoundTask = {
  readonly id: string
  readonly key: string
  readonly title: string
  /** Null when the person may not open the task's list. */
  readonly listId: string | null
  readonly listName: string | null
  readonly parentId: string | null
}
