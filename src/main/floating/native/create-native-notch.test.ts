/*
 * Exercises the native notch against a fake helper that records each command, with recorder and
 * card states pushed in by hand. Most checks compare the order of sent commands, because sending
 * no more than needed is part of the behaviour under test. Fake timers drive notices, reminder
 * ticks and the wait for app names.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../../tests/fake-system'
import { CALL, DETECTED, IDLE, liveCallOf, PREPARING, RECORDING } from '../../../../tests/recorder-states'
import { CARD_COPY, type MeetingCardState, type ShownCard } from '../../../bridge/meetings/meeting-card'
import { ACTION_FAILED_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { fakeQuit } from '../../backend/fake-quit'
import { createNativeNotch } from './create-native-notch'
import type { HelperCommand, HelperMessage } from './helper-protocol'
import { notchViewOf, reminderViewOf } from './notch-views'
import type { HelperEvents } from './supervise-notch-helper'

const BOUNDS = { x: 0, y: 0, width: 1512, height: 982 }
const PLACE = { screen: { id: 1, internal: true, bounds: BOUNDS, workArea: BOUNDS }, notched: true }
/**
 * Four minutes before the meeting of `CARD` starts.
 */
const NOW = Date.parse('2026-03-07T08:56:00Z')
const CARD: ShownCard = {
  status: 'shown',
  key: 'review',
  look: 'soon',
  records: true,
  place: 'notch',
  meeting: {
    id: 'review',
    title: null,
    startsAt: '2026-03-07T09:00:00Z',
    endsAt: '2026-03-07T10:00:00Z',
    platform: 'meet',
    attendees: [{ name: 'Noor Haddad' }],
  },
}

// The notch is built without `now` or `schedule`, so it runs on the real defaults, which the fake
// clock controls.
beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

function setUp() {
  const sent: HelperCommand[] = []
  const stop = vi.fn(async () => {})
  const recorder = {
    ...fakeSource<RecorderState>(IDLE),
    getLive: () => null,
    onLiveChanged() {},
    recordCall: vi.fn(),
    dismissCall: vi.fn(),
    // The one recorder action that fails, for the test of the failure notice.
    pause: () => Promise.reject(new Error('Refused')),
    resume: vi.fn(),
    stop: vi.fn(),
  }
  // Each card press is answered as stale, so a press on a reminder leads to a notice.
  const stale = () => ({ status: 'stale' }) as const
  const cards = {
    ...fakeSource<MeetingCardState>({ status: 'none' }),
    join: stale,
    remindAtStart: stale,
    dismiss: stale,
  }
  // Filled when the helper starts, which lets a test speak as the helper.
  let events: HelperEvents | undefined
  const quit = fakeQuit()
  const notch = createNativeNotch({
    ...quit.hooks,
    recorder,
    startHelper(given) {
      events = given
      return { send: (command) => void sent.push(command), stop }
    },
    openMainWindow() {},
    showLiveCall() {},
    locale: 'en-US',
    log: fakeLog(),
  })
  notch.followReminders(cards)
  return {
    notch,
    quit,
    recorder,
    cards,
    stop,
    restart: () => events?.onRestarted(),
    async say(message: HelperMessage) {
      events?.onMessage(message)
      // Lets the promises started by the message settle before the test goes on.
      await vi.advanceTimersByTimeAsync(0)
    },
    // Looks only at commands since the last `takeSent`, which empties the list.
    view: () => sent.findLast((command) => command.type === 'show')?.view,
    takeSent: () => sent.splice(0).map((command) => (command.type === 'show' ? command.view.kind : command.type)),
  }
}

test('sends only changes, everything again after a restart, and the end until it closes', () => {
  const { notch, recorder, cards, restart, takeSent } = setUp()
  recorder.push(RECORDING)
  // The notch is not open yet, so the view is still hidden and equals what the helper is taken to
  // show.
  expect(takeSent()).toEqual([])
  notch.open(PLACE)
  notch.open({ ...PLACE })
  // Neither an equal place in a new object nor a recorder notice alters what is drawn, so both
  // send nothing.
  recorder.push({ ...RECORDING, notice: 'sent' })
  expect(takeSent()).toEqual(['place', 'recording'])
  restart()
  expect(takeSent()).toEqual(['place', 'recording'])

  recorder.push(IDLE)
  // The ended view outranks the reminder, which therefore appears only after closing and opening
  // again.
  cards.push(CARD)
  notch.closeWhenAtRest()
  notch.open(PLACE)
  // Twelve ticks of 5 seconds pass, but the reminder's content changes in just one of them, hence
  // the second 'reminder'. The place was sent before and is not repeated.
  vi.advanceTimersByTime(60_000)
  expect(takeSent()).toEqual(['ended', 'hidden', 'reminder', 'reminder'])
})

test('a press counts only in its state, and a failure shows for a while', async () => {
  const { notch, recorder, cards, say, view } = setUp()
  notch.open(PLACE)
  cards.push(CARD)
  await say({ type: 'reminder-action', action: 'join', key: 'another' })
  expect(view()).toMatchObject({ kind: 'reminder', notice: CARD_COPY.stale })

  // The change of status also clears the stale notice from the step before.
  recorder.push(DETECTED)
  // 'stop' is refused during an offer, 'constructor' is unknown, and only 'record' goes through.
  for (const action of ['stop', 'constructor', 'record']) await say({ type: 'action', action })
  expect([recorder.stop.mock.calls, recorder.recordCall.mock.calls]).toEqual([[], [[CALL.id]]])
  expect(view()).toMatchObject({ kind: 'detected', notice: null })

  recorder.push(RECORDING)
  await say({ type: 'action', action: 'pause' })
  expect(view()).toMatchObject({ notice: ACTION_FAILED_COPY.pause })
  // Longer than the 6 seconds that a notice lasts.
  vi.advanceTimersByTime(10_000)
  expect(view()).toMatchObject({ notice: null })
})

test('when a quit is called off, a new helper shows what the old one did', async () => {
  const { notch, quit, cards, takeSent } = setUp()
  notch.open(PLACE)
  cards.push(CARD)
  await quit.shutDown()
  // Empties the list, so that what follows was sent to the new helper alone.
  takeSent()
  quit.stayOpen()
  expect(takeSent()).toEqual(['place', 'reminder'])
})

test('a helper that finds no screen is stopped and gets nothing more', async () => {
  const { notch, recorder, stop, say, takeSent } = setUp()
  const onFailed = vi.fn()
  notch.onFailed(onFailed)
  notch.open(PLACE)
  await say({ type: 'placed', ok: false })
  // Would show a recording if the failed notch still sent anything.
  recorder.push(RECORDING)
  expect([takeSent(), onFailed.mock.calls, stop.mock.calls.length]).toEqual([['place'], [['no-screen']], 1])
  expect(notch.isOpen()).toBe(false)
})

/**
 * The blank entry adds neither speaker nor line. Idris speaks twice but is listed once, and Noor
 * stays a speaker although "One" is no longer among the last three lines.
 */
const SAID = liveCallOf('Noor: One', 'Rui:  ', 'Idris: Two', 'Idris: Three', 'Maren: Four')
const LAST_THREE = [{ text: 'Two' }, { text: 'Three' }, { text: 'Four' }]

// Lines of another meeting are ignored and leave the view waiting, and a recording with `live`
// false has no note even when lines exist.
test.each([
  [PREPARING, null, { kind: 'detected', busy: true, app: 'Zoom' }],
  [RECORDING, SAID, { note: 'lines', speakers: ['Noor', 'Idris', 'Maren'], lines: LAST_THREE }],
  [RECORDING, { ...SAID, meetingId: 'another' }, { note: 'waiting', speakers: [], lines: [] }],
  [{ ...RECORDING, live: false }, SAID, { note: 'none' }],
])('the view of a call %#', (state, live, expected) => {
  expect(notchViewOf(state, live)).toMatchObject(expected)
})

test('only a reminder ahead of the start has guests and can be put off', () => {
  const viewAt = (look: ShownCard['look']) => reminderViewOf({ ...CARD, look }, NOW, 'en-US', null)
  expect(viewAt('soon')).toMatchObject({ title: CARD_COPY.untitled, guests: 'Noor', remind: expect.any(String) })
  expect(viewAt('now')).toMatchObject({ guests: null, remind: null, join: CARD_COPY.joinNow })
})

test('a clip takes the notch, goes under the menu bar where there is none, and survives a restart', async () => {
  const { notch, recorder, restart, say, takeSent } = setUp()
  const onMessage = vi.fn()
  notch.onClipMessage(onMessage)
  // No clip is shown yet, so this must not reach `onMessage`.
  await say({ type: 'clip-action', action: 'start' })
  recorder.push(RECORDING)
  notch.open(PLACE)
  notch.showClip({ view: { kind: 'clip-saving', text: '' }, place: PLACE })
  // The clip's place was notched, so the refusal leads to a second place and view, and not to a
  // failure.
  await say({ type: 'placed', ok: false })
  expect(takeSent()).toEqual(['place', 'recording', 'clip-saving', 'place', 'clip-saving'])
  expect([onMessage.mock.calls, notch.failed()]).toEqual([[], false])

  // The second round repeats the same content and must send nothing.
  for (const _ of [1, 2]) {
    notch.showClipPictures([{ id: 'window:5:0', preview: null, icon: null }])
    notch.showBubble({ camera: null, bounds: BOUNDS, unavailable: '' })
  }
  const apps = notch.windowApps(['window:5:0'])
  expect(takeSent()).toEqual(['clip-window-picture', 'bubble', 'window-apps'])
  // The restart also ends the open question with an empty map; it is not sent to the new helper.
  restart()
  expect(takeSent()).toEqual(['clip-window-picture', 'bubble', 'place', 'clip-saving'])
  expect(await apps).toEqual(new Map())

  // The second question carries request number 2, and the screen's id has no window number to ask
  // about.
  const answered = notch.windowApps(['window:5:0', 'screen:1:0'])
  await say({ type: 'window-apps', request: 2, apps: [{ window: 5, app: 'Preview' }] })
  expect(await answered).toEqual(new Map([['window:5:0', 'Preview']]))
})
