/*
 * Reduces the states of the sign-in, the recorder and the updater to what the tray shows: a label
 * with a few flags, and one word about updates. Both functions are pure and test their cases in
 * order, so the first that fits wins. The flags choose the menu's items and the icon.
 */
import type { AuthState } from '../../bridge/account/auth-state'
import { callName } from '../../bridge/recorder/call-name'
import { busyRecording, type RecorderState } from '../../bridge/recorder/recorder-state'
import type { UpdateState } from '../../bridge/updates/update-state'
import { cutTo, MENU_NAME_MAX } from './tray-meetings'

/**
 * The type demands a label for each status but the two left out, whose labels are made from the
 * name of the call. A new status therefore doesn't compile until it has one here.
 */
const RECORDER_LABELS: Readonly<Record<Exclude<RecorderState['status'], 'recording' | 'call-detected'>, string>> = {
  off: 'Not recording',
  starting: 'Getting ready…',
  idle: 'Ready to record',
  unavailable: "Call recording isn't available",
  'not-configured': "Call recording isn't available",
  unsupported: "This computer can't record calls",
  'needs-permission': 'Needs your permission to record',
  'needs-workspace': 'Choose a workspace to record',
  preparing: 'Starting to record…',
  skipped: 'Not recording this call',
  failed: "Couldn't record the call",
}
const BY_HAND_FROM: readonly RecorderState['status'][] = ['idle', 'skipped', 'failed']

/**
 * Each status spreads this first and then overrides single flags, so a flag that isn't mentioned
 * is off.
 */
const QUIET = { recording: false, paused: false, askingToKeep: false, canRecordByHand: false, callWaiting: false }

/**
 * `clipRecording` is optional because `trayStatus` doesn't set it: the tray adds it from the
 * clips' state.
 */
export type TrayStatus = Readonly<typeof QUIET & { label: string; clipRecording?: boolean }>
export type TrayUpdate = 'ready' | 'checking' | 'can-check' | 'none'

/** `auth` is null until it has been read. A recording comes first: it goes on when the sign-in is lost. */
export function trayStatus(auth: AuthState | null, recorder: RecorderState): TrayStatus {
  if (recorder.status === 'recording') {
    const { paused, meeting, stopsAt } = recorder
    // The limit holds for the name, not the prefix: a name of 50 characters keeps at most 39 and
    // gets an ellipsis.
    const label = `${paused ? 'Paused: ' : 'Recording: '}${cutTo(callName(meeting), MENU_NAME_MAX)}`
    return { ...QUIET, label, recording: true, paused, askingToKeep: stopsAt !== null }
  }
  if (!auth) return { ...QUIET, label: 'Getting ready…' }
  if (auth.status === 'offline') return { ...QUIET, label: "Can't reach Vemra" }
  if (auth.status !== 'signed-in') return { ...QUIET, label: 'Signed out' }
  if (recorder.status === 'call-detected') {
    return { ...QUIET, label: `Call detected: ${cutTo(callName(recorder.meeting), MENU_NAME_MAX)}`, callWaiting: true }
  }
  return { ...QUIET, label: RECORDER_LABELS[recorder.status], canRecordByHand: BY_HAND_FROM.includes(recorder.status) }
}

export function trayUpdate({ status }: UpdateState, recorder: RecorderState): TrayUpdate {
  // A finished update isn't offered while the recorder is busy, since restarting would interrupt
  // it.
  if (status === 'ready') return busyRecording(recorder) ? 'none' : 'ready'
  if (status === 'checking') return 'checking'
  return status === 'up-to-date' || status === 'failed' ? 'can-check' : 'none'
}
