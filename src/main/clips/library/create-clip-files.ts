import { statSync } from 'node:fs'
import { type FileHandle, open, rename, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { whenFree } from '../../backend/replace-file'
import { type Flattened, flattenMp4 } from '../mp4/flatten-mp4'
import { parseClipFileName } from './clip-record'

const SIZES_PER_TURN = 200

export type ClipFiles = ReturnType<typeof createClipFiles>

type WritableFile = {
  readonly write: (bytes: Uint8Array, from: number, length: number, at: number) => Promise<{ bytesWritten: number }>
}

/** The media files in the clips folder, by their bare names. */
export function createClipFiles(dir: string) {
  function pathOf(file: string): string {
    const path = clipPath(dir, file)
    if (!path) throw new Error('Not a clip file name')
    return path
  }

  return {
    dir,

    /** The caller waits for each write before it starts the next. */
    async create(file: string) {
      const handle = await open(pathOf(file), 'w')
      return Object.assign(createAppender(handle), { close: () => handle.close() })
    },

    async remove(file: string) {
      const path = clipPath(dir, file)
      if (path) await whenFree(() => rm(path, { force: true }))
    },

    /** Null when there is no such clip file. */
    async size(file: string): Promise<number | null> {
      const path = clipPath(dir, file)
      return path === null ? null : ((await stat(path).catch(nullIfMissing))?.size ?? null)
    },

    /** Makes a fragmented MP4 plain, in place. Null when there was nothing to do. A failure leaves the clip as it was. */
    async flatten(file: string): Promise<Flattened | null> {
      const path = pathOf(file)
      const sidePath = sidePathOf(path)
      try {
        const flattened = await writeFlat(path, sidePath)
        if (flattened) await whenFree(() => rename(sidePath, path))
        return flattened
      } finally {
        await removeSideFile(path)
      }
    },
  }
}

/** Null for a name that isn't a clip file's, so that an edited index can't lead out of the folder. */
export function clipPath(dir: string, file: string): string | null {
  return parseClipFileName(file) ? join(dir, file) : null
}

/** Where `flatten` writes the plain form of a clip. */
const sidePathOf = (path: string) => `${path}.flat`

export const removeSideFile = (path: string) => whenFree(() => rm(sidePathOf(path), { force: true }))

/** 0 without a path, and for a file that is missing or can't be examined. */
export function readableSize(path: string | null): number {
  try {
    return path === null ? 0 : statSync(path).size
  } catch {
    return 0
  }
}

/** An asynchronous `stat` costs four times as much. These come in batches, so that main is never held up for long. */
export async function readableSizes(paths: readonly (string | null)[]): Promise<number[]> {
  const sizes: number[] = []
  for (const path of paths) {
    sizes.push(readableSize(path))
    if (sizes.length % SIZES_PER_TURN === 0) await nextTurn()
  }
  return sizes
}

/** May answer fewer bytes than asked for, and none at the end of the file. */
export async function readAt(handle: FileHandle, position: number, length: number) {
  const { buffer, bytesRead } = await handle.read(Buffer.allocUnsafeSlow(length), 0, length, position)
  return buffer.subarray(0, bytesRead)
}

export function nullIfMissing(error: NodeJS.ErrnoException): null {
  if (error.code !== 'ENOENT') throw error
  return null
}

/** Writes blocks back to back. The system may take only part of a block at a time. */
export function createAppender(file: WritableFile) {
  let size = 0
  return {
    get size() {
      return size
    },
    async write(bytes: Uint8Array) {
      for (let written = 0; written < bytes.length; ) {
        const { bytesWritten } = await file.write(bytes, written, bytes.length - written, size)
        if (bytesWritten === 0) throw new Error('The clip’s file takes no more bytes')
        written += bytesWritten
        size += bytesWritten
      }
    },
  }
}

async function writeFlat(path: string, sidePath: string) {
  const source = await open(path, 'r')
  let side: FileHandle | undefined
  try {
    side = await open(sidePath, 'w')
    const { size } = await source.stat()
    const flattened = await flattenMp4({ size, read: (at, length) => readAt(source, at, length) }, createAppender(side))
    if (flattened) await side.sync()
    return flattened
  } finally {
    await Promise.all([source.close(), side?.close()])
  }
}
