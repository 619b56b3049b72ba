/*
 * Drives one Chromium page over DevTools and presents it as Electron's `webContents`. The page
 * opens at once, and commands wait for a shared promise that resolves when its listeners, bridge
 * and scripts are in place. DevTools events update the address and loading state and are passed on
 * as Electron events. Messages from the page arrive through a binding, and those to it are
 * evaluated there in slices. The window uses the returned functions to ask about navigation and
 * unloading, and finally to end the page.
 */
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { setTimeout as sleep } from 'node:timers/promises'
import type { WebContents, WebPreferences } from 'electron'
import type { Target } from '../chromium'
import { toAppUrl, toWebUrl } from '../custom-schemes'
import type { Session } from '../devtools'
import { attachPageMedia } from '../page-media'
import { type FromPage, type Opening, PAGE_BRIDGE, pageScript, refusalScript, type ToPage } from '../page-script'
import { record, recordOnly } from '../system'
import { fromWire, joinSlices, nodeBase64, toSlices, toWire } from '../wire'
import { markDestroyed, preventable } from './electron-objects'
import { receiveFromPage } from './ipc-main'
import { mediaFeatures } from './native-theme'
import { frameProtocols } from './protocol'
import { type RefusedInPage, rememberPage, session } from './session'

const ZOOM_PER_LEVEL = 1.2
const ERR_FAILED = -2
const ERR_ABORTED = -3
/** A page that hangs can't hold its window. */
const BEFORE_UNLOAD_LIMIT_MS = 1_000

type Options = {
  readonly id: number
  readonly preferences: WebPreferences
  readonly transparent: boolean
  readonly openWindow: () => Promise<Target>
  /**
   * Called with the address before each load, since its answer becomes a script for the page.
   */
  readonly resolvePermissions: (address: string) => Promise<readonly RefusedInPage[]>
  /**
   * A function, because the window's size can change between two zooms.
   */
  readonly size: () => { readonly width: number; readonly height: number }
}
type OpenHandler = Parameters<WebContents['setWindowOpenHandler']>[0]

/** A window's page. `contents` is Electron's `webContents`; the rest is for the window. */
export function createWebContents({ id, preferences, transparent, openWindow, resolvePermissions, size }: Options) {
  const events = new EventEmitter()
  const ownSession = session.fromPartition(preferences.partition)
  // Resolves after `prepare`, so whoever awaits it finds a page that is ready for commands.
  const opened = openWindow().then(async (target) => {
    await prepare(target)
    return target
  })
  // Keeps a failure from becoming an unhandled rejection. `opened` itself stays rejected, so
  // `loadURL` still fails for its caller.
  opened.catch((error) => record('window.not_opened', String(error)))
  let address = ''
  // The address that main asked for last, until `mayNavigate` has let it through.
  let requestedUrl: string | null = null
  let loading = false
  let destroyed = false
  let zoomLevel = 0
  let openHandler: OpenHandler = () => ({ action: 'allow' })

  async function prepare({ id: mainFrameId, session: page }: Target) {
    rememberPage(page)
    const announcedUrls = new Set<string>()
    // A message may come in several slices, and the callback gets the joined text.
    const receive = joinSlices((text) => {
      const message = fromWire(text, nodeBase64) as FromPage | Opening
      if (message.kind === 'opening') announcedUrls.add(message.url)
      else void receiveFromPage(message, contents, post)
    })
    page.on('Runtime.bindingCalled', ({ name, payload }) => name === PAGE_BRIDGE && receive(payload))
    page.on('Page.frameNavigated', ({ frame: { parentId, url, urlFragment = '' } }) => {
      // Frames inside the page don't change the window's address.
      if (parentId) return
      address = toAppUrl(url + urlFragment)
      loading = true
      events.emit('did-navigate', {}, address)
    })
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === mainFrameId) address = toAppUrl(url)
    })
    const isEmptyPage = () => !address || address === 'about:blank' // Every window begins with it.
    page.on('Page.domContentEventFired', () => isEmptyPage() || events.emit('dom-ready', {}))
    page.on('Page.loadEventFired', () => {
      if (isEmptyPage()) return
      loading = false
      page.notify('Page.resetNavigationHistory') // Or the mouse's back button would lead to that empty page.
      events.emit('did-finish-load', {})
    })
    page.on('Inspector.targetCrashed', () => events.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 1 }))
    page.on('Page.windowOpen', ({ url }) => {
      // Deleting both checks and uses up the announcement, so it allows one opening.
      if (!announcedUrls.delete(url)) return // A sandboxed frame asked. Electron would never hear of it.
      const referrer = { url: address, policy: 'default' } as const
      openHandler({ url: toAppUrl(url), disposition: 'foreground-tab', frameName: '', features: '', referrer })
    })
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      // Accepting lets the page go, which happens only if main prevented `will-prevent-unload`.
      if (type === 'beforeunload') page.notify('Page.handleJavaScriptDialog', { accept: overridesHold() })
    })
    const preload = preferences.preload ? readFileSync(preferences.preload, 'utf8') : ''
    const source = pageScript({ preload, argv: preferences.additionalArguments ?? [] })
    // Set before the page runs on, so that its first request already finds the session's handlers.
    frameProtocols.set(mainFrameId, ownSession.protocol)
    // The commands are issued in this order without waiting for each other. The one that lets the
    // page run comes last, so the bridge and the page script are in place before any document's
    // own scripts.
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'),
      page.send('Runtime.addBinding', { name: PAGE_BRIDGE }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source }),
      preferences.partition && attachPageMedia(page, contents),
      page.send('Emulation.setEmulatedMedia', { features: mediaFeatures() }),
      transparent && page.send('Emulation.setDefaultBackgroundColorOverride', { color: { r: 0, g: 0, b: 0, a: 0 } }),
      page.send('Runtime.runIfWaitingForDebugger'),
    ])
  }

  /** Electron shows no before-unload warning: the page stays, unless main prevents this event. */
  function overridesHold(): boolean {
    const event = preventable({})
    events.emit('will-prevent-unload', event)
    return event.defaultPrevented
  }

  /** Replies and events share one queue, so neither overtakes the other. */
  function post(message: ToPage) {
    // Stringifying a slice makes it a valid string literal in the expression. The optional call
    // skips a document that has no bridge.
    for (const slice of toSlices(toWire(message, nodeBase64))) {
      toPage('Runtime.evaluate', { expression: `globalThis.${PAGE_BRIDGE}?.(${JSON.stringify(slice)})` })
    }
  }
  function toPage(...command: Parameters<Session['notify']>) {
    // Callbacks on one promise run in the order they were added, so commands given before the page
    // opened keep their order.
    opened.then(({ session: page }) => page.notify(...command)).catch(() => {}) // Recorded above.
  }

  // Zooms by giving the page a smaller viewport at a larger scale. Level 1 has the factor 1.2, so
  // a window of 1200 by 600 is laid out as 1000 by 500. Level 0 removes the override, and the page
  // follows the window's size again.
  function applyZoom() {
    if (zoomLevel === 0) return toPage('Emulation.clearDeviceMetricsOverride')
    const factor = ZOOM_PER_LEVEL ** zoomLevel
    const { width, height } = size()
    toPage('Emulation.setDeviceMetricsOverride', {
      width: Math.round(width / factor),
      height: Math.round(height / factor),
      deviceScaleFactor: factor,
      mobile: false,
    })
  }

  // `Object.assign` returns `events` itself, so what is emitted on `events` reaches the listeners
  // that the app adds to `contents`.
  const contents = Object.assign(events, {
    id,
    mainFrame: {
      // A getter inside a nested object stays live. At the top level `Object.assign` would read it
      // once and copy the value.
      get url() {
        return address
      },
    } as WebContents['mainFrame'],
    session: ownSession,
    send: (channel, ...args) => post({ kind: 'event', channel, args }),
    async loadURL(wanted) {
      loading = true
      // Set before anything is awaited and without its hash, as `mayNavigate` compares addresses
      // without one.
      requestedUrl = withoutHash(wanted)
      const { session: page } = await opened
      // Permissions must be settled before the navigation, because the refusal script takes effect
      // in the next new document.
      const source = refusalScript(await resolvePermissions(wanted))
      await page.send('Page.addScriptToEvaluateOnNewDocument', { source })
      // Listens before navigating, so that a quick load can't finish unheard.
      const loaded = new Promise((resolve) => events.once('did-finish-load', resolve))
      const { errorText, loaderId } = await page.send('Page.navigate', { url: toWebUrl(wanted) })
      if (errorText) {
        loading = false
        // Chromium's text is reduced to two codes: -3 for an aborted load and -2 for any other
        // failure.
        const code = errorText.endsWith('ERR_ABORTED') ? ERR_ABORTED : ERR_FAILED
        events.emit('did-fail-load', {}, code, errorText, wanted, true)
        throw new Error(`${errorText} loading '${wanted}'`)
      }
      if (loaderId) await loaded // Without one only the hash changed.
    },
    getURL: () => address,
    isLoading: () => loading,
    isDestroyed: () => destroyed,
    reload: () => toPage('Page.reload'),
    setWindowOpenHandler(handler) {
      openHandler = handler
    },
    async executeJavaScript(expression) {
      const { session: page } = await opened
      // A promise is awaited in the page, and the result comes back as a copy, so it must be
      // serializable.
      const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
        expression,
        awaitPromise: true,
        returnByValue: true,
        userGesture: true,
      })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value
    },
    getZoomLevel: () => zoomLevel,
    setZoomLevel(level) {
      if (level === zoomLevel) return
      zoomLevel = level
      applyZoom()
    },
    getZoomFactor: () => ZOOM_PER_LEVEL ** zoomLevel,
    // The inverse of `getZoomFactor`: a factor of 1.2 gives level 1, and 1.44 gives about 2.
    setZoomFactor: (factor) => contents.setZoomLevel(Math.log(factor) / Math.log(ZOOM_PER_LEVEL)),
    // Nothing here zooms by key or pinch, so there is nothing to limit, and `before-input-event` never comes.
    setVisualZoomLevelLimits: async () => {},
    setZoomMode() {},
    ...recordOnly('webContents', [
      'openDevTools',
      'setBackgroundThrottling',
      'setAudioMuted',
      'setWebRTCIPHandlingPolicy',
    ]),
  } satisfies Partial<WebContents>) as unknown as WebContents

  return {
    contents,
    opened,
    applyZoom,
    applyTheme: () => toPage('Emulation.setEmulatedMedia', { features: mediaFeatures() }),
    /** Null for a frame that isn't in this window. */
    async mayNavigate(frameId: string, url: string): Promise<boolean | null> {
      const target = await opened
      const isMainFrame = frameId === target.id
      // If the frame tree can't be read, the frame counts as not being in this window.
      if (!isMainFrame && !(await hasFrame(target.session, frameId).catch(() => false))) return null
      // Electron emits no `will-navigate` for a load that main started. The address is cleared
      // after one match, so a later navigation by the page to the same place is asked about.
      if (isMainFrame && requestedUrl === withoutHash(url)) {
        requestedUrl = null
        return true
      }
      // Both events carry the same object, so preventing either one refuses the navigation.
      const event = preventable({ url, isMainFrame, isSameDocument: false, frame: null })
      events.emit('will-frame-navigate', event)
      if (isMainFrame) events.emit('will-navigate', event, url)
      return !event.defaultPrevented
    },
    /** Runs the page's `beforeunload` listeners, as the closing of its window does. */
    async mayUnload(): Promise<boolean> {
      const asked = contents.executeJavaScript(`dispatchEvent(new Event('beforeunload', { cancelable: true }))`)
      // `dispatchEvent` returns false if a listener prevented the event. A page that fails or
      // takes longer than a second counts as free to go. If the page objects, main can still
      // override it.
      const isFree = await Promise.race([asked.catch(() => true), sleep(BEFORE_UNLOAD_LIMIT_MS, true)])
      return isFree || overridesHold()
    },
    // The state changes first, so listeners of `destroyed` see a destroyed page. They are removed
    // last, or they would miss that event.
    end() {
      destroyed = true
      markDestroyed(contents)
      events.emit('destroyed')
      events.removeAllListeners() // Chromium may still report on the page until it has really closed.
    },
  }
}

const withoutHash = (url: string) => url.split('#', 1)[0] ?? ''

/**
 * Searches the whole tree, so a frame nested at any depth is found.
 */
async function hasFrame(page: Session, frameId: string): Promise<boolean> {
  type Tree = { readonly frame: { readonly id: string }; readonly childFrames?: readonly Tree[] }
  const holds = ({ frame, childFrames = [] }: Tree): boolean => frame.id === frameId || childFrames.some(holds)
  return holds((await page.send('Page.getFrameTree')).frameTree)
}
