/** The document reader's texts for prose, pictures, PDFs and videos, and for what it can't show. */

export const READ_ONLY_EMPTY_TITLE = 'This document is empty'
export const READ_ONLY_EMPTY_BODY = 'Its text shows here once it has some.'
export const DOWNLOAD_ORIGINAL_LABEL = 'Download original'
export const DOWNLOAD_NO_ACCESS_REASON = "You don't have permission to download this file."
export const DRIVE_OPEN_LABEL = 'Open in Google Drive'

export const imageAlt = (title: string) => `Image: ${title}`

export const PDF_LOADING = 'Loading the PDF…'
export const PDF_PAGE_ERROR = "Couldn't show this page."
export const PDF_PREV_PAGE_LABEL = 'Previous page'
export const PDF_NEXT_PAGE_LABEL = 'Next page'
export const PDF_ZOOM_OUT_LABEL = 'Zoom out'
export const PDF_ZOOM_IN_LABEL = 'Zoom in'
export const pdfDocumentLabel = (title: string) => `PDF: ${title}`
/**
 * The page is printed as given, so it must count from 1.
 */
export const pdfPageLabel = (page: number, total: number) => `Page ${page} of ${total}`
export const pdfPageIndicator = (page: number, total: number) => `${page} / ${total}`
/**
 * Takes a percentage, not a factor: 66.7 gives "67%", while a factor of 1.5 would give "2%".
 */
export const pdfZoomLabel = (zoomPercent: number) => `${Math.round(zoomPercent)}%`

export const VIDEO_LOADING = 'Loading the video…'
export const VIDEO_LOAD_ERROR = "Couldn't load this video. Open the document again to retry."
export const VIDEO_PLAYBACK_ERROR = "This video can't be played here."
export const videoLabel = (title: string) => `Video: ${title}`

/**
 * The keys are the variants themselves, because ViewerFallbackVariant is derived from them. Each
 * `reason` must be a full sentence, since others may be joined after it.
 */
const FALLBACK_COPY = {
  'source-denied': { title: "You can't open this file", reason: "You don't have permission to see the original." },
  'no-original': { title: 'The original is missing', reason: 'The file behind this document is no longer stored.' },
  'no-preview': { title: 'No preview for this file', reason: "Vemra can't show this kind of file." },
  drive: { title: 'This file is in Google Drive', reason: "Vemra can't show it here." },
  'pdf-failed': { title: "Couldn't show this PDF", reason: "The file didn't load, or can't be read." },
}
const DRIVE_LINK_UNKNOWN = "Its link isn't known, so look for it in Google Drive."
/**
 * Says "below", so it fits only where the extracted text is rendered under the notice.
 */
const TEXT_FOLLOWS = 'The text that Vemra read from it is below.'

export type ViewerFallbackVariant = keyof typeof FALLBACK_COPY

/**
 * The caller picks the variant and passes what it knows of the document; the flags only add a
 * sentence or the download.
 */
type Fallback = {
  readonly variant: ViewerFallbackVariant
  readonly slug: string
  readonly hasExtractedText: boolean
  readonly canDownloadSource: boolean
  /** Of a Drive file. */
  readonly hasSourceLink?: boolean
}

/** The notice over a body that can't be shown. With a `downloadSlug`, it offers the original. */
export function resolveViewerFallbackNotice({
  variant,
  slug,
  hasExtractedText,
  canDownloadSource,
  hasSourceLink,
}: Fallback) {
  const { title, reason } = FALLBACK_COPY[variant]
  // The order is the reading order: the reason first, and last the sentence that points to the
  // text underneath. Conditions that don't hold leave false or undefined, which the filter drops
  // before joining. A missing `hasSourceLink` counts as an unknown link, but only for a Drive
  // file.
  const sentences = [
    reason,
    variant === 'drive' && !hasSourceLink && DRIVE_LINK_UNKNOWN,
    hasExtractedText && TEXT_FOLLOWS,
  ]
  // Only these two variants have an original to offer. In the others it is gone, withheld from
  // this person or kept in Google Drive, so `downloadSlug` stays null even with the right to
  // download: 'no-original' with `canDownloadSource` true still gives null.
  const hasStoredFile = variant === 'no-preview' || variant === 'pdf-failed'
  return {
    title,
    body: sentences.filter(Boolean).join(' '),
    downloadSlug: hasStoredFile && canDownloadSource ? slug : null,
  }
}
