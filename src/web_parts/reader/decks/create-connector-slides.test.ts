/*
 * Drives the connector's slide loader by hand, without a network or real waiting for cool-downs.
 * Requests are parked in a list until a test answers the oldest one, and time moves only when a
 * test sets the clock. The last test checks the memory that holds cached decks in the same way.
 */
import { expect, test, vi } from 'vitest'
import { CONNECTOR_SLIDES_CACHE_TTL_MS, CONNECTOR_SLIDES_RETRY_COOLDOWN_MS } from '../../editor/viewer/google-copy'
import { createConnectorSlides } from './create-connector-slides'
import { type CachedDeck, createSlideMemory } from './slide-memory'

/**
 * Each id equals its slide's position, so expected requests can be read as positions.
 */
const LISTING = { total: 40, slideIds: Array.from({ length: 40 }, (_, index) => `${index}`) }

/**
 * The default is built anew for each call, so decks share pictures only when a test passes a cache
 * on. As it has a listing already, the first request is for pictures.
 */
function openDeck(cache: CachedDeck = { listing: LISTING, pictures: new Map() }) {
  const clock = { ms: 0 }
  const pending: { ids: string; resolve: (response: Response) => void }[] = []
  const fetcher = (address: string) =>
    new Promise<Response>((resolve) => pending.push({ ids: address.split('ids=')[1] ?? '', resolve }))
  const onUnavailable = vi.fn()
  const slides = createConnectorSlides({ slug: 'deck', fetcher, cache, onUnavailable, now: () => clock.ms })
  // Has to come before select, which queues nothing while the loader is stopped.
  const stop = slides.start()
  slides.select(0)

  /** By default with every picture. */
  async function answer(body?: object, status = 200) {
    const request = pending.shift()
    const thumbnails = Object.fromEntries(request?.ids.split(',').map((id) => [id, `url-${id}`]) ?? [])
    const response = new Response(null, { status })
    response.json = async () => body ?? { thumbnails } // Settles within the wait below, however loaded the machine is.
    request?.resolve(response)
    // A timer runs after the pending promise callbacks, so the next batch has been asked for by
    // the time this returns.
    await new Promise((resolve) => setTimeout(resolve))
  }
  const asked = () => pending.map(({ ids }) => ids)
  const statusOf = (id: string) => slides.getSnapshot().bySlide.get(id)?.status
  return { slides, stop, cache, clock, onUnavailable, answer, asked, statusOf }
}

test('asks for one batch at a time, the newest selection first, and never twice for a picture', async () => {
  const { slides, answer, asked, stop, cache } = openDeck()
  slides.select(30)
  expect(asked()).toEqual(['0,1,2,3'])
  await answer()
  // Slide 30 and its neighbours overtake 4 to 7, which were still queued for slide 0.
  expect(asked()).toEqual(['30,31,29,32'])
  stop()
  await answer()
  expect(asked()).toEqual([])
  // Only 0 to 3 reached the cache. The answer for slide 30's batch came after the stop and was
  // dropped.
  expect(openDeck(cache).asked()).toEqual(['4,5,6,7'])
})

test.each([
  [{ thumbnails: {} }, 200, false],
  [{ thumbnails: {}, deckAccessDenied: true }, 200, true],
  [{ thumbnails: {}, connectorReason: 'not_connected' }, 200, true],
  [{}, 502, true],
])('a first answer of %j (%i) gives the deck up: %s', async (body, status, givesUp) => {
  const { answer, onUnavailable } = openDeck()
  await answer(body, status)
  expect(onUnavailable).toHaveBeenCalledTimes(Number(givesUp))
})

test('once a picture has shown, a failure stays with its slides, which are retried after a cool-down', async () => {
  const { slides, clock, answer, asked, statusOf, onUnavailable } = openDeck()
  await answer()
  await answer({ thumbnails: {}, deckUnavailable: true })
  expect([statusOf('3'), statusOf('4')]).toEqual(['resolved', 'failed'])
  expect(onUnavailable).not.toHaveBeenCalled()
  slides.retrySlide(4)
  // The clock still stands at the time of the request, so the cool-down holds the retry back.
  expect(asked()).toEqual([])
  clock.ms = CONNECTOR_SLIDES_RETRY_COOLDOWN_MS
  slides.retrySlide(4)
  expect(asked()).toEqual(['4'])
})

test('the current picture is asked for once more when it does not display', async () => {
  const { slides, answer, asked, statusOf } = openDeck()
  await answer()
  await answer()
  slides.markUrlFailed('url-0')
  // No cool-down applies here, as marking the picture failed also forgets when it was asked for.
  expect(asked()).toEqual(['0'])
  await answer()
  slides.markUrlFailed('url-0')
  expect([asked(), statusOf('0')]).toEqual([[], 'failed'])
})

test('a cached deck ends with its time, and with the workspace', () => {
  let now = 0
  const memory = createSlideMemory(() => now)
  memory.deckOf('a', 'v1').listing = LISTING
  expect(memory.deckOf('a', 'v1').listing).toBe(LISTING)
  expect(memory.deckOf('a', 'synced').listing).toBeNull()
  memory.deckOf('a', 'v1').listing = LISTING
  // An age of exactly the time limit already counts as over.
  now = CONNECTOR_SLIDES_CACHE_TTL_MS
  expect(memory.deckOf('a', 'v1').listing).toBeNull()
  memory.deckOf('a', 'v1').listing = LISTING
  memory.keepOnly()
  expect(memory.deckOf('a', 'v1').listing).toBeNull()
})
