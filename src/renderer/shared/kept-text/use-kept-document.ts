import { type RefObject, useEffect, useState } from 'react'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { CORTEX_DOC_CONTENT_MAX_BYTES } from '../../../bridge/cortex/cortex-limits'
import { useKeptPages } from '../reads/kept-pages'
import { workspaceToRead } from '../workspace/use-workspaces'
import { isLargerThan } from './is-larger-than'
import { briefPaused, closeKeptBrief, keptBrief, noteBriefText, openKeptBrief } from './kept-briefs'
import { documentSaves } from './kept-saves'
import type { KeptPlace } from './kept-text-state'
import { markdownIn, putInEditor, whenEditor } from './when-editor'

const DOCUMENT_MAX_BYTES = CORTEX_DOC_CONTENT_MAX_BYTES

export function documentPlace({ documentId }: Pick<CortexDocument, 'documentId'>): KeptPlace | null {
  return documentId === null ? null : { kind: 'document', placeId: documentId }
}

/**
 * Keeps what is typed into the document editor under `root`. The document is the one of the first render: a new version
 * needs a new editor. The editor calls the returned function when its own conflict line appears or goes.
 */
export function useKeptDocument(root: RefObject<HTMLElement | null>, document: CortexDocument) {
  const workspaces = useKeptPages()?.workspaces
  const [first] = useState({ document, workspace: (workspaces && workspaceToRead(workspaces)) ?? '' })
  useEffect(() => (root.current ? bindEditor(root.current, first.document, first.workspace) : undefined), [root, first])

  return (stopped: boolean) => {
    const place = documentPlace(first.document)
    if (stopped && place) briefPaused(place)
  }
}

function bindEditor(root: HTMLElement, document: CortexDocument, workspace: string) {
  const { slug, title, editing, updatedAt: lastEditedAt } = document
  const place = documentPlace(document)
  if (!place || !editing) return undefined
  const { contentMarkdown } = editing
  const restored = openKeptBrief({ ...place, slug, title, contentMarkdown, lastEditedAt }, workspace)
  const { generation } = keptBrief(place)

  let stopListening: (() => void) | undefined
  const stopWaiting = whenEditor(root, (editor) => {
    const note = () => {
      const content = markdownIn(editor)
      const record = keptBrief(place)
      // Once the base was replaced, this editor's text no longer builds on what the server confirmed.
      const base = record.generation === generation ? record.confirmed?.contentMarkdown : undefined
      noteBriefText(place, content, base ?? contentMarkdown, isLargerThan(content, DOCUMENT_MAX_BYTES))
    }
    editor.on('update', note)
    stopListening = () => editor.off('update', note)
  })
  const stopRestoring = restored === null ? undefined : putInEditor(root, restored)

  return () => {
    stopWaiting()
    stopRestoring?.()
    stopListening?.()
    closeKeptBrief(place)
    setTimeout(() => void documentSaves.flush(place)) // After the editor's own last save, which this one then waits for.
  }
}
