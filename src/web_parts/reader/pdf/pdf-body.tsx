/*
 * Fetches a PDF's bytes, opens them and shows the pages, with a loading note until then. Bytes
 * flow from `useKeptPdfBytes` into `usePdfDocument`, whose result is spread into `PdfPages`. Both
 * steps can fail, and both failures end in the same `onError`, which swaps the viewer for a
 * notice.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { PDF_LOADING } from '../../editor/viewer/reader-copy'
import type { BodyProps, DocBodyContext } from '../doc-body-context'
import { NoticeBody } from '../notice-bodies'
import { extractedText } from '../reader-view'
import { type KeptFileOptions, reportKeptFileFailure, useKeptDocumentFile } from '../use-kept-document-file'
import { ViewerNote } from '../viewer-pieces'
import { PdfPages } from './pdf-pages'
import { readPdfBytes, usePdfDocument } from './use-pdf-document'

/** A PDF's pages. If the file can't be had or read, a notice and its text take their place for good. */
export function PdfBody({ ctx }: BodyProps) {
  const [hasFailed, setFailed] = useState(false)
  // Leaving the viewer out unmounts it, which also closes the document it had open.
  if (hasFailed) return <NoticeBody ctx={ctx} variant="pdf-failed" />
  return (
    <div className="relative">
      <DocReaderPdfViewer {...ctx} title={ctx.doc.title} onError={() => setFailed(true)} />
      {/* The pages are pictures, so a screen reader gets the text here. */}
      <div className="sr-only">{extractedText(ctx.doc)}</div>
    </div>
  )
}

type ViewerProps = Pick<DocBodyContext, 'doc' | 'fileAccess' | 'canDownloadSource' | 'loadPdfRenderer' | 'pdfFetch'> & {
  readonly title: string
  readonly onError: () => void
}

function DocReaderPdfViewer(props: ViewerProps) {
  const { doc, title, fileAccess, canDownloadSource, loadPdfRenderer, pdfFetch, onError } = props
  const { slug } = doc
  const { data: bytes, error } = useKeptPdfBytes({ doc, access: fileAccess, fetchSource: pdfFetch })
  // `bytes` is null until the file is there, and the hook then opens nothing. It reports its own
  // failures through `onError`.
  const loaded = usePdfDocument(bytes, { slug, loadPdfRenderer, onError })

  // The parent passes a new `onError` at each render. As an effect event it stays out of the
  // dependencies, so one error is reported once.
  const fail = useEffectEvent(onError)
  useEffect(() => {
    if (!error) return
    reportKeptFileFailure(error, 'cortex.reader.pdf_fetch')
    fail()
  }, [error])

  if (!loaded) return <ViewerNote>{PDF_LOADING}</ViewerNote>
  return <PdfPages {...loaded} {...{ slug, title, canDownloadSource }} />
}

const useKeptPdfBytes = (options: KeptFileOptions) => useKeptDocumentFile(options, readPdfBytes)
