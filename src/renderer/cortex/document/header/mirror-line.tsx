/*
 * Shows how long ago a mirrored document was last synced, beside a sync control taken from the web
 * parts. Once that control calls `onNeedsNewer`, a status message replaces it for as long as this
 * component stays mounted, since nothing sets the flag back. A failure while the control renders
 * is caught around it alone, so the age stays on the page.
 */
import { type ReactNode, useState } from 'react'
import type { CortexDocument } from '../../../../bridge/cortex/cortex-document'
import { errorName } from '../../../../bridge/error-name'
import { FormError } from '../../../shared/fields/form-error'
import { ErrorBoundary } from '../../../shared/layout/error-boundary'
import { CORTEX_WEB_PARTS } from '../../cortex-web-parts'
import { relativeAge } from '../../library/relative-age'
import { DOCUMENT_COPY as COPY } from '../document-copy'

type Props = { slug: string; mirror: NonNullable<CortexDocument['mirror']>; now: number; onSynced: () => void }

/** When a mirrored document was last synced, and the control that syncs it now. */
export function MirrorLine({ slug, mirror: { lastSyncedAt, canSync }, now, onSynced }: Props) {
  const { WebMirrorSync } = CORTEX_WEB_PARTS
  const [needsNewer, setNeedsNewer] = useState(false)
  // Null means there is no sync time to word, and the age is then left out.
  const age = lastSyncedAt === null ? null : relativeAge(lastSyncedAt, now)
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 text-muted">
      {age && <span>{COPY.lastSynced(age)}</span>}
      {needsNewer && <p role="status">{COPY.syncNeedsNewer}</p>}
      {!needsNewer && (
        <SyncLoadFailed>
          <WebMirrorSync {...{ slug, canSync, onSynced }} onNeedsNewer={() => setNeedsNewer(true)} />
        </SyncLoadFailed>
      )}
    </div>
  )
}

/**
 * Logs the name of the error under a fixed event, and shows a form error in the control's place.
 */
function SyncLoadFailed({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary
      onError={(error) => console.error('cortex.mirror_sync_failed', { error: errorName(error) })}
      fallback={() => <FormError>{COPY.syncFailedToOpen}</FormError>}
    >
      {children}
    </ErrorBoundary>
  )
}
