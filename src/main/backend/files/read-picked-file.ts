import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'

export type PickedFile =
  | { readonly status: 'picked'; readonly name: string; readonly bytes: Uint8Array<ArrayBuffer> }
  | { readonly status: 'cancelled' | 'empty' | 'too-large' | 'unreadable' }

/** `event` is what a failed read is logged as. */
export type PickLimits = { readonly maxBytes: number; readonly event: string }

/** Reads the file that a person chose. It never throws, and the path goes neither to the answer nor to the log. */
export async function readPickedFile(path: string, { maxBytes, event }: PickLimits, log: Log): Promise<PickedFile> {
  try {
    const stats = await stat(path)
    if (!stats.isFile() || stats.size === 0) return { status: 'empty' }
    if (stats.size > maxBytes) return { status: 'too-large' }
    const bytes = await readFile(path)
    if (bytes.byteLength > maxBytes) return { status: 'too-large' } // It has grown since.
    return { status: 'picked', name: basename(path), bytes }
  } catch (error) {
    log.warn(event, { error: errorMessage(error).replaceAll(path, '<file>') })
    return { status: 'unreadable' }
  }
}
