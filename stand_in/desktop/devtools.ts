import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { CDPSession } from 'playwright-core'

/** One page, or the browser itself. Playwright's type knows every command and event by name. */
export type Session = Pick<CDPSession, 'send' | 'on' | 'off' | 'once'> & {
  /** For what nobody waits for: the page may be gone before it arrives. */
  readonly tell: (...command: Parameters<CDPSession['send']>) => void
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

/** Chromium's remote control over a pair of pipes: JSON messages, each ended by a zero byte. */
export function createDevtools(fromBrowser: Readable, toBrowser: Writable) {
  const pending = new Map<number, Pending>()
  const listeners = new Map<string, EventEmitter>()
  let lastId = 0
  let begun: Buffer[] = []

  fromBrowser.on('data', (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end !== -1; end = chunk.indexOf(0, start)) {
      const whole = Buffer.concat([...begun, chunk.subarray(start, end)])
      begun = []
      start = end + 1
      receive(JSON.parse(whole.toString()))
    }
    begun.push(chunk.subarray(start))
  })
  toBrowser.on('error', () => {}) // A browser that ends is noticed by its exit.

  function receive({ id, method, params, sessionId = '', result, error }: Message) {
    if (method) listeners.get(sessionId)?.emit(method, params)
    if (method === 'Target.detachedFromTarget') forget((params as { sessionId: string }).sessionId)
    if (id === undefined) return
    const asked = pending.get(id)
    pending.delete(id)
    if (error) asked?.reject(new Error(error.message))
    else asked?.resolve(result)
  }

  /** A page that is gone answers nothing any more. */
  function forget(sessionId: string) {
    listeners.delete(sessionId)
    for (const [id, asked] of pending) {
      if (asked.sessionId !== sessionId) continue
      pending.delete(id)
      asked.reject(new Error('The page is gone'))
    }
  }

  /** Without an id: the browser itself. */
  return function sessionOf(sessionId = ''): Session {
    const events = new EventEmitter()
    listeners.set(sessionId, events)
    const send = (method: string, params: object = {}) =>
      new Promise((resolve, reject) => {
        lastId += 1
        pending.set(lastId, { sessionId, resolve, reject: (error) => reject(new Error(`${method}: ${error.message}`)) })
        toBrowser.write(`${JSON.stringify({ id: lastId, method, params, sessionId: sessionId || undefined })}\0`)
      })
    return Object.assign(events, {
      send,
      tell: (method: string, params?: object) => void send(method, params).catch(() => {}),
    }) as unknown as Session // The names and their types are Playwright's.
  }
}
