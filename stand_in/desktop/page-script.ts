import type { RefusedInPage } from './api/session'
import { customSchemes } from './custom-schemes'
import { type Base64, fromWire, joinSlices, toSlices, toWire } from './wire'

/** The page's end of the bridge: first the binding that posts to the host, then replaced by the receiver of its messages. */
export const PAGE_BRIDGE = '__desktopHost'

export type FromPage =
  | { readonly kind: 'invoke'; readonly id: string; readonly channel: string; readonly args: unknown[] }
  | { readonly kind: 'send'; readonly channel: string; readonly args: unknown[] }
/** The page itself, and not a frame inside it, is about to open this address. */
export type Opening = { readonly kind: 'opening'; readonly url: string }
export type ToPage =
  | { readonly kind: 'answer'; readonly id: string; readonly value: unknown }
  | { readonly kind: 'failure'; readonly id: string; readonly message: string }
  | { readonly kind: 'event'; readonly channel: string; readonly args: unknown[] }

type PreloadProcess = { readonly argv: readonly string[]; readonly platform: string; readonly type: 'renderer' }
type Tools = {
  readonly toWire: typeof toWire
  readonly fromWire: typeof fromWire
  readonly toSlices: typeof toSlices
  readonly joinSlices: typeof joinSlices
  readonly bridge: string
  readonly schemes: readonly string[]
  readonly process: PreloadProcess
  readonly preload: (require: (name: string) => unknown, process: PreloadProcess) => void
}

/** Runs before everything else in each document: the preload script with its `electron`, and URL mapping. */
export function pageScript({ preload, argv }: { preload: string; argv: readonly string[] }): string {
  const process: PreloadProcess = { argv, platform: globalThis.process.platform, type: 'renderer' }
  // tsx wraps functions in `__name(…)`, which also shows in their stringified source.
  return `{
    const __name = (run) => run;
    (${blockBrowserShortcuts})();
    (${preparePage})({
      toWire: ${toWire},
      fromWire: ${fromWire},
      toSlices: ${toSlices},
      joinSlices: ${joinSlices},
      bridge: ${JSON.stringify(PAGE_BRIDGE)},
      schemes: ${JSON.stringify([...customSchemes])},
      process: ${JSON.stringify(process)},
      preload(require, process, module = { exports: {} }, exports = module.exports) {${preload}\n},
    });
  }`
}

/** Keys that Chromium would use for tabs, history, printing and the like. In Electron they do nothing. */
function blockBrowserShortcuts() {
  const block = (event: KeyboardEvent) => {
    const { key, ctrlKey, altKey } = event
    if (ctrlKey && !altKey && /^[defghjklnopstu]$/i.test(key)) event.preventDefault()
    if (/^(F[1367]|Browser\w+)$/.test(key) || (altKey && /^(ArrowLeft|ArrowRight|Home)$/.test(key)))
      event.preventDefault()
  }
  // Added again for each key, so that it runs after the app's listeners and they never see a prevented event.
  const moveToEnd = () => {
    removeEventListener('keydown', block)
    addEventListener('keydown', block)
  }
  addEventListener('keydown', moveToEnd, { capture: true })
}

/** Chromium's fake camera and screen would work even where the app denies the permission. */
export function refusalScript(refused: readonly RefusedInPage[]): string {
  return `{ const __name = (run) => run; (${refuseInPage})(${JSON.stringify(refused)}) }`
}

function refuseInPage(refused: readonly RefusedInPage[]) {
  const refuse = async () => {
    throw new DOMException('Permission denied', 'NotAllowedError')
  }
  if (refused.includes('fullscreen')) Element.prototype.requestFullscreen = refuse
  if (!navigator.mediaDevices) return
  const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getUserMedia = (wanted) =>
    (wanted?.audio && refused.includes('audio')) || (wanted?.video && refused.includes('video'))
      ? refuse()
      : getUserMedia(wanted)
  if (refused.includes('display-capture')) navigator.mediaDevices.getDisplayMedia = refuse
}

/** Only its source reaches the page, so it must not refer to anything outside itself. */
function preparePage({ toWire, fromWire, toSlices, joinSlices, bridge, schemes, process, preload }: Tools) {
  const page = globalThis as unknown as Record<string, (message: string) => void>
  const postToHost = page[bridge]
  delete page[bridge]
  if (!postToHost || window !== window.top) return // A frame inside a page has no bridge.

  const base64: Base64 = {
    encode: (bytes) => (bytes as unknown as { toBase64(): string }).toBase64(),
    decode: (text) => (Uint8Array as unknown as { fromBase64(text: string): Uint8Array<ArrayBuffer> }).fromBase64(text),
  }
  const post = (message: FromPage | Opening) => {
    for (const slice of toSlices(toWire(message, base64))) postToHost(slice)
  }

  // Chromium reports a new window without saying which frame asked, even when a sandbox has blocked it.
  const announce = (address: string | URL) =>
    post({ kind: 'opening', url: URL.parse(address, location.href)?.href ?? '' })
  const openWindow = window.open.bind(window)
  window.open = (address = 'about:blank', ...rest) => {
    announce(address)
    return openWindow(address, ...rest)
  }
  const announceLink = ({ target }: Event) => {
    const link = target instanceof Element ? target.closest('a') : null
    if (link) announce(link.href)
  }
  addEventListener('click', announceLink, true)
  addEventListener('auxclick', announceLink, true)
  // A click on a link that isn't in the page never reaches the window.
  HTMLAnchorElement.prototype.click = function (this: HTMLAnchorElement) {
    announce(this.href)
    HTMLElement.prototype.click.call(this)
  }

  const waiting = new Map<string, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const listeners = new Map<string, Set<(event: object, ...args: unknown[]) => void>>()
  let lastCallId = 0

  const receive = (text: string) => {
    const message = fromWire(text, base64) as ToPage
    if (message.kind === 'event') {
      for (const listener of [...(listeners.get(message.channel) ?? [])]) listener({}, ...message.args)
      return
    }
    const call = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.kind === 'answer') call?.resolve(message.value)
    else call?.reject(new Error(message.message))
  }
  Object.defineProperty(page, bridge, { value: joinSlices(receive) })

  const ipcRenderer = {
    invoke(channel: string, ...args: unknown[]) {
      lastCallId += 1
      const id = `${performance.timeOrigin}/${lastCallId}` // A reply from before a reload must not match a new call.
      return new Promise((resolve, reject) => {
        post({ kind: 'invoke', id, channel, args })
        waiting.set(id, { resolve, reject })
      })
    },
    send: (channel: string, ...args: unknown[]) => post({ kind: 'send', channel, args }),
    on(channel: string, listener: (event: object, ...args: unknown[]) => void) {
      listeners.set(channel, (listeners.get(channel) ?? new Set()).add(listener))
    },
    off: (channel: string, listener: () => void) => void listeners.get(channel)?.delete(listener),
    removeListener: (channel: string, listener: () => void) => void listeners.get(channel)?.delete(listener),
  }
  const contextBridge = {
    exposeInMainWorld(name: string, api: object) {
      for (const area of Object.values(api)) Object.freeze(area) // As Electron does: a page can't change its bridge.
      Object.defineProperty(page, name, { value: Object.freeze(api), enumerable: true })
    },
  }

  // Maps the custom-scheme URLs that scripts set or fetch, as in `custom-schemes.ts`.
  const customUrl = new RegExp(`^(${schemes.join('|') || '(?!)'})://([^/?#]+)`, 'i')
  const toWeb = <Value>(address: Value) =>
    typeof address === 'string' ? address.replace(customUrl, 'https://$2.$1.invalid') : address
  for (const { prototype } of [HTMLImageElement, HTMLMediaElement, HTMLSourceElement, HTMLIFrameElement]) {
    const src = Object.getOwnPropertyDescriptor(prototype, 'src')
    Object.defineProperty(prototype, 'src', {
      ...src,
      set(address: unknown) {
        src?.set?.call(this, toWeb(address))
      },
    })
  }
  const setAttribute = Element.prototype.setAttribute
  Element.prototype.setAttribute = function (name, value) {
    setAttribute.call(this, name, name === 'src' ? toWeb(value) : value)
  }
  const plainFetch = globalThis.fetch
  globalThis.fetch = (input, options) => plainFetch(toWeb(input), options)

  preload((name) => (name === 'electron' ? { contextBridge, ipcRenderer } : undefined), process)
}
