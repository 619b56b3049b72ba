/*
 * Sends a file to a signed address with PUT, or reads one back up to a size limit. A failed
 * transfer doesn't throw: `upload` gives false and `download` a kind. Both refuse redirects, which
 * could lead to an address that nobody has checked.
 */
import type { Fetch } from '../../backend/api/create-net-fetch'
import { fetchFailureReason } from '../../backend/api/fetch-failure'
import { readAtMost } from '../../backend/api/read-at-most'
import type { Log } from '../../backend/logger'

/** The largest file, at about 70 KB a second. */
const UPLOAD_TIMEOUT_MS = 300_000
/**
 * The signal also covers reading the body, so a reply that stalls halfway ends too.
 */
const DOWNLOAD_TIMEOUT_MS = 60_000

export type ChatStorage = ReturnType<typeof createChatStorage>

type Download = { readonly kind: 'ok'; readonly bytes: Uint8Array } | { readonly kind: 'too-large' | 'failed' }

/** Transfers to and from signed addresses, which the caller has checked. An address is a secret and is never logged. */
export function createChatStorage({ fetch, log }: { readonly fetch: Fetch; readonly log: Log }) {
  /** Says whether the storage took the file. */
  async function upload(address: string, mimeType: string, bytes: Uint8Array<ArrayBuffer>, signal: AbortSignal) {
    try {
      const reply = await fetch(address, {
        method: 'PUT',
        headers: { 'content-type': mimeType },
        body: bytes,
        redirect: 'error',
        signal: AbortSignal.any([signal, AbortSignal.timeout(UPLOAD_TIMEOUT_MS)]),
      })
      // Nothing in the reply's body is used, and cancelling it frees the connection.
      await reply.body?.cancel()
      if (!reply.ok) log.warn('chat.upload_refused', { status: reply.status })
      return reply.ok
    } catch (error) {
      // A timeout aborts the combined signal but not the caller's `signal`, so it is logged, while
      // a cancel is not.
      if (!signal.aborted) log.warn('chat.upload_failed', { error: fetchFailureReason(error) })
      return false
    }
  }

  async function download(address: string, maxBytes: number): Promise<Download> {
    try {
      const reply = await fetch(address, { redirect: 'error', signal: AbortSignal.timeout(DOWNLOAD_TIMEOUT_MS) })
      if (!reply.ok) {
        await reply.body?.cancel()
        log.warn('chat.file_not_read', { status: reply.status })
        return { kind: 'failed' }
      }
      const bytes = await readAtMost(reply, maxBytes)
      // An empty file is "ok", since a Uint8Array of length 0 is still truthy.
      return bytes ? { kind: 'ok', bytes } : { kind: 'too-large' }
    } catch (error) {
      log.warn('chat.file_unreachable', { error: fetchFailureReason(error) })
      return { kind: 'failed' }
    }
  }

  return { upload, download }
}
