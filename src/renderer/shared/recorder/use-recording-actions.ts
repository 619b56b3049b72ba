/*
 * Wraps the recorder's commands in `useAction`, so that each comes with its failure message and a
 * log name. The hooks for stopping and pausing rename the results for their callers, while
 * `useCallAnswer` returns them as they are.
 */
import { ACTION_FAILED_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'
import { useAction } from '../reads/use-action'

/**
 * Maps each answer to the recorder method it calls and the message for its failure: `dismiss` runs
 * `dismissCall` with the meeting's id.
 */
const CALL_ANSWERS = {
  record: { operation: 'recordCall', failed: ACTION_FAILED_COPY.record },
  recordAnyway: { operation: 'recordAnyway', failed: ACTION_FAILED_COPY.record },
  dismiss: { operation: 'dismissCall', failed: ACTION_FAILED_COPY.dismiss },
} as const
type CallAnswer = keyof typeof CALL_ANSWERS

export function useStopRecording() {
  const { busy, error, run } = useAction(() => vemra.recorder.stop(), {
    failed: ACTION_FAILED_COPY.stop,
    logName: 'recorder.stop_failed',
  })
  return { stopping: busy, error, stop: run }
}

/** `toggle` takes whether the recording is paused now. */
export function usePauseRecording() {
  // Both functions get the same `paused` argument, so the message and log name fit the command
  // that was sent.
  const { busy, error, run } = useAction(
    (paused: boolean) => (paused ? vemra.recorder.resume() : vemra.recorder.pause()),
    (paused) =>
      paused
        ? { failed: ACTION_FAILED_COPY.resume, logName: 'recorder.resume_failed' }
        : { failed: ACTION_FAILED_COPY.pause, logName: 'recorder.pause_failed' },
  )
  return { busy, error, toggle: run }
}

/** The person's answer to a noticed call. `again`: the call was skipped or failed before. */
export function useCallAnswer({ id }: RecorderMeeting, again = false) {
  return useAction(
    (answer: CallAnswer) => vemra.recorder[CALL_ANSWERS[answer].operation](id),
    (answer) => ({ failed: CALL_ANSWERS[answer].failed, logName: failureLog(answer, again) }),
  )
}

/**
 * `again` changes only the log name, and only for `record`; the person reads the same message
 * either way.
 */
function failureLog(answer: CallAnswer, again: boolean): string {
  if (answer === 'dismiss') return 'recorder.dismiss_call_failed'
  if (answer === 'recordAnyway') return 'recorder.record_anyway_failed'
  return again ? 'recorder.record_call_again_failed' : 'recorder.record_call_failed'
}
