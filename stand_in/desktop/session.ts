/*
 * Plays Electron's default session on top of a browser that is driven through DevTools. The app
 * installs its permission handlers on the session; `resolvePermissions` later asks them and turns
 * the answers into browser settings or a list for the page. `followDownloads` translates the
 * browser's download events into `will-download` and `done`, on items shaped like Electron's. The
 * handlers and the emitter are module state shared by all partitions, so handlers count only if
 * they are set before permissions are resolved.
 */
import { EventEmitter } from 'node:events'
import { copyFileSync } from 'node:fs'
import type { DownloadItem, Session as ElectronSession, WebContents } from 'electron'
import { toAppUrl, toWebUrl } from './custom-schemes'
import type { Session } from './devtools'
import { preventable } from './electron-objects'
import { protocol } from './protocol'

type RequestHandler = NonNullable<Parameters<ElectronSession['setPermissionRequestHandler']>[0]>
type CheckHandler = NonNullable<Parameters<ElectronSession['setPermissionCheckHandler']>[0]>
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

const events = new EventEmitter()
let requestHandler: RequestHandler | null = null
let checkHandler: CheckHandler | null = null

/**
 * `Object.assign` returns the emitter itself, so what `followDownloads` emits on `events` reaches
 * the listeners that the app adds to the session.
 */
const defaultSession = Object.assign(events, {
  setPermissionRequestHandler(handler) {
    requestHandler = handler
  },
  setPermissionCheckHandler(handler) {
    checkHandler = handler
  },
  setDisplayMediaRequestHandler() {},
  protocol: protocol as ElectronSession['protocol'],
} satisfies Partial<ElectronSession>) as unknown as ElectronSession

export const session = { defaultSession, fromPartition: () => defaultSession }

/** DevTools has no event for a permission request, so all permissions are decided before the page loads. */
export async function resolvePermissions(browser: Session, contents: WebContents, address: string) {
  const refused: RefusedInPage[] = []
  // The browser keeps permissions by web origin, while the app's handlers are asked with the app's
  // own address.
  const { origin } = new URL(toWebUrl(address))
  for (const asked of PERMISSIONS) {
    const { permission } = asked
    const media = permission === 'media' && { mediaType: asked.mediaType, mediaTypes: [asked.mediaType] }
    const details = { requestingUrl: address, isMainFrame: true, ...media }
    // The request handler is asked only if the check handler agrees, and a handler that isn't set
    // grants. A request handler that never calls back keeps this function, and so its caller,
    // waiting.
    const granted =
      (checkHandler?.(contents, permission, address, details as CheckDetails) ?? true) &&
      (await new Promise<boolean>((answer) =>
        requestHandler ? requestHandler(contents, permission, answer, details as RequestDetails) : answer(true),
      ))
    const setting = granted ? 'granted' : 'denied'
    // Denied notifications go to the browser as "denied"; a denied microphone has no Chromium name
    // here, so it is returned as "audio".
    if (asked.name) browser.notify('Browser.setPermission', { permission: { name: asked.name }, setting, origin })
    else if (!granted) refused.push(asked.permission === 'media' ? asked.mediaType : asked.permission)
  }
  return refused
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
    // Listeners run synchronously within `emit`, so a `preventDefault` is already visible on the
    // next line.
    events.emit('will-download', event, item)
    if (event.defaultPrevented) item.cancel()
  })
  browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const download = running.get(guid)
    if (!download || state === 'inProgress') return
    // Forgotten before `done` is emitted, so a later progress event for the same download is
    // ignored.
    running.delete(guid)
    // Copied before `done`, so that a listener finds the file in its place. Without a save path,
    // the file stays in the download folder only.
    if (state === 'completed' && filePath && download.savePath()) copyFileSync(filePath, download.savePath())
    download.item.emit('done', {}, state === 'completed' ? 'completed' : 'cancelled')
  })
  // Sent after both listeners are attached, so that no download event is missed. `allowAndName`
  // names each file by its guid, which keeps downloads with equal names apart.
  await browser.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  })
}
