import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { CDPSession } from 'playwright-core'

/** Chromium closes the pipe for good when it gets a longer message. */
const MAX_MESSAGE_BYTES = 100_000_000

/** One page, or the browser itself. The types of commands and events are Playwright's. */
export type Session = Pick<CDPSession, 'send' | 'on' | 'off' | 'once'> & {
  /** Sends without waiting and ignores failure: the page may have closed. */
  readonly notify: (...command: Parameters<CDPSession['send']>) => void
}
type Pending = {
  readonly sessionId: string
  readonly resolve: (result: unknown) => void
  readonly reject: (error: Error) => void
}
type Message = {
  readonly id?: number
  readonly method?: string
  readonly params?: unknown
  readonly sessionId?: string
  readonly result?: unknown
  readonly error?: { readonly message: string }
}

/** The DevTools protocol over a pair of pipes: JSON messages, each ended by a zero byte. */
export function createDevtools(fromBrowser: Readable, toBrowser: Writable) {
  const pending = new Map<number, Pending>()
  const listeners = new Map<string, EventEmitter>()
  let lastId = 0
  let partial: Buffer[] = []

  fromBrowser.on('data', (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end !== -1; end = chunk.indexOf(0, start)) {
      const whole = Buffer.concat([...partial, chunk.subarray(start, end)])
      partial = []
      start = end + 1
      receive(JSON.parse(whole.toString()))
    }
    partial.push(chunk.subarray(start))
  })
  toBrowser.on('error', () => {}) // A browser that ends is noticed by its exit.

  function receive({ id, method, params, sessionId = '', result, error }: Message) {
    if (method) listeners.get(sessionId)?.emit(method, params)
    if (method === 'Target.detachedFromTarget') forget((params as { sessionId: string }).sessionId)
    if (id === undefined) return
    const call = pending.get(id)
    pending.delete(id)
    if (error) call?.reject(new Error(error.message))
    else call?.resolve(result)
  }

  /** A closed page will never answer its pending calls. */
  function forget(sessionId: string) {
    listeners.delete(sessionId)
    for (const [id, call] of pending) {
      if (call.sessionId !== sessionId) continue
      pending.delete(id)
      call.reject(new Error('The page was closed'))
    }
  }

  /** Without an id: the browser itself. */
  return function sessionOf(sessionId = ''): Session {
    const events = new EventEmitter()
    listeners.set(sessionId, events)
    const send = (method: string, params: object = {}) =>
      new Promise((resolve, reject) => {
        lastId += 1
        const message = Buffer.from(
          `${JSON.stringify({ id: lastId, method, params, sessionId: sessionId || undefined })}\0`,
        )
        if (message.length > MAX_MESSAGE_BYTES)
          throw new Error(`${method}: ${message.length} bytes is too long to send`)
        pending.set(lastId, { sessionId, resolve, reject: (error) => reject(new Error(`${method}: ${error.message}`)) })
        toBrowser.write(message)
      })
    return Object.assign(events, {
      send,
      notify: (method: string, params?: object) => void send(method, params).catch(() => {}),
    }) as unknown as Session // The names and their types are Playwright's.
  }
}
