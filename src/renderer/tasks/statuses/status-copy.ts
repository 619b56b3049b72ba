/*
 * Holds the wording for changing statuses: the dialog, the board's columns, the grouped views, the
 * chip for hidden statuses and the messages after a save. Fixed texts are plain strings, and texts
 * with a name or a count are functions that only format what they are given. Callers therefore
 * have to settle beforehand what a blank name should read as.
 */
import { counted } from '../../../bridge/counted'
import { taskCount } from '../common/task-labels'

export const STATUS_EDIT_COPY = {
  statusName: 'Status name',
  newStatusName: 'New status name',
  newStatusPlaceholder: 'Status name…',
  add: 'Add',
  renamed: 'Status renamed',
  added: (name: string) => `Added status ${name}`,
  failed: 'The statuses couldn’t be saved. Try again.',
  columnGone: 'That status was removed by someone else — the list was read again.',
  needsNewer: 'Changing statuses needs a newer version of Vemra.',
  refused: 'You can’t change this list’s statuses.',
  notDeleted: 'This status still has tasks, so it wasn’t deleted.',
  listGone: 'This list is gone, so its statuses couldn’t be changed.',

  // The dialog
  editStatuses: 'Edit statuses',
  intro: 'Statuses apply to every task in this list.',
  statusColor: 'Status color',
  addStatus: 'Add status',
  newStatus: 'New status',
  // `StatusRows` passes the result of `nameOf` here, so a row with an emptied name still gets a
  // full label.
  moveStatus: (name: string) => `Move ${name}`,
  deleteStatus: (name: string) => `Delete ${name}`,
  // `place` counts from 1, so callers add one to an index: ('Doing', 2, 4) gives "Doing is status
  // 2 of 4."
  position: (name: string, place: number, count: number) => `${name} is status ${place} of ${count}.`,
  cancel: 'Cancel',
  save: 'Save',
  saving: 'Saving…',
  reassignAndApply: 'Reassign & apply',
  reassignTitle: 'Some statuses you removed still have tasks',
  reassignBody: 'Choose where to move them, then apply. Nothing is saved until you do.',
  // The visible sentence comes in pieces, because the panel sets the status name in bold between
  // this one and `reassignTo`, and the select ends it.
  reassignFrom: (count: number) => `Move ${taskCount(count)} from`,
  reassignTo: 'to',
  // The same sentence in one string, as the accessible name of the select, which would otherwise
  // lack the words around it.
  reassignLabel: (count: number, label: string) => `Move ${count} tasks from ${label} to`,
  keepOne: 'Keep one of the present statuses, so that the tasks have somewhere to go.',
  oneRequired: 'At least one status is required.',
  nameRequired: 'Every status needs a name.',
  updated: 'Statuses updated',

  // The board's columns
  renameSection: 'Rename section',
  addSectionMenu: 'Add section',
  expandCollapse: 'Expand or collapse',
  expandDisabled: 'Column collapse lands in a follow-up',
  hideEmptyColumns: 'Hide empty columns',
  hideEmptyDisabled: 'This column has tasks',
  showEmptyColumns: (count: number) => `Show ${counted(count, 'empty column')}`,
  addRule: 'Add rule to section',
  addRuleDisabled: 'Section rules land in a follow-up',
  deleteSection: 'Delete section',
  deleteDisabled: 'Remove columns in Edit statuses',
  columnActions: (label: string) => `More actions for ${label} column`,
  addColumn: 'Add column',
  addColumnName: 'Column name',
  columnMoved: (label: string) => `Moved column ${label}`,
  columnAdded: (label: string) => `Added column ${label}`,
  moveColumn: (label: string) => `Move column ${label}`,
  moveColumnHint: 'Drag to move, or use the left and right arrow keys',
  columnsOneList: 'Open a list to change its statuses',
}

/**
 * `showAll` is the last entry of the chip's menu and `showAllStatuses` names its remove button;
 * both run the same action.
 */
export const GROUP_COPY = {
  options: 'Group options',
  addTask: 'Add task',
  rename: 'Rename',
  newStatus: 'New status',
  editStatuses: 'Edit statuses',
  collapse: 'Collapse group',
  collapseAll: 'Collapse all groups',
  hide: 'Hide status',
  selectAll: 'Select all',
  showAll: 'Show all',
  showAllStatuses: 'Show all statuses',
  loadedOnly: 'More tasks may match. These are the ones loaded so far.',
}

/**
 * The wording of the count is left to `taskCount`, which also learns through `isPart` whether the
 * count is partial.
 */
export const groupToggleLabel = (label: string, count: number, isPart: boolean) =>
  `${label}, ${taskCount(count, isPart)}`
export const hideStatusLabel = (label: string) => `Hide ${label}`
export const showStatusLabel = (label: string) => `Show ${label}`
export const addTaskInLabel = (label: string) => `Add task in ${label}`
/**
 * The status name is part of the label, since the same control appears once per group and would
 * sound alike in each.
 */
export const groupActionsLabel = (label: string) => `Options for ${label}`
/**
 * The short text inside the chip, such as "2 hidden". The label below is the fuller name for the
 * same button.
 */
export const hiddenStatusesText = (count: number) => `${count} hidden`
/**
 * Both forms are passed because the plural isn't the singular with an "s" added.
 */
export const hiddenStatusesLabel = (count: number) => counted(count, 'hidden status', 'hidden statuses')
