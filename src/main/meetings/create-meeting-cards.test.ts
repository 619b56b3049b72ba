/*
 * Plays days of meetings against the cards on a fake clock and compares what was shown with a
 * written history. `setUp` joins the real cards, surfaces and notices to a fake notch, card
 * window, recorder and notification host, and returns the handles that a case drives. `until`
 * moves the time and runs the timers on the way, while `setSystemTime` moves the clock without
 * running them. The first table is about when a card shows, the last about where.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeNotifications, fakeSource } from '../../../tests/fake-system'
import { FAILED, PREPARING, RECORDING } from '../../../tests/recorder-states'
import type { MeetingsState, UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { fakeQuit } from '../backend/fake-quit'
import type { NotchStatus, ReminderNotch } from '../backend/notch-place'
import { createMeetingCards } from './create-meeting-cards'
import { createReminderNotices } from './create-reminder-notices'
import { reminderSurfaces } from './reminder-surfaces'

/** "24:10" is ten minutes into the next day. */
function at(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  // UTC, because the history takes its times from ISO strings, which are in UTC too.
  return Date.UTC(2026, 2, 10, hours, minutes)
}

function meeting(id: string, start: string, minutes = 30): UpcomingMeeting {
  const [startsAt, endsAt] = [new Date(at(start)).toISOString(), new Date(at(start) + minutes * 60_000).toISOString()]
  // The title equals the id, so a call titled 'A' matches meeting A in the rules about titles.
  return { id, title: id, startsAt, endsAt, platform: 'meet', attendees: [] }
}

// The earliest card in these tests is due at 09:25, so each day starts with nothing to show.
beforeEach(() => void vi.useFakeTimers({ now: at('09:00') }))
afterEach(() => void vi.useRealTimers())

function setUp({ notchStatus = 'off' as NotchStatus, cardsShow = true } = {}) {
  const log = fakeLog()
  const meetings = fakeSource<MeetingsState>({ status: 'off' })
  const recorder = fakeSource<RecorderState>({ status: 'idle' })
  const joined = fakeSource<[id: string, startsAt: string]>(['', ''])
  const notices = fakeNotifications()
  // The cases change the first two while they run, and the fakes read them on each call.
  const system = { notchStatus, isOn: true, openCards: 0, refusals: 0 }
  let follower: Parameters<ReminderNotch['follow']>[0] | null = null
  const notch: ReminderNotch = {
    status: () => system.notchStatus,
    // Opening works only while the notch is free. Whether it then shows is up to the case, which
    // sends `onShown` or doesn't.
    open: () => system.notchStatus === 'free',
    close() {},
    follow(listener) {
      follower = listener
      return () => (follower = null)
    },
  }
  const openWindow = reminderSurfaces({
    notch,
    log,
    openCard({ onShown, onClosed }) {
      // A window counts as open at once but reports that it shows 100 ms later, or never if
      // `cardsShow` is false.
      system.openCards += 1
      if (cardsShow) setTimeout(onShown, 100)
      // Closing a window twice would take the count below 0, so the tables' check of `openCards`
      // notices that as well.
      const close = () => {
        system.openCards -= 1
        onClosed()
      }
      return { fitHeight() {}, close, destroy: close }
    },
  })
  const recordsCalls = () => true
  const quit = fakeQuit()
  const cards = createMeetingCards({
    onStayOpen: quit.hooks.onStayOpen,
    meetings: {
      ...meetings,
      join: async (id, startsAt = '') => joined.push([id, startsAt]),
      onJoined: (listener) => joined.onStateChanged((instance) => listener(...instance)),
    },
    recorder,
    recordsCalls,
    openWindow,
    notify: createReminderNotices({
      host: notices.host,
      recordsCalls,
      onReminderRefused: () => system.refusals++,
      log,
    }),
    isOn: () => system.isOn,
    log,
  })

  const history: string[] = []
  // Writes down each change with its time, such as "09:55 A soon". Nothing is written for the
  // state before the first change.
  cards.onStateChanged((state) => {
    const shown = state.status === 'shown' ? `${state.meeting.id} ${state.look}` : 'none'
    history.push(`${new Date().toISOString().slice(11, 16)} ${shown}`)
  })
  const shown = () => {
    const state = cards.getState()
    return state.status === 'shown' ? state : null
  }
  return {
    ...{ cards, quit, meetings, recorder, system, history, shown, notices: notices.shown },
    key: () => shown()?.key ?? '',
    list: (...listed: UpcomingMeeting[]) => meetings.push({ status: 'on', meetings: listed }),
    // Counted from the clock's present value: at 09:00, '09:55' runs 55 minutes of timers.
    until: (time: string) => void vi.advanceTimersByTime(at(time) - Date.now()),
    callBegins: (title: string | null = null) =>
      recorder.push({
        status: 'call-detected',
        meeting: { id: 'call', title, app: null },
        noticedAt: new Date().toISOString(),
      }),
    async notchTurns(status: NotchStatus, event: 'onChanged' | 'onShown' | 'onLost' = 'onChanged') {
      // Set before the event, so a listener that asks for the status gets the new one. Advancing
      // by 0 ms then lets pending promises settle.
      system.notchStatus = status
      follower?.[event]()
      await vi.advanceTimersByTimeAsync(0)
    },
  }
}
type Day = ReturnType<typeof setUp>

const A = meeting('A', '10:00')

// Meeting A at 10:00 is listed before each case plays, and a case that calls `list` replaces it. A
// card begins 5 minutes before the start, turns from 'soon' to 'now' at the start, and ends 10
// minutes later or when the meeting ends, if that is sooner. So A gives 09:55, 10:00 and 10:10,
// and a meeting of 3 minutes ends its card at 10:03.
test.each<[string, (day: Day) => void, string]>([
  ['nobody answers', () => {}, '09:55 A soon, 10:00 A now, 10:10 none'],
  ['a short meeting', (day) => day.list(meeting('A', '10:00', 3)), '09:55 A soon, 10:00 A now, 10:03 none'],
  ['across midnight', (day) => day.list(meeting('A', '24:02')), '23:57 A soon, 00:02 A now, 00:12 none'],
  [
    'meetings overlap',
    (day) => {
      day.list(A, meeting('B', '10:02'))
      day.until('09:58')
      // B's card time began at 09:57, so putting A off makes room for it until A returns at 10:00.
      // At 10:01 A has begun, and putting it off again is stale.
      day.cards.remindAtStart(day.key())
      day.until('10:01')
      expect(day.cards.remindAtStart(day.key())).toEqual({ status: 'stale' })
      day.cards.dismiss(day.key())
    },
    '09:55 A soon, 09:58 B soon, 10:00 A now, 10:01 B soon, 10:02 B now, 10:12 none',
  ],
  [
    'a dismissed meeting is read again, and then moved',
    (day) => {
      day.until('09:56')
      day.cards.dismiss(day.key())
      day.meetings.push({ status: 'unavailable' })
      // The dismissal holds for the same id and start, even after a gap in the list. Moved to
      // 11:00, A has a new key and is due at 10:55.
      day.list(A)
      day.list(meeting('A', '11:00'))
    },
    '09:55 A soon, 09:56 none, 10:55 A soon, 11:00 A now, 11:10 none',
  ],
  [
    'a call begins',
    (day) => {
      day.until('09:57')
      day.callBegins()
    },
    '09:55 A soon, 09:57 none',
  ],
  [
    'a recording by hand starts, runs and breaks off',
    (day) => {
      day.until('09:57')
      // With neither a title nor an app, the states without `byHand` also count as a recording by
      // hand, so none of the three ends the reminder.
      const byHand = { id: 'by-hand', title: null, app: null }
      for (const state of [PREPARING, { ...RECORDING, byHand: true }, FAILED])
        day.recorder.push({ ...state, meeting: byHand })
    },
    '09:55 A soon, 10:00 A now, 10:10 none',
  ],
  [
    'a recurring meeting is joined',
    (day) => {
      // Both meetings have the id A, so only the start keeps the join of the first from silencing
      // the second.
      day.list(A, meeting('A', '24:30'))
      day.until('09:57')
      void day.cards.join(day.key())
    },
    '09:55 A soon, 09:57 none, 00:25 A soon, 00:30 A now, 00:40 none',
  ],
  [
    'a quit is called off',
    (day) => {
      day.cards.quitting()
      day.until('09:57')
      // A's card time began at 09:55 during the quit, and the card comes as soon as the quit is
      // called off.
      day.quit.stayOpen()
    },
    '09:57 A soon, 10:00 A now, 10:10 none',
  ],
  [
    'joined early, and still in that call at the next meeting',
    (day) => {
      day.list(A, meeting('B', '10:30'))
      day.until('09:52')
      // Eight minutes early is more than the usual 5, but a call with the meeting's title may
      // begin 10 minutes before. For B, at 10:30, it is far too early.
      day.callBegins('A')
    },
    '10:25 B soon, 10:30 B now, 10:40 none',
  ],
  [
    'in another call since before the reminder',
    (day) => {
      day.until('09:52')
      // The same eight minutes without a title are too early, so this counts as another call.
      day.callBegins()
    },
    '09:55 A soon, 10:00 A now, 10:10 none',
  ],
  [
    'put off until the start, with a short call before that',
    (day) => {
      day.until('09:56')
      day.cards.remindAtStart(day.key())
      day.until('09:57')
      day.callBegins()
      day.until('09:58')
      // The call is over by 10:00, so the reminder that was put off still comes. In the next case
      // the call goes on, and it doesn't.
      day.recorder.push({ status: 'idle' })
    },
    '09:55 A soon, 09:56 none, 10:00 A now, 10:10 none',
  ],
  [
    'put off until the start, and joined before that',
    (day) => {
      day.until('09:56')
      day.cards.remindAtStart(day.key())
      day.until('09:57')
      day.callBegins()
    },
    '09:55 A soon, 09:56 none',
  ],
  [
    'joined early by its title, shortly before another meeting',
    (day) => {
      day.list(A, meeting('B', '10:05'))
      day.until('09:57')
      // For B the limit is 10:05 less 5 minutes, so a call at 09:57 is too early and B's card
      // still comes at 10:00.
      day.callBegins('A')
    },
    '09:55 A soon, 09:57 none, 10:00 B soon, 10:05 B now, 10:15 none',
  ],
  [
    'joined by its title while another one is due, too',
    (day) => {
      day.list(A, meeting('B', '10:00'))
      day.until('09:57')
      // The call counts for B as well: it is within 5 minutes of the start, and A does not start
      // earlier than B, so it can't claim the call.
      day.callBegins('A')
    },
    '09:55 A soon, 09:57 none',
  ],
  [
    'joined late, shortly before the next meeting',
    (day) => {
      day.list(meeting('A', '10:00', 45), meeting('B', '10:30'))
      day.until('10:24')
      // The call begins a minute before B's card time and while A is under way until 10:45, so B
      // is still due.
      day.callBegins()
    },
    '09:55 A soon, 10:00 A now, 10:10 none, 10:25 B soon, 10:30 B now, 10:40 none',
  ],
  [
    'in a call of its own title during a workshop',
    (day) => {
      // The workshop lasts until 13:30 and would claim a call that begins during it, but this
      // call's title matches A and not the workshop.
      day.list(meeting('Workshop', '09:30', 240), A)
      day.until('09:57')
      day.recorder.push({ ...RECORDING, meeting: { id: 'call', title: 'A', app: 'meet' } })
    },
    '09:25 Workshop soon, 09:30 Workshop now, 09:40 none, 09:55 A soon, 09:57 none',
  ],
  [
    'asleep through one meeting and into the next',
    (day) => {
      day.list(A, meeting('B', '11:00'))
      // The clock jumps and no timer runs, as in sleep, and `refresh` plays the waking. A is over,
      // and B's card has until 11:10.
      vi.setSystemTime(at('11:04'))
      day.cards.refresh()
    },
    '11:04 B now, 11:10 none',
  ],
  [
    'the clock is set forward, and later back',
    (day) => {
      // No refresh follows, yet the card comes at 09:58. A single timer of 55 minutes set at 09:00
      // would miss this, so the cards must look at the clock more often.
      vi.setSystemTime(at('09:57'))
      day.until('10:20')
      // A's card has had its time, so setting the clock back must not bring it a second time.
      vi.setSystemTime(at('09:20'))
      day.cards.refresh()
    },
    '09:58 A soon, 10:00 A now, 10:10 none',
  ],
  [
    'switched off when the card is due',
    (day) => {
      day.system.isOn = false
      day.until('09:56')
      // On again at 09:56, within A's card time, but a card that fell due while reminders were off
      // is not made up for.
      day.system.isOn = true
      day.cards.refresh()
    },
    '',
  ],
])('%s', (_name, play, expected) => {
  const day = setUp()
  day.list(A)
  play(day)
  // This is 01:00 on the next day, after the last card of the table ends at 00:40.
  day.until('25:00')
  expect(day.history.join(', ')).toBe(expected)
  expect([day.system.openCards, day.notices]).toEqual([0, []])
})

test('each card that never shows becomes one notification', () => {
  const day = setUp({ cardsShow: false })
  day.list(A, meeting('B', '10:00'))
  // Both meetings start at 10:00, so B gets its turn only once A's card has been given up for a
  // notification.
  day.until('11:00')
  expect(day.notices.map(({ title }) => title)).toEqual(['A', 'B'])
  day.notices[0]?.fail?.('Not allowed')
  expect(day.system).toMatchObject({ openCards: 0, refusals: 1 })
})

test('a meeting behind another card gets one notification at its start, and its card after that one', () => {
  const day = setUp()
  day.list(A, meeting('B', '10:05'))
  // B's own card time began at 10:00, but behind A's card it stays silent until its start at
  // 10:05.
  day.until('10:04')
  expect(day.notices).toEqual([])
  day.until('10:06')
  // Without this, A's card would stay until 10:10. B's card then takes its place without a second
  // notification.
  day.cards.dismiss(day.key())
  expect(day.shown()?.meeting.id).toBe('B')
  day.until('11:00')
  expect(day.notices.map(({ title }) => title)).toEqual(['B'])
})

// Each row has the notch's status when the card falls due, what happens next, and where the card
// must then be. A notch that doesn't show, or keeps the card waiting too long, gives way to a card
// window. An open card moves to a notch that gets switched on, but not to one that a call has just
// left; only the next meeting goes there.
test.each<[string, NotchStatus, (day: Day) => unknown, string]>([
  ['a free notch', 'free', (day) => day.notchTurns('free', 'onShown').then(() => day.until('09:56')), 'notch'],
  ['a notch that never shows', 'free', (day) => day.until('09:56'), 'card'],
  ['a call takes the notch', 'free', (day) => day.notchTurns('taken', 'onLost'), 'card'],
  ['a closing notch', 'wait', () => {}, 'waiting'],
  ['a closing notch comes to rest', 'wait', (day) => day.notchTurns('free'), 'notch'],
  ['a closing notch is taken again', 'wait', (day) => day.notchTurns('taken'), 'card'],
  ['a closing notch takes too long', 'wait', (day) => day.until('09:56'), 'card'],
  ['the notch is switched on', 'off', (day) => day.notchTurns('free'), 'notch'],
  ['the call leaves the notch', 'taken', (day) => day.notchTurns('free'), 'card'],
  [
    '…and the next meeting follows',
    'taken',
    (day) => day.notchTurns('free').then(() => day.cards.dismiss(day.key())),
    'notch',
  ],
])('%s', async (_name, notchStatus, play, place) => {
  const day = setUp({ notchStatus })
  // B starts together with A, so dismissing A brings B up at once.
  day.list(A, meeting('B', '10:00'))
  day.until('09:55')
  await play(day)
  expect(day.shown()?.place).toBe(place)
  // A card window may be open only when the place is 'card', so a change of place must not leave
  // one behind.
  expect([day.system.openCards, day.notices]).toEqual([place === 'card' ? 1 : 0, []])
})
