import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'
import { useAction } from '../reads/use-action'

const STOP_FAILED = "Couldn't stop the recording. It is still running. Try again."
const PAUSE_FAILED = "Couldn't pause the recording. It is still running. Try again."
const RESUME_FAILED = "Couldn't resume the recording. Try again."

const RECORD_FAILED = "Couldn't start recording this call. Try again."
const CALL_ANSWERS = {
  record: { operation: 'recordCall', failed: RECORD_FAILED },
  recordAnyway: { operation: 'recordAnyway', failed: RECORD_FAILED },
  dismiss: { operation: 'dismissCall', failed: "Couldn't skip this call. Try again." },
} as const
type CallAnswer = keyof typeof CALL_ANSWERS

export function useStopRecording() {
  const { busy, error, run } = useAction(() => vemra.recorder.stop(), {
    failed: STOP_FAILED,
    logName: 'recorder.stop_failed',
  })
  return { stopping: busy, error, stop: run }
}

/** `toggle` takes whether the recording is paused now. */
export function usePauseRecording() {
  const { busy, error, run } = useAction(
    (paused: boolean) => (paused ? vemra.recorder.resume() : vemra.recorder.pause()),
    (paused) =>
      paused
        ? { failed: RESUME_FAILED, logName: 'recorder.resume_failed' }
        : { failed: PAUSE_FAILED, logName: 'recorder.pause_failed' },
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

function failureLog(answer: CallAnswer, again: boolean): string {
  if (answer === 'dismiss') return 'recorder.dismiss_call_failed'
  if (answer === 'recordAnyway') return 'recorder.record_anyway_failed'
  return again ? 'recorder.record_call_again_failed' : 'recorder.record_call_failed'
}
