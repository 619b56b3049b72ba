export type ThemeChoice = 'light' | 'dark' | 'system'

/** Where the recording surface goes on a Mac; "auto" takes the notch where the screen has one. */
export const NOTCH_CHOICES = ['auto', 'notch', 'floating'] as const
export type NotchChoice = (typeof NOTCH_CHOICES)[number]
export const isNotchChoice = (value: string): value is NotchChoice => NOTCH_CHOICES.some((choice) => choice === value)

/** Whether a call can be recorded here without its picture. */
export type SoundOnlyAvailability = 'available' | 'needs-newer-macos' | 'cannot-record'

export type SettingsState = {
  readonly status: 'ready'
  readonly recordVideo: boolean
  readonly soundOnly: SoundOnlyAvailability
  readonly meetingReminders: boolean
  readonly menuBarMeeting: boolean
  readonly nightUpdate: boolean
  readonly recordLocallyWarningSeen: boolean
  readonly theme: ThemeChoice
  readonly notchChoice: NotchChoice
}

/** Turning the video off only counts on a computer that can record sound alone. */
export function asksForSoundOnly(settings: { readonly recordVideo: boolean }, soundOnly: SoundOnlyAvailability) {
  return !settings.recordVideo && soundOnly === 'available'
}
