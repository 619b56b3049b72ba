/*
 * Defines a specimen board of creative pages whose payload is incomplete, absent or malformed.
 * Each page names its query, and most add a function that takes the full payload and returns what
 * stands in its place. 'Still filling' and 'No weeks yet' need no such function, as their query
 * alone asks for the gap.
 */
import type { ReadyClientBoard, TalvrennBoardPayload } from '../../../../src/web_parts/board/cockpits/creative/records'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { creativePage } from '../creative/creative-page'

const EXEC = { audience: 'exec' }

/** The server has no board. */
const without = (state: 'unavailable' | 'not_connected', reason: string) => (payload: TalvrennBoardPayload) => {
  // The client's name and the audiences are carried over from the full payload; its view is
  // dropped.
  return { state, reason, clientName: payload.clientName, audiences: payload.audiences }
}

/** Nobody told Meta who made the advertisements. */
function withoutMakers(payload: TalvrennBoardPayload): TalvrennBoardPayload {
  // These checks narrow the union to a client board that is ready, the one case with the lists of
  // ads used below. Other payloads come back as they are.
  if (payload.state !== 'board' || payload.view.audience !== 'client' || payload.view.client.state !== 'ready') {
    return payload
  }
  const { client } = payload.view
  // Each ad is copied with `maker` set to null, so the payload's own ads don't change.
  // `zarnLastWeek` is emptied rather than mapped.
  const unknown = (ads: ReadyClientBoard['topAds']) => ads.map((ad) => ({ ...ad, maker: null }))
  const board: ReadyClientBoard = {
    ...client,
    makerKnown: false,
    topAds: unknown(client.topAds),
    winningAds: unknown(client.winningAds),
    launches: {
      available: client.launches.available,
      zarnLastWeek: [],
      allNewWithTraction: unknown(client.launches.allNewWithTraction),
    },
  }
  return { ...payload, view: { audience: 'client', client: board } }
}

/** What the same boards show when something is missing. */
export const BOARD: Board = {
  name: 'Brand ads in part',
  owner: PEOPLE.priya,
  sharedWith: 'everybody',
  isSpecimen: true,
  pages: [
    creativePage('No weeks yet', { client: 'Kiyose Library', ...EXEC }),
    creativePage('Unknown makers', { audience: 'client' }, withoutMakers),
    creativePage('Still filling', { ...EXEC, pending: ['weeks_pending', 'pictures_pending'] }),
    creativePage('Warming up', EXEC, without('unavailable', 'warming')),
    creativePage('Rate-limited', EXEC, without('unavailable', 'rate_limited')),
    creativePage('Not connected', EXEC, without('not_connected', 'no_connection')),
    creativePage('Unreadable', EXEC, () => ({ state: 'board', view: 'a picture' })),
  ],
}
