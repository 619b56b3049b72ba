/*
 * Draws a strip of slide thumbnails, either for review, with previous and next buttons, or for a
 * viewer, with a number beside each picture. `SlideFilmstrip` lays out one `Tile` per preview and
 * hands the thumbnail options down to `FilmstripThumbnail`, which shows a skeleton, a placeholder
 * or the picture. Buttons and tiles only report an index through `onSelect`; the selection moves
 * once the host passes a new `selectedIndex`. The only state kept here is each thumbnail's note
 * that its picture failed to load.
 */
import { ChevronLeft, ChevronRight, CircleAlert } from 'lucide-react'
import { useState } from 'react'
import { counted } from '../../bridge/counted'
import { cx } from '../../renderer/shared/cx'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { Skeleton } from '../kit/controls/skeleton'
import { ToolbarButton } from '../kit/controls/toolbar-button'
import { humanizeToken } from '../report-decks/registry/metric-registry'
import { CANVAS_COPY, EMPTY_FAILED_URLS, type SlidePreview } from './slide-preview'

const PLACEHOLDER_TOKENS = 2
const THUMBNAIL_SIZE_CLASS = { review: 'h-12 w-20 shrink-0', viewer: 'w-full min-w-0' }
/** What the viewer's frame keeps while no picture gives it a shape. */
const VIEWER_PLACEHOLDER_ASPECT_CLASS = 'aspect-video'

type ThumbnailOptions = {
  /** "review" has its own previous and next buttons. In "viewer" the host has them, and the arrow keys. */
  readonly variant?: 'review' | 'viewer'
  /**
   * Gets the address that failed. A host that puts it into `failedThumbnailUrls` keeps the failure
   * known after the strip is unmounted, when the thumbnail's own note is lost.
   */
  readonly onThumbnailError?: (url: string) => void
  /** These aren't tried again. */
  readonly failedThumbnailUrls?: ReadonlySet<string>
}

type SlideFilmstripProps = ThumbnailOptions & {
  readonly slidePreviews: readonly SlidePreview[]
  readonly selectedIndex: number
  readonly onSelect: (index: number) => void
  /** How many items need attention, by the slide's position. */
  readonly attentionBySlide: ReadonlyMap<number, number>
  readonly orientation?: 'vertical' | 'horizontal'
}

/** A scrolling strip of thumbnails that picks the current slide. The host holds the position. */
export function SlideFilmstrip(props: SlideFilmstripProps) {
  const { slidePreviews, selectedIndex, onSelect, attentionBySlide, orientation = 'vertical', ...options } = props
  // `variant` also stays in `options`, possibly undefined, so the tile and the thumbnail each
  // apply the same default again. Change all three together.
  const { variant = 'review' } = options
  const isVertical = orientation === 'vertical'
  const isReview = variant === 'review'
  const verticalSize = isReview ? 'w-40' : 'size-full'
  return (
    <div
      data-orientation={orientation}
      data-variant={variant}
      className={cx('flex flex-col', isVertical ? verticalSize : 'w-full')}
    >
      {isReview && <ReviewHeader {...{ selectedIndex, onSelect }} last={slidePreviews.length - 1} />}
      <ol
        aria-label={CANVAS_COPY.slidesLabel}
        className={cx(
          'flex min-h-0 flex-1 gap-1',
          isVertical ? 'flex-col overflow-y-auto' : 'overflow-x-auto',
          isReview ? 'max-h-112 p-0.5' : 'p-2',
        )}
      >
        {slidePreviews.map((preview, index) => (
          <li key={preview.slideId} className={cx('shrink-0', !isVertical && 'w-32')}>
            <Tile
              {...options}
              {...{ preview, index, isVertical, onSelect }}
              selected={index === selectedIndex}
              attention={attentionBySlide.get(index) ?? 0}
            />
          </li>
        ))}
      </ol>
    </div>
  )
}

type ReviewHeaderProps = Pick<SlideFilmstripProps, 'selectedIndex' | 'onSelect'> & { readonly last: number }

/**
 * `last` is an index, not a count: with five slides it is 4, and Next is disabled there. Without
 * slides it is -1, so at index 0 both buttons are disabled.
 */
function ReviewHeader({ selectedIndex, onSelect, last }: ReviewHeaderProps) {
  return (
    <div className="flex items-center pl-1">
      <span className="mr-auto text-muted type-label">{CANVAS_COPY.slidesLabel}</span>
      <ToolbarButton
        label={CANVAS_COPY.prevSlide}
        icon={ChevronLeft}
        disabled={selectedIndex <= 0}
        onClick={() => onSelect(Math.max(0, selectedIndex - 1))}
        className="min-h-11 min-w-11"
      />
      <ToolbarButton
        label={CANVAS_COPY.nextSlide}
        icon={ChevronRight}
        disabled={selectedIndex >= last}
        onClick={() => onSelect(Math.min(last, selectedIndex + 1))}
        className="min-h-11 min-w-11"
      />
    </div>
  )
}

type ThumbnailProps = ThumbnailOptions & {
  readonly preview: SlidePreview
  readonly index: number
  readonly selected?: boolean
}

type TileProps = ThumbnailProps &
  Pick<SlideFilmstripProps, 'onSelect'> & { readonly isVertical: boolean; readonly attention: number }

/**
 * The button takes its spoken name from the hidden text. The visible number, label, badge and
 * picture are therefore hidden from screen readers, which would otherwise read them as well. In
 * "viewer" only the selected tile can be reached with Tab, which makes the strip a single stop; in
 * "review" each tile is a stop.
 */
function Tile({ isVertical, attention, onSelect, ...thumbnail }: TileProps) {
  const { index, selected, variant = 'review' } = thumbnail
  const isReview = variant === 'review'
  // Positions count from 0 and the names from 1, so index 2 is spoken of as number 3.
  const name = `${CANVAS_COPY.slide} ${index + 1}`
  const spokenName = attention > 0 ? `${name} — ${counted(attention, 'needs', 'need')} attention` : name
  return (
    <button
      type="button"
      data-slide-tile
      aria-current={selected || undefined}
      tabIndex={isReview || selected ? 0 : -1}
      onClick={() => onSelect(index)}
      className={cx(
        'relative flex w-full gap-1.5 rounded-control p-1 text-secondary -outline-offset-2 type-caption hover:bg-hover',
        isReview ? 'items-center border' : 'items-start',
        isReview && (selected ? 'border-primary ring-1 ring-primary' : 'border-border'),
        !isVertical && 'justify-center',
      )}
    >
      <span className="sr-only">{spokenName}</span>
      {!isReview && (
        <span aria-hidden className={cx('min-w-4 shrink-0 text-right tabular-nums', selected && 'text-accent')}>
          {index + 1}
        </span>
      )}
      {/* The key gives a new address a fresh try. */}
      <FilmstripThumbnail key={thumbnail.preview.thumbnailUrl} {...thumbnail} />
      <span aria-hidden className="grid justify-items-start gap-0.5 whitespace-nowrap empty:hidden">
        {isReview && isVertical && name}
        {attention > 0 && (
          <span
            className={cx(
              'tone-amber flex items-center gap-1 rounded-full px-1.5',
              !isVertical && 'absolute top-1 right-1',
            )}
          >
            <StripIcon icon={CircleAlert} size={12} />
            {attention}
          </span>
        )}
      </span>
    </button>
  )
}

/**
 * The first case that applies wins: the skeleton while loading, then the placeholder, then the
 * picture. Because loading is tested first, an earlier failure doesn't replace the skeleton.
 */
function FilmstripThumbnail(props: ThumbnailProps) {
  const {
    preview,
    index,
    onThumbnailError,
    failedThumbnailUrls = EMPTY_FAILED_URLS,
    variant = 'review',
    selected,
  } = props
  const { status, thumbnailUrl, tokens } = preview
  // Has to stand above the early returns, since React needs the same hooks in each render. It
  // covers this thumbnail alone; failures known to the host come in through `failedThumbnailUrls`.
  const [hasFailed, setFailed] = useState(false)
  const isViewer = variant === 'viewer'
  // Only the viewer marks the selection on the frame. In "review" the tile's own border and ring
  // do it.
  const frame = cx(THUMBNAIL_SIZE_CLASS[variant], 'rounded-tick', isViewer && selected && 'ring-2 ring-accent')

  if (status === 'loading') {
    return (
      <span className={cx(frame, 'grid', isViewer && VIEWER_PLACEHOLDER_ASPECT_CLASS)}>
        <Skeleton decorative />
      </span>
    )
  }
  // A status of "failed" counts even when there is an address. The placeholder shows the slide's
  // first two tokens, and the number only in "review", since the viewer's tile has it beside the
  // frame.
  if (!thumbnailUrl || status === 'failed' || hasFailed || failedThumbnailUrls.has(thumbnailUrl)) {
    return (
      <span
        aria-hidden
        className={cx(
          frame,
          'flex flex-col items-center justify-center gap-px overflow-hidden border border-border border-dashed',
          isViewer && VIEWER_PLACEHOLDER_ASPECT_CLASS,
        )}
      >
        {!isViewer && <span className="leading-none">{index + 1}</span>}
        {tokens.slice(0, PLACEHOLDER_TOKENS).map((token) => (
          <span key={token} className="max-w-full truncate rounded-tick bg-subtle px-1 text-[0.625rem]/3.5">
            {humanizeToken(token)}
          </span>
        ))}
      </span>
    )
  }
  // In "viewer" the picture takes its own shape once it has loaded, with 16:9 until then, and is
  // shown whole. In "review" the box has a fixed size, and the picture is cropped to fill it.
  return (
    <img
      data-slide-picture
      src={thumbnailUrl}
      alt=""
      aria-hidden
      draggable={false}
      onError={() => {
        // Brings up the placeholder even if the host gave no `onThumbnailError`.
        setFailed(true)
        onThumbnailError?.(thumbnailUrl)
      }}
      className={cx(frame, 'border border-border', isViewer ? 'aspect-[auto_16/9] object-contain' : 'object-cover')}
    />
  )
}
