// The client's side of the tus 1.0 resumable upload protocol: POST creates an upload, HEAD asks how much of it has
// arrived, PATCH sends a piece. It keeps no state and never throws; the upload job decides what each answer means.
import type { Fetch } from '../../backend/api/create-net-fetch'
import { errorWithoutLinks } from '../../backend/error-message'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import type { ClipUploadGrant } from './create-clip-remote-routes'

export const SIGNED_RESUMABLE_PATH = '/storage/v1/upload/resumable/sign'

const UPLOAD_PATH_PREFIX = `${SIGNED_RESUMABLE_PATH}/`
const TUS_VERSION = '1.0.0'
const ASK_TIMEOUT_MS = 30_000
/** Enough for a piece of 6 MB at 200 kbit/s. */
const PIECE_TIMEOUT_MS = 300_000

export type ClipTus = ReturnType<typeof createClipTus>

type Failure =
  /** "expired": the signature is no longer accepted. "gone": the upload no longer exists. */
  | { readonly kind: 'offline' | 'cancelled' | 'expired' | 'gone' }
  /** The status is 0 when nothing was sent. */
  | { readonly kind: 'refused'; readonly status: number }

type Step = 'create' | 'offset' | 'send'
type TusRequest = {
  readonly method: 'POST' | 'HEAD' | 'PATCH'
  readonly token: string
  readonly headers?: Readonly<Record<string, string>>
  readonly body?: Uint8Array
}
type Deps = {
  readonly isStorageAddress: IsStorageAddress
  readonly fetch: Fetch
  readonly log: Log
}

export function createClipTus({ isStorageAddress, fetch, log }: Deps) {
  /** The signature and the clip go to the storage alone, whatever a reply or the index says. */
  function isUploadAddress(address: string, isRightPath: (path: string) => boolean): boolean {
    if (!isStorageAddress(address) || /[?#]/.test(address)) return false
    if (address.split('/').includes('..')) return false // Parsing would resolve it out of sight.
    return isRightPath(new URL(address).pathname)
  }

  async function request(address: string, { method, token, headers, body }: TusRequest, stop: AbortSignal) {
    // Not `AbortSignal.any`: on Node 20 it lets a timeout signal be garbage-collected before it fires.
    const ended = new AbortController()
    const abort = () => ended.abort()
    const timer = setTimeout(abort, body ? PIECE_TIMEOUT_MS : ASK_TIMEOUT_MS)
    stop.addEventListener('abort', abort)
    try {
      stop.throwIfAborted()
      const reply = await fetch(address, {
        method,
        headers: { 'tus-resumable': TUS_VERSION, 'x-signature': token, ...headers },
        body: body as Uint8Array<ArrayBuffer> | undefined, // Read from a file, so never shared memory.
        redirect: 'error',
        credentials: 'omit',
        signal: ended.signal,
      })
      await reply.body?.cancel()
      return reply
    } catch (error) {
      if (stop.aborted) return { kind: 'cancelled' } as const
      log.warn('clips.upload_unreachable', { error: errorWithoutLinks(error, '<address>') })
      return { kind: 'offline' } as const
    } finally {
      clearTimeout(timer)
      stop.removeEventListener('abort', abort)
    }
  }

  function failureOf(step: Step, status: number): Failure {
    if (status === 401 || status === 403) return { kind: 'expired' }
    if (status === 404 || status === 410) return { kind: 'gone' }
    if (status === 429 || status >= 500) return { kind: 'offline' }
    log.warn('clips.upload_refused', { step, status })
    return status === 400 ? { kind: 'expired' } : { kind: 'refused', status }
  }

  function refuse(step: Step, reason: string, status: number): Failure {
    log.warn('clips.upload_refused', { step, reason })
    return { kind: 'refused', status }
  }

  return {
    async create(target: Omit<ClipUploadGrant, 'chunkSize'>, size: number, stop: AbortSignal) {
      const { endpoint, token, bucket, objectName, contentType } = target
      if (!isUploadAddress(endpoint, isEndpointPath)) return refuse('create', 'not_storage', 0)
      const metadata = encodeMetadata({ bucketName: bucket, objectName, contentType, cacheControl: '3600' })
      const headers = { 'upload-length': String(size), 'upload-metadata': metadata }
      const reply = await request(endpoint, { method: 'POST', token, headers }, stop)
      if ('kind' in reply) return reply
      if (reply.status !== 201) return failureOf('create', reply.status)

      const location = reply.headers.get('location') ?? ''
      const uploadUrl = URL.canParse(location, endpoint) ? new URL(location, endpoint).href : ''
      if (!isUploadAddress(uploadUrl, isUploadPath)) return refuse('create', 'upload_address_not_storage', 201)
      return { kind: 'created', uploadUrl } as const
    },

    async offset(uploadUrl: string, token: string, stop: AbortSignal) {
      if (!isUploadAddress(uploadUrl, isUploadPath)) return { kind: 'gone' } as const
      const reply = await request(uploadUrl, { method: 'HEAD', token }, stop)
      if ('kind' in reply) return reply
      if (!reply.ok) return failureOf('offset', reply.status)
      const offset = offsetHeader(reply)
      return offset === null ? refuse('offset', 'no_offset', reply.status) : ({ kind: 'offset', offset } as const)
    },

    /** The storage may take only a part of the piece. "conflict": it is at another offset. */
    async send(uploadUrl: string, token: string, from: number, piece: Uint8Array, stop: AbortSignal) {
      if (!isUploadAddress(uploadUrl, isUploadPath)) return { kind: 'gone' } as const
      const headers = { 'upload-offset': String(from), 'content-type': 'application/offset+octet-stream' }
      const reply = await request(uploadUrl, { method: 'PATCH', token, headers, body: piece }, stop)
      if ('kind' in reply) return reply
      if (reply.status === 409) return { kind: 'conflict' } as const
      if (reply.status !== 204 && reply.status !== 200) return failureOf('send', reply.status)

      const offset = offsetHeader(reply)
      if (offset !== null && offset >= from && offset <= from + piece.length) return { kind: 'sent', offset } as const
      log.warn('clips.upload_refused', { step: 'send', reason: 'bad_offset' })
      return { kind: 'conflict' } as const
    },
  }
}

const isEndpointPath = (path: string) => path === SIGNED_RESUMABLE_PATH
const isUploadPath = (path: string) => path.startsWith(UPLOAD_PATH_PREFIX) && path !== UPLOAD_PATH_PREFIX

function encodeMetadata(pairs: Readonly<Record<string, string>>): string {
  return Object.entries(pairs)
    .map(([key, value]) => `${key} ${Buffer.from(value).toString('base64')}`)
    .join(',')
}

function offsetHeader({ headers }: Response): number | null {
  const text = headers.get('upload-offset') ?? ''
  return /^\d{1,15}$/.test(text) ? Number(text) : null
}
