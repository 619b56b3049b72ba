/** The addresses of a document's file, as the relay's viewer family serves them. */

const documentPath = (slug: string) => `/api/cortex/documents/${encodeURIComponent(slug)}`

/** With `download` it is for a link only: the reader takes the click, and the relay doesn't serve it. */
export const sourceHref = (slug: string, download = false) =>
  `${documentPath(slug)}/source${download ? '?download=1' : ''}`

/** Answers a short-lived address of a video. */
export const sourceSignedUrlHref = (slug: string) => `${documentPath(slug)}/source-url`

export const exportPdfHref = (slug: string) => `${documentPath(slug)}/export/pdf`

/** `tabNumber` counts from 1. */
export const exportSheetHref = (slug: string, tabNumber: number) =>
  `${documentPath(slug)}/export/sheet?tab=${tabNumber}`

export const syncHref = (slug: string) => `${documentPath(slug)}/sync`

export const slidesListHref = (slug: string) => `${documentPath(slug)}/slides`

export const slidesThumbnailsHref = (slug: string, slideIds: readonly string[]) =>
  `${documentPath(slug)}/slides/thumbnails?ids=${slideIds.map(encodeURIComponent).join(',')}`
