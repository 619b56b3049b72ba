/*
 * Asks the server for the title and icon of a linked page and keeps the answers in memory.
 * `linkPreview` looks in the cache first and otherwise stores the promise of a new read, so calls
 * at the same time share it. `read` turns the reply into a preview and decides how long it may be
 * kept.
 */
import { z } from 'zod'
import { LINK_TITLE_RETRY_MS, type LinkPreview } from '../../bridge/chat/link-preview'
import { collapseWhiteSpace } from '../../bridge/collapse-white-space'
import { cutText } from '../../bridge/cut-text'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'

const LINK_CACHE_SIZE = 300
const LINK_PREVIEW_TIMEOUT_MS = 10_000
const TITLE_MAX_LENGTH = 300
const ICON_MAX_BYTES = 64 * 1_024
/** No SVG from outside. */
const ICON_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/x-icon', 'image/vnd.microsoft.icon']
const EMPTY_PREVIEW: LinkPreview = { title: null, icon: null }

/**
 * Title and icon may each be missing or null. A reply of another shape fails the read.
 */
const linkMetadata = z.object({
  title: z.string().nullish(),
  icon: z.object({ type: z.string(), data: z.string() }).nullish(),
})

/** `until` is when the preview goes stale: never, at once after a passing failure, or after a wait for a title. */
type Read = { readonly preview: LinkPreview; readonly until: number | null }
type Entry = { readonly preview: Promise<LinkPreview>; until: number | null }

type Deps = { readonly requests: Requests; readonly log: Log; readonly now: () => number }

/** Titles and icons of the pages that messages link to. The server visits the page; this computer never does. */
export function createLinkPreviews({ requests, log, now }: Deps) {
  const cache = new Map<string, Entry>()

  async function linkPreview(address: string): Promise<LinkPreview> {
    const url = new URL(address)
    // The fragment only points to a place within the page, so `#a` and `#b` share an entry.
    url.hash = ''
    const { signIn, workspaceId } = requests.current()
    // The sign-in and workspace are part of the key, so nobody is shown a preview that was read
    // for another.
    const key = `${signIn} ${workspaceId ?? ''} ${url.href}`
    const cached = cache.get(key)
    if (cached && (cached.until === null || cached.until > now())) return cached.preview

    // A `Map` keeps a replaced key in its old place. Deleting it first moves the new entry to the
    // end, so the first key is the one read longest ago.
    cache.delete(key)
    const [oldest] = cache.keys()
    if (oldest !== undefined && cache.size >= LINK_CACHE_SIZE) cache.delete(oldest)
    // `until` stays null while the read runs, which makes later calls wait for the same promise.
    const entry: Entry = {
      until: null,
      preview: read(url.href).then(
        ({ preview, until }) => {
          entry.until = until
          return preview
        },
        (error) => {
          // Zero is in the past, so the next call reads again. The error still reaches those who
          // wait.
          entry.until = 0
          throw error
        },
      ),
    }
    cache.set(key, entry)
    return entry.preview
  }

  async function read(url: string): Promise<Read> {
    const asked = await requests.ask({
      method: 'POST',
      path: '/api/desktop/link-metadata',
      body: { url },
      timeoutMs: LINK_PREVIEW_TIMEOUT_MS,
    })
    if (!asked) return { preview: EMPTY_PREVIEW, until: null }
    const { answer } = asked
    if (answer.kind !== 'ok') {
      const status = answer.kind === 'refused' ? answer.status : null
      log.warn('chat.link_preview_not_read', { kind: answer.kind, status })
      // No answer, a server error or 429 may pass, so the next call tries again. Another refusal,
      // such as a 404, is kept.
      const isPassing = status === null || status >= 500 || status === 429
      return { preview: EMPTY_PREVIEW, until: isPassing ? 0 : null }
    }
    const reply = requests.read('link-preview', linkMetadata, answer.status, answer.body)
    // A title of nothing but white space becomes null, and is then asked for again after the wait.
    const title = cutText(collapseWhiteSpace(reply.title ?? ''), TITLE_MAX_LENGTH) || null
    return { preview: { title, icon: iconUrl(reply.icon) }, until: title ? null : now() + LINK_TITLE_RETRY_MS }
  }

  return { linkPreview }
}

function iconUrl(icon: z.infer<typeof linkMetadata>['icon']): string | null {
  if (!icon) return null
  // Cuts off parameters: 'Image/PNG; charset=binary' becomes 'image/png'.
  const type = icon.type.replace(/;.*/s, '').trim().toLowerCase()
  // The data ends up inside a URL, so it must be plain base64 throughout, as well as of a listed
  // type and small enough.
  const isUsable =
    ICON_TYPES.includes(type) &&
    Buffer.byteLength(icon.data, 'base64') <= ICON_MAX_BYTES &&
    /^[A-Za-z\d+/]+={0,2}$/.test(icon.data)
  return isUsable ? `data:${type};base64,${icon.data}` : null
}
