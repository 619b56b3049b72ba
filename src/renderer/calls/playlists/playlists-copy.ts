/*
 * Holds the texts of the playlist grid, dialog, page and picker. Fixed texts are constants, and
 * texts that take a name, a title or a number are functions without side effects. Positions are
 * printed as they are given, so they have to count from 1 and not from 0.
 */
import { PLAYLIST_NAME_MAX_LENGTH } from '../../../bridge/calls/call-limits'
import { counted } from '../../../bridge/counted'
import { formatCallDuration } from '../../shared/dates/format-call-duration'

/** Above the platform's limit, so that a pasted name that is too long gets a message and isn't cut silently. */
export const PLAYLIST_NAME_INPUT_MAX_LENGTH = 120

/**
 * The mayHave texts are for changes without an answer. mayHaveRenamed invites a second try,
 * mayHaveChanged sends the reader to the list, and mayHaveChangedUnchecked is for when that list
 * couldn't be read either.
 */
export const PLAYLISTS_COPY = {
  gridLabel: 'Playlists',
  loading: 'Loading playlists…',
  failed: "Couldn't load your playlists.",
  needsWorkspace: 'Choose a workspace to see its playlists.',
  newPlaylist: 'New playlist',
  emptyTitle: 'No playlists yet',
  emptyBody: 'Collect calls that belong together, in the order in which they should be heard.',
  emptyCover: 'No calls yet',
  rename: 'Rename',
  delete: 'Delete playlist',
  createTitle: 'New playlist',
  renameTitle: 'Rename playlist',
  deleteTitle: 'Delete this playlist?',
  nameLabel: 'Name',
  namePlaceholder: 'Good first talks',
  cancel: 'Cancel',
  create: 'Create playlist',
  save: 'Save name',
  deletedElsewhere: 'That playlist is no longer here. Somebody may have deleted it.',
  saveFailed: "Couldn't save the change. Try again.",
  mayHaveRenamed: 'No answer came. The name may have been saved, and saving it again does no harm.',
  mayHaveChanged: 'No answer came. The list shows whether the change was made.',
  mayHaveChangedUnchecked: "No answer came, and the list couldn't be read again. The change may have been made.",
}

export const playlistMenuLabel = (name: string) => `Actions for ${name}`
export const playlistDeleteConfirmText = (name: string) => `“${name}” is deleted for everybody. Its calls stay.`

/**
 * A total of 0 leaves out the duration together with its dot, so an empty playlist shows just its
 * count.
 */
export function playlistMetaLine(callCount: number, totalDurationMs: number): string {
  const calls = counted(callCount, 'call')
  return totalDurationMs > 0 ? `${calls} · ${formatCallDuration(totalDurationMs)}` : calls
}

/**
 * Meant for a name that has already been refused, since it doesn't check the length itself: a name
 * of three spaces is asked for again, and any name that isn't blank gets the length message.
 */
export const playlistNameProblem = (name: string) =>
  name.trim() === '' ? 'Give the playlist a name.' : `Use a name of up to ${PLAYLIST_NAME_MAX_LENGTH} characters.`

/**
 * Adding twice is described as harmless, but creating twice is not, so mayNotHaveCreated points to
 * the list instead of a second try.
 */
export const ADD_TO_PLAYLIST_COPY = {
  pickerLabel: 'Add to playlist',
  placeholder: 'Find or name a playlist',
  loading: 'Loading playlists…',
  loadFailed: "Couldn't load the playlists.",
  noneYet: 'No playlists yet. Type a name to make one.',
  noMatch: 'No playlist matches.',
  addFailed: "Couldn't add the call. Try again.",
  mayNotHaveAdded: 'No answer came. The call may have been added, and adding it again does no harm.',
  mayNotHaveCreated: 'No answer came. If the playlist was made, it shows in this list.',
}

export const addedToPlaylist = (name: string) => `Added to “${name}”.`
export const alreadyInPlaylist = (name: string) => `Already in “${name}”.`
export const createRowLabel = (name: string) => `Create “${name}”`

export const PLAYLIST_PAGE_COPY = {
  back: 'Playlists',
  backLabel: 'Back to playlists',
  loading: 'Loading the playlist…',
  failed: "Couldn't load this playlist.",
  emptyTitle: 'No calls in this playlist',
  emptyBody: 'Open a call and choose Add to playlist in its menu.',
  callsLabel: 'Calls in this playlist',
  reorderFailed: "Couldn't save the new order. Try again.",
  reorderConflict: 'Somebody changed this playlist meanwhile. It now shows their version.',
  removeFailed: "Couldn't remove the call. Try again.",
  mayHaveSaved: 'No answer came, so the change may not have been saved.',
}

export const DRAG_COPY = {
  pickedUp: (title: string) => `Picked up ${title}.`,
  over: (title: string, position: number, total: number) => `${title} is over position ${position} of ${total}.`,
  notMoved: (title: string) => `${title} was not moved.`,
}

/**
 * The row labels carry the call's title because the rows repeat the same icon buttons, which would
 * otherwise sound alike.
 */
export const reorderLabel = (title: string) => `Reorder ${title}`
export const moveUpLabel = (title: string) => `Move up: ${title}`
export const moveDownLabel = (title: string) => `Move down: ${title}`
export const removeFromPlaylistLabel = (title: string) => `Remove from the playlist: ${title}`
export const playlistRemoveAnnouncement = (title: string) => `Removed ${title} from the playlist.`
/**
 * The title Intro with position 1 and total 4 gives “Moved Intro to position 1 of 4.”
 */
export const playlistMoveAnnouncement = (title: string, position: number, total: number) =>
  `Moved ${title} to position ${position} of ${total}.`
