import { createPictureReads, type Picture } from '../../../bridge/create-picture-reads'
import type { Fetch } from '../api/create-net-fetch'
import type { IsStorageAddress } from '../links/is-recording-link'
import type { Log } from '../logger'
import { dataAddress, isPassingStatus } from './create-picture-cache'
import { imageType, readPublicPicture } from './read-public-picture'

export const TASK_PICTURE_MAX_BYTES = 4 * 1_048_576
/** Two pages of a list. These pictures are far larger than faces. */
const CACHE_SIZE = 100
const SIGNED_OBJECT = /^\/storage\/v1\/object\/sign\/./
const WEB_ADDRESS = /https?:\/\/\S+/g

export type TaskPictures = ReturnType<typeof createTaskPictures>
type Deps = { readonly isStorageAddress: IsStorageAddress; readonly log: Log; readonly fetch: Fetch }

/** Reads the pictures of tasks, comments and documents from their signed addresses, which pages never see. */
export function createTaskPictures({ isStorageAddress, log, fetch }: Deps) {
  const reads = createPictureReads(CACHE_SIZE)

  // The events have these names whichever service owns the cache.
  function refuse(reason: string, more: object = {}) {
    log.warn('tasks.picture_refused', { reason, ...more })
    return null
  }

  async function readPicture(url: string): Promise<Picture | undefined> {
    const isSigned = isStorageAddress(url) && SIGNED_OBJECT.test(new URL(url).pathname)
    if (!isSigned) return refuse('not_storage')
    const answer = await readPublicPicture(url, TASK_PICTURE_MAX_BYTES, {
      fetch,
      // A signed address is a credential.
      onUnreachable: (error) => log.warn('tasks.picture_unreachable', { error: error.replace(WEB_ADDRESS, '<link>') }),
    })
    switch (answer.kind) {
      case 'unreachable':
        return undefined
      case 'refused':
        refuse('status', { status: answer.status })
        return isPassingStatus(answer.status) ? undefined : null
      case 'too-large':
        return refuse('too_large')
      case 'ok': {
        const type = imageType(answer.contentType)
        return type ? dataAddress(type, answer.bytes) : refuse('not_a_picture')
      }
    }
  }

  return {
    /** Cached by `id`, because the address is signed anew with every reply. */
    get: ({ id, url }: { readonly id: string; readonly url: string }) => reads.get(id, () => readPicture(url)),
    has: reads.has,
    clear: reads.clear,
  }
}
