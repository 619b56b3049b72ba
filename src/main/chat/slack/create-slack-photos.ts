/*
 * Checks that an address is a plain picture on the given photo host, then reads the picture
 * through a cache. `addressOf` and `get` share the same check, so a value that gets a null address
 * is never fetched.
 */
import type { Fetch } from '../../backend/api/create-net-fetch'
import type { Log } from '../../backend/logger'
import { createPictureCache } from '../../backend/pictures/create-picture-cache'
import { readPublicPicture } from '../../backend/pictures/read-public-picture'

const MAX_ADDRESS_LENGTH = 512
/**
 * 512 times 1,024 is 524,288 bytes for one photo.
 */
const MAX_PHOTO_BYTES = 512 * 1_024
const CACHE_SIZE = 300
/**
 * Folders and names of letters, digits, "_", "." and "-": "/a/b-1.png" passes, while "/a%20b.png"
 * fails on the percent sign.
 */
const PHOTO_PATH = /^(?:\/[\w.-]+)+\.(?:png|jpe?g|gif|webp)$/i

export type SlackPhotos = ReturnType<typeof createSlackPhotos>

type Deps = { readonly photoOrigin: string; readonly fetch: Fetch; readonly log: Log }

/** Reads people's photos from Slack's photo host, and from nowhere else. */
export function createSlackPhotos({ photoOrigin, fetch, log }: Deps) {
  const onUnreachable = (error: string) => log.warn('chat.slack_photo_unreachable', { error })
  const cache = createPictureCache({
    read: (address) => readPublicPicture(address, MAX_PHOTO_BYTES, { fetch, onUnreachable }),
    // A fixed label, which gives away neither the person nor the address.
    describe: () => ({ picture: 'slack-person' }),
    size: CACHE_SIZE,
    log,
  })
  const addressOf = (value: unknown) => slackPhotoUrl(value, photoOrigin)
  return {
    addressOf,
    // Takes a raw value or one that was checked before, as checking twice changes nothing. The
    // cache sees the normalised form.
    async get(value: unknown) {
      const address = addressOf(value)
      return address === null ? null : cache.get(address)
    },
    clear: cache.clear,
  }
}

/** The normalised address, or null for anything but a plain photo on Slack's host. */
export function slackPhotoUrl(value: unknown, photoOrigin: string): string | null {
  // `canParse` has to come first, because `new URL` throws on text that it can't parse.
  if (typeof value !== 'string' || value.length > MAX_ADDRESS_LENGTH || !URL.canParse(value)) return null
  if (value.split('/').includes('..')) return null // Parsing would resolve it away.
  const { origin, username, password, search, hash, pathname } = new URL(value)
  const isPlain = !username && !password && !search && !hash
  return origin === photoOrigin && isPlain && PHOTO_PATH.test(pathname) ? origin + pathname : null
}
