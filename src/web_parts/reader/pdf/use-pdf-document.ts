/*
 * Turns a PDF's bytes into an open document with the size of its first page. The effect loads the
 * library, waits for earlier teardowns, opens a copy of the bytes and measures page 1. Its
 * clean-up cancels the run and destroys the task.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import {
  destroyPdfLoadingTask,
  type PdfDocument,
  type PdfLoadingTask,
  type PdfRendererLoader,
  loadPdfRenderer as sharedLoader,
  waitForPdfTeardowns,
} from './pdf-renderer'

/** The size is the first page's, at scale 1. */
export type LoadedPdf = { readonly pdf: PdfDocument; readonly intrinsicWidth: number; readonly intrinsicHeight: number }

type Options = { readonly slug: string; readonly loadPdfRenderer?: PdfRendererLoader; readonly onError: () => void }

/** Opens the bytes, and closes the document when they change or the component goes. Null until it is open. */
export function usePdfDocument(bytes: Uint8Array | null, options: Options): LoadedPdf | null {
  const { slug, loadPdfRenderer = sharedLoader } = options
  const [loaded, setLoaded] = useState<LoadedPdf | null>(null)
  const onError = useEffectEvent(options.onError)

  useEffect(() => {
    if (!bytes) return
    let isCancelled = false
    // Declared outside `load`, so that the clean-up can reach a task that is still loading.
    let task: PdfLoadingTask | null = null

    async function load(kept: Uint8Array) {
      const openPdf = await loadPdfRenderer()
      await waitForPdfTeardowns()
      // A task opened after the clean-up ran would never be destroyed, since the clean-up had
      // found null.
      if (isCancelled) return
      task = openPdf(kept.slice()) // The worker takes over what it is given.
      const pdf = await task.promise
      if (isCancelled) return
      const firstPage = await pdf.getPage(1)
      const { width, height } = firstPage.getViewport({ scale: 1 })
      firstPage.cleanup()
      if (!isCancelled) setLoaded({ pdf, intrinsicWidth: width, intrinsicHeight: height })
    }

    load(bytes).catch((error) => {
      if (isCancelled) return
      console.warn('cortex.reader.pdf_load_failed', { slug, error: String(error) })
      onError()
    })
    return () => {
      isCancelled = true
      // Keeps the pages from being drawn from a document that is about to be destroyed.
      setLoaded(null)
      destroyPdfLoadingTask(task, { slug })
    }
  }, [bytes, slug, loadPdfRenderer])

  return bytes && loaded
}

export const readPdfBytes = async (response: Response) => new Uint8Array(await response.arrayBuffer())
