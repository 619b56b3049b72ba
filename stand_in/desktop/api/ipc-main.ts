/*
 * Plays Electron's `ipcMain`. Messages of kind 'send' are emitted to listeners and get no answer;
 * the others go to the one handler of their channel, and `respond` carries the result back under
 * the message's id, by which the page can match it to its call.
 */
import { EventEmitter } from 'node:events'
import type { IpcMain, WebContents } from 'electron'
import type { FromPage, ToPage } from '../page-script'

type Handler = Parameters<IpcMain['handle']>[1]

const handlers = new Map<string, Handler>()
/** Channels whose requests fail, to show what a page does when main throws. */
export const failingChannels = new Set<string>()
const events = new EventEmitter()

export const ipcMain = Object.assign(events, {
  handle(channel, handler) {
    // A second handler would silently replace the first in the map.
    if (handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    handlers.set(channel, handler)
  },
  removeHandler: (channel) => void handlers.delete(channel),
} satisfies Pick<IpcMain, 'handle' | 'removeHandler'>) as unknown as IpcMain

/** Dispatches a page's message. Only main frames have a bridge. */
export async function receiveFromPage(message: FromPage, sender: WebContents, respond: (message: ToPage) => void) {
  const event = {
    sender,
    senderFrame: sender.mainFrame,
    reply: (channel: string, ...args: unknown[]) => sender.send(channel, ...args),
  }
  const { channel, args } = message
  if (message.kind === 'send') {
    events.emit(channel, event, ...args)
    return
  }
  const { id } = message
  // A missing handler, a channel set to fail and a handler that throws or rejects all end as a
  // 'failure' message, so the page's call doesn't wait forever.
  try {
    const handler = handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    if (failingChannels.has(channel)) throw new Error('Failed on request')
    respond({ kind: 'answer', id, value: await handler(event as unknown as Parameters<Handler>[0], ...args) })
  } catch (error) {
    respond({ kind: 'failure', id, message: `Error invoking remote method '${channel}': ${error}` })
  }
}
