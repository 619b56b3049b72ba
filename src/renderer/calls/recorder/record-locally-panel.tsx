/*
 * Shows the warning for a recording by hand, with the start button, the microphone in use and the
 * error of a failed start. The start itself belongs to the caller's `recordByHand`, so a one-press
 * start that failed outside the panel shows its error here too. The microphone is read when the
 * panel mounts and turned into one line of text. Until that read succeeds, the panel works without
 * the line.
 */
import { type RefObject, useEffect, useState } from 'react'
import { BY_HAND_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecordingDevicesState } from '../../../bridge/recorder/recording-devices-state'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { Popover } from '../../shared/overlays/popover'
import type { ByHandStart } from './use-record-by-hand'

export const RECORD_LOCALLY_COPY = {
  group: 'Record',
  button: 'Record by hand',
  start: 'Start',
  gettingReady: 'Getting ready to record…',
  waitForStart: 'Wait until the recording has started.',
  recording: 'Recording',
  paused: 'Paused',
  automatic: 'Automatic',
  unnamedInput: 'Unnamed microphone',
  microphone: (name: string) => `Microphone: ${name}`,
  notConnected: (name: string) => `Your microphone “${name}” isn't connected.`,
}

/**
 * `missing` decides how the line is shown: as visible text when the chosen microphone isn't
 * connected, otherwise for screen readers, with the text also in the start button's tip.
 */
type MicrophoneLine = { readonly text: string; readonly missing: boolean }

type RecordLocallyPanelProps = {
  readonly id: string
  readonly panelRef: RefObject<HTMLDivElement | null>
  readonly buttonRef: RefObject<HTMLElement | null>
  readonly startRef: RefObject<HTMLButtonElement | null>
  readonly recordByHand: ByHandStart
  /** The person pressed start, whatever comes of it. */
  readonly onConfirmed: () => void
  readonly onStarted: () => void
}

/** The warning before the first recording by hand, and the place where a failed start is reported. */
export function RecordLocallyPanel(props: RecordLocallyPanelProps) {
  const { id, panelRef, buttonRef, startRef, recordByHand, onConfirmed, onStarted } = props
  const microphone = useMicrophoneLine()

  async function start() {
    // The promise is kept and awaited later, so that the confirmation goes out right after the
    // press and doesn't depend on the outcome.
    const started = recordByHand.start()
    onConfirmed()
    // A failed start leaves the panel open, with the error in it.
    if (await started) onStarted()
  }

  return (
    <Popover
      {...{ id, panelRef, buttonRef }}
      label={RECORD_LOCALLY_COPY.button}
      align="end"
      className="grid w-96 gap-2 p-4"
    >
      <div className="flex items-center gap-4">
        <p id={`${id}-warning`} className="flex-1 text-secondary">
          {BY_HAND_COPY.shortExplanation}
        </p>
        <Button
          ref={startRef}
          size="bar"
          data-tip={microphone?.text}
          aria-describedby={microphone ? `${id}-warning ${id}-microphone` : `${id}-warning`}
          busy={recordByHand.starting}
          onClick={start}
        >
          {RECORD_LOCALLY_COPY.start}
        </Button>
      </div>
      {microphone && (
        <p id={`${id}-microphone`} className={microphone.missing ? 'type-caption text-muted wrap-anywhere' : 'sr-only'}>
          {microphone.text}
        </p>
      )}
      {recordByHand.error && <FormError>{recordByHand.error}</FormError>}
    </Popover>
  )
}

function useMicrophoneLine(): MicrophoneLine | null {
  const [line, setLine] = useState<MicrophoneLine | null>(null)
  // Runs once for each mount. The caller mounts the panel when it opens, so opening it again reads
  // the devices again.
  useEffect(() => {
    vemra.recordingDevices.getState().then(
      (devices) => setLine(microphoneLine(devices)),
      (error) => console.warn('recording_devices.read_failed', error), // The panel works without the line.
    )
  }, [])
  return line
}

/**
 * Chosen "Headset" and connected gives "Microphone: Headset". If it is missing, the line names
 * Automatic first and then says that the headset isn't connected. With nothing chosen it is
 * "Microphone: Automatic".
 */
function microphoneLine(devices: RecordingDevicesState): MicrophoneLine | null {
  if (devices.status !== 'ready') return null
  const { chosen, missing } = devices.input
  const { microphone, automatic, unnamedInput, notConnected } = RECORD_LOCALLY_COPY
  if (!chosen) return { text: microphone(automatic), missing }
  // A name of nothing but spaces is empty after the trim and becomes "Unnamed microphone".
  const name = chosen.name.trim() || unnamedInput
  return { text: missing ? `${microphone(automatic)}. ${notConnected(name)}` : microphone(name), missing }
}
