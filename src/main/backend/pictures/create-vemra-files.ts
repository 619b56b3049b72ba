/*
 * Fetches a picture through the web app's resizer rather than from its own path. Path and width
 * are checked before the request, and a wrong one makes the promise reject; a failed request is
 * returned as a `PictureRead`.
 */
import type { Fetch } from '../api/create-net-fetch'
import type { Log } from '../logger'
import { type PictureRead, readPublicPicture } from './read-public-picture'

/**
 * Each slash needs a name after it, so `//elsewhere.example/a.png` doesn't match, nor does a path
 * with a query.
 */
const PLAIN_PATH = /^(\/[\w.-]+)+$/
const RESIZER_PATH = '/picture'
const RESIZER_QUALITY = '75'
const MAX_WIDTH = 1_024

export type VemraFiles = ReturnType<typeof createVemraFiles>
type Deps = { readonly apiUrl: string; readonly log: Log; readonly fetch: Fetch }

/** Reads pictures that belong to the web app, in the size that is needed. */
export function createVemraFiles({ apiUrl, log, fetch }: Deps) {
  const { origin } = new URL(apiUrl)
  return {
    async readImage(path: string, { width, maxBytes }: { width: number; maxBytes: number }): Promise<PictureRead> {
      if (!PLAIN_PATH.test(path) || new URL(path, origin).origin !== origin) {
        throw new Error('Only a plain path of Vemra’s web app is read')
      }
      if (!Number.isInteger(width) || width < 1 || width > MAX_WIDTH) {
        throw new Error('Vemra resizes a picture to a whole number of pixels only')
      }
      const address = new URL(RESIZER_PATH, origin)
      // Escapes the path: `/a.png` at width 64 becomes `?url=%2Fa.png&w=64&q=75`.
      address.search = String(new URLSearchParams({ url: path, w: String(width), q: RESIZER_QUALITY }))
      return readPublicPicture(address, maxBytes, {
        fetch,
        onUnreachable: (error) => log.warn('vemra.file_unreachable', { path, error }),
      })
    },
  }
}
