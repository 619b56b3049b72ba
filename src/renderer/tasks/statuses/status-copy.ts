import { taskCount } from '../common/task-labels'

export const STATUS_EDIT_COPY = {
  statusName: 'Status name',
  newStatusName: 'New status name',
  namePlaceholder: 'Status name…',
  add: 'Add',
  renamed: 'Status renamed',
  added: (name: string) => `Added status ${name}`,
  failed: 'The statuses couldn’t be saved. Try again.',
  columnGone: 'That status was removed by someone else — the list was read again.',
  needsNewer: 'Changing statuses needs a newer version of Vemra.',
  refused: 'You can’t change this list’s statuses.',
  listGone: 'This list is gone, so its statuses couldn’t be changed.',
}

export const GROUP_COPY = {
  options: 'Group options',
  addTask: 'Add task',
  rename: 'Rename',
  newStatus: 'New status',
  editStatuses: 'Edit statuses',
  statusesOff: 'This is changed in Vemra on the web for now.',
  collapse: 'Collapse group',
  collapseAll: 'Collapse all groups',
  hide: 'Hide status',
  selectAll: 'Select all',
  selectOff: 'Tasks can’t be selected here.',
  showAll: 'Show all',
  showAllStatuses: 'Show all statuses',
  loadedOnly: 'More tasks may match. These are the ones loaded so far.',
}

export const groupToggleLabel = (label: string, count: number) => `${label}, ${taskCount(count)}`
export const hideStatusLabel = (label: string) => `Hide ${label}`
export const showStatusLabel = (label: string) => `Show ${label}`
export const addTaskInLabel = (label: string) => `Add task in ${label}`
export const groupActionsLabel = (label: string) => `Options for ${label}`
export const hiddenStatusesText = (count: number) => `${count} hidden`
export const hiddenStatusesLabel = (count: number) => `${count} hidden ${count === 1 ? 'status' : 'statuses'}`
