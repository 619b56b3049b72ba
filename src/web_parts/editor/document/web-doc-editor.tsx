/*
 * Wraps the document editor for the desktop app and connects it to what lies around it. The
 * document is checked first, and one that doesn't fit the schema shows the fallback instead.
 * Around the editor, one root element serves the pictures, the kept text and a watch for version
 * conflicts, which reads the save line from the DOM. Another slug mounts a new editor, while the
 * root and its watch stay.
 */
import { type ReactNode, type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { z } from 'zod'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { editingDocument, onPictureNeedsNewer } from '../../../renderer/shared/cortex/cortex-editor-answers'
import { showCortexPictures } from '../../../renderer/shared/cortex/cortex-pictures'
import { useKeptDocument } from '../../../renderer/shared/kept-text/use-kept-document'
import { WebPartRoot } from '../../kit/web-part-root'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { EditorWidgets } from '../../widgets/editor-widgets'
import { DocContentEditor } from './doc-content-editor'

const CONFLICT_LINE = '[data-testid="cortex-doc-conflict"]'

/**
 * An empty text can be edited, but an empty slug or date can't: the editor needs the one as its
 * `docSlug` and the other as the time of the last save.
 */
const editableDocumentSchema = z.object({
  slug: z.string().min(1),
  updatedAt: z.string().min(1),
  editing: z.object({ contentMarkdown: z.string() }),
})

type DesktopDocEditorProps = {
  readonly document: CortexDocument
  readonly workspaceId: string
  /** Shown when the document can't be edited here. */
  readonly fallback?: ReactNode
}

type WebDocEditorProps = DesktopDocEditorProps & { readonly onPictureNeedsNewer: () => void }

/** The web part that edits a document: the editor, with its widgets, its pictures and its unsaved text kept. */
export function WebDocEditor(props: WebDocEditorProps) {
  const { document, workspaceId, fallback } = props
  const rootRef = useRef<HTMLDivElement>(null)
  // While rendering, so that the relay knows the document before any effect of the editor saves it.
  if (document.documentId !== null) editingDocument(document.slug, document.documentId)
  // `useKeptDocument` gives the callback that hears of conflicts, so the kept text follows what
  // the save line shows.
  useConflictWatch(rootRef, useKeptDocument(rootRef, document))

  // Lets the single registration below call the prop of the latest render.
  const onNeedsNewer = useEffectEvent(() => props.onPictureNeedsNewer())
  useEffect(() => onPictureNeedsNewer(() => onNeedsNewer()), [])
  useEffect(() => (rootRef.current ? showCortexPictures(rootRef.current) : undefined), [])

  return (
    <WebPartRoot ref={rootRef}>
      <EditorWidgets key={document.slug} slug={document.slug}>
        <DesktopDocEditor {...{ document, workspaceId, fallback }} />
      </EditorWidgets>
    </WebPartRoot>
  )
}

function DesktopDocEditor({ document, workspaceId, fallback }: DesktopDocEditorProps) {
  const editable = readDesktopDocEditing(document)
  if (!editable) return fallback
  const { slug, contentMarkdown, updatedAt } = editable
  return (
    <WorkspaceQueryProvider workspaceId={workspaceId}>
      <DocContentEditor docSlug={slug} initialContent={contentMarkdown} initialSavedAtISO={updatedAt} autoFocus />
    </WorkspaceQueryProvider>
  )
}

function readDesktopDocEditing(document: CortexDocument) {
  // `safeParse` doesn't throw: on a mismatch `data` is undefined, which becomes null here and the
  // fallback above.
  const editable = editableDocumentSchema.safeParse(document).data
  return editable ? { slug: editable.slug, updatedAt: editable.updatedAt, ...editable.editing } : null
}

/** The editor tells nobody of a version conflict: its save line is the only sign. Calls `onChange` as that comes and goes. */
function useConflictWatch(rootRef: RefObject<HTMLElement | null>, onChange: (hasConflict: boolean) => void) {
  const report = useEffectEvent(onChange)
  useEffect(() => {
    const root = rootRef.current
    if (!root) return
    // Starting at false means that a document without a conflict reports nothing at first. After
    // that only a change is reported, however often the DOM changes while someone types.
    let hadConflict = false
    const check = () => {
      const hasConflict = root.querySelector(CONFLICT_LINE) !== null
      if (hasConflict !== hadConflict) report(hasConflict)
      hadConflict = hasConflict
    }
    const changes = new MutationObserver(check)
    // The attribute matters as much as the children. When the save line goes from "over the cap"
    // to "conflict", React keeps the same paragraph and changes its test id and text, so no
    // element is added or removed.
    changes.observe(root, { childList: true, subtree: true, attributeFilter: ['data-testid'] })
    // The observer tells only of later changes, so a conflict line that is already there is found
    // by this call.
    check()
    return () => changes.disconnect()
  }, [rootRef])
}
