/*
 * Manages playlists: creating, reading, renaming, deleting and ordering them, and adding or
 * removing calls. Most functions hand the checked reply straight on through `askFields`; `get`
 * uses `askRoute`, because it still has to add pictures to the calls. Entries are ordered by their
 * item ids, whereas adding and removing go by the call's id, which the server knows as
 * `callSessionId`.
 */
import { z } from 'zod'
import { id, shortText } from '../../bridge/calls/call-fields'
import { type Playlist, playlistSummary, sentPlaylist } from '../../bridge/calls/playlist'
import type { ServiceAnswer } from '../../bridge/service-answer'
import { askFields, askRoute, unreadReply } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import { mapWorkspaceRefusal } from '../backend/api/refusals'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { listItemWithPhotos } from './call-pictures'

const PLAYLISTS_PATH = '/api/desktop/playlists'
/**
 * Throws for an id such as "..", which would otherwise turn the path into that of another route.
 */
const playlistPath = (playlistId: string) => `${PLAYLISTS_PATH}/${pathSegment(playlistId)}`

type InPlaylist = { readonly playlistId: string }
type CallInPlaylist = InPlaylist & { readonly callId: string }

/** Named, ordered lists of calls. */
export function createPlaylists({ requests, photos }: { readonly requests: Requests; readonly photos: PeoplePhotos }) {
  // Shared by `create` and `rename`, the two operations that send a name. Codes other than
  // "invalid_name" return null and get the general workspace treatment.
  const nameRefused = mapWorkspaceRefusal(requests, ({ code }) =>
    code === 'invalid_name' ? { status: 'invalid-name' } : null,
  )

  return {
    // Gives summaries without the calls in them; those come from `get`, one playlist at a time.
    list: () =>
      askFields(requests, {
        route: 'playlists',
        request: { method: 'GET', path: PLAYLISTS_PATH },
        reply: z.object({ playlists: playlistSummary.array() }),
      }),

    /** With a `callId`, the new playlist holds that call. */
    create: ({ name, callId }: { readonly name: string; readonly callId?: string }) =>
      askFields(requests, {
        route: 'create-playlist',
        request: { method: 'POST', path: PLAYLISTS_PATH, body: { name, ...(callId && { callSessionId: callId }) } },
        reply: z.object({ id }),
        refused: nameRefused,
      }),

    // Being async, it rejects for a bad id, where `rename` or `remove` throw before they return a
    // promise.
    async get(playlistId: string): Promise<ServiceAnswer<{ readonly playlist: Playlist }>> {
      const answer = await askRoute(requests, {
        route: 'playlist',
        request: { method: 'GET', path: playlistPath(playlistId) },
        reply: z.object({ playlist: sentPlaylist }),
      })
      // Refusals and "unavailable" go on unchanged; below this point there is a playlist.
      if (answer.status !== 'ok') return answer
      const { playlist } = answer.reply
      // Lookups run side by side, yet the rows keep the playlist's order. `itemId` stays beside
      // each call, because a row is more than its call: `setOrder` needs the ids of the entries.
      const rows = await Promise.all(
        playlist.rows.map(async ({ itemId, call }) => ({ itemId, call: await listItemWithPhotos(call, photos) })),
      )
      return { status: 'ok', playlist: { ...playlist, rows } }
    },

    // The reply must hold the id and the name, so the caller can show the name that the server
    // returned instead of the one typed.
    rename: ({ playlistId, name }: InPlaylist & { readonly name: string }) =>
      askFields(requests, {
        route: 'rename-playlist',
        request: { method: 'PATCH', path: playlistPath(playlistId), body: { name } },
        reply: z.object({ id, name: shortText }),
        refused: nameRefused,
      }),

    // Deletes the playlist at its own path; no call is named in the request.
    remove: (playlistId: string) =>
      askFields(requests, {
        route: 'delete-playlist',
        request: { method: 'DELETE', path: playlistPath(playlistId) },
        reply: unreadReply,
      }),

    /** Takes all entries in their new order. "conflict" means that the playlist has other entries by now. */
    setOrder: ({ playlistId, itemIds }: InPlaylist & { readonly itemIds: readonly string[] }) =>
      askFields(requests, {
        route: 'order-playlist',
        request: { method: 'PUT', path: `${playlistPath(playlistId)}/order`, body: { itemIds } },
        reply: unreadReply,
        refused: mapWorkspaceRefusal(requests, ({ code }) => (code === 'conflict' ? { status: 'conflict' } : null)),
      }),

    /** `added` is false when the playlist held the call already. */
    addCall: ({ playlistId, callId }: CallInPlaylist) =>
      askFields(requests, {
        route: 'add-to-playlist',
        request: { method: 'POST', path: `${playlistPath(playlistId)}/calls`, body: { callSessionId: callId } },
        reply: z.object({ added: z.boolean() }),
      }),

    // Names the call and not the entry, in the body of the DELETE. The path is the one that
    // `addCall` posts to.
    removeCall: ({ playlistId, callId }: CallInPlaylist) =>
      askFields(requests, {
        route: 'remove-from-playlist',
        request: { method: 'DELETE', path: `${playlistPath(playlistId)}/calls`, body: { callSessionId: callId } },
        reply: unreadReply,
      }),

    // `void` drops the result, so a caller can't wait for the change.
    setActive: (signedIn: boolean) => void requests.setActive(signedIn),
  }
}
