/*
 * Wires the real chat service to the local platform and collects what it streams. A test passes
 * `sink` to the chat, then awaits `ended` and looks at `pieces`. The options replace single
 * connections, so that a test can fix an answer, a stream, a fetch or the timer and leave the rest
 * as it is.
 */
import { expect, vi } from 'vitest'
import type { AnswerMessage, StreamPiece } from '../src/bridge/answers/stream-piece'
import { type StartTimer, startTimer } from '../src/bridge/time/start-timer'
import type { ApiAnswer } from '../src/main/backend/api/api-answer'
import { createCallsRequests } from '../src/main/backend/api/create-calls-requests'
import type { Fetch } from '../src/main/backend/api/create-net-fetch'
import type { VemraClient } from '../src/main/backend/api/create-vemra-client'
import { createChat } from '../src/main/chat/create-chat'
import { createChatStorage } from '../src/main/chat/files/create-chat-storage'
import { createSlackPhotos } from '../src/main/chat/slack/create-slack-photos'
import { apiClientFor } from '../stand_in/platform/api-client-for'
import { PEOPLE, type Person } from '../stand_in/platform/company/people'
import type { Platform } from '../stand_in/platform/start-platform'

type Options = {
  readonly person?: Person
  /** The answer to every request of the product API but a stream's. */
  readonly answer?: ApiAnswer
  /** For the storage and for Slack's photos. */
  readonly fetch?: Fetch
  /** In place of the platform's. */
  readonly stream?: VemraClient['stream']
  readonly startTimer?: StartTimer
}

/** The chat service on the local platform, signed in at Tidewell. */
export function chatFor(platform: Platform, { person = PEOPLE.maren, answer, ...options }: Options = {}) {
  const { vemra, workspace, log, logged, ...client } = apiClientFor(platform, person)
  // One fetch serves both storage and photos, so replacing it affects the two together.
  const fetch = options.fetch ?? client.fetch
  const { tidewell, quietSchools } = platform.company.workspaces
  workspace.offer([tidewell, quietSchools].map(({ id, name }) => ({ id, name })))
  workspace.choose(tidewell.id)
  const openExternal = vi.fn(async (_url: string) => {})
  const chat = createChat({
    vemra: options.stream ? { stream: options.stream } : vemra,
    // A given `answer` replaces only `send`, and comes back whatever was asked. Streams still go
    // to the platform unless `stream` is given too.
    createRequests: (requestsOptions) =>
      createCallsRequests({ ...requestsOptions, workspace, vemra: answer ? { send: async () => answer } : vemra }),
    avatars: { get: async (address) => `picture of ${address}`, clear() {} },
    slackPhotos: createSlackPhotos({ photoOrigin: platform.env.VEMRA_SLACK_PHOTO_URL, fetch, log }),
    storage: createChatStorage({ fetch, log }),
    vemraOrigin: 'https://app.example.com',
    storageOrigin: platform.backendUrl,
    isStorageAddress: client.isStorageAddress,
    openExternal,
    // Fixed, so that results don't depend on the time zone of the machine.
    timeZone: () => 'Europe/Oslo',
    now: Date.now,
    startTimer: options.startTimer ?? startTimer,
    log,
  })
  chat.setActive(true)
  const pieces: StreamPiece[] = []
  const sink = ({ piece }: AnswerMessage) => void pieces.push(piece)
  // Looks only at the newest piece. `pieces` is never emptied here, so after a second question the
  // end of the first answer still counts until another piece arrives.
  const ended = (reason: string) =>
    vi.waitFor(() => expect(pieces.at(-1)).toEqual({ kind: 'ended', reason }), { timeout: 10_000 })
  return { chat, sink, pieces, ended, workspace, logged, openExternal }
}
