// The texts of what list rows and board cards share.
import { TASKS_COPY } from '../common/tasks-copy'

/**
 * The texts for a refused change and for the task name come from `TASKS_COPY`, so editing them
 * there changes them here too.
 */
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

/**
 * The title goes in as given; an empty one leaves the label without a name unless the caller
 * passes a fallback.
 */
export const actionsFor = (title: string) => `Actions for ${title}`
export const renameLabel = (title: string) => `Rename ${title}`
export const dragHandleLabel = (title: string) => `Move ${title}`
