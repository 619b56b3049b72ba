import { type CortexFileKind, resolveCortexFileKind } from '../../bridge/cortex/cortex-file-kinds'
import { bareMimeType } from '../../bridge/cortex/cortex-upload'
import type { DocReaderView } from './reader-view'

export type ViewerKind = Exclude<CortexFileKind, 'markdown'> | 'text'

export type DocRenderBranch = {
  readonly kind: ViewerKind
  /** Set when the kind needs a stored file and there is none. It then equals `kind`. */
  readonly missingOriginalKind: ViewerKind | null
}

type SourceFacts = Pick<DocReaderView, 'sourceMimeType' | 'sourceUrl' | 'hasOriginal'>

const STORED_FILE_KINDS: readonly ViewerKind[] = ['image', 'video', 'csv', 'pdf', 'word', 'presentation']
const WORKBOOK_TYPE = /ms-excel|spreadsheetml/
const WORKBOOK_ADDRESS = /^[^?#]*\.xlsx?(?:[?#]|$)/i

/** Which body shows a document. */
export function resolveCortexDocRenderBranch(doc: SourceFacts): DocRenderBranch {
  return { kind: resolveCortexViewerKind(doc), missingOriginalKind: resolveMissingOriginalKind(doc) }
}

function resolveCortexViewerKind({ sourceMimeType, sourceUrl }: SourceFacts): ViewerKind {
  const kind = resolveCortexFileKind({ mimeType: sourceMimeType, sourceUrl })
  return kind === 'markdown' ? 'text' : kind
}

function resolveMissingOriginalKind(doc: SourceFacts): ViewerKind | null {
  const kind = resolveCortexViewerKind(doc)
  return !doc.hasOriginal && STORED_FILE_KINDS.includes(kind) ? kind : null
}

export const isEditableViewerKind = (kind: ViewerKind) => kind === 'text'

/** A workbook is of the kind "csv", but its file is no text. */
export function isWorkbook({ sourceMimeType, sourceUrl }: SourceFacts): boolean {
  const type = bareMimeType(sourceMimeType ?? '')
  return !type.endsWith('/csv') && (WORKBOOK_TYPE.test(type) || WORKBOOK_ADDRESS.test(sourceUrl ?? ''))
}
