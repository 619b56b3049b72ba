/*
 * Puts the chat together from the backend's services and the build settings, and then connects it
 * to the app's windows. createAppChat only wires: it picks the origin for Slack photos and hands
 * each part its fetch and log. createChatWindows wraps the three calls that produce pieces, so
 * that each gets a sink belonging to the window that sent it.
 */
import type { StreamPiece } from '../../bridge/answers/stream-piece'
import type { CardAnswer } from '../../bridge/chat/card-answer'
import type { StartOptions } from '../../bridge/chat/chat-answers'
import { IPC_CHANNELS } from '../../bridge/contract'
import type { Sender } from '../../bridge/page-side'
import { localTimeZone } from '../../bridge/time/local-time'
import { startTimer } from '../../bridge/time/start-timer'
import type { BuildSettings } from '../backend/build-settings'
import type { Backend } from '../backend/create-backend'
import { createPieceWindows } from '../backend/create-piece-windows'
import { secureOrigin } from '../backend/links/secure-origin'
import { logger } from '../backend/logger'
import { createAvatars } from '../backend/pictures/create-avatars'
import { createVemraFiles } from '../backend/pictures/create-vemra-files'
import { openOutside } from '../shell/security/open-outside'
import { type Chat, createChat } from './create-chat'
import { createChatStorage } from './files/create-chat-storage'
import { createSlackPhotos } from './slack/create-slack-photos'

const DEFAULT_SLACK_PHOTO_ORIGIN = 'https://avatars.slack-edge.com'

export function createAppChat(backend: Backend, build: BuildSettings) {
  const { vemra, createRequests, vemraOrigin, storageOrigin, isStorageAddress, photos, fetch } = backend
  // A setting from which no origin can be read gives the default, so there is a photo origin in
  // either case.
  const photoOrigin = secureOrigin(build.VEMRA_SLACK_PHOTO_URL) ?? DEFAULT_SLACK_PHOTO_ORIGIN
  const log = logger.create('chat')
  // Without a Vemra origin there is no address to fetch files from, and createAvatars receives
  // null.
  const files = vemraOrigin ? createVemraFiles({ apiUrl: vemraOrigin, fetch, log }) : null
  // The clock, the time zone and the timer are passed as functions, not as values, so the chat
  // reads them at the moment of use.
  return createChat({
    vemra,
    createRequests,
    avatars: createAvatars({ files, vemraOrigin, photos, log }),
    slackPhotos: createSlackPhotos({ photoOrigin, fetch, log }),
    storage: createChatStorage({ fetch, log }),
    vemraOrigin,
    storageOrigin,
    isStorageAddress,
    openExternal: openOutside,
    timeZone: localTimeZone,
    now: Date.now,
    startTimer,
    log,
  })
}

/** Ties each message to the window that sent it. */
export function createChatWindows(chat: Chat) {
  // Cancelling also goes through the windows: the page reaches windows.cancel, and chat.cancel is
  // handed over here for it. Both are passed without their object, so neither may depend on this.
  const windows = createPieceWindows<StreamPiece>(IPC_CHANNELS.chatPiece, chat.cancel)
  return {
    // The request id goes to both sides, so the window's record and the chat's request carry the
    // same one. The sink exists only inside the callback.
    start: (sender: Sender, threadId: string | null, requestId: string, message: string, options?: StartOptions) =>
      windows.start(sender, requestId, (sink) => chat.start(threadId, requestId, message, sink, options)),
    answerCard: (sender: Sender, threadId: string, requestId: string, message: string, answer: CardAnswer) =>
      windows.start(sender, requestId, (sink) => chat.answerCard(threadId, requestId, message, answer, sink)),
    // The order changes on the way: the chat takes the sink before the optional workspaceId.
    handOff: (
      sender: Sender,
      threadId: string | null,
      requestId: string,
      message: string,
      agentId: string,
      workspaceId?: string,
    ) =>
      windows.start(sender, requestId, (sink) =>
        chat.handOff(threadId, requestId, message, agentId, sink, workspaceId),
      ),
    cancel: windows.cancel,
  }
}
