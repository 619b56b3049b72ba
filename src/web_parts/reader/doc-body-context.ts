import type { ReactNode } from 'react'
import type { PdfRendererLoader } from './pdf/pdf-renderer'
import type { DocReaderView } from './reader-view'
import type { ViewerKind } from './render-branch'

/** `webFetch`, or what a host puts in its place. */
export type ReaderFetch = (address: string, init?: RequestInit) => Promise<Response>

/** Whether the person may read the stored file. While that is being checked, both are false. */
export type FileAccess = { readonly confirmed: boolean; readonly checkFailed: boolean }

/** What every body of the reader gets. */
export type DocBodyContext = {
  readonly doc: DocReaderView
  readonly kind: ViewerKind
  readonly canDownloadSource: boolean
  readonly fileAccess: FileAccess
  readonly holdEditing: boolean
  /** Shown for a blank text, in place of the usual notice. */
  readonly emptyProseFallback?: ReactNode
  /** The count is null until the file is read, and for a file that is too large to count. */
  readonly onCsvRowCount?: (slug: string, rowCount: number | null) => void
  readonly csvFetch?: ReaderFetch
  readonly pdfFetch?: ReaderFetch
  readonly sheetFetch?: ReaderFetch
  readonly loadPdfRenderer?: PdfRendererLoader
}

export type BodyProps = { readonly ctx: DocBodyContext }
