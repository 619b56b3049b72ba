/*
 * Stands between the settings store and the windows. Reads and change events are turned into one
 * flat state, while writes go straight to the store's setters, so a change comes back to the
 * windows through the store's listeners. Stored values such as the zoom level stay out of that
 * state.
 */
import {
  asksForSoundOnly,
  type SettingsState,
  type SoundOnlyAvailability,
} from '../../../bridge/settings/settings-state'
import type { Settings, SettingsStore } from './create-settings-store'

/** The settings as the windows see and change them. */
export function createSettingsService(store: SettingsStore, soundOnly: SoundOnlyAvailability) {
  // `recordVideo` is worked out from the settings and `soundOnly` together.
  // `recordLocallyWarningSeen` has no default, so a missing value becomes false here.
  const stateOf = (settings: Settings): SettingsState => ({
    status: 'ready',
    recordVideo: !asksForSoundOnly(settings, soundOnly),
    soundOnly,
    meetingReminders: settings.meetingReminders,
    menuBarMeeting: settings.menuBarMeeting,
    nightUpdate: settings.nightUpdate,
    recordLocallyWarningSeen: settings.recordLocallyWarningSeen === true,
    theme: settings.theme,
    notchChoice: settings.notchChoice,
  })
  const { setRecordVideo, setMeetingReminders, setMenuBarMeeting, setNightUpdate } = store
  const { setRecordLocallyWarningSeen, setTheme, setNotchChoice } = store
  return {
    getState: () => stateOf(store.get()),
    onStateChanged: (listener: (state: SettingsState) => void) =>
      store.onChanged((settings) => listener(stateOf(settings))),
    setRecordVideo,
    setMeetingReminders,
    setMenuBarMeeting,
    setNightUpdate,
    setRecordLocallyWarningSeen,
    setTheme,
    setNotchChoice,
  }
}
