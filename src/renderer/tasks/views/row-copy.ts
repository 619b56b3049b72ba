// The texts of what list rows and board cards share.
import { taskCount } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'

export const ROW_COPY = {
  openTask: 'Open task',
  rename: 'Rename',
  copyLink: 'Copy link',
  openOnWeb: 'Open on the web',
  copyId: 'Copy task ID',
  follow: 'Follow',
  followOff: 'Open the task to follow it.',
  moveToList: 'Move to list…',
  cannotChange: TASKS_COPY.saveRefused,
  fieldOff: 'Open the task to change this.',
  copied: 'Task ID copied',
  copyFailed: 'Couldn’t copy the task ID. Try again.',
  taskName: TASKS_COPY.taskName,
  taskNamePlaceholder: 'Task name',
  untitled: 'Untitled task',
  cancel: 'Cancel',
  save: 'Save',
}

export const actionsFor = (title: string) => `Actions for ${title}`
export const renameLabel = (title: string) => `Rename ${title}`
export const dragHandleLabel = (title: string) => `Move ${title}`

export const SELECTION_COPY = {
  selectTask: (title: string) => `Select ${title}`,
  selectAllRows: 'Select all rows',
  needsNewer: 'Changing many tasks at once needs a newer version of Vemra.',
  changeRefused: 'You can’t change these tasks.',
  changeFailed: 'The tasks couldn’t be changed. Try again.',
  movingNeedsNewer: 'Moving tasks needs a newer version of Vemra.',
  moveForbidden: 'You can’t move these tasks.',
  movePartial: 'Some tasks couldn’t be put back. The view was read again to show where they are.',
  moveSubtask: 'A subtask moves with its task: move the task instead.',
  moveStale: (count: number, surface: string) =>
    `Couldn’t move ${taskCount(count)} — the ${surface} changed. Refresh and try again.`,
  undoStale: (count: number, surface: string) =>
    `Couldn’t put ${taskCount(count)} back — the ${surface} changed. Refresh and try again.`,
  moveFailed: (count: number) => `Couldn’t move ${taskCount(count)} — try again`,
  undoFailed: (count: number) => `Couldn’t put ${taskCount(count)} back — try again`,
}
