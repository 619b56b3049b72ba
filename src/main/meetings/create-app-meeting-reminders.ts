/*
 * Builds the meeting reminders from Electron, the backend and the shell, and ties them to events
 * of the app. Meetings go from `createMeetingReminders` to `createMeetingCards`, which is given
 * the notch, card windows and notifications to show them with.
 */
import { app, type Rectangle, screen } from 'electron'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { logger } from '../backend/logger'
import type { ReminderNotch } from '../backend/notch-place'
import type { StateSource } from '../backend/state-source'
import type { Shell } from '../shell/create-shell'
import { openOutside } from '../shell/security/open-outside'
import { systemNotifications } from '../shell/system-notices'
import { createAppWindow } from '../shell/windows/create-app-window'
import { RECORDS_CALLS } from './card-rules'
import { createMeetingCards } from './create-meeting-cards'
import { createMeetingReminders } from './create-meeting-reminders'
import { createReminderNotices } from './create-reminder-notices'
import { meetingCardWindows } from './meeting-card-windows'
import { reminderSurfaces } from './reminder-surfaces'

const log = logger.create('meetings')

/** What reminders share the screen with. */
type Floating = {
  readonly reminderNotch: ReminderNotch
  readonly floatingBounds: () => Rectangle | null
  readonly onFloatingBoundsChanged: (listener: () => void) => () => void
}
type Deps = {
  readonly recorder: StateSource<RecorderState>
  readonly onReminderRefused: () => void
  readonly floating: Floating
}

export function createAppMeetingReminders({ backend, settings, onWake, quitHooks }: Shell, deps: Deps) {
  const { recorder, onReminderRefused, floating } = deps
  const { vemra, workspace, photos } = backend
  // A function rather than a value, so the cards and the notices see the recorder's status at the
  // moment they ask.
  const recordsCalls = () => RECORDS_CALLS.has(recorder.getState().status)
  const reminders = createMeetingReminders({ vemra, workspace, photos, openMeeting: openOutside, log })
  const openCard = meetingCardWindows({
    createWindow: createAppWindow,
    // Read on each call, as displays can change while the app runs.
    primaryWorkArea: () => screen.getPrimaryDisplay().workArea,
    floatingWindow: floating.floatingBounds,
    onFloatingWindowChanged: floating.onFloatingBoundsChanged,
    platform: process.platform,
  })
  const cards = createMeetingCards({
    meetings: reminders,
    recorder,
    recordsCalls,
    openWindow: reminderSurfaces({ notch: floating.reminderNotch, openCard, log }),
    notify: createReminderNotices({ host: systemNotifications, recordsCalls, onReminderRefused, log }),
    isOn: () => settings.get().meetingReminders,
    onStayOpen: quitHooks.onStayOpen,
    log,
  })

  // `isOn` answers only when asked, so a changed setting needs this refresh to take effect without
  // delay.
  settings.onChanged(cards.refresh)
  // Sleep can outlast a meeting, so both the list and the card that is due may be out of date on
  // waking.
  onWake(() => {
    reminders.refresh()
    cards.refresh()
  })
  // A quit can still be called off after this event; `onStayOpen` above then tells the cards to
  // carry on.
  app.on('before-quit', cards.quitting)
  return { reminders, cards }
}
