/*
 * Holds the texts for attaching, showing and opening files, with functions where a file's name
 * goes in. The count limit comes from the shared constant, so those texts follow it.
 */
import { MAX_ATTACHMENTS_PER_MESSAGE } from '../../../bridge/chat/attachments'

export const FILE_COPY = {
  staged: 'Files to send',
  sent: 'Attached files',
  remove: (name: string) => `Remove ${name}`,
  notAttached: 'Not attached',
  loading: 'Loading the picture…',
  unnamed: 'Unnamed file',
  open: (name: string) => `Open ${name}`,
  // Takes the place of the `open` label while the file is being opened.
  opening: (name: string) => `Opening ${name}…`,
  openFailed: 'Couldn’t open it',

  // Why a file isn't taken
  unsupported: (name: string) => `Can’t attach ${name}. Use a picture, or a PDF, CSV or XLSX file.`,
  // The size is written out here, unlike the count, so this text has to be edited by hand when the
  // limit changes.
  tooBig: (name: string) => `${name} is over the 20 MB limit.`,
  empty: (name: string) => `${name} is empty.`,
  cap: `A message can carry at most ${MAX_ATTACHMENTS_PER_MESSAGE} files.`,
  running: 'Wait for the answer to finish, then add your files.',
  attachRunning: 'Not while an answer is running',
  attachFull: `At most ${MAX_ATTACHMENTS_PER_MESSAGE} files a message`,
}
