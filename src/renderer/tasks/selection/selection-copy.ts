/*
 * Holds the texts of the selection bar and of the messages that bulk changes, moves and deletes
 * give. Texts with a number or a name are functions, and most leave the wording of the count to
 * `taskCount`. Some messages are joined from several of these, so their full stops matter.
 */
import { TASK_BULK_MAX } from '../../../bridge/tasks/task-bulk'
import { taskCount } from '../common/task-labels'

export const SELECTION_COPY = {
  selected: (count: number) => `${count} selected`,
  selectTask: (title: string) => `Select ${title}`,
  selectAll: 'Select all rows',

  // The bar
  bar: 'Selected tasks',
  assign: 'Assign',
  setStatus: 'Set status',
  noSharedStatus: 'The selected tasks’ lists share no status.',
  priority: 'Priority',
  dueDate: 'Due date',
  dueDateMenu: 'Set due date of selected tasks',
  noDate: 'No date',
  moveToList: 'Move to list',
  moveMenu: 'Move selected tasks to a list',
  moveSearch: (count: number) => `Move ${taskCount(count)} to…`,
  noMatchingLists: 'No matching lists.',
  delete: 'Delete',
  deleteOff: 'You can’t delete every selected task: some are in a list you don’t lead.',
  clear: 'Clear',
  dragHint: 'Or drop on a list in the sidebar',

  // Changing
  setPriority: (label: string, count: number) => `Set priority to ${label} on ${taskCount(count)}`,
  // Used for the priority 'none', in place of a text with that priority's label.
  clearedPriority: (count: number) => `Cleared the priority on ${taskCount(count)}`,
  // `day` comes already shortened for display.
  setDueDate: (day: string, count: number) => `Set due date to ${day} on ${taskCount(count)}`,
  clearedDueDate: (count: number) => `Cleared the due date on ${taskCount(count)}`,
  assigned: (name: string, count: number) => `Assigned ${taskCount(count)} to ${name}`,
  // Takes the count alone, so it can be passed as the success text without a wrapper, like
  // `clearedDueDate`.
  unassigned: (count: number) => `Unassigned ${taskCount(count)}`,
  statusSet: (label: string, count: number) => `Set status to ${label} on ${taskCount(count)}`,
  // Adds the full stop after `success` itself, so the success texts must end without one.
  someNotChanged: (success: string, count: number) => `${success}. Couldn’t change ${count}.`,
  // `count` is the whole selection here, as nothing was changed.
  noneChanged: (count: number) => `Couldn’t change ${taskCount(count)}.`,
  tooMany: `You can change up to ${TASK_BULK_MAX} tasks at a time.`,
  // Added after a text that ends in a full stop: a task without the status is itself a failure, so
  // one of the two texts above comes first. It isn't asked for with 0.
  statusMissing: (count: number) =>
    count === 1 ? 'That task’s List doesn’t have that status.' : `${count} tasks’ Lists don’t have that status.`,
  needsNewer: 'Changing many tasks at once needs a newer version of Vemra.',
  changeRefused: 'You can’t change these tasks.',
  changeFailed: 'The tasks couldn’t be changed. Try again.',
  // Counts only the tasks that were refused; the others have been put back.
  undoConflict: (count: number) => `Couldn’t put back ${taskCount(count)}: they changed since.`,
  undoFailed: (count: number) => `Couldn’t put ${taskCount(count)} back — try again`,

  // Moving
  moved: (count: number, destination: string) => `Moved ${taskCount(count)} to ${destination}`,
  movingNeedsNewer: 'Moving tasks needs a newer version of Vemra.',
  moveForbidden: 'You can’t move these tasks.',
  movePartial: 'Some tasks couldn’t be put back. The view was read again to show where they are.',
  moveSubtask: 'A subtask moves with its task: move the task instead.',
  // `surface` is the word "board" or "list" within the sentence.
  moveStale: (count: number, surface: string) =>
    `Couldn’t move ${taskCount(count)} — the ${surface} changed. Refresh and try again.`,
  undoStale: (count: number, surface: string) =>
    `Couldn’t put ${taskCount(count)} back — the ${surface} changed. Refresh and try again.`,
  moveFailed: (count: number) => `Couldn’t move ${taskCount(count)} — try again`,

  // Deleting
  deleteTitle: (count: number) => `Delete ${taskCount(count)}?`,
  deleteBody: 'The selected tasks will be removed for everyone immediately. This can’t be undone.',
  deleteConfirm: 'Delete',
  cancel: 'Cancel',
  // With 2 of 5 failed, the text starts "Couldn’t delete 2 of" and ends with the count for 5.
  deleteFailed: (failed: number, asked: number) => `Couldn’t delete ${failed} of ${taskCount(asked)}.`,
}
