import type { Fetch } from '../api/create-net-fetch'
import { fetchFailureReason } from '../api/fetch-failure'
import { readAtMost } from '../api/read-at-most'

const FILE_TIMEOUT_MS = 15_000
/** No SVG: it can contain script. */
const IMAGE_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/avif']
/** More than a plan of A0 at 300 dpi has. They take 600 MB once they are decoded. */
const MAX_PIXELS = 150_000_000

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
    if (!bytes || pixelCount(bytes) > MAX_PIXELS) return { kind: 'too-large' }
    return { kind: 'ok', contentType: reply.headers.get('content-type'), bytes }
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

/** As a PNG, GIF or WebP says at its start: of one colour, a few kilobytes can hold gigabytes. 0 for all other types. */
function pixelCount(bytes: Uint8Array): number {
  const head = Buffer.alloc(30)
  head.set(bytes.subarray(0, head.length))
  const textAt = (start: number) => head.toString('latin1', start, start + 4)
  if (textAt(0) === '\x89PNG') return head.readUInt32BE(16) * head.readUInt32BE(20)
  if (textAt(0) === 'GIF8') return head.readUInt16LE(6) * head.readUInt16LE(8)
  if (textAt(8) !== 'WEBP') return 0
  const lossless = head.readUInt32LE(21)
  switch (textAt(12)) {
    case 'VP8 ':
      return (head.readUInt16LE(26) & 0x3fff) * (head.readUInt16LE(28) & 0x3fff)
    case 'VP8L':
      return ((lossless & 0x3fff) + 1) * (((lossless >> 14) & 0x3fff) + 1)
    default:
      return (head.readUIntLE(24, 3) + 1) * (head.readUIntLE(27, 3) + 1)
  }
}
