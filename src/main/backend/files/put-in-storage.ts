import type { Fetch } from '../api/create-net-fetch'
import { limitedSignal } from '../api/limited-signal'
import { errorWithoutLinks } from '../error-message'
import type { IsStorageAddress } from '../links/is-recording-link'
import type { Log } from '../logger'

type Storage = {
  readonly isStorageAddress: IsStorageAddress
  readonly fetch: Fetch
  readonly log: Log
}

type Upload = {
  /** The signed address. */
  readonly url: string
  readonly mimeType: string
  readonly bytes: Uint8Array<ArrayBuffer>
  readonly timeoutMs: number
  /** The helper's `signal()`: an upload ends with its person's sign-in. */
  readonly signal: AbortSignal
  /** The log events for an address or a status that is refused, and for a request that got no answer. */
  readonly events: { readonly refused: string; readonly failed: string }
}

/** Whether the bytes were stored. They go only to our own storage, and never replace an object. */
export async function putInStorage({ isStorageAddress, fetch, log }: Storage, upload: Upload): Promise<boolean> {
  const { url, mimeType, bytes, timeoutMs, signal, events } = upload
  if (!isStorageAddress(url)) {
    log.warn(events.refused, { reason: 'not_storage' })
    return false
  }
  try {
    const reply = await fetch(url, {
      method: 'PUT',
      headers: { 'content-type': mimeType, 'x-upsert': 'false' },
      body: bytes,
      redirect: 'error',
      credentials: 'omit',
      signal: limitedSignal(signal, timeoutMs),
    })
    await reply.body?.cancel()
    if (!reply.ok) log.warn(events.refused, { reason: 'status', status: reply.status })
    return reply.ok
  } catch (error) {
    log.warn(events.failed, { error: errorWithoutLinks(error) })
    return false
  }
}
