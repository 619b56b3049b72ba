// What the main window, the small windows and the tray all say about recording.

export const CALL_DETECTED_COPY = {
  title: 'Call started',
  ask: 'Do you want to record this call?',
  record: 'Record',
  notNow: 'Not now',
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

export function pauseLabel(paused: boolean, busy: boolean): string {
  if (paused) return busy ? 'Resuming…' : 'Resume'
  return busy ? 'Pausing…' : 'Pause'
}
