import { DocContentEditor } from '../editor/document/doc-content-editor'
import { useKeptDocumentWriter } from '../editor/document/kept-document-writer'
import { type DocReaderView, extractedText } from './reader-view'

/** The reader's body for a text that can be edited. It has a file of its own so that reading never loads the editor. */
export function TextBody({
  doc,
  holdEditing = false,
}: {
  readonly doc: DocReaderView
  readonly holdEditing?: boolean
}) {
  return (
    <DocContentEditor
      docSlug={doc.slug}
      initialContent={extractedText(doc)}
      initialSavedAtISO={doc.updatedAt}
      renderStamp={doc.renderStamp}
      holdEditing={holdEditing}
      keptCopy={useKeptDocumentWriter(doc.id)}
    />
  )
}
