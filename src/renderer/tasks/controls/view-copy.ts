// The texts of the list view's settings.
import type { ListGrouping, ListSort, ListViewChoice } from './list-layout'

/**
 * Holds the wording for the view's settings, for saving a view and for adding a field, apart from
 * the components that show it. Fixed texts sit in constants, the names of choices in records keyed
 * by the choice's own type, and texts that need a value in small functions. Several of them are
 * used as accessible names or are read out, so they have to make sense without the layout around
 * them.
 */
export const VIEW_COPY = {
  button: 'View',
  sort: 'Sort',
  sortBy: 'Sort by',
  direction: 'Direction',
  none: 'None',
  noSortYet: 'Choose what to sort by first.',
  sortedBy: 'Sorted by',
  clearSort: 'Clear sort',
  search: 'Search',
  searchFields: 'Search fields',
  noField: 'No field matches',
  group: 'Group',
  subtasks: 'Subtasks',
  subtasksOneList: 'Open a single list to expand all subtasks.',
  subtasksNotAvailable: 'Expanding all subtasks needs a newer version of Vemra.',
  density: 'Density',
  densityLabel: 'Row density',
  columns: 'Columns',
  searchColumns: 'Search columns',
  noColumn: 'No column matches',
  moveHelp: 'Move it with the up and down arrow keys.',
  lastColumn: 'One column always stays.',
  hideAll: 'Hide all',
  newField: 'New field',
  reset: 'Reset',
  save: 'Save view',
}

/**
 * The keys that begin with `off` give the reason why a save isn't offered. The others speak of a
 * save that is under way or has been answered.
 */
export const SAVED_VIEW_COPY = {
  saving: 'Saving…',
  saved: 'View saved for everyone here.',
  newerKept: 'Someone else saved this view meanwhile. Theirs is shown now.',
  invalid: 'Vemra didn’t take this view. Remove a filter and try again.',
  gone: 'This place isn’t there any more, so the view wasn’t saved.',
  refused: 'You can change this view for yourself, but not save it.',
  signedOut: 'Sign in again to save the view.',
  failed: 'The view wasn’t saved. Check your connection and try again.',
  offReading: 'The saved view is still loading.',
  offFailed: 'The saved view couldn’t be loaded, so it can’t be replaced now.',
  offNotAvailable: 'Saving a view needs a newer version of Vemra.',
}

/**
 * `maybe` is kept apart from `failed`: when a creation wasn't confirmed, trying again at once
 * could add the field twice, so the text asks for a look first.
 */
export const FIELD_COPY = {
  newField: 'New field',
  name: 'Name',
  namePlaceholder: 'Field name',
  type: 'Type',
  cancel: 'Cancel',
  create: 'Create',
  creating: 'Creating…',
  nameMissing: 'Give the field a name.',
  nameTooLong: 'That name is too long.',
  nameTaken: 'This list already has a column of that name.',
  gone: 'This list isn’t there any more, or isn’t shared with you.',
  refused: 'You can view this list but not add fields to it.',
  signedOut: 'Sign in again to add the field.',
  maybe: 'Vemra didn’t confirm this field. It may already be among the columns, so check before you try again.',
  failed: 'The field wasn’t added. Try again.',
  offSeveralLists: 'This view shows several lists. Open one of them to add a field.',
  offReading: 'The list’s fields are still loading.',
  offFailed: 'The list’s fields couldn’t be loaded.',
  offNotAvailable: 'Adding a field needs a newer version of Vemra.',
}

/**
 * Keyed by the type, so a grouping added there without a label here fails the type check. The
 * records below work the same way.
 */
export const GROUPING_LABELS: Readonly<Record<ListGrouping, string>> = {
  none: 'None',
  status: 'Status',
  priority: 'Priority',
  assignee: 'Assignee',
}
export const SUBTASKS_LABELS: Readonly<Record<ListViewChoice['subtasks'], string>> = {
  collapsed: 'Collapsed',
  expanded: 'Expanded',
}
export const DENSITY_LABELS: Readonly<Record<ListViewChoice['density'], string>> = {
  comfortable: 'Comfortable',
  compact: 'Compact',
}
export const DIRECTION_LABELS: Readonly<Record<ListSort['dir'], string>> = { asc: 'Ascending', desc: 'Descending' }

export const viewButtonLabel = (changed: boolean) => (changed ? 'View, changed' : VIEW_COPY.button)
/**
 * Puts the direction in lower case because it follows the label: "Priority" with desc gives
 * "Priority, descending".
 */
export const sortedByText = (label: string, dir: ListSort['dir']) => `${label}, ${DIRECTION_LABELS[dir].toLowerCase()}`
/**
 * The column's name is part of the label, as the same button appears in each row and would
 * otherwise sound alike everywhere.
 */
export const moveColumnLabel = (label: string) => `Move column ${label}`
export const showColumnLabel = (label: string) => `Show column ${label}`
/**
 * `place` counts from 1, so callers add one to an index.
 */
export const columnMovedText = (label: string, place: number, count: number) =>
  `${label} is column ${place} of ${count}.`
