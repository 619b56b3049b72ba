/*
 * Draws the meetings section: two switches for reminders and the menu bar or tray, and a row that
 * sends a test notification. Two separate reads feed it. The notification state says which system
 * this is and whether its settings can be opened, while the settings state holds the switches. The
 * system's name flows down to pick the wording, so the switches wait for it, and fall back to
 * neutral words if it can't be read.
 */
import { useId, useState } from 'react'
import type { ComputerSystem } from '../../bridge/computer-system'
import type { TestOutcome } from '../../main/notifications/create-notifications'
import { Button } from '../shared/controls/button'
import {
  OPEN_NOTIFICATION_SETTINGS_COPY,
  useOpenNotificationSettings,
} from '../shared/controls/open-notification-settings'
import { SettingRow } from '../shared/controls/setting-row'
import { CallIcon } from '../shared/icons/call-icon'
import { notificationsArea } from '../shared/reads/state-areas'
import { useAction } from '../shared/reads/use-action'
import { useRetryableRemoteState } from '../shared/reads/use-remote-state'
import { RowError, SettingSwitch, StatusRow } from './page-pieces'
import { ReadFailed } from './read-failed'
import { Section } from './section'
import { useSettingsState, useSettingsSwitch } from './use-settings-choice'

/**
 * 'unknown' stands for a notification state that couldn't be read, when the switches still need a
 * label.
 */
type SystemWord = ComputerSystem | 'unknown'

const NOTIFICATIONS_COPY = {
  title: 'Meetings',
  loading: 'Loading…',
  loadFailed: "Couldn't load the notification settings.",
  label: 'System notifications',
  sendTest: 'Send a test',
  sending: 'Sending…',
  sendFailed: "Couldn't send a test notification. Try again.",
  open: 'Open settings',
}
const SHOWN_BY_COPY: Readonly<Record<ComputerSystem, string>> = {
  mac: "macOS shows a reminder when Vemra's own card can't.",
  windows: "Windows shows a reminder when Vemra's own card can't.",
  other: "Your desktop shows a reminder when Vemra's own card can't.",
}
const CHECK_COPY: Readonly<Record<ComputerSystem, string>> = {
  mac: 'In System Settings, allow notifications for Vemra and check that Focus is off.',
  windows: 'In Settings, turn on notifications for Vemra and check that Do not disturb is off.',
  other: "Allow notifications for Vemra in your desktop's settings.",
}
const OUTCOME_COPY: Readonly<Record<TestOutcome, string>> = {
  shown: "Sent. If you didn't see it, check that Do not disturb is off.",
  refused: 'Your computer refused the notification. Allow notifications for Vemra in its settings.',
  'no-answer': "Your computer didn't say whether it showed the notification. If you saw none, check its settings.",
  unsupported: "This computer doesn't show notifications.",
}
const MEETING_REMINDERS_COPY = {
  label: 'Meeting reminders',
  line: 'A card with a Join button, 5 minutes before each meeting',
  loadFailed: "Couldn't load these settings.",
}
const IN_TRAY_COPY = {
  label: 'Show meetings in the tray',
  line: "Today's and tomorrow's meetings, in Vemra's tray menu",
}
const MENU_BAR_MEETING_COPY: Readonly<Record<SystemWord, typeof IN_TRAY_COPY>> = {
  mac: {
    label: 'Show meetings in the menu bar',
    line: "Your next meeting beside Vemra's icon, and the rest in its menu",
  },
  windows: IN_TRAY_COPY,
  other: IN_TRAY_COPY,
  unknown: { label: 'Show upcoming meetings', line: "In the menu of Vemra's icon in the menu bar or tray" },
}

export function NotificationsSettings() {
  const { view, retry } = useRetryableRemoteState(notificationsArea)
  // Null means still loading, and no switches are drawn. After an error the value is 'unknown', so
  // a failed notification read doesn't take the switches away.
  const fallback = view.status === 'error' ? 'unknown' : null
  return (
    <Section title={NOTIFICATIONS_COPY.title}>
      <MeetingSwitchRows system={view.status === 'ready' ? view.system : fallback} />
      {view.status === 'loading' && <StatusRow>{NOTIFICATIONS_COPY.loading}</StatusRow>}
      {view.status === 'error' && <ReadFailed message={NOTIFICATIONS_COPY.loadFailed} onRetry={retry} />}
      {view.status === 'ready' && <NotificationActions system={view.system} canOpenSettings={view.canOpenSettings} />}
    </Section>
  )
}

function MeetingSwitchRows({ system }: { system: SystemWord | null }) {
  const { view, retry } = useSettingsState()
  const reminders = useSettingsSwitch(view, {
    label: MEETING_REMINDERS_COPY.label,
    read: (settings) => settings.meetingReminders,
    save: vemra.settings.setMeetingReminders,
    logName: 'settings.save_meeting_reminders_failed',
  })
  // Hooks can't wait for the system, so the neutral label is used while `system` is null. No
  // switch is drawn in that time.
  const trayMeeting = useSettingsSwitch(view, {
    label: MENU_BAR_MEETING_COPY[system ?? 'unknown'].label,
    read: (settings) => settings.menuBarMeeting,
    save: vemra.settings.setMenuBarMeeting,
    logName: 'settings.save_menu_bar_meeting_failed',
  })
  // The error comes before the check for missing values, or a failed settings read would leave an
  // empty space without a retry.
  if (view.status === 'error') return <ReadFailed message={MEETING_REMINDERS_COPY.loadFailed} onRetry={retry} />
  // Both switches appear together, once the settings and the system are known, so a label doesn't
  // change under the person's eyes.
  if (!reminders || !trayMeeting || !system) return null
  return (
    <>
      <SettingSwitch label={MEETING_REMINDERS_COPY.label} line={MEETING_REMINDERS_COPY.line} setting={reminders} />
      <SettingSwitch {...MENU_BAR_MEETING_COPY[system]} setting={trayMeeting} />
    </>
  )
}

/**
 * Mounted only when the notification state is ready, so `system` is a real one here. The last
 * test's outcome lives in this component and is lost when it unmounts.
 */
function NotificationActions({ system, canOpenSettings }: { system: ComputerSystem; canOpenSettings: boolean }) {
  const checkId = useId()
  const [outcome, setOutcome] = useState<TestOutcome | null>(null)
  const test = useAction(
    async () => {
      // The old outcome goes first. Otherwise a test that fails would show its error beside the
      // result of an earlier one, and two equal outcomes in a row would look as if nothing had
      // happened.
      setOutcome(null)
      // If the call rejects, the outcome stays null and the action shows `sendFailed` instead. A
      // refusal by the system is not a rejection: it arrives as the outcome 'refused' with its own
      // text.
      setOutcome(await vemra.notifications.sendTest())
    },
    { failed: NOTIFICATIONS_COPY.sendFailed, logName: 'settings.test_notification_failed' },
  )
  const open = useOpenNotificationSettings()

  // The hidden span holds the advice on what to check, and `aria-describedby` can read it although
  // it isn't shown. It describes the settings button when there is one, and otherwise the test
  // button, so it is heard on one of them and not both.
  const controls = (
    <>
      <Button
        variant="secondary"
        size="bar"
        busy={test.busy}
        aria-describedby={canOpenSettings ? undefined : checkId}
        onClick={() => test.run()}
      >
        {test.busy ? NOTIFICATIONS_COPY.sending : NOTIFICATIONS_COPY.sendTest}
      </Button>
      {canOpenSettings && (
        <Button variant="secondary" size="bar" busy={open.busy} aria-describedby={checkId} onClick={() => open.run()}>
          <CallIcon name="externalLink" className="size-4" />
          {open.busy ? OPEN_NOTIFICATION_SETTINGS_COPY.opening : NOTIFICATIONS_COPY.open}
        </Button>
      )}
      <span id={checkId} hidden>
        {CHECK_COPY[system]}
      </span>
    </>
  )
  // The status paragraph stays mounted while empty, so that a screen reader notices when text is
  // put into it. Its bottom padding applies only when it has text, which keeps the empty one from
  // taking up that space.
  return (
    <>
      <SettingRow
        label={NOTIFICATIONS_COPY.label}
        line={SHOWN_BY_COPY[system]}
        title={CHECK_COPY[system]}
        controls={controls}
      />
      <RowError>{test.error}</RowError>
      <RowError>{open.error}</RowError>
      <p role="status" className="px-4 text-secondary not-empty:pb-3">
        {outcome && OUTCOME_COPY[outcome]}
      </p>
    </>
  )
}
