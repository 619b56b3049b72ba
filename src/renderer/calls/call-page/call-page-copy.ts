/**
 * Holds the fixed wording of the call page, so that the loaded page and its skeleton can share it.
 */
export const CALL_PAGE_COPY = {
  page: 'Call',
  loading: 'Loading the call…',
  failed: "Couldn't load this call.",
  notFound: "This call isn't here",
  notFoundWhy: 'It was deleted, or it is no longer shared with you.',
  recordingHeading: 'Recording',
  participants: 'Participants',
  recordingLength: 'Length',
  menuLabel: 'More actions for this call',
  areaOff: 'Calls are switched off in this workspace.',
}

/** The back button's label and accessible name, by destination. */
export const BACK_WORDS = {
  calls: { word: 'Calls', label: 'Back to calls' },
  playlist: { word: 'Playlist', label: 'Back to the playlist' },
  dashboard: { word: 'Dashboard', label: 'Back to the dashboard' },
}
/**
 * Derived from the keys above, so adding a destination there extends this type and requires both
 * of its texts.
 */
export type BackTo = keyof typeof BACK_WORDS
