import { createPictureReads, type Picture } from '../../../bridge/create-picture-reads'
import type { Log } from '../logger'
import { imageType, type PictureRead } from './read-public-picture'

/** More than a large team: with fewer, a list of everybody would read everybody again each time. */
const CACHE_SIZE = 500
/** Such a team in photos of 200 KB, for the same reason. */
const CACHE_CHARS = 140_000_000

type Deps = {
  readonly read: (key: string) => Promise<PictureRead>
  /** What the log may say of a key. A person's address stays out of it. */
  readonly describe: (key: string) => Readonly<Record<string, string>>
  readonly log: Log
  readonly size?: number
}

/** Reads each face once, and also caches permanent failures. */
export function createPictureCache({ read, describe, log, size = CACHE_SIZE }: Deps) {
  const reads = createPictureReads(size, CACHE_CHARS)

  async function readPicture(key: string): Promise<Picture | undefined> {
    const answer = await read(key)
    // The events have these names whichever service owns the cache.
    switch (answer.kind) {
      case 'unreachable':
        return undefined
      case 'refused':
        log.warn('inbox.avatar_refused', { ...describe(key), status: answer.status })
        return isPassingStatus(answer.status) ? undefined : null
      case 'too-large':
        log.warn('inbox.avatar_too_large', describe(key))
        return null
      case 'ok': {
        const type = imageType(answer.contentType)
        if (type) return dataAddress(type, answer.bytes)
        log.warn('inbox.avatar_not_an_image', describe(key))
        return null
      }
    }
  }

  return { get: (key: string) => reads.get(key, () => readPicture(key)), clear: reads.clear }
}

export function isPassingStatus(status: number): boolean {
  return status >= 500 || status === 429
}

export function dataAddress(type: string, bytes: Uint8Array): string {
  return `data:${type};base64,${Buffer.from(bytes).toString('base64')}`
}
