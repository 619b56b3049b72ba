/*
 * Shows a button that starts a sync through `useGoogleMirrorSync`, or an inert one with the reason
 * where `canSync` is false. Around it, the outer component passes word that a newer server is
 * needed on to the host.
 */
import { useEffect, useEffectEvent } from 'react'
import { Button } from '../../renderer/shared/controls/button'
import { SYNC_NOW_IN_FLIGHT_LABEL, SYNC_NOW_LABEL, SYNC_NOW_NO_ACCESS_REASON } from '../editor/viewer/google-copy'
import { WebPartRoot } from '../kit/web-part-root'
import { onMirrorSyncNeedsNewer } from '../runtime/relay/document-families'
import { useGoogleMirrorSync } from './use-google-mirror-sync'

type SyncNowProps = {
  readonly slug: string
  readonly canSync: boolean
  /** Reads the document again. Without it, the whole page is refreshed. */
  readonly onSynced?: () => void
}

/** The web part that reads a mirrored document from Google again. */
export function WebMirrorSync({ onNeedsNewer, ...props }: SyncNowProps & { readonly onNeedsNewer: () => void }) {
  const reportNeedsNewer = useEffectEvent(onNeedsNewer)
  // Subscribes once per mount. The effect event calls the latest `onNeedsNewer`, so a new callback
  // needs no new subscription.
  useEffect(() => onMirrorSyncNeedsNewer(() => reportNeedsNewer()), [])
  return (
    <WebPartRoot>
      <SyncNowControl {...props} />
    </WebPartRoot>
  )
}

function SyncNowControl({ slug, canSync, onSynced }: SyncNowProps) {
  const { sync, syncing } = useGoogleMirrorSync(slug, onSynced)
  // This check comes after the hook, since React needs the same hooks in every render.
  if (!canSync) {
    return (
      <span data-tip={SYNC_NOW_NO_ACCESS_REASON} className="flex">
        <Button variant="link" aria-disabled aria-label={`${SYNC_NOW_LABEL} — ${SYNC_NOW_NO_ACCESS_REASON}`}>
          {SYNC_NOW_LABEL}
        </Button>
      </span>
    )
  }
  return (
    <span className="flex">
      <Button variant="link" busy={syncing} onClick={sync}>
        {syncing ? SYNC_NOW_IN_FLIGHT_LABEL : SYNC_NOW_LABEL}
      </Button>
    </span>
  )
}
