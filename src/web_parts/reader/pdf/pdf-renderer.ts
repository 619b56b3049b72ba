import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import { within } from '../../../bridge/time/start-timer'

const PDF_TEARDOWN_WAIT_MS = 3_000
/** Chromium leaves a canvas empty, without an error, if one side is longer. */
const MAX_CANVAS_SIDE = 65_535
const MAX_CANVAS_PIXELS = 2 ** 26

export type PdfPage = Pick<PDFPageProxy, 'getViewport' | 'render' | 'cleanup'>
export type PdfDocument = Pick<PDFDocumentProxy, 'numPages'> & { getPage(pageNumber: number): Promise<PdfPage> }
export type PdfLoadingTask = { readonly promise: Promise<PdfDocument>; destroy(): unknown }
export type PdfRendererLoader = () => Promise<OpenPdf>
type OpenPdf = (bytes: Uint8Array) => PdfLoadingTask

const pendingTeardowns = new Set<Promise<unknown>>()

export const loadPdfRenderer = createPdfRendererLoader()

/** All callers share one load of the library. One that failed is tried again by the next. */
export function createPdfRendererLoader(
  importPdfRenderer: () => Promise<{ openPdf: OpenPdf }> = () => import('./open-pdf'),
): PdfRendererLoader {
  let loading: Promise<OpenPdf> | null = null
  return () => {
    loading ??= importPdfRenderer().then(
      ({ openPdf }) => openPdf,
      (error) => {
        loading = null
        throw error
      },
    )
    return loading
  }
}

/** Never throws. `context` goes into the log. */
export function destroyPdfLoadingTask(task: PdfLoadingTask | null, context: object): void {
  if (!task) return
  const teardown: Promise<unknown> = new Promise((resolve) => resolve(task.destroy()))
    .catch((error) => console.warn('cortex.reader.pdf_destroy_failed', { ...context, error: String(error) }))
    .finally(() => pendingTeardowns.delete(teardown))
  pendingTeardowns.add(teardown)
}

/** Lets earlier documents free their memory before the next one opens, without waiting for one that hangs. */
export async function waitForPdfTeardowns(): Promise<void> {
  if (pendingTeardowns.size === 0) return
  await within(Promise.all(pendingTeardowns), PDF_TEARDOWN_WAIT_MS)
}

type PaintOptions = { readonly scale: number; readonly pixelRatio?: number; readonly signal?: AbortSignal }

/** Sizes the canvas's pixel buffer for the page, and renders it there: a very long one less sharply. An abort rejects. */
export async function paintPdfPage(
  page: PdfPage,
  canvas: HTMLCanvasElement,
  { scale, pixelRatio: wantedRatio = 1, signal }: PaintOptions,
): Promise<void> {
  const viewport = page.getViewport({ scale })
  const { width, height } = viewport
  const largestRatio = Math.min(
    MAX_CANVAS_SIDE / Math.max(width, height),
    Math.sqrt(MAX_CANVAS_PIXELS / width / height),
  )
  const pixelRatio = Math.min(wantedRatio, largestRatio)
  canvas.width = Math.max(1, Math.floor(width * pixelRatio))
  canvas.height = Math.max(1, Math.floor(height * pixelRatio))
  const transform = pixelRatio === 1 ? undefined : [pixelRatio, 0, 0, pixelRatio, 0, 0]
  const task = page.render({ canvas, viewport, transform })
  const cancel = () => task.cancel()
  if (signal?.aborted) cancel()
  signal?.addEventListener('abort', cancel)
  try {
    await task.promise
  } finally {
    signal?.removeEventListener('abort', cancel)
  }
}

/** The page as a PNG that is `targetWidth` pixels wide. */
export async function rasterizePdfPageToDataUrl(page: PdfPage, targetWidth: number, signal?: AbortSignal) {
  const { width } = page.getViewport({ scale: 1 })
  const canvas = document.createElement('canvas')
  if (!canvas.getContext('2d')) throw new Error('no 2d canvas context')
  await paintPdfPage(page, canvas, { scale: width > 0 ? targetWidth / width : 1, signal })
  return canvas.toDataURL('image/png')
}
