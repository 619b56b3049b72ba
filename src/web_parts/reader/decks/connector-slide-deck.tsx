/*
 * Shows a deck from slide pictures that a store outside React loads through the given fetcher. The
 * hook makes one store for each document version, starts it, tells it the selected slide and
 * subscribes to its snapshots. The component joins the listing with the pictures that are known so
 * far and passes the result to the deck view. Load and error events of the pictures are caught on
 * the wrapper: the first load sets the shape of the deck, and an error goes back to the store by
 * its URL.
 */
import { type SyntheticEvent, useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { useLatest } from '../../../renderer/shared/use-latest'
import { SLIDE_DECK_MAX_PAGES } from '../../editor/viewer/google-copy'
import type { ReaderFetch } from '../doc-body-context'
import type { DocReaderView } from '../reader-view'
import { CortexSlideDeck } from './cortex-slide-deck'
import { createConnectorSlides } from './create-connector-slides'
import { SlidesEmptyNotice, SlidesLoading } from './deck-notices'
import { useRememberedSlide, useSlideMemory } from './slide-memory'
import { clampSlide } from './slide-positions'

type ConnectorSlideDeckProps = {
  readonly doc: DocReaderView
  readonly fetcher: ReaderFetch
  readonly onUnavailable: () => void
}

/** A deck from the pictures that the workspace's Google connector makes of its slides. */
export function ConnectorSlideDeck({ doc, fetcher, onUnavailable }: ConnectorSlideDeckProps) {
  const { slug, id: docId, updatedAt: version, title, sourceUrl } = doc
  const [position, choose] = useRememberedSlide(slug)
  const [deckAspect, setDeckAspect] = useState<number | null>(null)
  const { listing, bySlide, markUrlFailed, retrySlide } = useConnectorSlideThumbnails({
    ...{ slug, docId, version, fetcher, onUnavailable },
    selectedIndex: position,
  })
  if (!listing) return <SlidesLoading />

  // The listing decides the order and the length. A slide without an entry in `bySlide` keeps its
  // place with no `status`, and the stage then shows it as loading.
  const slidePreviews = listing.slideIds
    .slice(0, SLIDE_DECK_MAX_PAGES)
    .map((slideId) => ({ slideId, tokens: [], ...bySlide.get(slideId) }))
  // The remembered position may lie past the end of the deck, so it is clamped before use. The
  // hook above runs before the count is known and gets the position as remembered.
  const selectedIndex = clampSlide(position, slidePreviews.length)
  const selected = slidePreviews[selectedIndex]
  if (!selected) return <SlidesEmptyNotice sourceUrl={sourceUrl} />

  // Choosing the slide on show asks for its picture again. The effect that calls `select` wouldn't
  // run for a position that hasn't changed.
  function onSelect(index: number) {
    choose(index)
    if (index === selectedIndex) retrySlide(index)
  }
  // Reads the attribute, because `target.src` would give the resolved absolute address, which may
  // differ from the string that was set.
  function onPictureError({ target }: SyntheticEvent) {
    if (isSlidePicture(target)) markUrlFailed(target.getAttribute('src') ?? '')
  }
  function onPictureLoad({ target }: SyntheticEvent) {
    // A picture without a size would give a useless ratio, so it is passed over. The first good
    // one counts for the whole deck: 1600 by 900 gives about 1.78, and later pictures don't change
    // it.
    if (!isSlidePicture(target) || target.naturalWidth <= 0 || target.naturalHeight <= 0) return
    setDeckAspect((first) => first ?? target.naturalWidth / target.naturalHeight)
  }

  return (
    <div className="contents" onErrorCapture={onPictureError} onLoadCapture={onPictureLoad}>
      <CortexSlideDeck
        {...{ slidePreviews, selectedIndex, onSelect, deckAspect, sourceUrl }}
        stagePreview={{ ...selected, status: selected.status ?? 'loading' }}
        renderedTotal={slidePreviews.length}
        realTotal={Math.max(listing.total, listing.slideIds.length)}
        deckTitle={title}
      />
    </div>
  )
}

/** The header's icon is a picture too, and would make every deck square. */
function isSlidePicture(target: EventTarget): target is HTMLImageElement {
  return target instanceof HTMLImageElement && target.hasAttribute('data-slide-picture')
}

type ThumbnailOptions = Omit<ConnectorSlideDeckProps, 'doc'> & {
  readonly slug: string
  readonly docId: string
  readonly version: string
  readonly selectedIndex: number
}

function useConnectorSlideThumbnails(options: ThumbnailOptions) {
  const { slug, docId, version, fetcher, selectedIndex, onUnavailable } = options
  const memory = useSlideMemory()
  const latest = useLatest(onUnavailable)
  // The callback is reached through `latest`, so a new `onUnavailable` from the parent doesn't
  // replace the store and its state.
  const slides = useMemo(() => {
    const cache = memory.deckOf(docId, version)
    return createConnectorSlides({ slug, fetcher, cache, onUnavailable: () => latest.current() })
  }, [slug, docId, version, fetcher, memory, latest])
  // Effects run in the order they are written, so a new store is started before it hears of the
  // selection. What `start` returns goes to React as the cleanup.
  useEffect(() => slides.start(), [slides])
  useEffect(() => slides.select(selectedIndex), [slides, selectedIndex])
  // `getSnapshot` must return the same object until something changes, or React would keep
  // rendering. The store's methods are passed on bare, so they can't rely on `this`.
  const snapshot = useSyncExternalStore(slides.subscribe, slides.getSnapshot)
  return { ...snapshot, markUrlFailed: slides.markUrlFailed, retrySlide: slides.retrySlide }
}
