/*
 * Lays out one deck: a header, a notice when only part of the deck can be browsed, a rail of
 * thumbnails, the stage with its two step buttons, and a status text for screen readers. The
 * selection is not kept here. Buttons, tiles and arrow keys hand an index to onSelect, and the
 * change comes back through selectedIndex, which then makes the rail scroll to the matching tile.
 * Arrow keys are heard on the window, so the deck needn't have the focus.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { useWindowKeyDown } from '../../../renderer/shared/use-window-key-down'
import {
  clampDeckAspect,
  GOOGLE_KIND_LABEL,
  GOOGLE_OPEN_LABEL,
  SLIDE_DECK_MAX_STAGE_HEIGHT,
  SLIDES_NEXT_LABEL,
  SLIDES_PREV_LABEL,
  slideCountLabel,
  slidePositionLabel,
  slidesCappedNotice,
  slidesCounterLabel,
} from '../../editor/viewer/google-copy'
import { ToolbarButton } from '../../kit/controls/toolbar-button'
import { SlideFilmstrip } from '../../slides/slide-filmstrip'
import type { SlidePreview } from '../../slides/slide-preview'
import { SlideStage } from '../../slides/slide-stage'
import { GOOGLE_HEADER_CLASS } from '../google/google-header'
import { CortexFileIcon, OutsideLink, VIEWER_CARD_CLASS } from '../viewer-pieces'
import { clampSlide } from './slide-positions'

/**
 * Shared by every render, so the filmstrip gets the same map object each time.
 */
const NO_ATTENTION = new Map<number, number>()
const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }
/** These have a use of their own for the arrow keys, or stand above the deck. */
const KEEPS_ARROW_KEYS = 'input, textarea, select, dialog, [role="dialog"], [role="menu"]'
/**
 * Room left between the current tile and the edge of the list when the rail scrolls to it.
 */
const RAIL_PADDING_PX = 8

type CortexSlideDeckProps = {
  readonly slidePreviews: readonly SlidePreview[]
  readonly stagePreview: SlidePreview
  readonly selectedIndex: number
  /** Also called for the slide that is already selected. */
  readonly onSelect: (index: number) => void
  /**
   * How many slides can be selected. Indexes run from 0 to one less than this, while realTotal is
   * what the header and the counter show.
   */
  readonly renderedTotal: number
  readonly realTotal: number
  readonly deckTitle: string
  /** Width by height. Null until a slide has been measured. */
  readonly deckAspect: number | null
  readonly sourceUrl: string | null
}

/** A deck's rail of thumbnails beside its current slide, wherever the pictures come from. */
export function CortexSlideDeck(props: CortexSlideDeckProps) {
  const { slidePreviews, stagePreview, selectedIndex, onSelect, renderedTotal, realTotal, deckTitle, sourceUrl } = props
  // Besides shaping the stage, this turns the height limit into a width limit: at an aspect of 1.5
  // the box may be 1.5 times the maximum height wide, so its height stays within the limit.
  const aspect = clampDeckAspect(props.deckAspect)
  // The clamp matters for the arrow keys, which have no disabled state as the buttons do: on the
  // last of 5 slides, a step of 1 asks for index 5, which doesn't exist.
  const step = (by: number) => onSelect(clampSlide(selectedIndex + by, renderedTotal))
  useArrowKeys(step)
  const railRef = useRailFollowing(selectedIndex)

  return (
    <div className={cx(VIEWER_CARD_CLASS, 'relative')}>
      <div className={cx(GOOGLE_HEADER_CLASS, 'border-border border-b')}>
        <span className="flex shrink-0 items-center gap-2 type-strong">
          <CortexFileIcon kind="google-slide" className="size-4" />
          {GOOGLE_KIND_LABEL['google-slide']}
        </span>
        <span dir="auto" data-tip-cut className="min-w-0 truncate text-secondary">
          {deckTitle}
        </span>
        <span className="mr-auto shrink-0 text-muted type-caption">{slideCountLabel(realTotal)}</span>
        <OutsideLink href={sourceUrl} variant="quiet">
          {GOOGLE_OPEN_LABEL['google-slide']}
        </OutsideLink>
      </div>
      {realTotal > renderedTotal && (
        <p className="border-border border-b px-3 py-2 text-muted type-caption">
          {slidesCappedNotice(renderedTotal, realTotal)}
        </p>
      )}
      <div className="flex">
        <div className="relative w-44 shrink-0 border-border border-r">
          {/* Laid over the rail, so that the stage alone decides the height. */}
          <div ref={railRef} className="absolute inset-0">
            <SlideFilmstrip
              {...{ slidePreviews, selectedIndex, onSelect }}
              attentionBySlide={NO_ATTENTION}
              variant="viewer"
            />
          </div>
        </div>
        <div className="min-w-0 flex-1 bg-subtle px-6 pt-6 pb-2">
          <div style={{ aspectRatio: aspect, maxWidth: SLIDE_DECK_MAX_STAGE_HEIGHT * aspect }} className="mx-auto">
            <SlideStage preview={stagePreview} ratio={aspect} fitBox className="shadow-card" />
          </div>
          <div className="mt-2 flex items-center justify-center gap-1">
            <ToolbarButton
              label={SLIDES_PREV_LABEL}
              icon={ChevronLeft}
              disabled={selectedIndex <= 0}
              onClick={() => step(-1)}
            />
            <span aria-hidden className="min-w-18 text-center text-secondary tabular-nums">
              {slidesCounterLabel(selectedIndex + 1, realTotal)}
            </span>
            <ToolbarButton
              label={SLIDES_NEXT_LABEL}
              icon={ChevronRight}
              disabled={selectedIndex >= renderedTotal - 1}
              onClick={() => step(1)}
            />
          </div>
        </div>
      </div>
      <p role="status" className="sr-only">
        {slidePositionLabel(selectedIndex + 1, realTotal)}
      </p>
    </div>
  )
}

function useArrowKeys(step: (by: number) => void) {
  useWindowKeyDown((event) => {
    const { key, target, altKey, ctrlKey, metaKey, shiftKey, defaultPrevented } = event
    const by = STEPS[key]
    // A key without a step ends here, as do an event that another handler has used and
    // combinations with a modifier, such as Alt with the left arrow, which browsers use to go
    // back.
    if (!by || defaultPrevented || altKey || ctrlKey || metaKey || shiftKey) return
    if (target instanceof HTMLElement && (target.isContentEditable || target.closest(KEEPS_ARROW_KEYS))) return
    // Stops the browser from also scrolling sideways with the same key press.
    event.preventDefault()
    step(by)
  })
}

/** Keeps the current tile in sight, and focused while the rail has the focus. Only the rail scrolls, never the page. */
function useRailFollowing(selectedIndex: number) {
  const railRef = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    // Tiles are found by their place in the document, so the rail has to render one for each
    // slide, in slide order.
    const tile = railRef.current?.querySelectorAll<HTMLElement>('[data-slide-tile]')[selectedIndex]
    const list = tile?.closest('ol')
    if (!tile || !list) return
    const [tileBox, listBox] = [tile.getBoundingClientRect(), list.getBoundingClientRect()]
    // Negative when the tile starts too high: with its top at 100 and the list's at 120, this is
    // 100 - 120 - 8 = -28. The line below is its mirror image, positive when the tile ends too
    // low.
    const above = Math.min(0, tileBox.top - listBox.top - RAIL_PADDING_PX)
    const below = Math.max(0, tileBox.bottom - listBox.bottom + RAIL_PADDING_PX)
    // Both are 0 for a tile in full view, and nothing moves. If the tile sticks out at both ends,
    // its top wins.
    list.scrollTop += above || below
    // Focus moves only if it was in the list already, so stepping with the buttons doesn't lose
    // their focus. Without preventScroll, the browser could scroll the page to the tile.
    if (list.contains(document.activeElement)) tile.focus({ preventScroll: true })
  }, [selectedIndex])
  return railRef
}
