/*
 * Holds the words of the dashboard menu, of its rename and delete dialogs and of the messages that
 * follow them. Entries that depend on a name or a length are functions which the caller fills in.
 * The length limit and the text for a missing dashboard are taken from their own modules, so they
 * can't drift from what is used there.
 */
import { DASHBOARD_NAME_MAX_LENGTH } from '../../../bridge/dashboards/dashboard-name'
import { DASHBOARDS_COPY } from '../dashboards-copy'

export const DASHBOARD_MENU_COPY = {
  label: (name: string) => `${name} actions`,
  rename: 'Rename',
  duplicate: 'Duplicate',
  copyForClient: 'Copy for a client',
  manageAccess: 'Manage access',
  delete: 'Delete',
  onlyDashboard: 'You can’t delete your only dashboard.',
  renameTitle: 'Rename dashboard',
  nameLabel: 'Name',
  nameEmpty: 'Enter a name.',
  // Expects the length of the trimmed name, in UTF-16 units as `String.length` counts them. For
  // 130 the text ends in "(yours is 130)".
  nameTooLong: (length: number) =>
    `Board names must be ${DASHBOARD_NAME_MAX_LENGTH} characters or fewer (yours is ${length}).`,
  save: 'Save',
  cancel: 'Cancel',
  close: 'Close',
  deleteTitle: (name: string) => `Delete ${name}?`,
  deleteText: 'It’s deleted for everyone it’s shared with. You can’t undo this.',
  deleted: (name: string) => `${name} deleted`,
  renamed: (name: string) => `Renamed to ${name}`,
  notOwner: 'You can view this board but not change it.',
  gone: DASHBOARDS_COPY.boardNotFound,
  renameFailed: 'Couldn’t rename the dashboard. Check your connection, then try again.',
  deleteFailed: 'Couldn’t delete the dashboard. Check your connection, then try again.',
  renameNotAvailable: 'Renaming from the app needs a newer version of Vemra. You can rename it in Vemra on the web.',
  deleteNotAvailable: 'Deleting from the app needs a newer version of Vemra. You can delete it in Vemra on the web.',
  /** No answer came, and the list couldn't be read either. */
  renameUnknown: 'The dashboard may have been renamed. Check your connection, then try again.',
  deleteUnknown: 'The dashboard may have been deleted. Check your connection, then try again.',
  /** After the dialog was left. */
  renameUnsure: (name: string) => `${name} may not have been renamed. Check your dashboards.`,
  // It names the dashboard because the dialog that showed the name is no longer open.
  deleteUnsure: (name: string) => `${name} may not have been deleted. Check your dashboards.`,
}
