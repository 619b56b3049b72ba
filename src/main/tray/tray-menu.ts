/*
 * Builds the tray's menu as a plain template, without touching Electron at run time. `trayMenu`
 * fixes the order: meetings first, then the status line, the recorder's items, the window, clips
 * and updates, and quitting last. Each helper returns a list that may be empty, which is spread
 * into place, so an item that doesn't apply leaves no gap. Labels pass through `titleLabel`,
 * whether the line can be clicked or not.
 */
import type { MenuItemConstructorOptions as MenuItem } from 'electron'
import { BY_HAND_COPY, RECORDING_COPY } from '../../bridge/recorder/recorder-copy'
import type { MeetingPart, MeetingRow } from './tray-meetings'
import type { TrayStatus, TrayUpdate } from './tray-status'

const SEPARATOR: MenuItem = { type: 'separator' }

type PlainAction =
  | 'keepRecording'
  | 'pause'
  | 'resume'
  | 'showRecordingWindow'
  | 'stop'
  | 'recordCall'
  | 'recordByHand'
  | 'openWindow'
  | 'newClip'
  | 'stopClip'
  | 'checkForUpdates'
  | 'restartToUpdate'
  | 'quit'
export type TrayActions = Readonly<Record<PlainAction, () => void>> & {
  readonly join: (meetingId: string, startsAt?: string) => void
}

/**
 * The arrow keeps Electron's click arguments from `run`, which might otherwise take a menu item
 * for a parameter of its own.
 */
const item = (label: string, run: () => void): MenuItem => ({ label: titleLabel(label), click: () => run() })
/**
 * A disabled item serves as a line of text or a heading.
 */
const note = (label: string): MenuItem => ({ label: titleLabel(label), enabled: false })

export function trayMenu(
  status: TrayStatus,
  actions: TrayActions,
  update: TrayUpdate = 'none',
  meeting: MeetingPart | null = null,
): MenuItem[] {
  return [
    ...(meeting ? meetingItems(meeting, actions) : []),
    note(status.label),
    SEPARATOR,
    ...recorderItems(status, actions),
    item('Open Vemra', actions.openWindow),
    status.clipRecording ? item('Stop clip', actions.stopClip) : item('New clip', actions.newClip),
    ...updateItems(update, actions),
    SEPARATOR,
    item('Quit Vemra', actions.quit),
  ]
}

/**
 * Joining from the focus passes the id alone, while a row passes its start time too.
 */
function meetingItems({ focus, today, more, tomorrow, moreTomorrow }: MeetingPart, { join }: TrayActions): MenuItem[] {
  const groups = [
    focus ? [note(focus.name), note(focus.line), item('Join the meeting', () => join(focus.meetingId))] : [],
    daySection('Today', today, more, join),
    daySection('Tomorrow', tomorrow, moreTomorrow, join),
  ]
  // The separator belongs to the group before it, so an empty group brings none and no two
  // separators meet.
  return groups.flatMap((group) => (group.length > 0 ? [...group, SEPARATOR] : []))
}

/**
 * `more` counts the meetings beyond the rows. Seven today arrive as five rows and a `more` of 2,
 * which adds "2 more today". Without rows the heading is left out as well.
 */
function daySection(heading: string, rows: readonly MeetingRow[], more: number, join: TrayActions['join']): MenuItem[] {
  if (rows.length === 0) return []
  return [
    note(heading),
    ...rows.map(({ label, meetingId, startsAt }) => item(label, () => join(meetingId, startsAt))),
    ...(more > 0 ? [note(`${more} more ${heading.toLowerCase()}`)] : []),
  ]
}

function recorderItems(status: TrayStatus, actions: TrayActions): MenuItem[] {
  // The order decides: a running recording hides the offers to start one, and a waiting call comes
  // before recording by hand. The items for pausing and resuming share one place, since only one
  // applies at a time.
  if (status.recording) {
    return [
      ...(status.askingToKeep ? [item('Keep recording', actions.keepRecording)] : []),
      status.paused ? item('Resume recording', actions.resume) : item('Pause recording', actions.pause),
      item('Show recording window', actions.showRecordingWindow),
      item(RECORDING_COPY.stop, actions.stop),
    ]
  }
  if (status.callWaiting) return [item('Record this call…', actions.recordCall)]
  return status.canRecordByHand ? [item(`${BY_HAND_COPY.title}…`, actions.recordByHand)] : []
}

function updateItems(update: TrayUpdate, actions: TrayActions): MenuItem[] {
  if (update === 'ready') return [item('Restart to update', actions.restartToUpdate)]
  if (update === 'checking') return [note('Checking for updates…')]
  // For "none" the list is empty, so the menu says nothing about updates.
  return update === 'can-check' ? [item('Check for updates…', actions.checkForUpdates)] : []
}

/** A menu drops a single "&", which marks an access key: "R&D" would read "RD". */
function titleLabel(text: string): string {
  return text.replaceAll('&', '&&')
}
