/*
 * Plays Electron's `protocol` module over Chromium's Fetch domain. The app registers handlers by
 * scheme, and `answerRequests` then settles each request that Chromium pauses. `decide` translates
 * the address to the app's own form, lets `mayNavigate` rule on documents, and picks one outcome:
 * fulfil, continue or fail. `handlers` is read anew for each request, so a handler added or
 * removed later counts from the next one.
 */
import type { Protocol } from 'electron'
import type { Session } from './devtools'
import { ownSchemes, toOwnAddress, toWebPolicy } from './own-addresses'
import { record } from './system'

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

const handlers = new Map<string, Parameters<Protocol['handle']>[1]>()

export const protocol = {
  registerSchemesAsPrivileged(schemes) {
    for (const { scheme } of schemes) ownSchemes.add(scheme)
  },
  handle(scheme, answer) {
    ownSchemes.add(scheme)
    handlers.set(scheme, answer)
  },
  unhandle: (scheme) => void handlers.delete(scheme),
  isProtocolHandled: (scheme) => handlers.has(scheme),
} satisfies Pick<Protocol, 'registerSchemesAsPrivileged' | 'handle' | 'unhandle' | 'isProtocolHandled'>

/** Every request of every page passes here: ours are answered, this computer's go through, all others are refused. */
export async function answerRequests(browser: Session, mayNavigate: MayNavigate) {
  // Listening starts before `Fetch.enable`, since a paused request hangs until somebody settles
  // it.
  browser.on('Fetch.requestPaused', (paused) => void decide(paused))
  await browser.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })

  async function decide(paused: PausedRequest) {
    const { requestId, frameId, resourceType, request } = paused
    const address = toOwnAddress(request.url)
    const refuse = (errorReason: 'Aborted' | 'AccessDenied' | 'Failed') =>
      browser.tell('Fetch.failRequest', { requestId, errorReason })

    if (resourceType === 'Document' && !(await mayNavigate(frameId, address))) return refuse('Aborted')
    const { protocol: scheme, hostname, pathname } = new URL(address)
    if (pathname === '/favicon.ico') return refuse('Aborted') // Only browsers ask for it.
    // A parsed URL keeps the colon in its scheme, so `app:` is looked up as `app`.
    const handler = handlers.get(scheme.slice(0, -1))
    if (handler) {
      try {
        // The handler and the reading of its body are awaited inside the `try`, so an error in
        // either fails the request instead of leaving it paused.
        browser.tell('Fetch.fulfillRequest', { requestId, ...(await ownAnswer(handler, address, request)) })
      } catch (error) {
        record('request.failed', address, String(error))
        refuse('Failed')
      }
      return
    }
    const stays = !/^(https?|wss?):$/.test(scheme) || LOOPBACK.has(hostname)
    if (stays) return browser.tell('Fetch.continueRequest', { requestId })
    record('request.refused', address)
    refuse('AccessDenied')
  }
}

async function ownAnswer(
  handler: Parameters<Protocol['handle']>[1],
  address: string,
  { method, headers: sent, postDataEntries = [] }: PausedRequest['request'],
) {
  const headers = new Headers(sent)
  // Answers travel as one text, so a film that is asked for to its end comes in slices. Chromium asks for the next.
  const [, start] = /^bytes=(\d+)-$/.exec(headers.get('range') ?? '') ?? []
  // Both ends of a range are included, hence the minus one: `bytes=1000-` becomes
  // `bytes=1000-1049575`, exactly 1 MiB. A range that names its end is left as it is.
  if (start) headers.set('range', `bytes=${start}-${Number(start) + SLICE_BYTES - 1}`)
  const body = Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')))
  // A GET request may not carry a body, not even an empty one, so no bytes become `undefined`.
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
