/*
 * Holds the wording of the calls library in one constant object: plain strings, and a function
 * where the text depends on a number.
 */
import { counted } from '../../../bridge/counted'

/** Texts shared by several parts of the calls library. */
export const CALLS_COPY = {
  title: 'Calls',
  tabsLabel: 'Calls',
  tabMy: 'My calls',
  tabTeam: 'Team calls',
  tabRecordings: 'Recordings',
  tabPlaylists: 'Playlists',
  tabTags: 'Tags',
  newCall: 'New call',
  newCallLabel: 'Start a new call',
  newCallUnavailable: "Calls can't be started from Vemra yet.",
  clients: 'Clients',
  noClientRecordings: 'No recordings with this client yet.',
  needsWorkspace: 'Its calls show here.',
  loading: 'Loading calls…',
  // The noun is passed in the singular, and counted builds the text from it and the number.
  landed: (count: number) => counted(count, 'call'),
  failed: "Couldn't load your calls.",
}
