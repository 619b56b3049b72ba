/*
 * Fetches a document's original file and either saves it or hands it to the browser.
 * downloadOriginal streams the source route, and the kind of answer decides the path: a redirect
 * goes to open, a file to save, a refusal to refusalOf. One abort signal, taken before the
 * request, is checked again after each long wait, so a download that outlives its session ends as
 * signed out.
 */
import type { CortexRefusal } from '../../../bridge/cortex/cortex-refusal'
import type { Refused } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute } from '../../backend/api/refusals'
import { errorWithoutLinks } from '../../backend/error-message'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { documentRoute } from '../cortex-addresses'
import {
  CORTEX_DOWNLOAD_MAX_BYTES,
  discard,
  isRedirect,
  readStreamed,
  type Stream,
  type Streamed,
  streamDocument,
} from './stream-document'

/** Enough for the largest file on a slow line. */
const DOWNLOAD_TIMEOUT_MS = 15 * 60_000
const FALLBACK_NAME = 'document'
const NAME_MAX_LENGTH = 200
const SIGNED_OUT = { status: 'signed-out' } as const
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const

/** Asks the person where to put the file, and writes it there unless the signal is aborted by then. */
export type SaveFile = (
  name: string,
  bytes: Uint8Array,
  signal: AbortSignal,
) => Promise<'saved' | 'cancelled' | 'failed'>

type Download = { readonly status: 'saved' | 'opened' | 'cancelled' | 'not-saved' | 'too-large' } | CortexRefusal

type Deps = {
  readonly requests: Requests
  readonly stream: Stream | null
  readonly saveFile: SaveFile
  readonly openInBrowser: (url: string) => Promise<unknown>
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
}

/** Downloads the file that a document was made from. A video comes as a redirect, and is left to the browser. */
export function createCortexSource({ requests, stream, saveFile, openInBrowser, isStorageAddress, log }: Deps) {
  // The order matters: an unknown route is told apart before its status is looked at. Statuses
  // other than 404 and 403 are logged and become 'unavailable'.
  function refusalOf(refused: Refused): Download {
    const { status, code } = refused
    if (isUnknownRoute(refused)) return { status: 'needs-newer' }
    if (status === 404) return { status: 'not-found' }
    if (status === 403) return { status: 'refused', message: null }
    log.warn('cortex.download_refused', { status, code })
    return UNAVAILABLE
  }

  async function open(redirect: Streamed, signal: AbortSignal): Promise<Download> {
    // The redirect's body is not needed, so it is let go before any of the returns below.
    await discard(redirect)
    if (signal.aborted) return SIGNED_OUT
    const location = redirect.headers.get('location') ?? ''
    // Only an address that passes as storage reaches the browser. The log gets the reason but not
    // the address.
    if (!isStorageAddress(location)) {
      log.warn('cortex.download_refused', { reason: 'not_storage' })
      return UNAVAILABLE
    }
    await openInBrowser(location)
    log.info('cortex.download_opened')
    return { status: 'opened' }
  }

  async function save(file: Streamed, signal: AbortSignal): Promise<Download> {
    let bytes: Uint8Array | null
    try {
      // There are three outcomes: a throw means the transfer broke, null means the file is over
      // the limit, and otherwise the whole file is in memory.
      bytes = await readStreamed(file, CORTEX_DOWNLOAD_MAX_BYTES)
    } catch (error) {
      log.warn('cortex.download_failed', { error: errorWithoutLinks(error) })
      return UNAVAILABLE
    }
    if (signal.aborted) return SIGNED_OUT // Nothing is offered to the next person.
    if (!bytes) return { status: 'too-large' }
    // The signal goes along because the person may sign out while the save dialog is still open.
    const result = await saveFile(fileNameOf(file.headers.get('content-disposition')), bytes, signal)
    if (result === 'saved') log.info('cortex.download_saved', { bytes: bytes.byteLength })
    return { status: result === 'failed' ? 'not-saved' : result }
  }

  return {
    async downloadOriginal({ slug }: { readonly slug: string }): Promise<Download> {
      if (!stream) return { status: 'not-configured' }
      const route = { path: `${documentRoute(slug)}/source`, query: { download: '1' } }
      // Taken before the wait. A signal asked for afterwards might not stand for the session that
      // began the download.
      const signal = requests.signal()
      const answer = await streamDocument(stream, requests, route, DOWNLOAD_TIMEOUT_MS)
      // Checked before the answer's kind, so a sign-out wins over whatever the aborted request
      // came back as.
      if (signal.aborted) return SIGNED_OUT
      if (answer.kind === 'signed-out') return { status: 'signed-out' }
      if (answer.kind === 'refused') return refusalOf(answer)
      if (answer.kind !== 'ok') return UNAVAILABLE
      return isRedirect(answer) ? open(answer, signal) : save(answer, signal)
    },
  }
}

/** The name that a "content-disposition" header proposes, made safe for the save dialog. */
export function fileNameOf(disposition: string | null): string {
  const header = disposition ?? ''
  // Tries the quoted form first, then a bare value up to the next semicolon. Neither pattern
  // matches "filename*=", because the star stands before the equals sign.
  const plain = /filename\s*=\s*"([^"]*)"/i.exec(header) ?? /filename\s*=\s*([^;]*)/i.exec(header)
  const extended = /filename\*\s*=\s*UTF-8''([^;]*)/i.exec(header)
  // The extended name wins if it decodes. With filename="a.pdf"; filename*=UTF-8''b%20c.pdf the
  // result is "b c.pdf"; were the extended part broken, as in "%ZZ", it would be "a.pdf".
  const name = (extended?.[1] && decoded(extended[1].trim())) || plain?.[1]?.trim() || ''
  // The steps run in order: "docs/?.plan.pdf" loses its folder, then the question mark, then the
  // leading dot, and ends as "plan.pdf". Stripping dots before the forbidden characters would
  // leave ".plan.pdf".
  const safe = name
    .replace(/^.*[/\\]/s, '')
    // Two marks turn the direction of all that follows: "fdp.exe" would read as "exe.pdf".
    .replace(/[\p{Cc}\u202d\u202e<>:"|?*]/gu, '')
    .replace(/^[\s.]+/, '')
    .trim()
  // Spreading counts whole code points, so the cut can't split a surrogate pair. A name with
  // nothing left becomes "document".
  return [...safe].slice(0, NAME_MAX_LENGTH).join('') || FALLBACK_NAME
}

/**
 * decodeURIComponent throws on a malformed escape. Null lets the caller fall back to the plain
 * name.
 */
function decoded(text: string): string | null {
  try {
    return decodeURIComponent(text)
  } catch {
    return null
  }
}
