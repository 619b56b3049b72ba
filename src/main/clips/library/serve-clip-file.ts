import { type FileHandle, open } from 'node:fs/promises'
import { whenFree } from '../../backend/replace-file'
import { SHORTER_THAN_IT_WAS } from '../mp4/read-boxes'
import { MEDIA_TYPES } from './clip-record'
import { readAt } from './create-clip-files'

const PIECE_BYTES = 256 * 1024

/** Both ends are included. */
type Range = { readonly start: number; readonly end: number }

/** Always answers with a range, also when none was asked for: that tells the player that it can seek. */
export async function serveClipFile(path: string, rangeHeader: string | null): Promise<Response> {
  const file = await whenFree(() => open(path, 'r')).catch(() => null)
  if (!file) return new Response(null, { status: 404 })
  const { size } = await file.stat().catch(async (error) => {
    await file.close()
    throw error
  })
  const range = rangeOf(rangeHeader, size)
  if (!range) {
    await file.close()
    return new Response(null, { status: 416, headers: { 'content-range': `bytes */${size}` } })
  }
  return new Response(fileRange(file, range), {
    status: 206,
    headers: {
      'content-type': MEDIA_TYPES[path.endsWith('.webm') ? 'webm' : 'mp4'],
      'accept-ranges': 'bytes',
      'content-length': String(range.end - range.start + 1),
      'content-range': `bytes ${range.start}-${range.end}/${size}`,
    },
  })
}

/** Takes the three forms of a single range: `first-last`, `first-` and `-count`. */
function rangeOf(header: string | null, size: number): Range | null {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header?.trim() || 'bytes=0-') ?? []
  if (!first && !last) return null
  const start = first ? Number(first) : Math.max(size - Number(last), 0)
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start <= end ? { start, end } : null
}

/** Closes the file when the range has been sent, the stream fails, or the reader cancels it. */
function fileRange(file: FileHandle, { start, end }: Range): ReadableStream<Uint8Array> {
  let position = start
  return new ReadableStream({
    async pull(controller) {
      try {
        const piece = await readAt(file, position, Math.min(PIECE_BYTES, end + 1 - position))
        if (piece.length === 0) throw new Error(SHORTER_THAN_IT_WAS)
        position += piece.length
        controller.enqueue(piece)
        if (position <= end) return
        await file.close()
        controller.close()
      } catch (error) {
        await file.close() // A handle that is closed already ignores this.
        throw error
      }
    },
    cancel: () => file.close(),
  })
}
