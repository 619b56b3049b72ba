/*
 * Lets the person choose the camera and the sound that go with a source. No choice is kept here:
 * the controls show values from `choices` and report a change as a partial object, which the
 * caller merges. Which rows appear and which controls are off follows from the source, the device
 * list and the check of the computer's sound, which is read here. `Row` joins a label to its
 * control, and `PickerRow` builds on it for lists.
 */
import { type ReactNode, useId } from 'react'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import { type ClipDevice, DEFAULT_CAMERA_ID } from '../../../bridge/clips/clip-recording'
import {
  type ComputerSoundCheck,
  computerSoundBlocked,
  microphoneOptions,
  type Setup,
  type SetupChoices,
} from '../../../bridge/clips/clip-setup'
import { Switch } from '../../shared/fields/switch'
import { useRead } from '../../shared/reads/use-read'
import { ListFailed } from './panel-pieces'
import type { Retryable } from './use-clip-lists'

type SetupRowsProps = {
  choices: SetupChoices
  /**
   * The list brings its own `retry`, which the microphone's row offers when the devices could not
   * be read.
   */
  devices: Retryable<Setup['devices']>
  onChange: (change: Partial<SetupChoices>) => void
}

/** The bubble, the camera, the microphone and the computer's sound. */
export function SetupRows({ choices, devices, onChange }: SetupRowsProps) {
  // Any source but the camera counts as the screen and can have a bubble. With the camera as the
  // source the bubble's switch goes away, and the camera's picker shows whatever `choices.bubble`
  // says.
  const recordsScreen = choices.kind !== 'camera'
  // A reason here turns the switch off and explains why, but `choices.computerSound` isn't
  // changed. The person's choice shows again when the reason is gone.
  const soundBlocked = computerSoundBlocked(useComputerSound(), recordsScreen)
  const cameras = devices.status === 'ready' ? devices.items.cameras : []
  // The only entry of the camera's picker while there is no camera to offer, so that the disabled
  // picker isn't blank. A list that failed reads as `noCamera` here, and the failure itself is
  // told in the microphone's row.
  const noCamera = { id: DEFAULT_CAMERA_ID, label: devices.status === 'loading' ? COPY.loading : COPY.noCamera }
  return (
    <div className="divide-y divide-notch-button rounded-menu bg-notch-button/45 px-3">
      {recordsScreen && (
        <Row label={COPY.bubble}>
          {(id) => <Switch id={id} checked={choices.bubble} onChange={(bubble) => onChange({ bubble })} />}
        </Row>
      )}
      {(!recordsScreen || choices.bubble) && (
        <PickerRow
          label={COPY.camera}
          value={choices.cameraId}
          options={cameras.length > 0 ? cameras : [noCamera]}
          disabled={cameras.length === 0}
          onPick={(cameraId) => onChange({ cameraId })}
        />
      )}
      {devices.status === 'failed' ? (
        <div className="grid py-2">
          <p>{COPY.microphone}</p>
          <ListFailed message={COPY.devicesFailed} onRetry={devices.retry} />
        </div>
      ) : (
        <PickerRow
          label={COPY.microphone}
          value={choices.microphoneId}
          options={microphoneOptions(devices)}
          onPick={(microphoneId) => onChange({ microphoneId })}
        />
      )}
      <Row label={COPY.computerSound}>
        {(id) => (
          <Switch
            id={id}
            checked={choices.computerSound && !soundBlocked}
            disabledReason={soundBlocked}
            onChange={(computerSound) => onChange({ computerSound })}
          />
        )}
      </Row>
    </div>
  )
}

/**
 * The bridge's answer is wrapped as `ready`, and a rejection becomes `failed`, so
 * `computerSoundBlocked` can tell the cases apart by `status` and a failed read doesn't break the
 * rows.
 */
function useComputerSound(): ComputerSoundCheck {
  return useRead<ComputerSoundCheck>({
    key: 'computer-sound',
    read: async () => ({ status: 'ready', support: await vemra.clips.getComputerSound() }),
    rejected: { status: 'failed' },
    logName: 'clip panel: whether the computer’s sound can be recorded could not be read',
  }).state
}

/**
 * `children` is a function because the id is made here: the control has to put it on its own
 * element, or the label points at nothing. `useId` gives each row an id of its own.
 */
function Row({ label, children }: { label: string; children: (controlId: string) => ReactNode }) {
  const id = useId()
  return (
    <div className="flex h-10.5 items-center justify-between gap-3 *:aria-disabled:cursor-not-allowed *:aria-disabled:opacity-50">
      <label htmlFor={id}>{label}</label>
      {children(id)}
    </div>
  )
}

type PickerRowProps = {
  label: string
  /** A value that no option has, such as the default camera's, shows the first one. */
  value: string
  options: readonly ClipDevice[]
  disabled?: boolean
  /**
   * Called with the option's `id`, not its label.
   */
  onPick: (id: string) => void
}

/**
 * When the first option stands for a value that no option has, it is only shown: `onPick` isn't
 * called for it, and the caller's value stays as it was until the person picks.
 */
function PickerRow({ label, value, options, disabled, onPick }: PickerRowProps) {
  return (
    <Row label={label}>
      {(id) => (
        <select
          id={id}
          value={value}
          disabled={disabled}
          onChange={(event) => onPick(event.target.value)}
          className="h-7 w-54 rounded-control bg-notch-button px-1.5 text-notch-text type-caption disabled:opacity-50"
        >
          {options.map((option) => (
            <option key={option.id} value={option.id}>
              {option.label}
            </option>
          ))}
        </select>
      )}
    </Row>
  )
}
