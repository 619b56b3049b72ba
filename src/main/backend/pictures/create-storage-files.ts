import type { Log } from '../logger'
import { personPhotoUrl } from './person-photo-url'
import { type PictureRead, readPublicPicture } from './read-public-picture'

export type StorageFiles = ReturnType<typeof createStorageFiles>
type Deps = { readonly storageOrigin: string | null; readonly log: Log; readonly fetch?: typeof fetch }

/** Reads people's photos from the backend's storage, and nothing else there. */
export function createStorageFiles({ storageOrigin, log, fetch = globalThis.fetch }: Deps) {
  return {
    async readPhoto(address: string, maxBytes: number): Promise<PictureRead> {
      if (personPhotoUrl(address, storageOrigin) !== address) {
        throw new Error('Only a person’s photo in the account service’s storage is read')
      }
      return readPublicPicture(address, maxBytes, {
        request: fetch,
        onUnreachable: (error) => log.warn('storage.photo_unreachable', { error }),
      })
    },
  }
}
