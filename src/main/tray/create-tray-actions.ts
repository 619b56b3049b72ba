/*
 * Builds the handlers behind the tray's menu items from the services they act on. Most clicks pass
 * through `attempt`, which starts the work, doesn't make the menu wait for it and logs a failure
 * under a name of its own. Recording by hand and recording a detected call first ask in a message
 * box, and reach the recorder only after an answer that calls for it.
 */
import type { ComputerSystem } from '../../bridge/computer-system'
import { byHandMeetNote } from '../../bridge/recorder/by-hand-meet-note'
import { callName } from '../../bridge/recorder/call-name'
import { BY_HAND_COPY, CALL_DETECTED_COPY } from '../../bridge/recorder/recorder-copy'
import type { RecorderMeeting, RecorderState } from '../../bridge/recorder/recorder-state'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { ShowMessageBox } from '../backend/message-box'
import type { StateSource } from '../backend/state-source'
import type { TrayActions } from './tray-menu'

export type TrayRecorder = StateSource<RecorderState> &
  Readonly<Record<'pause' | 'resume' | 'stop' | 'keepRecording' | 'recordByHand', () => unknown>> &
  Readonly<Record<'recordCall' | 'dismissCall', (meetingId: string) => void>>

export type ActionDeps = Pick<TrayActions, 'openWindow' | 'showRecordingWindow' | 'checkForUpdates' | 'quit'> & {
  readonly recorder: TrayRecorder
  readonly meetings: { readonly join: (meetingId: string, startsAt?: string) => Promise<void> }
  readonly updates: { readonly restartToUpdate: () => Promise<unknown> }
  readonly clips: { readonly openPanel: () => void; readonly done: () => Promise<void> }
  readonly system: ComputerSystem
  readonly showMessageBox: ShowMessageBox
  readonly log: Log
}

/** What the tray's items do. A menu has nowhere to show a failure, so it is logged and the tray stays as it was. */
export function createTrayActions(deps: ActionDeps): TrayActions {
  const { recorder, meetings, updates, clips, system, showMessageBox, log, openWindow, checkForUpdates, quit } = deps

  // `run` is called inside the `try` and awaited, so a plain throw and a rejected promise are both
  // caught. What it returns is dropped, and the promise of `attempt` itself doesn't reject because
  // of `run`.
  async function attempt(run: () => unknown, failure: string, level: 'warn' | 'error' = 'error') {
    try {
      await run()
    } catch (error) {
      log[level](failure, { error: errorMessage(error) })
    }
  }

  // A message box that fails is logged like a recorder that fails, since both are awaited within
  // `attempt`.
  async function recordByHand() {
    if (await confirmRecordByHand(system, showMessageBox)) await recorder.recordByHand()
  }

  async function recordCall() {
    // The state is read at the click, because the menu may have been built earlier: a call that is
    // no longer waiting opens no question. The same `state` is used after the answer, so the
    // answer goes to the meeting that was asked about, even if the recorder has moved on
    // meanwhile.
    const state = recorder.getState()
    if (state.status !== 'call-detected') return
    const answer = await confirmRecordCall(state.meeting, showMessageBox)
    if (answer === 'record') recorder.recordCall(state.meeting.id)
    else if (answer === 'not-now') recorder.dismissCall(state.meeting.id)
  }

  return {
    openWindow,
    showRecordingWindow: deps.showRecordingWindow,
    checkForUpdates,
    quit,
    keepRecording: recorder.keepRecording,
    // The methods are handed over without their object, here and below, so they can't rely on
    // `this`.
    pause: () => void attempt(recorder.pause, 'tray.pause_failed'),
    resume: () => void attempt(recorder.resume, 'tray.resume_failed'),
    stop: () => void attempt(recorder.stop, 'tray.stop_failed'),
    recordByHand: () => void attempt(recordByHand, 'tray.record_by_hand_failed'),
    recordCall: () => void attempt(recordCall, 'tray.record_call_failed'),
    newClip: clips.openPanel,
    stopClip: () => void attempt(clips.done, 'tray.stop_clip_failed'),
    // An arrow carries the two arguments, as `attempt` calls `run` with none. A refusal to join or
    // to restart is logged as a warning, not as an error.
    join: (meetingId, startsAt) => void attempt(() => meetings.join(meetingId, startsAt), 'tray.join_refused', 'warn'),
    restartToUpdate: () => void attempt(updates.restartToUpdate, 'tray.restart_to_update_refused', 'warn'),
  }
}

async function confirmRecordByHand(system: ComputerSystem, showMessageBox: ShowMessageBox): Promise<boolean> {
  const { title, explanation, start, cancel } = BY_HAND_COPY
  const detail = `${explanation}\n\n${byHandMeetNote(system)}`
  // The box answers with the index of the button. Only 0, the start button, counts as a yes.
  return (await showMessageBox({ type: 'question', message: title, detail, buttons: [start, cancel] })) === 0
}

/** Escape chooses the last button, which leaves the call unanswered. */
async function confirmRecordCall(meeting: RecorderMeeting, showMessageBox: ShowMessageBox) {
  const { ask, record, notNow, cancel } = CALL_DETECTED_COPY
  const chosen = await showMessageBox({
    type: 'question',
    message: ask,
    detail: callName(meeting),
    buttons: [record, notNow, cancel],
  })
  // The order must match `buttons`: 0 gives "record", 1 gives "not-now", and 2 lies past the end,
  // so it becomes null and `recordCall` does nothing.
  return (['record', 'not-now'] as const)[chosen] ?? null
}
