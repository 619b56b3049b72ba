import { act } from '@testing-library/react'
import { vi } from 'vitest'
import { type DesktopApi, IPC_CHANNELS } from '../src/bridge/contract'
import { parseChannel } from '../src/bridge/page-side'

type Implementations = { readonly [Area in keyof DesktopApi]?: Partial<DesktopApi[Area]> }
type Channel = (typeof IPC_CHANNELS)[keyof typeof IPC_CHANNELS]
type EventChannel = Extract<Channel, `${string}.on${Capitalize<string>}`>
type RequestChannel = Exclude<Extract<Channel, `${string}.${string}`>, EventChannel>

type OperationAt<Name> = Name extends `${infer Area extends keyof DesktopApi}.${infer Operation}`
  ? DesktopApi[Area][Operation & keyof DesktopApi[Area]]
  : never
type ArgumentsOf<Name> = OperationAt<Name> extends (...args: infer Args) => unknown ? Args : never
type PayloadOf<Name> = ArgumentsOf<Name> extends [(...payload: infer Payload) => unknown] ? Payload : never
export type AnswerOf<Name> = OperationAt<Name> extends (...args: never) => Promise<infer Answer> ? Answer : never

type Listener = (...payload: unknown[]) => void
type Request = {
  readonly args: unknown[]
  readonly resolve: (answer: unknown) => void
  readonly reject: (error: Error) => void
  isOpen: boolean
}

export type FakeBridge = ReturnType<typeof fakeBridge>

/**
 * Puts a whole `vemra` in place for a page test. An operation runs its given implementation; without one it stays
 * pending until the test calls `answer` or `fail`.
 *
 *     const bridge = fakeBridge({ app: { takeReopenArea: async () => null } })
 *     await bridge.answer('calls.get', { status: 'not-found' })
 *     await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: null, options: [] })
 */
export function fakeBridge(implementations: Implementations = {}) {
  const requests = new Map<string, Request[]>()
  const listeners = new Map<string, Set<Listener>>()

  function subscription(channel: string) {
    const subscribed = new Set<Listener>()
    listeners.set(channel, subscribed)
    return (listener: Listener) => {
      subscribed.add(listener)
      return () => void subscribed.delete(listener)
    }
  }

  function operation(channel: string, implementation?: (...args: unknown[]) => unknown) {
    const made: Request[] = []
    requests.set(channel, made)
    return (...args: unknown[]) =>
      new Promise((resolve, reject) => {
        made.push({ args, resolve, reject, isOpen: !implementation })
        if (implementation) resolve(implementation(...args))
      })
  }

  function settle(channel: string, index: number | undefined, finish: (request: Request) => void) {
    const made = requests.get(channel) ?? []
    const request = index === undefined ? made.find(({ isOpen }) => isOpen) : made.at(index)
    if (!request?.isOpen) throw new Error(`No such request to ${channel} is pending (${made.length} were made)`)
    request.isOpen = false
    return act(async () => finish(request))
  }

  const api: Record<string, Record<string, unknown>> = {}
  for (const channel of Object.values(IPC_CHANNELS)) {
    const address = parseChannel(channel)
    if (!address) continue // The capture window's channels are no part of `vemra`.
    const { area, operation: name, isSubscription } = address
    const given = Reflect.get(Reflect.get(implementations, area) ?? {}, name)
    api[area] ??= {}
    api[area][name] = isSubscription ? (given ?? subscription(channel)) : operation(channel, given)
  }
  vi.stubGlobal('vemra', api)

  return {
    /** Answers the oldest pending request, or the one at `index` among all that were made (-1 is the newest). */
    answer: <Name extends RequestChannel>(channel: Name, answer: AnswerOf<Name>, index?: number) =>
      settle(channel, index, ({ resolve }) => resolve(answer)),
    /** Rejects a request, as when main throws. It picks the request like `answer`. */
    fail: (channel: RequestChannel, index?: number) =>
      settle(channel, index, ({ reject }) => reject(new Error(`${channel} failed`))),
    /** Sends an event from main to the page's listeners. */
    emit: <Name extends EventChannel>(channel: Name, ...payload: PayloadOf<Name>) =>
      act(async () => {
        for (const listener of [...(listeners.get(channel) ?? [])]) listener(...payload)
      }),
    /** The arguments of each request made so far, oldest first. */
    requests: <Name extends RequestChannel>(channel: Name) =>
      (requests.get(channel) ?? []).map(({ args }) => args as ArgumentsOf<Name>), // The page called it as typed.
    listenerCount: (channel: EventChannel) => listeners.get(channel)?.size ?? 0,
  }
}
