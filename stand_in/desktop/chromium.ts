import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import type { Readable, Writable } from 'node:stream'
import { createDevtools, type Session } from './devtools'

/** The binaries: Debian's wrapper on the PATH adds extensions and flags of its own. */
const PROGRAMS = {
  headless: ['/usr/lib/chromium/chromium-headless-shell', '/usr/lib/chromium/chromium'],
  headed: ['/usr/lib/chromium/chromium'],
}

/**
 * Chromium opens a window without tabs and an address bar only for a page that asks for one. This page does, out of
 * sight. The headless shell has neither, and needs no such page.
 */
const SEED_PAGE = 'data:text/html,<title>seed</title>'
const FLAGS = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-default-apps',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  '--webrtc-ip-handling-policy=disable_non_proxied_udp', // What the app sets for each of its windows.
  '--force-webrtc-ip-handling-policy=disable_non_proxied_udp', // The same, as the headless shell spells it.
  '--password-store=basic',
  '--remote-debugging-pipe',
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  '--disable-site-isolation-trials', // A frame's requests and scripts are then its window's, headed as headless.
  '--disable-features=LocalNetworkAccessChecks,IsolateOrigins,site-per-process',
  '--enable-blink-features=BlockingFocusWithoutUserActivation', // As in the app's windows.
  '--autoplay-policy=no-user-gesture-required',
  '--host-resolver-rules=MAP * ~NOTFOUND , EXCLUDE 127.0.0.1 , EXCLUDE localhost',
]
const FAKE_MEDIA_FLAGS = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream']
/** The app has picked the screen already. A machine without a camera gets Chromium's fake devices. */
const HEADED_MEDIA_FLAGS = [
  '--auto-select-desktop-capture-source=Entire screen',
  ...(existsSync('/dev/video0') ? [] : ['--use-fake-device-for-media-stream']),
]

export type Target = {
  readonly id: string
  readonly url: string
  readonly openerId?: string
  readonly session: Session
}
export type Bounds = { readonly x: number; readonly y: number; readonly width: number; readonly height: number }
type Options = {
  readonly profile: string
  readonly headed: boolean
  /** The public key of a self-signed certificate that pages trust: base64 of its SHA-256. */
  readonly trustedKey: string | undefined
  /** For a page that the host didn't open. It is paused until `Runtime.runIfWaitingForDebugger`. */
  readonly onUnknownTarget: (target: Target) => void
  readonly onExit: (reason: string) => void
}
export type Chromium = Awaited<ReturnType<typeof startChromium>>

export async function startChromium({ profile, headed, trustedKey, onUnknownTarget, onExit }: Options) {
  const program = PROGRAMS[headed ? 'headed' : 'headless'].find((path) => existsSync(path))
  if (!program) throw new Error('Chromium is not installed: apt-get install chromium chromium-headless-shell')
  const hasBareWindows = program.endsWith('headless-shell')
  const child = spawn(
    program,
    [
      ...FLAGS,
      `--user-data-dir=${profile}`,
      '--remote-debugging-port=0',
      ...(headed ? HEADED_MEDIA_FLAGS : ['--headless=new', '--disable-gpu', ...FAKE_MEDIA_FLAGS]),
      ...(hasBareWindows ? [] : [`--app=${SEED_PAGE}`]),
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...(trustedKey ? [`--ignore-certificate-errors-spki-list=${trustedKey}`] : []),
    ],
    // Detached, so that Ctrl-C reaches only the app, which closes Chromium when it is done.
    { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'], detached: headed },
  )
  const address = debuggingAddress(child, onExit)
  const [, , , toBrowser, fromBrowser] = child.stdio
  const sessionOf = createDevtools(fromBrowser as Readable, toBrowser as Writable) // Both were asked for as pipes.
  const browser = sessionOf()

  let awaited: ((target: Target) => void) | null = null
  let lastOpened: Promise<unknown> = Promise.resolve()
  browser.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId, url, openerId } }) => {
    const take = awaited ?? onUnknownTarget
    awaited = null
    take({ id: targetId, url, openerId, session: sessionOf(sessionId) })
  })

  /** Opens pages one at a time, so that each new target is matched to its caller. */
  function nextTarget(open: () => Promise<unknown>): Promise<Target> {
    const opened = lastOpened.then(
      () =>
        new Promise<Target>((resolve, reject) => {
          awaited = resolve
          open().catch(reject)
        }),
    )
    lastOpened = opened.catch(() => {}) // Its caller gets the rejection.
    return opened
  }

  const seed = hasBareWindows ? null : nextTarget(() => Promise.resolve())
  await browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
    filter: [{ type: 'page' }],
  })
  await browser.send('Target.setDiscoverTargets', { discover: true })
  const seedPage = await seed
  if (seedPage) {
    await untilLoaded(seedPage.session)
    const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId: seedPage.id })
    await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
  }

  return {
    browser,
    debuggingAddress: await address,
    /** The part of the real screen that windows may use. Null without a screen. */
    workArea: headed && seedPage ? await workAreaOf(seedPage.session) : null,
    /** An empty page in a window without the browser's own buttons. It is paused until `Runtime.runIfWaitingForDebugger`. */
    openWindow: ({ x, y, width, height }: Bounds) =>
      nextTarget(() =>
        seedPage
          ? seedPage.session.send('Runtime.evaluate', {
              expression: `open('about:blank', '_blank', 'popup,noopener,width=${width},height=${height},left=${x},top=${y}')`,
              userGesture: true,
            })
          : browser.send('Target.createTarget', {
              url: 'about:blank',
              newWindow: true,
              width,
              height,
              left: x,
              top: y,
            }),
      ),
    /** An ordinary browser window, with tabs and an address bar. */
    async openBrowserWindow(url: string) {
      const { session } = await nextTarget(() => browser.send('Target.createTarget', { url, newWindow: true }))
      session.notify('Runtime.runIfWaitingForDebugger')
    },
    async quit() {
      const ended = new Promise((resolve) => child.once('exit', resolve))
      browser.notify('Browser.close')
      await ended
    },
  }
}

function debuggingAddress(child: ChildProcess, onExit: (reason: string) => void): Promise<string> {
  return new Promise((resolve) => {
    let output = ''
    child.stderr?.on('data', (text) => {
      output = (output + text).slice(-4000)
      const [, address] = /DevTools listening on (ws:\S+)/.exec(output) ?? []
      if (address) resolve(address)
    })
    child.on('error', (error) => onExit(error.message))
    child.on('exit', (code, signal) => onExit(`Chromium ended with ${signal ?? code}: ${output}`))
  })
}

/** A window that is opened from a page still loading gets lost. */
async function untilLoaded(session: Session) {
  await session.send('Page.enable')
  const loaded = new Promise<void>((resolve) => session.once('Page.loadEventFired', () => resolve()))
  await session.send('Runtime.runIfWaitingForDebugger')
  const { result } = await session.send('Runtime.evaluate', { expression: 'document.title + document.readyState' })
  if (result.value !== 'seedcomplete') await loaded
}

async function workAreaOf(session: Session): Promise<Bounds> {
  const { result } = await session.send('Runtime.evaluate', {
    expression: '({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
    returnByValue: true,
  })
  return result.value
}
