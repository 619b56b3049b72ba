import type { Picture } from '../../../bridge/create-picture-reads'
import { within } from '../../../bridge/time/start-timer'
import type { IsStorageAddress } from '../links/is-recording-link'
import type { Log } from '../logger'
import { createPictureCache } from './create-picture-cache'
import type { StorageFiles } from './create-storage-files'
import { personPhotoUrl } from './person-photo-url'

const PHOTO_MAX_BYTES = 512 * 1_024
/** Lists wait for their faces. One that takes longer shows as initials until the next read. */
export const FACE_WAIT_MS = 3_000

export type PeoplePhotos = { readonly get: (avatarUrl: unknown) => Promise<Picture>; readonly clear: () => void }
type Deps = {
  readonly storage: StorageFiles | null
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
}

/** Turns a person's avatar address into a picture that a page can show. */
export function createPeoplePhotos({ storage, isStorageAddress, log }: Deps): PeoplePhotos {
  if (!storage) return { get: async () => null, clear() {} }
  const cache = createPictureCache({
    read: (address) => storage.readPhoto(address, PHOTO_MAX_BYTES),
    describe: () => ({ picture: 'person' }),
    log,
  })
  return {
    async get(avatarUrl) {
      const address = personPhotoUrl(avatarUrl, isStorageAddress)
      return address && within(cache.get(address), FACE_WAIT_MS)
    },
    clear: cache.clear,
  }
}
