import { z } from 'zod'
import { readableList } from '../readable-list'
import { count, id, milliseconds, shortText } from './call-fields'
import { type CallListItem, listItem } from './call-list'
import { CALL_SOURCES } from './call-values'

export const playlistSummary = z.object({
  id,
  name: shortText,
  callCount: count,
  totalDurationMs: milliseconds,
  sources: readableList(z.enum(CALL_SOURCES)),
})
export const sentPlaylist = playlistSummary.extend({ rows: z.object({ itemId: id, call: listItem }).array() })

/** A playlist as the list of playlists has it: without its calls. */
export type PlaylistSummary = Readonly<z.infer<typeof playlistSummary>>
/** `itemId` identifies the entry, not its call. */
export type PlaylistEntry = { readonly itemId: string; readonly call: CallListItem }
export type Playlist = PlaylistSummary & { readonly rows: readonly PlaylistEntry[] }
