/*
 * Lays out an open PDF as a column of pages, with a toolbar for paging, zoom and download. The
 * column's measured width and the zoom give one scale, from which the pages take their size.
 * `useVisiblePages` says which pages to draw and which is current, and moves between them. A
 * change of scale has a fixed order: mark the place, set the state, then scroll back once the new
 * sizes are in the DOM.
 */
import { ChevronDown, ChevronUp, ZoomIn, ZoomOut } from 'lucide-react'
import { type RefObject, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import {
  DOWNLOAD_ORIGINAL_LABEL,
  PDF_NEXT_PAGE_LABEL,
  PDF_PREV_PAGE_LABEL,
  PDF_ZOOM_IN_LABEL,
  PDF_ZOOM_OUT_LABEL,
  pdfDocumentLabel,
  pdfPageIndicator,
  pdfZoomLabel,
} from '../../editor/viewer/reader-copy'
import { ToolbarButton } from '../../kit/controls/toolbar-button'
import { DownloadLink } from '../viewer-pieces'
import { DocReaderPdfPage } from './doc-reader-pdf-page'
import { SidewaysScrollbar } from './sideways-scrollbar'
import type { LoadedPdf } from './use-pdf-document'
import { useVisiblePages } from './use-visible-pages'

/**
 * Stands in until the column is measured, and whenever its measured width is 0.
 */
const FALLBACK_WIDTH = 800
const ZOOM_MIN = 50
const ZOOM_MAX = 200
const ZOOM_STEP = 25

type PdfPagesProps = LoadedPdf & { readonly slug: string; readonly title: string; readonly canDownloadSource: boolean }

/** An open PDF: its toolbar, over one column of pages. At 100% the first page is as wide as the column. */
export function PdfPages({ pdf, intrinsicWidth, intrinsicHeight, slug, title, canDownloadSource }: PdfPagesProps) {
  const { numPages } = pdf
  const columnRef = useRef<HTMLDivElement>(null)
  const [containerWidth, setContainerWidth] = useState(FALLBACK_WIDTH)
  const [zoom, setZoom] = useState(100)
  // `registerRef` keeps its identity, and the other props of a page are plain values or the
  // document. A new current page thus renders the toolbar again, but the memoised pages can skip
  // it.
  const { currentPage, activePages, registerRef, goTo, markPlace } = useVisiblePages(numPages)
  // A column of 900 over a first page of 600 gives 1.5 at 100% and 0.75 at 50%. A page width of 0
  // gives 0 instead of a division by zero, and the pages then don't paint.
  const scale = intrinsicWidth > 0 ? (containerWidth / intrinsicWidth) * (zoom / 100) : 0

  // Another scale changes the height of all the pages above the one being read, which would move it far away.
  const returnToPlace = useRef<(() => void) | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs once the pages have their new size.
  useLayoutEffect(() => {
    returnToPlace.current?.() // Not returned: a scroll gives a promise, which React would call as the clean-up.
  }, [scale])

  useInnerWidth(columnRef, (width) => {
    // An unchanged width leaves the scale alone, so the layout effect wouldn't run to use up a new
    // mark.
    if (width === containerWidth) return
    // Must come before the state changes: the mark is measured on the pages at their old size.
    returnToPlace.current = markPlace()
    setContainerWidth(width)
  })

  function zoomBy(step: number) {
    returnToPlace.current = markPlace()
    // At a limit the zoom stays put: 200 + 25 is clamped to 200. The scale is then unchanged and
    // nothing scrolls.
    setZoom(clamp(zoom + step, ZOOM_MIN, ZOOM_MAX))
  }

  const pageNumbers = Array.from({ length: numPages }, (_, index) => index + 1)
  return (
    <>
      <PdfToolbar
        {...{ slug, zoom, canDownloadSource }}
        page={currentPage}
        total={numPages}
        onPrev={() => goTo(currentPage - 1)}
        onNext={() => goTo(currentPage + 1)}
        onZoomOut={() => zoomBy(-ZOOM_STEP)}
        onZoomIn={() => zoomBy(ZOOM_STEP)}
      />
      <div className="rounded-card bg-subtle p-4">
        <div
          ref={columnRef}
          role="document"
          aria-label={pdfDocumentLabel(title)}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls zoomed pages sideways from here.
          tabIndex={0}
          className="flex flex-col gap-4 overflow-x-auto [scrollbar-width:none]!"
        >
          {pageNumbers.map((pageNumber) => (
            <DocReaderPdfPage
              key={pageNumber}
              {...{ pdf, pageNumber, scale, registerRef }}
              totalPages={numPages}
              active={activePages.has(pageNumber)}
              placeholderWidth={Math.floor(intrinsicWidth * scale)}
              placeholderHeight={Math.floor(intrinsicHeight * scale)}
            />
          ))}
        </div>
        <SidewaysScrollbar scrollerRef={columnRef} />
      </div>
    </>
  )
}

function useInnerWidth(ref: RefObject<HTMLElement | null>, onMeasured: (width: number) => void) {
  // Calls the callback of the latest render, which compares with the current `containerWidth`,
  // without setting up the observer again.
  const report = useEffectEvent(onMeasured)
  useLayoutEffect(() => {
    const element = ref.current
    // Without `ResizeObserver` the column keeps the fallback width, and zooming still works.
    if (!element || typeof ResizeObserver === 'undefined') return
    const measure = () => report(element.clientWidth || FALLBACK_WIDTH)
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    // Measuring within the layout effect lets the real width replace the fallback before the
    // browser paints.
    measure()
    return () => observer.disconnect()
  }, [ref])
}

type PdfToolbarProps = {
  readonly slug: string
  readonly page: number
  readonly total: number
  readonly zoom: number
  readonly canDownloadSource: boolean
  readonly onPrev: () => void
  readonly onNext: () => void
  readonly onZoomOut: () => void
  readonly onZoomIn: () => void
}

/**
 * `actions` gathers the four callbacks. The paging buttons are disabled at the first and last
 * page, while the zoom buttons rely on the clamp in `zoomBy`.
 */
function PdfToolbar({ slug, page, total, zoom, canDownloadSource, ...actions }: PdfToolbarProps) {
  const divider = <span aria-hidden className="mx-2 h-4 w-px shrink-0 bg-border" />
  return (
    <div className="sticky top-(--sticky-top,0) z-1 flex min-h-12 flex-wrap items-center gap-1 bg-page text-center text-secondary tabular-nums">
      <ToolbarButton label={PDF_PREV_PAGE_LABEL} icon={ChevronUp} onClick={actions.onPrev} disabled={page <= 1} />
      {/* As wide as on the last page, so that the next button stays under the pointer. */}
      <span style={{ minWidth: `${pdfPageIndicator(total, total).length}ch` }}>{pdfPageIndicator(page, total)}</span>
      <ToolbarButton label={PDF_NEXT_PAGE_LABEL} icon={ChevronDown} onClick={actions.onNext} disabled={page >= total} />
      {divider}
      <ToolbarButton label={PDF_ZOOM_OUT_LABEL} icon={ZoomOut} onClick={actions.onZoomOut} />
      <span aria-live="polite" className="min-w-11">
        {pdfZoomLabel(zoom)}
      </span>
      <ToolbarButton label={PDF_ZOOM_IN_LABEL} icon={ZoomIn} onClick={actions.onZoomIn} />
      {divider}
      <DownloadLink {...{ slug, canDownloadSource }}>{DOWNLOAD_ORIGINAL_LABEL}</DownloadLink>
    </div>
  )
}
