/*
 * Answers the pages' network requests through Electron's `protocol` handlers, using Chromium's
 * Fetch domain. The app registers handlers by scheme, and each session keeps its own map of them.
 * When a request pauses, its frame leads to a session's map and its scheme to a handler there,
 * whose answer goes back to Chromium as one message. Without a handler the request continues or is
 * refused, depending on its address. A paused request waits until it gets one of these answers.
 */
import type { Protocol } from 'electron'
import { customSchemes, toAppUrl, toWebPolicy } from '../custom-schemes'
import type { Session } from '../devtools'
import { record } from '../system'

const LOOPBACK = new Set(['127.0.0.1', 'localhost'])
const SLICE_BYTES = 1024 * 1024

type PausedRequest = {
  readonly requestId: string
  readonly frameId: string
  readonly resourceType: string
  readonly request: {
    readonly url: string
    readonly method: string
    readonly headers: Readonly<Record<string, string>>
    readonly postDataEntries?: readonly { readonly bytes?: string }[]
  }
}
type MayNavigate = (frameId: string, address: string) => Promise<boolean>

type Handler = Parameters<Protocol['handle']>[1]

/** The sessions' protocols by the main frames that use them. Frames inside a page use the default session's. */
export const frameProtocols = new Map<string, ReturnType<typeof createProtocol>>()
/**
 * Also serves the frames that have no entry in `frameProtocols`.
 */
export const protocol = createProtocol()

/** Each session has its own handlers. */
export function createProtocol() {
  const handlers = new Map<string, Handler>()
  const electronSide = {
    registerSchemesAsPrivileged(schemes) {
      for (const { scheme } of schemes) customSchemes.add(scheme)
    },
    handle(scheme, answer) {
      customSchemes.add(scheme)
      handlers.set(scheme, answer)
    },
    // The scheme stays in `customSchemes`, which all sessions share, as another session may still
    // handle it.
    unhandle: (scheme) => void handlers.delete(scheme),
    isProtocolHandled: (scheme) => handlers.has(scheme),
  } satisfies Pick<Protocol, 'registerSchemesAsPrivileged' | 'handle' | 'unhandle' | 'isProtocolHandled'>
  return { ...electronSide, handlers }
}

/** Sees every request of every page: custom schemes go to their handler, loopback passes, the rest is refused. */
export async function interceptRequests(browser: Session, mayNavigate: MayNavigate) {
  // Listens before interception is switched on, so no paused request is missed.
  browser.on('Fetch.requestPaused', (paused) => void decide(paused))
  await browser.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })

  async function decide(paused: PausedRequest) {
    const { requestId, frameId, resourceType, request } = paused
    const address = toAppUrl(request.url)
    const refuse = (errorReason: 'Aborted' | 'AccessDenied' | 'Failed') =>
      browser.notify('Fetch.failRequest', { requestId, errorReason })

    // Asked for documents alone, which include those of frames inside a page. Images, scripts and
    // the like skip this question.
    if (resourceType === 'Document' && !(await mayNavigate(frameId, address))) return refuse('Aborted')
    const { protocol: scheme, hostname, pathname } = new URL(address)
    if (pathname === '/favicon.ico') return refuse('Aborted') // Only browsers ask for it.
    // A parsed scheme ends in a colon, so `app:` is looked up as `app`.
    const handler = (frameProtocols.get(frameId) ?? protocol).handlers.get(scheme.slice(0, -1))
    if (handler) {
      // A handler that throws must still lead to an answer, or the page would wait for this
      // request without end.
      try {
        await browser.send('Fetch.fulfillRequest', { requestId, ...(await runHandler(handler, address, request)) })
      } catch (error) {
        record('request.failed', address, String(error))
        refuse('Failed')
      }
      return
    }
    // Schemes other than HTTP and WebSocket, such as `data:`, don't count as the network and pass.
    const isLocal = !/^(https?|wss?):$/.test(scheme) || LOOPBACK.has(hostname)
    if (isLocal) return browser.notify('Fetch.continueRequest', { requestId })
    record('request.refused', address)
    refuse('AccessDenied')
  }
}

async function runHandler(
  handler: Handler,
  address: string,
  { method, headers: sent, postDataEntries = [] }: PausedRequest['request'],
) {
  const headers = new Headers(sent)
  // A response travels as one message, so an open-ended range gets one slice. Chromium then requests the next.
  const [, start] = /^bytes=(\d+)-$/.exec(headers.get('range') ?? '') ?? []
  // With slices of 1048576 bytes, `bytes=0-` becomes `bytes=0-1048575`, and `bytes=1048576-` ends
  // at 2097151. A range that already has an end stays as it is.
  if (start) headers.set('range', `bytes=${start}-${Number(start) + SLICE_BYTES - 1}`)
  const body = Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')))
  // A GET or HEAD request throws if it has a body, even an empty one, so no bytes must become
  // undefined.
  const answer = await handler(new Request(address, { method, headers, body: body.length > 0 ? body : undefined }))
  return {
    responseCode: answer.status,
    responseHeaders: [
      { name: 'access-control-allow-origin', value: '*' },
      ...[...answer.headers].map(([name, value]) => ({
        name,
        value: name === 'content-security-policy' ? toWebPolicy(value) : value,
      })),
    ],
    body: Buffer.from(await answer.arrayBuffer()).toString('base64'),
  }
}
