import type { Fetch } from '../api/create-net-fetch'
import { fetchFailureReason } from '../api/fetch-failure'
import { readAtMost } from '../api/read-at-most'

const FILE_TIMEOUT_MS = 15_000
/** No SVG: it can contain script. */
const IMAGE_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/avif']

export type PictureRead =
  | { readonly kind: 'ok'; readonly contentType: string | null; readonly bytes: Uint8Array }
  | { readonly kind: 'refused'; readonly status: number }
  | { readonly kind: 'too-large' | 'unreachable' }

type Options = { readonly fetch: Fetch; readonly onUnreachable: (error: string) => void }

/** Reads a public picture: no token is sent, and no redirect is followed. */
export async function readPublicPicture(
  address: string | URL,
  maxBytes: number,
  { fetch, onUnreachable }: Options,
): Promise<PictureRead> {
  try {
    const reply = await fetch(address, {
      headers: { accept: IMAGE_TYPES.join(',') },
      credentials: 'omit',
      redirect: 'error',
      signal: AbortSignal.timeout(FILE_TIMEOUT_MS),
    })
    if (!reply.ok) {
      await reply.body?.cancel()
      return { kind: 'refused', status: reply.status }
    }
    const bytes = await readAtMost(reply, maxBytes)
    return bytes ? { kind: 'ok', contentType: reply.headers.get('content-type'), bytes } : { kind: 'too-large' }
  } catch (error) {
    onUnreachable(fetchFailureReason(error))
    return { kind: 'unreachable' }
  }
}

/** The media type without its parameters, or null when pages may not show it. */
export function imageType(contentType: string | null): string | null {
  const type = contentType?.split(';')[0]?.trim().toLowerCase() ?? ''
  return IMAGE_TYPES.includes(type) ? type : null
}
