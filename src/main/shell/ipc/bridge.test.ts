import { expect, test } from 'vitest'
import { bridgeFor } from '../../../bridge/bridge-for'
import type { Services } from '../../../bridge/contract'
import { createDesktopApi, type PageIpc } from '../../../bridge/create-desktop-api'
import { createUnavailableAuthService } from '../../backend/auth/create-unavailable-auth-service'
import type { Log } from '../../backend/logger'
import { createSettingsService } from '../settings/create-settings-service'
import { createSettingsStore } from '../settings/create-settings-store'
import { createIpc, type IpcMain } from './create-ipc'
import { registerIpcHandlers } from './register-ipc-handlers'

type Answer = Parameters<IpcMain['handle']>[1]
type Forwarder = Parameters<PageIpc['on']>[1]

const APP_PAGE = 'vemra://app/index.html'
const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }

/** Both real ends, joined by a wire that copies what it carries, as Electron's does. */
function joinEnds(url = `${APP_PAGE}#notch`) {
  const answers = new Map<string, Answer>()
  const forwarders = new Map<string, Forwarder>()
  const sent: unknown[][] = []
  const logged: string[] = []
  const note = (event: string) => void logged.push(event)
  const services: Pick<Services, 'auth' | 'settings'> = {
    auth: createUnavailableAuthService(),
    settings: createSettingsService(createSettingsStore({ filePath: null, log: SILENT }), 'available'),
  }
  registerIpcHandlers(services as Services, {
    ...createIpc({
      ipcMain: { handle: (channel, answer) => void answers.set(channel, answer) },
      log: { debug: note, info: note, warn: note, error: note },
    }),
    appUrl: APP_PAGE,
    broadcast: (channel, news) => forwarders.get(channel)?.({}, structuredClone(news)),
  })
  const vemra = createDesktopApi({
    invoke: async (channel, ...args) => {
      sent.push([channel, ...args])
      const event = { sender: { id: 7, send() {} }, senderFrame: { url } }
      return structuredClone(await answers.get(channel)?.(event, ...structuredClone(args)))
    },
    on: (channel, forward) => forwarders.set(channel, forward),
    off: (channel) => forwarders.delete(channel),
  })
  return { vemra, sent, logged }
}

test('an answer makes the round trip, and absent trailing arguments stay at home', async () => {
  const { vemra, sent } = joinEnds()
  const absent = [undefined] as unknown as [] // The types forbid it, but not every caller is typed so well.
  expect(await vemra.settings.getState(...absent)).toMatchObject({ status: 'ready', theme: 'system' })
  expect(sent).toEqual([['settings.getState']])
})

test('arguments that fail their schema never reach the service', async () => {
  const { vemra, logged } = joinEnds()
  await expect(vemra.settings.setTheme('sepia' as 'dark')).rejects.toThrow()
  expect(logged).toEqual(['ipc.handler_failed'])
  expect(await vemra.settings.getState()).toMatchObject({ theme: 'system' })
})

test.each(['https://example.com/', 'vemra-widget://app/index.html', 'vemra://app/index.html.evil', ''])(
  'a stranger is refused: %s',
  async (url) => {
    const { vemra, logged } = joinEnds(url)
    await expect(vemra.auth.signOut()).rejects.toThrow('IPC call rejected: auth.signOut')
    expect(logged).toEqual(['ipc.sender_rejected'])
  },
)

test('news reaches a listener until it stops', async () => {
  const { vemra } = joinEnds()
  const heard: string[] = []
  const stop = vemra.settings.onStateChanged(({ theme }) => heard.push(theme))
  await vemra.settings.setTheme('dark')
  stop()
  await vemra.settings.setTheme('light')
  expect(heard).toEqual(['dark'])
})

test('access tokens have no channel', () => {
  expect(Object.keys(joinEnds().vemra.auth)).not.toContain('getAccessToken')
})

test.each([
  { argv: ['app'], bridge: 'vemra' },
  { argv: ['app', '--vemra-clip-bubble'], bridge: 'none' },
  { argv: ['app', '--vemra-clip-bubble', '--vemra-clip-capture'], bridge: 'vemraCapture' },
])('$argv gets the bridge $bridge', ({ argv, bridge }) => {
  expect(bridgeFor(argv)).toBe(bridge)
})
