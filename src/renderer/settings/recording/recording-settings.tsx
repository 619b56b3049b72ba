/*
 * Builds the recording page: the video switch, the sound devices, advice on recording by hand, the
 * choice for the recording controls and the clip shortcut. Settings, devices, app info and
 * shortcut are read separately, so a failed settings read doesn't hide the device or shortcut
 * rows. `useRecordingSettings` boils the settings down to loading, error or ready, and the rows
 * that depend on them wait for ready. The switch and the controls choice are saved through
 * `vemra.settings`, each with its save error under its own row.
 */
import { type ReactNode, useId } from 'react'
import type { ComputerSystem } from '../../../bridge/computer-system'
import { meetBrowsers } from '../../../bridge/recorder/by-hand-meet-note'
import { BY_HAND_COPY } from '../../../bridge/recorder/recorder-copy'
import {
  isNotchChoice,
  NOTCH_CHOICES,
  type NotchChoice,
  type SoundOnlyAvailability,
} from '../../../bridge/settings/settings-state'
import { SettingRow, SwitchRow } from '../../shared/controls/setting-row'
import { systemOf, useAppInfo } from '../../shared/reads/use-app-info'
import { RowError, SELECT_CLASS, StatusRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'
import { useSettingsChoice, useSettingsState, useSettingsSwitch } from '../use-settings-choice'
import { ClipShortcutRow } from './clip-shortcut-row'
import { MicrophoneAndSpeakers } from './microphone-and-speakers'
import { useRecordingDevices } from './use-recording-devices'

const RECORDING_SETTINGS_COPY = {
  title: 'Recording',
  loading: 'Loading…',
  loadFailed: "Couldn't load the recording settings.",
  recordVideo: 'Record video',
  nextRecording: "Records the call's picture and sound. A change applies to the next recording.",
  soundOnly: "Records only the call's sound. A change applies to the next recording.",
  recordLocally: 'Record by hand',
  meetNotShowing: 'Google Meet call not noticed?',
}
/** Why the video switch can't be changed. */
const REASONS: Readonly<Record<SoundOnlyAvailability, string | null>> = {
  available: null,
  'needs-newer-macos': 'Recording only the sound needs macOS 14.2 or later.',
  'cannot-record': "This computer can't record calls.",
}
/**
 * `choices` and `lines` share the values of `NotchChoice` as keys, so a new value needs an entry
 * in both.
 */
const NOTCH_CHOICE_COPY = {
  label: 'Recording controls',
  loadFailed: "Couldn't load this setting.",
  choices: { auto: 'Automatic', notch: 'Top of the screen', floating: 'Floating window' },
  lines: {
    auto: 'In the notch if your main screen has one, otherwise in a floating window',
    notch: 'In the notch, or under the menu bar on a screen without one',
    floating: 'In a small window that stays above the others',
  },
}

export function RecordingPage({ recording }: { recording: boolean }) {
  const devices = useRecordingDevices()
  return (
    <RecordingSettings>
      <MicrophoneAndSpeakers devices={devices} recording={recording} />
    </RecordingSettings>
  )
}

function RecordingSettings({ children }: { children: ReactNode }) {
  const settings = useRecordingSettings()
  const info = useAppInfo()
  // A reason that isn't null both replaces the switch's line and disables the switch. With
  // `needs-newer-macos` the line names the macOS version and the switch is locked; with
  // `available` and `recordVideo` false it explains sound-only recording. The children stand
  // outside the ready check, so they are rendered in every settings state. The controls row also
  // waits for the app info, as it depends on the system.
  return (
    <Section title={RECORDING_SETTINGS_COPY.title}>
      {settings.status === 'loading' && <StatusRow>{RECORDING_SETTINGS_COPY.loading}</StatusRow>}
      {settings.status === 'error' && (
        <ReadFailed message={RECORDING_SETTINGS_COPY.loadFailed} onRetry={settings.retry} />
      )}
      {settings.status === 'ready' && (
        <>
          <SwitchRow
            label={RECORDING_SETTINGS_COPY.recordVideo}
            line={
              REASONS[settings.soundOnly] ??
              (settings.recordVideo ? RECORDING_SETTINGS_COPY.nextRecording : RECORDING_SETTINGS_COPY.soundOnly)
            }
            checked={settings.recordVideo}
            disabled={REASONS[settings.soundOnly] !== null}
            onChange={settings.setRecordVideo}
          />
          <RowError>{settings.saveError}</RowError>
        </>
      )}
      {children}
      {settings.status === 'ready' && settings.soundOnly !== 'cannot-record' && (
        <>
          <SettingRow label={RECORDING_SETTINGS_COPY.recordLocally} line={BY_HAND_COPY.shortExplanation} />
          <SettingRow label={RECORDING_SETTINGS_COPY.meetNotShowing} line={meetHint(systemOf(info))} />
          {info.status === 'ready' && (info.system === 'mac' || info.notchAsMac) && <NotchChoiceRow />}
        </>
      )}
      <ClipShortcutRow />
    </Section>
  )
}

/**
 * Puts the settings view and the switch into one status, so the page checks a single value. `as
 * const` keeps each status a literal, which lets that check narrow the type.
 */
function useRecordingSettings() {
  const { view, retry } = useSettingsState()
  const video = useSettingsSwitch(view, {
    label: RECORDING_SETTINGS_COPY.recordVideo,
    read: (settings) => settings.recordVideo,
    save: vemra.settings.setRecordVideo,
    logName: 'settings.save_failed',
  })
  // The error is tested first: if `video` is also empty then, the next line would report loading
  // and no retry would be offered.
  if (view.status === 'error') return { status: 'error', retry } as const
  if (view.status === 'loading' || !video) return { status: 'loading' } as const
  const { on: recordVideo, setOn: setRecordVideo, saveError } = video
  return { status: 'ready', soundOnly: view.soundOnly, recordVideo, setRecordVideo, saveError } as const
}

function meetHint(system: ComputerSystem): string {
  return `Open it in ${meetBrowsers(system)}, and keep its tab in front while you join.`
}

/**
 * Reads the settings view itself instead of taking it from the page, so it handles a failed read
 * and its retry on its own.
 */
function NotchChoiceRow() {
  const id = useId()
  const { view, retry } = useSettingsState()
  const choice = useSettingsChoice<NotchChoice>(view, {
    label: NOTCH_CHOICE_COPY.label,
    read: (settings) => settings.notchChoice,
    save: vemra.settings.setNotchChoice,
    logName: 'settings.save_notch_choice_failed',
  })
  const { label, loadFailed, lines, choices } = NOTCH_CHOICE_COPY
  if (view.status === 'error') return <ReadFailed label={label} message={loadFailed} onRetry={retry} />
  // No select is drawn until there is a value to show in it.
  if (!choice) return null

  // A select hands over a plain string. `isNotchChoice` narrows it to a known choice before it is
  // saved, and other strings are ignored.
  const select = (
    <select
      id={id}
      aria-describedby={`${id}-line`}
      value={choice.value}
      onChange={({ target: { value } }) => isNotchChoice(value) && choice.choose(value)}
      className={SELECT_CLASS}
    >
      {NOTCH_CHOICES.map((value) => (
        <option key={value} value={value}>
          {choices[value]}
        </option>
      ))}
    </select>
  )
  return (
    <>
      <SettingRow label={label} labelFor={id} line={lines[choice.value]} lineId={`${id}-line`} controls={select} />
      <RowError>{choice.saveError}</RowError>
    </>
  )
}
