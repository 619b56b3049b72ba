import { CALL_DETECTED_COPY } from '../../../bridge/recorder/recorder-copy'
import { RECORDER_PERMISSIONS, type RecordingState } from '../../../bridge/recorder/recorder-state'
import { Button } from '../../shared/controls/button'
import { Specimen } from '../../shared/gallery/specimen'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { closingOf, OfferCard } from '../../shared/recorder/offer-card'
import { Transcript } from '../../shared/recorder/transcript'
import { RecorderNotice } from './recorder-notice'
import { RecorderStatus } from './recorder-status'
import { useNoticeClosing } from './use-notice-closing'

export const TITLE = 'The recorder'

const AT = '2026-03-02T09:00:00.000Z'
const meeting = { id: 'review', title: 'Harbour Hall: reflector review', app: 'meet' } as const
const RECORDING: RecordingState = {
  status: 'recording',
  meeting,
  startedAt: AT,
  live: false,
  stopping: false,
  paused: false,
  byHand: false,
  stopsAt: null,
  notice: 'sent',
  lost: null,
  signedOut: false,
}
const WORKSPACES = ['Tidewell', 'Quiet Schools', 'The Society for the Study of Very Long Reverberation']

const NOTICES: Readonly<Record<string, RecorderView>> = {
  detected: { status: 'call-detected', meeting: { ...meeting, title: null }, noticedAt: AT },
  preparing: { status: 'preparing', meeting },
  recording: RECORDING,
  paused: { ...RECORDING, paused: true, notice: null },
  troubled: { ...RECORDING, notice: 'not-sent', lost: 'picture' },
  checkIn: { ...RECORDING, meeting: { id: 'by-hand', title: null, app: null }, notice: null, stopsAt: AT },
  dismissed: { status: 'skipped', meeting, message: 'You chose not to record it.', canRecord: true, notetaker: null },
  taken: { status: 'skipped', meeting, message: 'Idris is already recording it.', canRecord: false, notetaker: null },
  failed: { status: 'failed', meeting, message: "The recording didn't start.", canRecord: true },
  unavailable: { status: 'unavailable' },
  permissions: { status: 'needs-permission', missing: RECORDER_PERMISSIONS },
  workspaces: { status: 'needs-workspace', workspaces: WORKSPACES.map((name) => ({ id: name, name })) },
}

const LINES = [
  { id: '1', startedAt: 0, speaker: 'Maren Solberg', text: 'Good morning. How was the rehearsal?', final: true },
  { id: '2', startedAt: 3, speaker: 'Sunniva Lie', text: "Better, but the cellos still can't", final: false },
]
const WINDOW_CLASS = 'flex w-64 flex-col self-stretch overflow-hidden rounded-dialog border border-border bg-elevated'

export function Section() {
  const closing = closingOf({ label: CALL_DETECTED_COPY.notNow, onClose() {}, error: null })
  const failedClosing = closingOf({ label: 'Close', onClose() {}, error: "Couldn't close this. Try again." })
  return (
    <>
      <div className="grid items-start gap-3 lg:grid-cols-2">
        {Object.entries(NOTICES).map(([name, state]) => (
          <ClosableNotice key={name} state={state} />
        ))}
      </div>
      <Specimen title="status lines">
        <RecorderStatus state={{ status: 'idle' }} />
        <RecorderStatus state={{ status: 'starting' }} />
        <RecorderStatus state={{ status: 'unsupported' }} />
      </Specimen>
      <Specimen title="pieces of the small windows">
        <div className={WINDOW_CLASS}>
          <OfferCard heading={CALL_DETECTED_COPY.title} close={closing.button} meeting={meeting} subLine="Google Meet">
            <Button>{CALL_DETECTED_COPY.record}</Button>
          </OfferCard>
        </div>
        <div className={WINDOW_CLASS}>
          <OfferCard
            heading="Not recorded"
            tone="warning"
            close={failedClosing.button}
            meeting={{ ...meeting, app: null }}
          >
            {failedClosing.error}
          </OfferCard>
        </div>
        <div className={WINDOW_CLASS}>
          <OfferCard heading="Call ended" tone="quiet" />
        </div>
        <div className={`${WINDOW_CLASS} pt-3`}>
          <Transcript lines={LINES} compact />
        </div>
      </Specimen>
    </>
  )
}

function ClosableNotice({ state }: { state: RecorderView }) {
  return <RecorderNotice state={state} closing={useNoticeClosing(state)} />
}
