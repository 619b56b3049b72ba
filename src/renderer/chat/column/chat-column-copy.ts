/**
 * Holds the column's wording for menus, renaming and deleting, as plain strings and as functions
 * that put a name or a number into the sentence. Outcomes are kept apart: a failure invites
 * another try, a refusal doesn't, and a missing answer says that the change may have happened.
 */
export const CHAT_COLUMN_COPY = {
  unread: 'unread',
  more: (title: string) => `More for ${title}`,
  moreTitle: 'More',

  pin: 'Pin',
  unpin: 'Unpin',
  // The title goes in as given, within the quotes: `Panels` becomes Pinned “Panels”.
  pinned: (title: string) => `Pinned “${title}”`,
  unpinned: (title: string) => `Unpinned “${title}”`,

  moveToSection: 'Move to section',
  moveTo: 'Move to',
  moved: (title: string, group: string) => `Moved “${title}” to ${group}`,
  createSection: 'New section',
  sectionName: 'Section name',
  sectionNameTaken: 'Choose a name that isn’t in use.',

  markRead: 'Mark as read',
  markUnread: 'Mark as unread',
  markedRead: 'Marked as read',
  markedUnread: 'Marked as unread',

  rename: 'Rename',
  chatName: 'Chat name',
  nameEmpty: 'Give the chat a name.',
  // The caller passes the limit, so the sentence can name the same one that the field enforces.
  nameTooLong: (max: number) => `A name can have at most ${max} characters.`,
  renamed: (title: string) => `Renamed to “${title}”`,
  renameFailed: 'Couldn’t rename the chat. Try again.',
  renameMaybe: 'No answer came. The chat may have been renamed.',
  renameRefused: 'You can’t rename chats in this workspace.',
  renameGone: 'This chat no longer exists.',

  copyId: 'Copy conversation ID',
  copied: 'Copied the conversation ID',
  copyFailed: 'Couldn’t copy the ID. Try again.',

  delete: 'Delete',
  deleted: (title: string) => `Deleted “${title}”`,
  undo: 'Undo',
  deleteFailed: (title: string) => `Couldn’t delete “${title}”. Try again.`,
  deleteMaybe: (title: string) => `No answer came. “${title}” may have been deleted.`,
  deleteRefused: (title: string) => `You can’t delete “${title}” in this workspace.`,
}
