/*
 * Turns the address of one person's photo into a `PictureRead`. A wrong address makes the promise
 * reject, while a failed request comes back as `unreachable` and leaves a warning.
 */
import type { Fetch } from '../api/create-net-fetch'
import type { IsStorageAddress } from '../links/is-recording-link'
import type { Log } from '../logger'
import { personPhotoUrl } from './person-photo-url'
import { type PictureRead, readPublicPicture } from './read-public-picture'

export type StorageFiles = ReturnType<typeof createStorageFiles>
type Deps = { readonly isStorageAddress: IsStorageAddress; readonly log: Log; readonly fetch: Fetch }

/** Reads people's photos from the backend's storage, and nothing else there. */
export function createStorageFiles({ isStorageAddress, log, fetch }: Deps) {
  return {
    async readPhoto(address: string, maxBytes: number): Promise<PictureRead> {
      // The address must already be in normal form: `maren.png?` is refused, because
      // `personPhotoUrl` drops the bare `?`.
      if (personPhotoUrl(address, isStorageAddress) !== address) {
        throw new Error('Only a person’s photo in the account service’s storage is read')
      }
      return readPublicPicture(address, maxBytes, {
        fetch,
        onUnreachable: (error) => log.warn('storage.photo_unreachable', { error }),
      })
    },
  }
}
