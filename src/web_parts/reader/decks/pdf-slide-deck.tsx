/*
 * Downloads a deck's PDF export, opens it and draws its pages as pictures for the shared deck
 * layout. Each page may be drawn at two widths, one for the stage and one for the rail, by two
 * separate runs of the same hook. A failure to get or open the file is reported through
 * onUnavailable and ends this way of showing the deck, whereas a page that can't be drawn only
 * marks its own slide as failed.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { exportPdfHref } from '../../editor/viewer/document-addresses'
import { SLIDE_DECK_MAX_PAGES } from '../../editor/viewer/google-copy'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { codeFrom, RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import type { SlidePicture } from '../../slides/slide-preview'
import type { BodyProps, DocBodyContext, ReaderFetch } from '../doc-body-context'
import { type PdfDocument, rasterizePdfPageToDataUrl } from '../pdf/pdf-renderer'
import { type LoadedPdf, readPdfBytes, usePdfDocument } from '../pdf/use-pdf-document'
import { CortexSlideDeck } from './cortex-slide-deck'
import { SlidesLoading } from './deck-notices'
import { useRememberedSlide } from './slide-memory'
import { clampSlide, slidesNear } from './slide-positions'

/** How many slides on each side of the current one get a thumbnail. */
const RASTER_WINDOW = 10
/** In CSS pixels. */
const STAGE_TARGET_WIDTH = 1280
const THUMB_TARGET_WIDTH = 160
/** The current slide and its neighbours are kept at the stage's size, so that a step shows the next one at once. */
const STAGE_SLIDES = 3
const EXPORT_CONTEXT = 'cortex.reader.slides_export'
/**
 * Defined once out here because the download effect depends on the function's identity: a new one
 * on each render would start the download again.
 */
const DEFAULT_PDF_FETCH: ReaderFetch = (address) => webFetch(address)

export type ExportFailureReason = 'too_large' | 'private' | 'unavailable'
export type Rasterize = typeof rasterizePdfPageToDataUrl

type PdfSlideDeckProps = BodyProps & {
  readonly rasterize?: Rasterize
  readonly onUnavailable: (reason: ExportFailureReason) => void
}

/** A deck from Google's PDF export of it, which only a deck that anybody may open has. */
export function PdfSlideDeck({ ctx, rasterize = rasterizePdfPageToDataUrl, onUnavailable }: PdfSlideDeckProps) {
  const { doc, loadPdfRenderer, pdfFetch = DEFAULT_PDF_FETCH } = ctx
  const { slug } = doc
  const [bytes, setBytes] = useState<Uint8Array | null>(null)
  // Lets the effect call the newest callback without depending on it, so a parent that passes a
  // new function on each render doesn't cause another download.
  const giveUp = useEffectEvent(onUnavailable)
  useEffect(() => {
    let isWanted = true
    void readExport(slug, pdfFetch).then((result) => {
      if (!isWanted) return
      // A string is a failure reason, anything else the bytes of the file.
      if (typeof result === 'string') giveUp(result)
      else setBytes(result)
    })
    // The request itself runs on, but its result is ignored after an unmount or a change of slug.
    return () => {
      isWanted = false
    }
  }, [slug, pdfFetch])

  const loaded = usePdfDocument(bytes, { slug, loadPdfRenderer, onError: () => onUnavailable('unavailable') })
  return loaded ? <RasterizedDeck {...loaded} doc={doc} rasterize={rasterize} /> : <SlidesLoading />
}

async function readExport(slug: string, pdfFetch: ReaderFetch): Promise<Uint8Array | ExportFailureReason> {
  try {
    const response = await pdfFetch(exportPdfHref(slug))
    // The await keeps failures while reading the body inside this try. Without it they would
    // reject the promise, and the caller has no handler for that.
    return await (response.ok ? readPdfBytes(response) : readExportFailureReason(response))
  } catch (error) {
    reportFailure(error, { context: EXPORT_CONTEXT })
    return 'unavailable'
  }
}

async function readExportFailureReason(response: Response): Promise<ExportFailureReason> {
  // A body that isn't JSON is logged and leaves this undefined, so the status is still reported
  // below.
  const body: unknown = await response.json().catch((error) => {
    console.warn('cortex.reader.slides_export_error_unreadable', { error: String(error) })
  })
  reportFailure(new RequestFailure(response.status, body ?? null), { context: EXPORT_CONTEXT })
  const code = codeFrom(body)
  if (code === 'too_large') return code
  // Takes both the status and the code to count as private, since the caller remembers that answer
  // for later.
  return response.status === 403 && code === 'private' ? code : 'unavailable'
}

type RasterizedDeckProps = LoadedPdf & Pick<DocBodyContext, 'doc'> & { readonly rasterize: Rasterize }

function RasterizedDeck({ doc, pdf, intrinsicWidth, intrinsicHeight, rasterize }: RasterizedDeckProps) {
  const total = Math.min(pdf.numPages, SLIDE_DECK_MAX_PAGES)
  const [position, choose] = useRememberedSlide(doc.slug)
  // The remembered position may lie beyond the end if the deck has become shorter.
  const selectedIndex = clampSlide(position, total)
  const forStage = slidesNear(selectedIndex, total, STAGE_SLIDES)
  // With 10 on each side this is 21 slides, the current one included.
  const forRail = slidesNear(selectedIndex, total, 2 * RASTER_WINDOW + 1)
  // Large pictures are dropped once they are out of reach, while the small ones of the rail stay.
  const stage = usePagePictures({ pdf, rasterize, width: STAGE_TARGET_WIDTH, wanted: forStage, keepsOthers: false })
  const rail = usePagePictures({ pdf, rasterize, width: THUMB_TARGET_WIDTH, wanted: forRail, keepsOthers: true })

  const previewOf = (index: number, picture?: SlidePicture) => ({
    slideId: `page-${index + 1}`,
    tokens: [],
    ...picture,
  })
  return (
    <CortexSlideDeck
      slidePreviews={Array.from({ length: total }, (_, index) => previewOf(index, rail(index)))}
      stagePreview={previewOf(selectedIndex, stage(selectedIndex))}
      selectedIndex={selectedIndex}
      onSelect={choose}
      renderedTotal={total}
      realTotal={pdf.numPages}
      deckTitle={doc.title}
      deckAspect={intrinsicWidth / intrinsicHeight}
      sourceUrl={doc.sourceUrl}
    />
  )
}

type PagePictureOptions = {
  readonly pdf: PdfDocument
  readonly rasterize: Rasterize
  readonly width: number
  /** Page positions from 0, the most urgent first. */
  readonly wanted: readonly number[]
  /** Whether a picture stays when it is no longer wanted. */
  readonly keepsOthers: boolean
}

/** Makes pictures of the wanted pages, one after the other, and gives the function that looks one up. */
function usePagePictures({ pdf, rasterize, width, wanted, keepsOthers }: PagePictureOptions) {
  const [pictures, setPictures] = useState<ReadonlyMap<number, SlidePicture>>(new Map())
  // A failed page has an entry too, so it isn't tried again as long as that entry stays.
  const next = wanted.find((index) => !pictures.has(index))
  // Sees the latest wanted list even if the drawing began before a step. Old pictures go only when
  // a new one arrives: moving the stage from position 5 to 6 draws 7, and storing it drops 4.
  const add = useEffectEvent((index: number, picture: SlidePicture) => {
    setPictures((before) =>
      new Map([...before].filter(([at]) => keepsOthers || wanted.includes(at))).set(index, picture),
    )
  })

  // Storing a picture renders again, which yields a new next and so starts the following page. A
  // step that changes next aborts the page being drawn, and one that leaves it the same lets the
  // drawing finish.
  useEffect(() => {
    if (next === undefined) return
    const controller = new AbortController()
    const { signal } = controller
    async function pictureOf(index: number): Promise<string> {
      const page = await pdf.getPage(index + 1)
      // Drawn in device pixels: a width of 160 becomes 320 at a ratio of 2. The page is cleaned up
      // after success and failure alike.
      return rasterize(page, width * (window.devicePixelRatio || 1), signal).finally(() => page.cleanup())
    }
    pictureOf(next).then(
      (thumbnailUrl) => signal.aborted || add(next, { status: 'resolved', thumbnailUrl }),
      (error) => {
        if (signal.aborted) return
        console.warn('cortex.reader.pdf_page_render_failed', { pageNumber: next + 1, error: String(error) })
        add(next, { status: 'failed' })
      },
    )
    // Both handlers above check the signal, so an aborted page is neither stored nor marked as
    // failed and can be drawn later.
    return () => controller.abort()
  }, [pdf, rasterize, width, next])

  // A wanted page without an entry is loading or waiting its turn. One outside the window gets no
  // status at all.
  return (index: number): SlidePicture => pictures.get(index) ?? (wanted.includes(index) ? { status: 'loading' } : {})
}
