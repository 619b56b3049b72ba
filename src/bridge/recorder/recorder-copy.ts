// What the main window, the small windows and the tray all say about recording.

export const CALL_DETECTED_COPY = {
  title: 'Call started',
  ask: 'Do you want to record this call?',
  record: 'Record',
  notNow: 'Not now',
  cancel: 'Cancel',
}

export const BY_HAND_COPY = {
  title: 'Record by hand',
  explanation:
    "Vemra records your microphone and this computer's sound until you stop it. Nobody else is told, so let them know first.",
  shortExplanation: "Records your microphone and this computer's sound. Let everyone know first.",
  start: 'Start recording',
  cancel: 'Cancel',
}

export const RECORDING_COPY = { stop: 'Stop recording', stopping: 'Stopping…' }

export const ACTION_FAILED_COPY = {
  record: "Couldn't start recording this call. Try again.",
  dismiss: "Couldn't skip this call. Try again.",
  pause: "Couldn't pause the recording. It is still running. Try again.",
  resume: "Couldn't resume the recording. Try again.",
  stop: "Couldn't stop the recording. It is still running. Try again.",
  open: "Couldn't open Vemra. Try again.",
  showLiveCall: "Couldn't show the live call. Try again.",
}

export function pauseLabel(paused: boolean, busy: boolean): string {
  if (paused) return busy ? 'Resuming…' : 'Resume'
  return busy ? 'Pausing…' : 'Pause'
}
