import type { IsStorageAddress } from '../links/is-recording-link'

const PHOTO_PATH = /^\/storage\/v1\/object\/public\/[\w./-]+$/
/** The version changes with the picture, so that a cache can't show the old one. */
const PHOTO_QUERY = /^(\?v=\d+)?$/

/** The normal form of the address of a person's photo in the storage. Null for anything else. */
export function personPhotoUrl(value: unknown, isStorageAddress: IsStorageAddress): string | null {
  if (typeof value !== 'string' || !isStorageAddress(value)) return null
  const { origin, pathname, search, hash } = new URL(value)
  const isPlain = value.startsWith(origin + pathname) // Parsing resolves "..", which a valid address never contains.
  return isPlain && !hash && PHOTO_PATH.test(pathname) && PHOTO_QUERY.test(search) ? origin + pathname + search : null
}
