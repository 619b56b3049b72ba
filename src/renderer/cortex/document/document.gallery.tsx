/*
 * Shows the small parts of a document's page side by side, each in the states it can take, without
 * reading a document. The states are set by plain props, the callbacks handed over do nothing, and
 * the times are fixed, so the section looks the same on each visit.
 */
import { Specimen } from '../../shared/gallery/specimen'
import { EditToggle } from './body/cortex-edit-body'
import { EditorSkeleton, PaneSkeleton, ReaderNote, ViewerSkeleton } from './body/reader-pieces'
import { DOCUMENT_COPY } from './document-copy'
import { MirrorLine } from './header/mirror-line'

export const TITLE = 'A document’s page'

const SYNCED = { lastSyncedAt: '2026-03-07T09:00:00Z', canSync: true }
/**
 * Two hours after `lastSyncedAt`. Passing a fixed time instead of the clock keeps the age of the
 * mirror from growing; change both times together to keep that gap.
 */
const NOW = Date.parse('2026-03-07T11:00:00Z')
const doNothing = () => {}

export function Section() {
  return (
    <div className="grid gap-6 lg:grid-cols-2">
      <Specimen title="Edit, opening, editing, not editable">
        <EditToggle reason={null} editing={false} onToggle={doNothing} />
        <EditToggle reason={null} editing={false} busy onToggle={doNothing} />
        <EditToggle reason={null} editing onToggle={doNothing} />
        <EditToggle reason={DOCUMENT_COPY.editNotHere} editing={false} onToggle={doNothing} />
      </Specimen>
      <Specimen title="A mirrored document">
        <MirrorLine slug="gallery" mirror={SYNCED} now={NOW} onSynced={doNothing} />
      </Specimen>
      <Specimen title="A note above the body">
        <ReaderNote>{DOCUMENT_COPY.pictureNeedsNewer}</ReaderNote>
      </Specimen>
      <Specimen title="The editor is loading">
        <EditorSkeleton />
      </Specimen>
      <Specimen title="A file is loading">
        <ViewerSkeleton label={DOCUMENT_COPY.viewerLoading} />
      </Specimen>
      <Specimen title="A pane is loading">
        <PaneSkeleton />
      </Specimen>
    </div>
  )
}
