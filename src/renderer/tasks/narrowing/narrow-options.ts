/*
 * Derives the quick filter's choices from a place's data: each status key and each folder once,
 * and the members as they come. Null data gives empty choices, so callers needn't wait for a read.
 */
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { firstOfEach } from '../../shared/first-of-each'

export type NarrowOptions = ReturnType<typeof narrowOptions>

/** What a place can be narrowed by. */
export function narrowOptions(data: TaskViewData | null) {
  const lists = data?.lists ?? []
  const statuses = lists.flatMap((list) => list.statuses)
  const folders = lists.filter(({ folderId }) => folderId !== '')
  return {
    statuses: firstOfEach(statuses, ({ key }) => key),
    people: data?.members ?? [],
    folders: firstOfEach(folders, ({ folderId }) => folderId).map((list) => ({
      id: list.folderId,
      name: list.folderName,
    })),
  }
}
