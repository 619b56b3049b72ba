/*
 * Draws one page of an open PDF while it is active, and holds its place in the column while it
 * isn't. The effect gets the page, records its unscaled size, then paints. A new document, page
 * number, scale or activity aborts that run first. The size is state of the component, so it
 * outlasts the canvas.
 */
import { memo, useCallback, useEffect, useRef, useState } from 'react'
import { PDF_PAGE_ERROR, pdfPageLabel } from '../../editor/viewer/reader-copy'
import { type PdfDocument, paintPdfPage } from './pdf-renderer'

type PdfPageProps = {
  readonly pdf: PdfDocument
  readonly pageNumber: number
  readonly totalPages: number
  readonly scale: number
  /** Only a page near the viewport holds a canvas. */
  readonly active: boolean
  readonly placeholderWidth: number
  readonly placeholderHeight: number
  readonly registerRef: (pageNumber: number, element: Element | null) => void
}

/** One page of a PDF. It keeps its own size once that is known, so that scrolling back doesn't move the others. */
export const DocReaderPdfPage = memo(function DocReaderPdfPage(props: PdfPageProps) {
  const { pdf, pageNumber, totalPages, scale, active, placeholderWidth, placeholderHeight, registerRef } = props
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const [ownSize, setOwnSize] = useState<{ readonly width: number; readonly height: number } | null>(null)
  const [status, setStatus] = useState<'rendering' | 'rendered' | 'failed'>('rendering')
  // Keeps its identity between renders. React calls a changed ref callback with null and then with
  // the element, which would unregister and register the page again.
  const register = useCallback((element: Element | null) => registerRef(pageNumber, element), [registerRef, pageNumber])

  useEffect(() => {
    const canvas = canvasRef.current
    // A scale of 0 comes from a first page without a width. `active` is a dependency, so the
    // effect runs again once the canvas is mounted.
    if (!active || !canvas || scale <= 0) return
    const controller = new AbortController()
    const { signal } = controller

    async function render(onto: HTMLCanvasElement) {
      const page = await pdf.getPage(pageNumber)
      try {
        if (signal.aborted || !onto.getContext('2d')) return
        setStatus('rendering')
        // Kept at scale 1, so the size for another zoom is a multiplication: 600 wide becomes 900
        // at scale 1.5.
        setOwnSize(page.getViewport({ scale: 1 }))
        await paintPdfPage(page, onto, { scale, pixelRatio: window.devicePixelRatio || 1, signal })
        if (!signal.aborted) setStatus('rendered')
      } finally {
        page.cleanup()
      }
    }

    render(canvas).catch((error) => {
      // An abort makes the paint reject too, and that is no failure of the page.
      if (signal.aborted) return
      console.warn('cortex.reader.pdf_page_render_failed', { pageNumber, error: String(error) })
      setStatus('failed')
    })
    return () => controller.abort()
  }, [pdf, pageNumber, scale, active])

  const width = ownSize ? Math.floor(ownSize.width * scale) : placeholderWidth
  const height = ownSize ? Math.floor(ownSize.height * scale) : placeholderHeight
  return (
    <div
      ref={register}
      style={{ width, height }}
      className="mx-auto shrink-0 scroll-mt-[calc(var(--sticky-top,0px)+3.5rem)] bg-paper outline outline-border -outline-offset-1"
    >
      {active && (
        <canvas
          ref={canvasRef}
          role="img"
          aria-label={pdfPageLabel(pageNumber, totalPages)}
          aria-busy={status === 'rendering'}
          hidden={status === 'failed'}
          className="size-full"
        />
      )}
      {active && status === 'failed' && (
        <p className="grid size-full place-items-center bg-surface text-secondary">{PDF_PAGE_ERROR}</p>
      )}
    </div>
  )
})
