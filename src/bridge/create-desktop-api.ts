/*
 * Builds the functions that a page calls from the channel names alone. Each name is parsed into an
 * area and an operation, and becomes either a call, which invokes the channel and unpacks the
 * answer, or a subscription, which passes on the channel's payloads. The transport is handed in as
 * `ipc`.
 */
import { type AnswerMessage, unpackAnswer } from './answer-message'
import { type DesktopApi, IPC_CHANNELS } from './contract'
import { parseChannel } from './page-side'

type Forwarder = (event: unknown, payload: unknown) => void
export type PageIpc = {
  readonly invoke: (channel: string, ...args: unknown[]) => Promise<AnswerMessage>
  readonly on: (channel: string, forward: Forwarder) => unknown
  readonly off: (channel: string, forward: Forwarder) => unknown
}

export function createDesktopApi(ipc: PageIpc): DesktopApi {
  return createPageApi(Object.values(IPC_CHANNELS), ipc)
}

/** One function for each channel, grouped by area. */
export function createPageApi<Api>(channels: readonly string[], ipc: PageIpc): Api {
  const api: Record<string, Record<string, unknown>> = {}
  for (const channel of channels) {
    const address = parseChannel(channel)
    // A name that doesn't parse gets no function.
    if (!address) continue
    const { area, operation, isSubscription } = address
    api[area] ??= {}
    api[area][operation] = isSubscription ? subscribeTo(ipc, channel) : callOn(ipc, channel)
  }
  return api as Api // The type is derived from the same channels.
}

/** The hidden capture window asks for nothing else. */
export function createCaptureApi(ipc: PageIpc) {
  return {
    onCommand: subscribeTo(ipc, IPC_CHANNELS.clipCaptureCommand),
    ready: callOn(ipc, IPC_CHANNELS.clipCaptureReady),
    chunk: callOn(ipc, IPC_CHANNELS.clipCaptureChunk),
    report: callOn(ipc, IPC_CHANNELS.clipCaptureReport),
  }
}

function callOn(ipc: PageIpc, channel: string) {
  return (...args: unknown[]) => {
    // Only the end is trimmed: (1, undefined, 2, undefined) is sent as (1, undefined, 2).
    while (args.length > 0 && args.at(-1) === undefined) args.pop() // Handlers may count their arguments.
    return ipc.invoke(channel, ...args).then(unpackAnswer)
  }
}

function subscribeTo(ipc: PageIpc, channel: string) {
  return (listener: (payload: unknown) => void) => {
    // `off` needs the very function that `on` got, so each subscription keeps its own wrapper. It
    // also holds back the event object.
    const forward: Forwarder = (_event, payload) => listener(payload)
    ipc.on(channel, forward)
    return () => void ipc.off(channel, forward)
  }
}
