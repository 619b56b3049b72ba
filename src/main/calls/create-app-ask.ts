/*
 * Builds the question service out of the backend's parts and connects it to the windows of the
 * app. A question enters through `start`, which gives `ask.send` a sink belonging to the asking
 * window; the pieces of the answer travel back through that sink on the askPiece channel.
 */
import type { StreamPiece } from '../../bridge/answers/stream-piece'
import { IPC_CHANNELS } from '../../bridge/contract'
import type { Sender } from '../../bridge/page-side'
import { localTimeZone } from '../../bridge/time/local-time'
import { startTimer } from '../../bridge/time/start-timer'
import type { Backend } from '../backend/create-backend'
import { createPieceWindows } from '../backend/create-piece-windows'
import { logger } from '../backend/logger'
import { type Ask, createAsk } from './create-ask'

/**
 * These must match the route names that createAsk uses. Its two reads, `ask-thread` and
 * `ask-messages`, are not listed, since they change nothing.
 */
const CHANGING_ROUTES = new Set(['open-ask-thread', 'ask'])

export function createAppAsk({ vemra, createRequests }: Backend) {
  const log = logger.create('ask')
  const requests = createRequests({ log, changingRoutes: CHANGING_ROUTES })
  const timeZone = localTimeZone
  return createAsk({ vemra, requests, log, timeZone, startTimer })
}

/** Ties each question to the window that asked it. */
export function createAskWindows(ask: Ask) {
  // The windows get `ask.cancel` as well, so a question can be ended from their side by its
  // request id.
  const windows = createPieceWindows<StreamPiece>(IPC_CHANNELS.askPiece, ask.cancel)
  return {
    start: (sender: Sender, callId: string, requestId: string, question: string) =>
      windows.start(sender, requestId, (sink) => ask.send(callId, requestId, question, sink)),
    cancel: windows.cancel,
  }
}
