/*
 * Keeps the playlists of each workspace and answers the requests to list, read, create, rename,
 * reorder, fill and delete them. A playlist stores call ids, not calls. Each read matches those
 * ids against the calls visible to the caller, so rows, counts and durations can differ between
 * two people looking at the same playlist. Changes are written straight into the stored objects,
 * which the routes find by workspace and id.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { PLAYLIST_NAME_MAX_LENGTH } from '../../../../src/bridge/calls/call-limits'
import type { Workspace } from '../../company/create-company'
import { stableId } from '../../company/stable-id'
import {
  type Answer,
  type Caller,
  empty,
  json,
  type ProductRequest,
  type ProductRoute,
  refuse,
  withBody,
} from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { listItemOf } from '../call-answers'
import { callStore } from '../call-store'
import type { RecordedCall } from '../create-call-history'

/**
 * The itemId names a row in the playlist and is what reordering works with; adding and removing go
 * by callId.
 */
type Entry = { readonly itemId: string; readonly callId: string }
/**
 * Name and entries are writable because the routes change the stored object in place. The entries
 * array itself is replaced, never mutated.
 */
type StoredPlaylist = { readonly id: string; readonly workspace: Workspace; name: string; entries: readonly Entry[] }

const PLAYLISTS = '/api/desktop/playlists'
const nameBody = z.object({ name: z.string().trim(), callSessionId: z.string().optional() })
const callBody = z.object({ callSessionId: z.string() })

/**
 * Each seed takes up to "size" of the finished calls that "holds" accepts; with fewer matches the
 * playlist is shorter.
 */
const SEEDS: readonly { name: string; size: number; holds: (call: RecordedCall) => boolean }[] = [
  { name: 'Harbour Hall, from the start', size: 5, holds: ({ client }) => client?.name === 'Harbour Hall' },
  { name: 'Good first talks', size: 4, holds: ({ tag }) => tag?.name === 'Sales' },
  {
    name: 'For new colleagues: how we measure a room, and how we explain what we found',
    size: 3,
    holds: ({ tag }) => tag?.name === 'Site visit',
  },
  { name: 'To listen to later', size: 0, holds: () => false },
]

const playlistStore = defineStore((state) => {
  const finished = callStore(state)
    .all()
    .filter(({ notes }) => notes === 'succeeded')
  // The first matches in the store's order are taken and then reversed: from a, b, c, d with size
  // 3 the playlist becomes c, b, a. Reversing before the cut would pick other calls.
  return new Set(
    SEEDS.map(
      ({ name, size, holds }): StoredPlaylist => ({
        id: stableId('playlist', name),
        workspace: state.company.workspaces.tidewell,
        name,
        entries: finished.filter(holds).slice(0, size).toReversed().map(entryFor),
      }),
    ),
  )
})

/**
 * The array is new but its playlists are the stored objects, so a change to one of them lasts.
 */
export const playlistsOf = (state: PlatformState, workspace: Workspace) =>
  [...playlistStore(state)].filter((playlist) => playlist.workspace === workspace)

/** The workspace's playlists. A person sees in them only the calls that they may see, and none that was deleted. */
export function playlistRoutes(state: PlatformState): ProductRoute[] {
  const callsOf = (caller: Caller) =>
    new Map(
      callStore(state)
        .visibleTo(caller)
        .map((call) => [call.id, call]),
    )
  // Searches only the workspace of the request, so a playlist of another workspace gets the same
  // 404 as one that doesn't exist.
  const withPlaylist =
    <Request extends ProductRequest>(answer: (playlist: StoredPlaylist, request: Request) => Answer) =>
    (request: Request) => {
      const playlist = playlistsOf(state, request.workspace).find(({ id }) => id === request.params.id)
      return playlist ? answer(playlist, request) : refuse(404, 'not_found')
    }
  const route = (method: ProductRoute['method'], path: string, answer: ProductRoute['answer']) => ({
    method,
    path: `${PLAYLISTS}${path}`,
    answer,
  })

  return [
    route('GET', '', (request) => {
      const calls = callsOf(request)
      return json({ playlists: playlistsOf(state, request.workspace).map((playlist) => summaryOf(playlist, calls)) })
    }),
    route(
      'POST',
      '',
      withBody(nameBody, (request) => {
        const { name, callSessionId } = request.body
        if (!isGoodName(name)) return refuse(400, 'invalid_name')
        // Null means that no call was asked for and the playlist starts empty. Undefined means
        // that the caller can't see the call or it doesn't exist, and nothing is created.
        const call = callSessionId ? callsOf(request).get(callSessionId) : null
        if (call === undefined) return refuse(404, 'not_found')
        const id = randomUUID()
        playlistStore(state).add({ id, workspace: request.workspace, name, entries: call ? [entryFor(call)] : [] })
        return json({ id }, 201)
      }),
    ),
    route(
      'GET',
      '/:id',
      withPlaylist((playlist, request) => {
        const calls = callsOf(request)
        const rows = rowsOf(playlist, calls).map(({ itemId, call }) => ({
          itemId,
          call: listItemOf(call, request.person, state),
        }))
        return json({ playlist: { ...summaryOf(playlist, calls), rows } })
      }),
    ),
    route(
      'PATCH',
      '/:id',
      withBody(
        nameBody,
        withPlaylist((playlist, { body: { name } }) => {
          if (!isGoodName(name)) return refuse(400, 'invalid_name')
          playlist.name = name
          return json({ id: playlist.id, name })
        }),
      ),
    ),
    route(
      'DELETE',
      '/:id',
      withPlaylist((playlist) => {
        // The Set deletes by identity, which works because withPlaylist passes on the stored
        // object.
        playlistStore(state).delete(playlist)
        return empty(204)
      }),
    ),
    route(
      'PUT',
      '/:id/order',
      withBody(
        z.object({ itemIds: z.string().array() }),
        withPlaylist((playlist, request) => {
          const { itemIds } = request.body
          const shown = rowsOf(playlist, callsOf(request)).map(({ itemId }) => itemId)
          // The app must send exactly the rows that this person sees, in any order. If a call was
          // added or removed in the meantime, the lists differ and the order stays as it was.
          if (shown.toSorted().join() !== itemIds.toSorted().join()) return refuse(409, 'conflict')
          // Entries that the person can't see aren't in itemIds, so indexOf gives -1 and they move
          // to the front, keeping their order among themselves. Entries a, hidden, b with the
          // order b, a become hidden, b, a.
          playlist.entries = playlist.entries.toSorted((a, b) => itemIds.indexOf(a.itemId) - itemIds.indexOf(b.itemId))
          return empty(204)
        }),
      ),
    ),
    route(
      'POST',
      '/:id/calls',
      withBody(
        callBody,
        withPlaylist((playlist, request) => {
          const call = callsOf(request).get(request.body.callSessionId)
          if (!call) return refuse(404, 'not_found')
          // Checks all entries, so a call is in a playlist at most once. Adding it again succeeds
          // with added: false.
          const added = !playlist.entries.some(({ callId }) => callId === call.id)
          if (added) playlist.entries = [...playlist.entries, entryFor(call)]
          return json({ added })
        }),
      ),
    ),
    route(
      'DELETE',
      '/:id/calls',
      withBody(
        callBody,
        // A call that is out already is no error: "not_found" would say that the playlist is gone.
        withPlaylist((playlist, { body }) => {
          // Goes by the id alone, so an entry can be removed even if its call was deleted or is
          // hidden from the caller.
          playlist.entries = playlist.entries.filter(({ callId }) => callId !== body.callSessionId)
          return empty(204)
        }),
      ),
    ),
  ]
}

function entryFor({ id }: RecordedCall): Entry {
  return { itemId: randomUUID(), callId: id }
}

function isGoodName(name: string) {
  // The body schema has already trimmed the name, so one made of spaces is empty here and refused.
  return name.length > 0 && name.length <= PLAYLIST_NAME_MAX_LENGTH
}

/**
 * Entries whose call is missing from the map are skipped but stay stored, so they show up again
 * for a caller who may see the call.
 */
function rowsOf({ entries }: StoredPlaylist, calls: ReadonlyMap<string, RecordedCall>) {
  return entries.flatMap(({ itemId, callId }) => {
    const call = calls.get(callId)
    return call ? [{ itemId, call }] : []
  })
}

/**
 * Counts only what the caller sees. Calls of 60,000 and 120,000 ms from one source give a count of
 * 2, a total of 180,000 and a single source; an empty playlist gives 0, 0 and an empty list.
 */
function summaryOf(playlist: StoredPlaylist, calls: ReadonlyMap<string, RecordedCall>) {
  const held = rowsOf(playlist, calls).map(({ call }) => call)
  return {
    id: playlist.id,
    name: playlist.name,
    callCount: held.length,
    totalDurationMs: held.reduce((total, { durationMs }) => total + durationMs, 0),
    sources: [...new Set(held.map(({ source }) => source))],
  }
}
