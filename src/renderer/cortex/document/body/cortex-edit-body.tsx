/*
 * Shows a document's web editor below the notice about unsaved text, and holds the button that
 * switches between reading and editing. A document without `editing` gets the caller's fallback
 * instead. The notice has its own ways out: it can save the kept text, ask whether the document
 * can be read, and have the caller open the editor again.
 */
import { type MouseEvent, type ReactNode, useState } from 'react'
import type { CortexDocument } from '../../../../bridge/cortex/cortex-document'
import { Button } from '../../../shared/controls/button'
import { BriefNotice } from '../../../shared/kept-text/brief-notice'
import { flushKept } from '../../../shared/kept-text/kept-saves'
import { documentPlace } from '../../../shared/kept-text/use-kept-document'
import { CORTEX_WEB_PARTS } from '../../cortex-web-parts'
import { WebLoadFailed } from '../../library/messages'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import { EditorSkeleton, ReaderNote } from './reader-pieces'

type Props = {
  document: CortexDocument
  workspaceId: string
  /** Shown when the document turns out not to be editable. */
  fallback: ReactNode
  /** Opens the editor again, on the newest version, unless that can't be read. */
  onReload: () => Promise<boolean>
}

/** The document's editor, under the notices about unsaved text. */
export function CortexEditBody({ document, workspaceId, fallback, onReload }: Props) {
  const { WebDocEditor } = CORTEX_WEB_PARTS
  const [pictureNeedsNewer, setPictureNeedsNewer] = useState(false)
  const place = documentPlace(document)
  // Comes after useState on purpose: above it, the number of hooks would change when `editing`
  // comes or goes.
  if (!document.editing) return fallback

  // True only if a fresh read answers 'ok'. Any other status gives false, and so does a rejected
  // call, which is logged. Only the yes or no is passed on; showing the new version is left to
  // onReload.
  async function readNewer() {
    try {
      return (await vemra.cortex.document(document.slug)).status === 'ok'
    } catch (error) {
      console.error('cortex.document_newer_failed', error)
      return false
    }
  }

  // The key mounts the editor again for another version, say from 'v1' to 'v2', while
  // pictureNeedsNewer lives outside it and stays set.
  return (
    <div className="max-w-3xl">
      {pictureNeedsNewer && <ReaderNote role="alert">{COPY.pictureNeedsNewer}</ReaderNote>}
      {place && <BriefNotice {...{ place, onReload, readNewer }} saveNow={() => void flushKept(place, true)} />}
      <WebLoadFailed key={document.updatedAt} message={COPY.editorFailed} event="cortex.editor_failed">
        <WebDocEditor
          document={document}
          workspaceId={workspaceId}
          onPictureNeedsNewer={() => setPictureNeedsNewer(true)}
          fallback={<EditorSkeleton />}
        />
      </WebLoadFailed>
    </div>
  )
}

type EditToggleProps = {
  /** Why the document can't be edited. */
  reason: string | null
  editing: boolean
  busy?: boolean
  onToggle: (event: MouseEvent) => void
}

/**
 * With a reason, the label stays “Edit” even while `editing` is true; “Done” needs both editing
 * and no reason.
 */
export function EditToggle({ reason, editing, busy, onToggle }: EditToggleProps) {
  return (
    <Button
      variant={editing ? 'primary' : 'secondary'}
      size="bar"
      busy={busy}
      disabledReason={reason}
      onClick={onToggle}
    >
      {editing && reason === null ? COPY.done : COPY.edit}
    </Button>
  )
}
