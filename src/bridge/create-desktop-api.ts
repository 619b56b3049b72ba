import { type DesktopApi, IPC_CHANNELS } from './contract'

type Forwarder = (event: unknown, news: unknown) => void
export type PageIpc = {
  readonly invoke: (channel: string, ...args: unknown[]) => Promise<unknown>
  readonly on: (channel: string, forward: Forwarder) => unknown
  readonly off: (channel: string, forward: Forwarder) => unknown
}

export function createDesktopApi(ipc: PageIpc): DesktopApi {
  const api: Record<string, Record<string, unknown>> = {}
  for (const channel of Object.values(IPC_CHANNELS)) {
    const [area, operation] = channel.split('.')
    if (!area || !operation) continue // The capture window's own.
    api[area] ??= {}
    api[area][operation] = operation.startsWith('on') ? subscribeTo(ipc, channel) : callOn(ipc, channel)
  }
  return api as DesktopApi // IPC_CHANNELS names only what is served, so the shapes agree.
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
    while (args.length > 0 && args.at(-1) === undefined) args.pop() // Handlers may count their arguments.
    return ipc.invoke(channel, ...args)
  }
}

function subscribeTo(ipc: PageIpc, channel: string) {
  return (listener: (news: unknown) => void) => {
    const forward: Forwarder = (_event, news) => listener(news)
    ipc.on(channel, forward)
    return () => void ipc.off(channel, forward)
  }
}
