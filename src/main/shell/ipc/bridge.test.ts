/*
 * Tests the bridge between pages and the main process from end to end, without Electron. `connect`
 * registers the real handlers on a fake transport and gives each fake window a real page API, so a
 * call passes through the sender check, the schema and the service as it would in the app. The
 * first group covers requests and subscriptions, the second streams that belong to one window. The
 * tests read what was sent, answered and logged from the records that `connect` keeps.
 */
import { EventEmitter } from 'node:events'
import { describe, expect, test } from 'vitest'
import { z } from 'zod'
import { bridgeFor } from '../../../bridge/bridge-for'
import { type DesktopApi, IPC_CHANNELS } from '../../../bridge/contract'
import { createPageApi } from '../../../bridge/create-desktop-api'
import type { ChannelOf, PageSide, Sender, Subscribe, WithStreams } from '../../../bridge/page-side'
import type { StreamMessage } from '../../../bridge/stream-message'
import { createUnavailableAuthService } from '../../backend/auth/create-unavailable-auth-service'
import { createPieceWindows } from '../../backend/create-piece-windows'
import type { Log } from '../../backend/logger'
import { createSettingsService } from '../settings/create-settings-service'
import { createSettingsStore } from '../settings/create-settings-store'
import { ARGUMENT_SCHEMAS } from './argument-table'
import { createIpc, type IpcMain } from './create-ipc'
import { registerIpcHandlers, type Served } from './register-ipc-handlers'

const APP_PAGE = 'vemra://app/index.html'
const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }

/** Both real ends of the bridge, joined by a fake transport that clones its messages as Electron's does. */
function connect<Api>(served: Served) {
  // Filled while the handlers are registered, and searched by channel when a page calls `invoke`.
  const handlers = new Map<string, Parameters<IpcMain['handle']>[1]>()
  const senders: Sender[] = []
  // Calls as the page side hands them over, before they are cloned. `crossed` holds the answers as
  // JSON, and `logged` only the names of events.
  const sent: unknown[][] = []
  const crossed: string[] = []
  const logged: string[] = []
  const write = (event: string) => void logged.push(event)
  registerIpcHandlers(served, {
    ...createIpc({
      ipcMain: { handle: (channel, handler) => void handlers.set(channel, handler) },
      log: { debug: write, info: write, warn: write, error: write },
    }),
    appUrl: APP_PAGE,
    broadcast(channel, payload) {
      for (const sender of senders) sender.send(channel, payload)
    },
  })

  // Only a missing argument gets this default. An explicit null stays null and stands for a sender
  // without a frame. The `#notch` shows that a fragment doesn't keep the app's own page from being
  // accepted.
  function openWindow(senderFrame: { url: string } | null = { url: `${APP_PAGE}#notch` }) {
    const events = new EventEmitter()
    let isDestroyed = false
    const sender: Sender = {
      id: senders.length,
      send(channel, payload) {
        // Electron throws here too, so a piece sent to a closed window without a check fails the
        // test instead of vanishing.
        if (isDestroyed) throw new Error('Object has been destroyed')
        // The empty object takes the place of Electron's event, which listeners get before the
        // payload.
        events.emit(channel, {}, structuredClone(payload))
      },
      isDestroyed: () => isDestroyed,
      once: (event, listener) => events.once(event, listener),
    }
    // Must follow the making of the sender, whose id is the length of this list: the first window
    // gets 0, the second 1.
    senders.push(sender)
    const vemra = createPageApi<Api>(served.channels, {
      async invoke(channel, ...args) {
        sent.push([channel, ...args])
        const handler = handlers.get(channel)
        if (!handler) throw new Error(`No handler for ${channel}`)
        // The event comes first and the page's arguments after it. Cloning them means that the
        // service never shares an object with the page.
        const answer = await handler({ sender, senderFrame }, ...structuredClone(args))
        // Recorded before the page side unpacks the answer, so a test can see what really crossed.
        crossed.push(JSON.stringify(answer))
        return structuredClone(answer)
      },
      on: (channel, forward) => events.on(channel, forward),
      off: (channel, forward) => events.off(channel, forward),
    })
    function close() {
      // Set before the event, so that listeners already find the window destroyed.
      isDestroyed = true
      events.emit('destroyed')
    }
    return { vemra, close }
  }
  return { openWindow, sent, crossed, logged }
}

describe('requests and subscriptions', () => {
  function setUp(senderFrame?: { url: string } | null) {
    const { openWindow, ...records } = connect<DesktopApi>({
      channels: Object.values(IPC_CHANNELS),
      services: {
        auth: createUnavailableAuthService(),
        settings: createSettingsService(createSettingsStore({ filePath: null, log: SILENT }), 'available'),
      },
      streams: {},
      schemas: ARGUMENT_SCHEMAS,
    })
    // `openWindow` is called once here, so each test in this group has a single window. An
    // undefined frame passes through and gets the default.
    return { ...openWindow(senderFrame), ...records }
  }

  test('a request is answered, and absent trailing arguments are not sent', async () => {
    const { vemra, sent } = setUp()
    // At run time this is one argument, `undefined`. The record below shows that only the channel
    // name was sent.
    const absent = [undefined] as unknown as [] // The types forbid it, but not every caller is typed so well.
    expect(await vemra.settings.getState(...absent)).toMatchObject({ status: 'ready', theme: 'system' })
    expect(sent).toEqual([['settings.getState']])
  })

  test('arguments that fail their schema never reach the service', async () => {
    const { vemra, logged } = setUp()
    await expect(vemra.settings.setTheme('sepia' as 'dark')).rejects.toThrow()
    // The refusal shows up as a failed handler, and the unchanged theme proves that the service
    // never ran.
    expect(logged).toEqual(['ipc.handler_failed'])
    expect(await vemra.settings.getState()).toMatchObject({ theme: 'system' })
  })

  // Near misses of the app's address: another site, another scheme with the same path, the right
  // address with more text after it, an empty address and no frame at all. A check by prefix alone
  // would let the third one through.
  test.each([
    { url: 'https://example.com/' },
    { url: 'vemra-widget://app/index.html' },
    { url: 'vemra://app/index.html.evil' },
    { url: '' },
    null,
  ])('rejects a sender whose frame is %o', async (senderFrame) => {
    const { vemra, logged } = setUp(senderFrame)
    await expect(vemra.auth.signOut()).rejects.toThrow('IPC call rejected: auth.signOut')
    expect(logged).toEqual(['ipc.sender_rejected'])
  })

  test('a listener gets pushed states until it unsubscribes', async () => {
    // Subscribes before the first change and unsubscribes before the second, so of `dark` and
    // `light` only `dark` may arrive.
    const { vemra } = setUp()
    const themes: string[] = []
    const stop = vemra.settings.onStateChanged(({ theme }) => themes.push(theme))
    await vemra.settings.setTheme('dark')
    stop()
    await vemra.settings.setTheme('light')
    expect(themes).toEqual(['dark'])
  })

  test('access tokens have no channel', () => {
    // The page API is built from the list of channels, so an operation without a channel doesn't
    // show up among its keys.
    expect(Object.keys(setUp().vemra.auth)).not.toContain('getAccessToken')
  })
})

test('a photo in many rows crosses once, and the answer arrives as it was kept', async () => {
  const photo = 'photo'.repeat(1_000)
  // A function, so that each call gives a fresh copy to compare with. The values in `rest` are
  // ones that plain JSON would change or lose, such as `undefined`, a date and bytes, along with a
  // long text that occurs once.
  const list = () => ({
    rows: Array.from({ length: 100 }, (_, id) => ({ id, people: [{ name: 'Maren', photo }, { name: 'Jonas' }] })),
    rest: [undefined, null, new Date(0), Uint8Array.of(1, 2), 'other'.repeat(1_000)],
  })
  const kept = list()
  const services = { calls: { list: () => kept, photo: () => photo } }
  const channels = ['calls.list', 'calls.photo'] as const
  const { openWindow, crossed } = connect<PageSide<typeof services, (typeof channels)[number]>>({
    channels,
    services,
    streams: {},
    schemas: {},
  })
  const { vemra } = openWindow()

  // The strict comparison also tells a missing key from one that is undefined, so the second
  // person must come back without a `photo`.
  expect(await vemra.calls.list()).toStrictEqual(list())
  // The photo has 5,000 characters and appears in 100 rows. Splitting by it gives two parts only
  // if it occurs exactly once in what crossed.
  expect(crossed[0]?.split(photo)).toHaveLength(2)
  // Packing the answer must not change the object that the service still holds.
  expect(kept).toStrictEqual(list())
  expect(await vemra.calls.photo()).toBe(photo)
})

describe('streams', () => {
  type Piece = { readonly kind: 'text' | 'ended' }
  type Sink = (message: StreamMessage<Piece>) => void

  /** A streaming service whose pieces the test sends by hand, wired as the contract wires a real one. */
  function setUp() {
    // Keeps the sink of each started request, so that `push` can send pieces later. Entries stay
    // after a request ends, which lets a test send a late piece.
    const sinks = new Map<string, Sink>()
    const cancelled: string[] = []
    // The text decides the outcome: `throw` rejects, `refuse` answers without starting a stream,
    // and anything else starts one. An id that is already in use rejects as well.
    const echo = {
      openCount: () => sinks.size,
      async send(requestId: string, text: string, sink: Sink) {
        if (text === 'throw' || sinks.has(requestId)) throw new Error('Not started')
        if (text === 'refuse') return { status: 'not-configured' }
        sinks.set(requestId, sink)
        return { status: 'streaming', text }
      },
      cancel: (requestId: string, reason: string) => void cancelled.push(`${requestId} ${reason}`),
    }
    // Ties each request to the window that began it, and calls `echo.cancel` with a reason when
    // the request is to stop.
    const windows = createPieceWindows<Piece>('echo.onPiece', echo.cancel)
    const services = { echo }
    const streams = {
      echo: {
        // The sender is put in front of the page's arguments. Pages call `send` without it, and
        // the schemas below describe only what pages pass.
        send: (sender: Sender, requestId: string, text: string) =>
          windows.start(sender, requestId, (sink) => echo.send(requestId, text, sink)),
        cancel: windows.cancel,
      },
    }
    type Pieces = { echo: { onPiece: Subscribe<StreamMessage<Piece>> } }
    const channels = ['echo.openCount', 'echo.send', 'echo.cancel', 'echo.onPiece'] as const
    const schemas = { echo: { send: z.tuple([z.string(), z.string()]), cancel: z.tuple([z.string()]) } }
    type Api = PageSide<WithStreams<typeof services, typeof streams> & Pieces, (typeof channels)[number]>
    // @ts-expect-error Listed among the plain services, an operation that takes the sender can have no channel.
    'echo.send' satisfies ChannelOf<typeof streams>

    const { openWindow } = connect<Api>({ channels, services, streams, schemas })
    // Does nothing for an id that never started, since there is no sink to call.
    const push = (requestId: string, seq: number, kind: Piece['kind']) =>
      sinks.get(requestId)?.({ requestId, seq, piece: { kind } })
    return { first: openWindow(), second: openWindow(), push, cancelled }
  }

  test('arguments arrive unshifted, and pieces reach only the window that asked', async () => {
    const { first, second, push } = setUp()
    const received: string[] = []
    first.vemra.echo.onPiece(({ seq, piece }) => received.push(`first ${seq} ${piece.kind}`))
    second.vemra.echo.onPiece(() => received.push('second'))
    expect(await first.vemra.echo.send('a', 'Hello')).toEqual({ status: 'streaming', text: 'Hello' })
    // Asked from the other window: plain operations of the same area work from any window, next to
    // its streams.
    expect(await second.vemra.echo.openCount()).toBe(1)
    push('a', 0, 'text')
    push('a', 1, 'ended')
    expect(received).toEqual(['first 0 text', 'first 1 ended'])
  })

  // The refused duplicate has the same id as the running request. Its failure must not make the
  // window forget the first one, or the last cancel would have no effect.
  test('only the window that started a request can cancel it, also after a refused duplicate', async () => {
    const { first, second, cancelled } = setUp()
    await first.vemra.echo.send('a', 'Hello')
    await expect(first.vemra.echo.send('a', 'Again')).rejects.toThrow()
    // Resolves without an error, but the service hears nothing of it.
    await second.vemra.echo.cancel('a')
    expect(cancelled).toEqual([])
    await first.vemra.echo.cancel('a')
    expect(cancelled).toEqual(['a left'])
  })

  // Of the six requests only `a` and `b` are still open in the closed window. One has ended, one
  // was refused, one threw, and `other` belongs to the second window.
  test('closing a window cancels its open requests, and drops their late pieces', async () => {
    const { first, second, push, cancelled } = setUp()
    for (const requestId of ['a', 'b', 'ended']) await first.vemra.echo.send(requestId, 'Hello')
    await first.vemra.echo.send('refused', 'refuse')
    await expect(first.vemra.echo.send('thrown', 'throw')).rejects.toThrow()
    await second.vemra.echo.send('other', 'Hello')
    // The `ended` piece closes the request, so closing the window has nothing left to cancel for
    // it.
    push('ended', 0, 'ended')
    first.close()
    expect(cancelled).toEqual(['a window-closed', 'b window-closed'])
    // The service still holds this sink, and the fake window throws when something is sent to it
    // after closing. No error means that the piece was dropped on the way.
    expect(() => push('a', 0, 'text')).not.toThrow()
  })
})

// With both flags present, the capture flag decides. The bubble flag alone leaves the page without
// a bridge.
test.each([
  { argv: ['app'], bridge: 'vemra' },
  { argv: ['app', '--vemra-clip-bubble'], bridge: 'none' },
  { argv: ['app', '--vemra-clip-bubble', '--vemra-clip-capture'], bridge: 'vemraCapture' },
])('$argv gets the bridge $bridge', ({ argv, bridge }) => {
  expect(bridgeFor(argv)).toBe(bridge)
})
