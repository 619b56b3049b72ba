// Reads a deck through the workspace's Google connector: its listing, then the pictures near the selected slide, in
// batches, one request at a time. A slide goes from no entry to "loading", and on to "resolved" or "failed". A failed
// one is asked for again after a cool-down.
import { z } from 'zod'
import { createListeners } from '../../../bridge/create-listeners'
import { slidesListHref, slidesThumbnailsHref } from '../../editor/viewer/document-addresses'
import {
  CONNECTOR_SLIDES_BATCH_SIZE,
  CONNECTOR_SLIDES_RETRY_COOLDOWN_MS,
  CONNECTOR_SLIDES_WINDOW,
  SLIDE_DECK_MAX_PAGES,
} from '../../editor/viewer/google-copy'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import type { SlidePicture } from '../../slides/slide-preview'
import type { ReaderFetch } from '../doc-body-context'
import type { CachedDeck, SlideListing } from './slide-memory'
import { clampSlide, slidesNear } from './slide-positions'

/** These concern the connection to Google, so no other slide would fare better. */
const CONNECTOR_LEVEL_REASONS = ['not_connected', 'disconnected', 'needs_reauth', 'missing_scope']

const listingSchema = z.union([
  z.object({ available: z.literal(false) }),
  z.object({ available: z.literal(true), total: z.number(), slideIds: z.array(z.string()) }),
])
const picturesSchema = z.object({
  thumbnails: z.record(z.string(), z.unknown()),
  connectorReason: z.string().nullish(),
  deckUnavailable: z.boolean().nullish(),
  deckAccessDenied: z.boolean().nullish(),
})

type Snapshot = { readonly listing: SlideListing | null; readonly bySlide: ReadonlyMap<string, SlidePicture> }

type Deps = {
  readonly slug: string
  readonly fetcher: ReaderFetch
  readonly cache: CachedDeck
  /** The deck can't be shown this way. Never called once a picture has been shown. */
  readonly onUnavailable: () => void
  readonly now?: () => number
}

export function createConnectorSlides({ slug, fetcher, cache, onUnavailable, now = Date.now }: Deps) {
  const listeners = createListeners()
  const askedAt = new Map<string, number>()
  const retriedByItself = new Set<string>()
  let snapshot = seedFromCache(cache)
  let hasPainted = cache.pictures.size > 0
  let hasAnswered = false
  let selectedIndex = 0
  /** Null while stopped. A late answer finds its own run's signal aborted. */
  let run: { readonly signal: AbortSignal; readonly queue: string[][]; isAsking: boolean } | null = null

  const shownIds = () => snapshot.listing?.slideIds.slice(0, SLIDE_DECK_MAX_PAGES) ?? []
  const statusOf = (id: string) => snapshot.bySlide.get(id)?.status

  function update(change: Partial<Snapshot>) {
    snapshot = { ...snapshot, ...change }
    listeners.notify()
  }

  function mark(ids: readonly string[], pictureOf: (id: string) => SlidePicture) {
    update({ bySlide: new Map([...snapshot.bySlide, ...ids.map((id) => [id, pictureOf(id)] as const)]) })
  }

  /** Null after a failure. */
  async function read<Answer>(address: string, schema: z.ZodType<Answer>, context: string, signal: AbortSignal) {
    try {
      const response = await fetcher(address, { signal, cache: 'no-store' })
      if (!response.ok) throw await RequestFailure.fromResponse(response)
      return schema.parse(await response.json())
    } catch (error) {
      if (!signal.aborted) reportFailure(error, { context })
      return null
    }
  }

  async function readListing(signal: AbortSignal) {
    const answer = await read(slidesListHref(slug), listingSchema, 'cortex.reader.slides_listing', signal)
    if (signal.aborted) return
    if (!answer?.available) return onUnavailable()
    cache.listing = { total: answer.total, slideIds: answer.slideIds }
    update({ listing: cache.listing })
    askNearSelection()
  }

  function needsAsking(id: string): boolean {
    const hasCooledDown = now() - (askedAt.get(id) ?? Number.NEGATIVE_INFINITY) >= CONNECTOR_SLIDES_RETRY_COOLDOWN_MS
    return (statusOf(id) ?? 'failed') === 'failed' && hasCooledDown
  }

  function askNearSelection() {
    askFirst(requestsFor(shownIds(), selectedIndex, needsAsking))
  }

  /** The newest wish goes ahead of the slides that were flicked past, also if it waits among them already. */
  function askFirst(batches: string[][]) {
    if (!run) return
    const wanted = new Set(batches.flat())
    const others = run.queue.map((batch) => batch.filter((id) => !wanted.has(id)))
    run.queue.splice(0, run.queue.length, ...batches, ...others.filter((batch) => batch.length > 0))
    void workOffQueue()
  }

  async function workOffQueue() {
    const own = run
    if (!own || own.isAsking) return
    own.isAsking = true
    for (let batch = own.queue.shift(); batch; batch = own.queue.shift()) {
      const ids = batch.filter((id) => statusOf(id) !== 'resolved')
      if (ids.length > 0 && !(await readPictures(ids, own.signal))) return
    }
    own.isAsking = false
  }

  /** False when there is no point in asking for more. */
  async function readPictures(ids: readonly string[], signal: AbortSignal): Promise<boolean> {
    for (const id of ids) askedAt.set(id, now())
    mark(ids, () => ({ status: 'loading' }))
    const answer = await read(
      slidesThumbnailsHref(slug, ids),
      picturesSchema,
      'cortex.reader.slides_thumbnails',
      signal,
    )
    if (signal.aborted) return false

    for (const id of ids) {
      const url = answer?.thumbnails[id]
      if (typeof url !== 'string') continue
      cache.pictures.set(id, url)
      hasPainted = true
    }
    if (!hasPainted && (answer ? isDeckWide(answer) : !hasAnswered)) {
      onUnavailable()
      return false
    }
    hasAnswered ||= answer !== null
    mark(ids, (id) => pictureAt(cache.pictures.get(id)))
    return true
  }

  function retrySlide(index: number) {
    const id = shownIds()[index]
    if (id !== undefined && statusOf(id) === 'failed' && needsAsking(id)) askFirst([[id]])
  }

  return {
    getSnapshot: () => snapshot,
    subscribe: listeners.add,

    /** Returns what stops it. It can be started again. */
    start() {
      const controller = new AbortController()
      run = { signal: controller.signal, queue: [], isAsking: false }
      if (!snapshot.listing) void readListing(controller.signal)
      return () => {
        controller.abort()
        run = null
        for (const id of askedAt.keys()) if (statusOf(id) === 'loading') askedAt.delete(id)
        update({ bySlide: new Map([...snapshot.bySlide].filter(([, { status }]) => status !== 'loading')) })
      }
    },

    /** Reads the pictures near this slide, as soon as the listing is there. */
    select(index: number) {
      selectedIndex = index
      askNearSelection()
    },

    retrySlide,

    /** For a picture that arrived but doesn't display. The selected slide gets one more try by itself. */
    markUrlFailed(url: string) {
      const ids = shownIds()
      for (const [index, id] of ids.entries()) {
        if (snapshot.bySlide.get(id)?.thumbnailUrl !== url) continue
        cache.pictures.delete(id)
        askedAt.delete(id)
        mark([id], () => ({ status: 'failed' }))
        if (index !== clampSlide(selectedIndex, ids.length) || retriedByItself.has(id)) continue
        retriedByItself.add(id)
        retrySlide(index)
      }
    },
  }
}

function seedFromCache({ listing, pictures }: CachedDeck): Snapshot {
  return { listing, bySlide: new Map([...pictures].map(([id, url]) => [id, pictureAt(url)])) }
}

function pictureAt(thumbnailUrl: string | undefined): SlidePicture {
  return thumbnailUrl === undefined ? { status: 'failed' } : { status: 'resolved', thumbnailUrl }
}

function requestsFor(slideIds: readonly string[], index: number, needsAsking: (id: string) => boolean): string[][] {
  const near = slidesNear(clampSlide(index, slideIds.length), slideIds.length, CONNECTOR_SLIDES_WINDOW)
  const wanted = near.flatMap((position) => slideIds[position] ?? []).filter(needsAsking)
  const batches = []
  while (wanted.length > 0) batches.push(wanted.splice(0, CONNECTOR_SLIDES_BATCH_SIZE))
  return batches
}

function isDeckWide({ connectorReason, deckUnavailable, deckAccessDenied }: z.infer<typeof picturesSchema>): boolean {
  return Boolean(deckUnavailable || deckAccessDenied) || isConnectorLevelReason(connectorReason)
}

const isConnectorLevelReason = (reason?: string | null) => CONNECTOR_LEVEL_REASONS.includes(reason ?? '')
