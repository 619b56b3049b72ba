/*
 * Lets the person choose the microphone and speakers for recordings made by hand. The device view
 * comes in from the caller, and its status decides between a heading with a line, an error row and
 * two selects. A select sends its pick through `vemra.recordingDevices.choose` and shows it while
 * the save runs. After that the view counts again: an accepted pick is written into it by
 * `applyPick`, and a refused one leaves it as it was.
 */
import { useId, useState } from 'react'
import type { AudioDirection, DeviceChoice, SoundDevice } from '../../../bridge/recorder/recording-devices-state'
import { SettingRow } from '../../shared/controls/setting-row'
import { useAction } from '../../shared/reads/use-action'
import { RowError, SELECT_CLASS } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import type { RecordingDevices } from './use-recording-devices'

const DEVICES_COPY = {
  heading: 'Microphone and speakers',
  underWay: 'A call is being recorded. A change applies to the next recording.',
  introFull:
    'Vemra uses these when you record by hand. Automatic follows your computer, and takes over when a device is unplugged.',
  failed: "Couldn't list your sound devices.",
  automatic: 'Automatic',
  notConnected: (name: string) => `${name} (not connected)`,
  saveFailed: "Couldn't save that. Try again.",
}
const HEADING_LINE = {
  loading: 'Looking for devices…',
  error: null,
  ready: 'Used when you record by hand',
  system: "Vemra uses the devices that are chosen in your computer's sound settings.",
}
const LISTS = {
  input: {
    label: 'Microphone',
    unnamed: 'Unnamed microphone',
    missing: (name: string) => `“${name}” isn't connected. Until it is, Vemra uses your computer's microphone.`,
  },
  output: {
    label: 'Speakers',
    unnamed: 'Unnamed speakers',
    missing: (name: string) => `“${name}” isn't connected. Until it is, Vemra uses your computer's speakers.`,
  },
}
/** No device has an empty id. */
const AUTOMATIC = ''

export function MicrophoneAndSpeakers({ devices, recording }: { devices: RecordingDevices; recording: boolean }) {
  const introId = useId()
  const { view } = devices
  if (view.status === 'unavailable') return null
  // The `system` status is neither an error nor ready, so it shows the heading row alone, with no
  // selects.
  const isReady = view.status === 'ready'
  return (
    <>
      <SettingRow
        label={DEVICES_COPY.heading}
        labelAs="h3"
        line={isReady && recording ? DEVICES_COPY.underWay : HEADING_LINE[view.status]}
        lineIsStatus={view.status === 'loading'}
        title={isReady ? DEVICES_COPY.introFull : undefined}
      />
      {view.status === 'error' && <ReadFailed message={DEVICES_COPY.failed} onRetry={devices.retry} />}
      {isReady && (
        <>
          <p id={introId} hidden>
            {DEVICES_COPY.introFull}
          </p>
          <DeviceSelect direction="input" choice={view.input} devices={devices} describedBy={introId} />
          <DeviceSelect direction="output" choice={view.output} devices={devices} />
        </>
      )}
    </>
  )
}

type DeviceSelectProps = {
  direction: AudioDirection
  choice: DeviceChoice
  devices: RecordingDevices
  describedBy?: string
}

function DeviceSelect({ direction, choice: { chosen, options, missing }, devices, describedBy }: DeviceSelectProps) {
  const id = useId()
  // Matters only while a save runs. It holds the new value until the view has it, so the
  // controlled select doesn't jump back to the old device meanwhile.
  const [picked, setPicked] = useState(AUTOMATIC)
  const [refusal, setRefusal] = useState<string | null>(null)
  const save = useAction(
    async (value: string) => {
      // The empty string stands for automatic in the select, but the bridge takes null for it.
      const deviceId = value === AUTOMATIC ? null : value
      setPicked(value)
      setRefusal(null)
      const answer = await vemra.recordingDevices.choose(direction, deviceId)
      // The view is updated inside the action, so it already has the new device when `picked`
      // stops counting.
      if (answer.status === 'ok') return devices.applyPick(direction, deviceId)
      setRefusal(answer.message)
      devices.refresh()
    },
    { failed: DEVICES_COPY.saveFailed, logName: 'recording_devices.choose_failed' },
  )
  const list = LISTS[direction]
  const nameOf = ({ name }: SoundDevice) => name.trim() || list.unnamed
  // Set only when the chosen device is missing. It then gets an option of its own, so that the
  // select's value still has an entry to match, and a warning as the row's line.
  const unplugged = missing ? chosen : null

  // The description ids are joined with a space, and an empty list becomes undefined so that the
  // attribute is left out. An unplugged microphone gets both the intro and the line; connected
  // speakers get neither.
  const select = (
    <select
      id={id}
      aria-describedby={[describedBy, unplugged && `${id}-line`].filter(Boolean).join(' ') || undefined}
      aria-disabled={save.busy} // Not `disabled`, which would drop the focus at every arrow key.
      value={save.busy ? picked : (chosen?.id ?? AUTOMATIC)}
      onChange={({ target }) => save.run(target.value)}
      className={SELECT_CLASS}
    >
      <option value={AUTOMATIC}>{DEVICES_COPY.automatic}</option>
      {unplugged && <option value={unplugged.id}>{DEVICES_COPY.notConnected(nameOf(unplugged))}</option>}
      {options.map((device) => (
        <option key={device.id} value={device.id}>
          {nameOf(device)}
        </option>
      ))}
    </select>
  )
  const line = unplugged && list.missing(nameOf(unplugged))
  return (
    <>
      <SettingRow label={list.label} labelFor={id} line={line} lineId={`${id}-line`} controls={select} />
      <RowError>{refusal ?? save.error}</RowError>
    </>
  )
}
