/*
 * Runs the tray's menu, title and actions against fixed values, spies and a fake clock. One group
 * compares the joined labels of a built menu for pairs of account and recorder states. Another
 * answers the question about a call by button number and looks at which recorder operation ran.
 * The rest place meetings around one day and read what the painter last passed on.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../tests/fake-system'
import type { AuthState } from '../../bridge/account/auth-state'
import type { UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { createTrayActions } from './create-tray-actions'
import { createTrayPainter } from './create-tray-painter'
import { trayMeetingPart } from './tray-meetings'
import { trayMenu } from './tray-menu'
import { trayStatus, trayUpdate } from './tray-status'

const SIGNED_IN: AuthState = { status: 'signed-in', user: { id: 'mara', email: 'mara@example.com', name: null } }
/**
 * Menus take a single ampersand as the mark of a shortcut letter, so the expected labels carry it
 * doubled, as R&&D.
 */
const CALL = { id: 'call', title: 'R&D', app: null }
const DETECTED: RecorderState = { status: 'call-detected', meeting: CALL, noticedAt: '' }
const PAUSED_AND_ASKED: RecorderState = {
  ...{ status: 'recording', meeting: CALL, startedAt: '', live: false, stopping: false, paused: true },
  ...{ byHand: true, stopsAt: '2026-03-10T10:00:00Z', notice: null, lost: null, signedOut: true },
}

afterEach(() => void vi.useRealTimers())

/**
 * `button` is the index that the message box answers with. The returned spies are the operations a
 * test can check; the others do nothing.
 */
function actionsWith(button: number) {
  const [recordCall, dismissCall, join] = [vi.fn(), vi.fn(), vi.fn()]
  const unused = { pause() {}, resume() {}, stop() {}, keepRecording() {}, recordByHand() {} }
  const actions = createTrayActions({
    recorder: { ...fakeSource<RecorderState>(DETECTED), ...unused, recordCall, dismissCall },
    meetings: { join },
    updates: { async restartToUpdate() {} },
    clips: { openPanel() {}, async done() {} },
    system: 'mac',
    showMessageBox: async () => button,
    openWindow() {},
    showRecordingWindow() {},
    checkForUpdates() {},
    quit() {},
    log: fakeLog(),
  })
  return { actions, recordCall, dismissCall, join }
}
const { actions } = actionsWith(0)

test.each<[AuthState | null, RecorderState, string]>([
  [null, { status: 'idle' }, 'Getting ready…|Open Vemra|New clip|Restart to update'],
  [{ status: 'offline' }, DETECTED, "Can't reach Vemra|Open Vemra|New clip|Restart to update"],
  [{ status: 'mfa-required' }, { status: 'idle' }, 'Signed out|Open Vemra|New clip|Restart to update'],
  [SIGNED_IN, DETECTED, 'Call detected: R&&D|Record this call…|Open Vemra|New clip|Restart to update'],
  [SIGNED_IN, { status: 'idle' }, 'Ready to record|Record by hand…|Open Vemra|New clip|Restart to update'],
  [
    null,
    PAUSED_AND_ASKED,
    'Paused: R&&D|Keep recording|Resume recording|Show recording window|Stop recording|Open Vemra|New clip',
  ],
])('with an update ready: %j, %j', (auth, recorder, expected) => {
  const update = trayUpdate({ status: 'ready', version: '2.0.0', dismissed: true, installFailed: false }, recorder)
  const labels = trayMenu(trayStatus(auth, recorder), actions, update).flatMap(({ label }) => label ?? [])
  expect(labels.join('|')).toBe(`${expected}|Quit Vemra`)
})

test.each([
  [0, ['recordCall']],
  [1, ['dismissCall']],
  [2, []], // Escape
])('button %i of the question about a call', async (button, operations) => {
  const asked = actionsWith(button)
  asked.actions.recordCall()
  // The answer comes through a promise, so the recorder is called only after `recordCall` has
  // returned. One turn of the event loop lets that happen.
  await nextTurn()
  const called = (['recordCall', 'dismissCall'] as const).filter((name) => asked[name].mock.calls[0]?.[0] === 'call')
  expect(called).toEqual(operations)
})

/** Local time. "24:10" is ten minutes into the next day. */
function at(time: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(Number)
  // Months count from zero, so 5 is June. Hours past 23 roll over: 35:00 becomes 11:00 on 11 June.
  return new Date(2026, 5, 10, hours, minutes, seconds).getTime()
}

function meetingAt(title: string, time: string): UpcomingMeeting {
  const [startsAt, endsAt] = [new Date(at(time)).toISOString(), new Date(at(time) + 30 * 60_000).toISOString()]
  return { id: title, title, startsAt, endsAt, platform: 'zoom', attendees: [] }
}

/** A tray that repaints only by its own timer. */
function trayFrom(start: string, times: Readonly<Record<string, string>>) {
  // Must come first, so that the painter's timers and `Date.now()` are the fake ones.
  vi.useFakeTimers({ now: at(start) })
  const meetings = Object.entries(times).map(([title, time]) => meetingAt(title, time))
  const shown = { title: '', menu: '', rebuilds: 0 }
  const status = trayStatus(null, { status: 'idle' })
  // `paint` and `painter` refer to each other. That works because `paint` first runs once
  // `painter` has its value.
  const paint = () =>
    painter.paint({ status, update: 'none', meetings, now: Date.now(), locale: 'en-GB', isMac: true, actions })
  const painter = createTrayPainter(
    {
      setTitle: (title) => Object.assign(shown, { title }),
      setToolTip() {},
      setContextMenu(items) {
        const labels = items.flatMap(({ label }) => label ?? [])
        // Keeps the labels above the status row, which are the meeting part. The cut relies on the
        // status label being in the menu.
        shown.menu = labels.slice(0, labels.indexOf(status.label)).join('|')
        shown.rebuilds += 1
      },
    },
    paint,
    fakeLog(),
  )
  paint()
  return (time: string) => {
    vi.advanceTimersByTime(at(time) - Date.now())
    return shown
  }
}

// A runs until 10:30 and B from 10:20 to 10:50, so the title moves to B while A still has 10
// minutes left. At 09:00:31 the remaining 59 minutes and 29 seconds show as 59.
test.each([
  ['08:30', '', 'Today|10:00  A|10:20  B|Tomorrow|00:10  C'],
  ['09:00:31', 'A · in 59 min', 'A|Starting in 59 min · Zoom|Join the meeting|Today|10:00  A'],
  ['09:58:31', 'A · in 1 min', 'A|Starting in 1 min · Zoom'],
  ['10:10', 'A · 20 min left', 'A|Ending in 20 min · Zoom|Join the meeting|Today|Now  A|10:20  B'],
  ['10:20', 'B · 30 min left', 'Today|Now  A|Now  B'],
  ['10:30', 'B · 20 min left', 'Today|Now  B|Tomorrow'],
  ['23:59:59', 'C · in 10 min', 'Join the meeting|Tomorrow|00:10  C'],
  ['24:00', 'C · in 10 min', 'Join the meeting|Today|00:10  C'],
])('a day with overlapping meetings, at %s', (time, title, menu) => {
  // From this start, a plain 60-second rhythm would paint at 10:19:07 and 10:20:07, and the title
  // at 10:20 would still be A's. The repaints have to land on the change itself.
  const shownAt = trayFrom('08:00:07', { A: '10:00', B: '10:20', C: '24:10' })
  expect(shownAt(time)).toMatchObject({ title, menu: expect.stringContaining(menu) })
})

test('tomorrow’s row of a recurring meeting joins tomorrow’s instance', () => {
  // Both instances have the id Daily, so only the start time tells them apart.
  const meetings = ['10:00', '35:00'].map((time) => meetingAt('Daily', time))
  const { actions, join } = actionsWith(0)
  const menu = trayMenu(trayStatus(null, DETECTED), actions, 'none', trayMeetingPart(meetings, at('08:00'), 'en-GB'))
  const row = menu.find(({ label }) => label === '11:00  Daily')
  row?.click?.(undefined as never, undefined, {}) // A row reads none of the arguments.
  expect(join).toHaveBeenCalledWith('Daily', meetings[1]?.startsAt)
})

// With the part from the @ on, this isn't a valid language tag, and `Intl` throws a RangeError for
// one. The row still has to read 10:00.
test.each(['en-GB@rg=dezzzz', 'en-GB@calendar=japanese'])('a Mac’s language can be %s', (locale) => {
  expect(trayMeetingPart([meetingAt('Daily', '10:00')], at('08:00'), locale)?.today).toMatchObject([
    { label: '10:00  Daily' },
  ])
})

test('counts the rows that do not fit, rebuilds only on a change, and notices a changed clock within a minute', () => {
  const shownAt = trayFrom('06:00', { A: '10:00', B: '11:00', C: '12:00', D: '13:00', E: '14:00', F: '15:00' })
  // Five rows fit and the sixth meeting is counted. Two hours after the first paint, the menu has
  // still been built only once.
  expect(shownAt('08:00')).toMatchObject({ menu: expect.stringContaining('14:00  E|1 more today'), rebuilds: 1 })
  // Moves the clock without running timers. F ended at 15:30, so the next repaint empties the
  // meeting part and leaves no timer behind.
  vi.setSystemTime(at('16:00'))
  expect(shownAt('16:01').menu).toBe('')
  expect(vi.getTimerCount()).toBe(0)
})
