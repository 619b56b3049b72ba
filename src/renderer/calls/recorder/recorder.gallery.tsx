/*
 * Lays out samples of the recorder's notices and status lines for the gallery. Each notice sample
 * is a plain state object, rendered by the same components as on the calls page, so no recorder
 * has to run. The variants of a recording are spread from one base and change just the fields they
 * show.
 */
import { RECORDER_PERMISSIONS, type RecordingState } from '../../../bridge/recorder/recorder-state'
import { Specimen } from '../../shared/gallery/specimen'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { RecorderNotice } from './recorder-notice'
import { RecorderStatus } from './recorder-status'
import { useNoticeClosing } from './use-notice-closing'

export const TITLE = 'The recorder'

/**
 * One fixed time serves as start, as time of notice and as `stopsAt`, so the samples don't change
 * from day to day.
 */
const AT = '2026-03-02T09:00:00.000Z'
const meeting = { id: 'review', title: 'Harbour Hall: reflector review', app: 'meet' } as const
/**
 * `live` has to be false here: with a live transcript `RecorderNotice` returns null and the sample
 * would be empty.
 */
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
/**
 * The names double as ids below, so they must differ from each other.
 */
const WORKSPACES = ['Tidewell', 'Quiet Schools', 'The Society for the Study of Very Long Reverberation']

/**
 * The keys serve as React keys and aren't shown. `dismissed` and `taken` differ in `canRecord`,
 * which gives one the "Record" button and the other the offer to record by hand.
 */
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

export function Section() {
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
        <RecorderStatus state={{ status: 'not-configured' }} />
      </Specimen>
    </>
  )
}

/**
 * A component of its own, because the hook can't be called inside the `map` above. It also gives
 * each sample its own closing, so closing one leaves the rest open.
 */
function ClosableNotice({ state }: { state: RecorderView }) {
  return <RecorderNotice state={state} closing={useNoticeClosing(state)} />
}
