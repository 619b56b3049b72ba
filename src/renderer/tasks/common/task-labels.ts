// The texts of the task screens that carry names and numbers. Days come in as the text to show.

import { counted } from '../../../bridge/counted'
import type { TaskList } from '../../../bridge/tasks/task'
import { TASKS_COPY } from './tasks-copy'

export const taskAddedTo = (listName: string) => `${TASKS_COPY.taskAdded} to ${listName}`
export const addTaskTo = (listName: string) => `${TASKS_COPY.addTask} to ${listName}`
export const fieldLabel = (name: string, value: string) => `${name}: ${value}`
/**
 * A null or empty folder leaves the first name alone, without a slash. `listTitle` passes a folder
 * and a list here, which gives "Harbour / Hall".
 */
export const listPath = (space: string, folder: string | null) => (folder ? `${space} / ${folder}` : space)
/** Two clients can have lists of one name, so the folder is named wherever lists of several folders meet. */
export function listTitle({ name, folderName }: TaskList, lists: readonly TaskList[]): string {
  // Counts distinct folder ids, not lists: two lists of one folder give 1 and keep their bare
  // names.
  const hasFolders = new Set(lists.map(({ folderId }) => folderId)).size > 1
  return hasFolders && folderName ? listPath(folderName, name) : name
}
export const collapseLabel = (isOpen: boolean, name: string) => `${isOpen ? 'Collapse' : 'Expand'} ${name}`
export const allListsIn = (folderName: string) => `All lists in ${folderName}`
export const moreMembers = (count: number) => `+${count}`
/** `isPart`: more pages follow. */
export const taskCount = (count: number, isPart = false) => (isPart ? `${count}+ tasks` : counted(count, 'task'))
export const subtaskOfLabel = (parentTitle: string) => `subtask of ${parentTitle}`
export const showSubtasksOf = (title: string) => `Show subtasks of ${title}`
export const hideSubtasksOf = (title: string) => `Hide subtasks of ${title}`
export const subtaskLine = (done: number, count: number) => `${done} of ${count} done`
/**
 * Passes no `isPart`, so the count reads as exact: 1 gives "Done, 1 task" and 0 gives "Done, 0
 * tasks".
 */
export const columnLabel = (status: string, count: number) => `${status}, ${taskCount(count)}`
export const calendarItemLabel = (title: string, status: string) => `${title}, ${status}`
export const pictureOf = (title: string) => `Picture of ${title}`

export function dueChipLabel(due: string | null, start: string | null): string {
  // Without a due day the start is left out, even when there is one: `(null, 'Mar 2')` gives "Due
  // date: No due date".
  if (due === null) return fieldLabel(TASKS_COPY.dueDate, TASKS_COPY.noDue)
  return fieldLabel(TASKS_COPY.dueDate, start === null ? due : `${due}, starts ${start}`)
}

export function barLabel(start: string | null, due: string | null): string {
  // A bar with one day shows that day alone, whichever end it is. With neither the label is empty,
  // so a caller that needs a name must add one.
  return start !== null && due !== null ? `${start} to ${due}` : (due ?? start ?? '')
}
