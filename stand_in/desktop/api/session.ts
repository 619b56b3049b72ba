import { EventEmitter } from 'node:events'
import { copyFileSync } from 'node:fs'
import type { DownloadItem, Session as ElectronSession, Streams, WebContents } from 'electron'
import { toAppUrl, toWebUrl } from '../custom-schemes'
import type { Session } from '../devtools'
import { preventable } from './electron-objects'
import { createProtocol, protocol } from './protocol'

type RequestHandler = NonNullable<Parameters<ElectronSession['setPermissionRequestHandler']>[0]>
type CheckHandler = NonNullable<Parameters<ElectronSession['setPermissionCheckHandler']>[0]>
type DisplayHandler = NonNullable<Parameters<ElectronSession['setDisplayMediaRequestHandler']>[0]>
type RequestDetails = Parameters<RequestHandler>[3]
type CheckDetails = Parameters<CheckHandler>[3]

/** Electron's names, and Chromium's for the same things. Those without a Chromium name are denied by a script in the page. */
const PERMISSIONS = [
  { permission: 'notifications', name: 'notifications' },
  { permission: 'geolocation', name: 'geolocation' },
  { permission: 'clipboard-read', name: 'clipboard-read' },
  { permission: 'clipboard-sanitized-write', name: 'clipboard-write' },
  { permission: 'media', name: null, mediaType: 'audio' },
  { permission: 'media', name: null, mediaType: 'video' },
  { permission: 'display-capture', name: null },
  { permission: 'fullscreen', name: null },
] as const
export type RefusedInPage = 'audio' | 'video' | 'display-capture' | 'fullscreen'

type HostSession = ReturnType<typeof createSession>

/** The newest page. Only a page can clear the browser's cache, which all share. */
let newestPage: Session | null = null
export function rememberPage(page: Session) {
  newestPage = page
}

const defaultSession = createSession(protocol)
const partitions = new Map<string, HostSession>()

function createSession(ownProtocol: typeof protocol) {
  const handlers: { request?: RequestHandler | null; check?: CheckHandler | null; display?: DisplayHandler | null } = {}
  const electronSide = Object.assign(new EventEmitter(), {
    clearCache: async () => void (await newestPage?.send('Network.clearBrowserCache').catch(() => {})), // It may have closed.
    setPermissionRequestHandler: (request) => void Object.assign(handlers, { request }),
    setPermissionCheckHandler: (check) => void Object.assign(handlers, { check }),
    setDisplayMediaRequestHandler: (display) => void Object.assign(handlers, { display }),
  } satisfies Partial<ElectronSession>)
  return Object.assign(electronSide, { handlers, protocol: ownProtocol }) as unknown as ElectronSession & {
    readonly handlers: typeof handlers
    readonly protocol: typeof protocol
  }
}

/** A partition has handlers of its own here, but shares Chromium's storage. */
function fromPartition(name: string | undefined): HostSession {
  if (!name) return defaultSession
  const partition = partitions.get(name) ?? createSession(createProtocol())
  partitions.set(name, partition)
  return partition
}

export const session = { defaultSession, fromPartition }

const sessionOf = (contents: WebContents) => contents.session as HostSession // Every page gets one of the above.

/** What the app grants a page's request for the screen. Without a handler Electron refuses it. */
export function askForDisplay(contents: WebContents, audioRequested: boolean) {
  const request = {
    frame: contents.mainFrame,
    securityOrigin: '',
    videoRequested: true,
    audioRequested,
    userGesture: false,
  }
  const { display } = sessionOf(contents).handlers
  return new Promise<Streams | null>((answer) => (display ? display(request, answer) : answer(null)))
}

/** DevTools has no event for a permission request, so all permissions are decided before the page loads. */
export async function resolvePermissions(browser: Session, contents: WebContents, address: string) {
  const { request: requestHandler, check: checkHandler } = sessionOf(contents).handlers
  const refused: RefusedInPage[] = []
  const { origin } = new URL(toWebUrl(address))
  for (const asked of PERMISSIONS) {
    const { permission } = asked
    if (asked.name && contents.session !== defaultSession) continue // Chromium sets it for the origin, so for every page.
    const media = permission === 'media' && { mediaType: asked.mediaType, mediaTypes: [asked.mediaType] }
    const details = { requestingUrl: address, isMainFrame: true, ...media }
    const granted =
      (checkHandler?.(contents, permission, address, details as CheckDetails) ?? true) &&
      (await new Promise<boolean>((answer) =>
        requestHandler ? requestHandler(contents, permission, answer, details as RequestDetails) : answer(true),
      ))
    const setting = granted ? 'granted' : 'denied'
    if (asked.name) browser.notify('Browser.setPermission', { permission: { name: asked.name }, setting, origin })
    else if (!granted) refused.push(asked.permission === 'media' ? asked.mediaType : asked.permission)
    else if (asked.permission === 'media') grantDevice(browser, asked.mediaType, origin)
  }
  return refused
}

/** Chromium lists devices only to an origin that may use them. Its other pages are still refused by their script. */
function grantDevice(browser: Session, mediaType: 'audio' | 'video', origin: string) {
  const name = mediaType === 'video' ? 'camera' : 'microphone'
  browser.notify('Browser.setPermission', { permission: { name }, setting: 'granted', origin })
}

/** Files that pages save go to the folder first, and from there to where the app wants them. */
export async function followDownloads(browser: Session, folder: string) {
  const running = new Map<string, { item: EventEmitter; savePath: () => string }>()
  browser.on('Browser.downloadWillBegin', ({ guid, suggestedFilename, url }) => {
    let savePath = ''
    const item = Object.assign(new EventEmitter(), {
      getFilename: () => suggestedFilename,
      getURL: () => toAppUrl(url),
      getSavePath: () => savePath,
      setSavePath(path) {
        savePath = path
      },
      cancel: () => browser.notify('Browser.cancelDownload', { guid }),
    } satisfies Partial<DownloadItem>)
    running.set(guid, { item, savePath: () => savePath })
    const event = preventable({})
    defaultSession.emit('will-download', event, item)
    if (event.defaultPrevented) item.cancel()
  })
  browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const download = running.get(guid)
    if (!download || state === 'inProgress') return
    running.delete(guid)
    if (state === 'completed' && filePath && download.savePath()) copyFileSync(filePath, download.savePath())
    download.item.emit('done', {}, state === 'completed' ? 'completed' : 'cancelled')
  })
  await browser.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  })
}
