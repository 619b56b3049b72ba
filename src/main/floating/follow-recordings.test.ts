/*
 * Pushes recorder states through the real window rules and checks which windows are left open.
 * Electron's windows are replaced by event emitters that remember their bounds, focus and end.
 * `setUp` builds one follower with one screen, `push` feeds it states and lets a window become
 * ready, and `shown` names the open windows by their page. Time is faked, so the waits after a
 * recording or a closing notch pass only when a test moves the clock.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow, Rectangle } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../tests/fake-system'
import { CALL, DETECTED, FAILED, IDLE, PREPARING, RECORDING, SKIPPED } from '../../../tests/recorder-states'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { fakeQuit } from '../backend/fake-quit'
import type { NotchScreen } from '../backend/notch-place'
import { createSettingsStore } from '../shell/settings/create-settings-store'
import { followRecordingsWithFloatingWindow } from './follow-recordings'

const BOUNDS = { x: 0, y: 0, width: 1512, height: 982 }
const PLAIN: NotchScreen = { id: 1, internal: false, bounds: BOUNDS, workArea: BOUNDS }
/**
 * Internal, with a work area that starts 37 pixels down: 982 - 37 = 945. The tests treat this
 * screen as one with a notch.
 */
const NOTCHED: NotchScreen = { ...PLAIN, internal: true, workArea: { ...BOUNDS, y: 37, height: 945 } }
/**
 * A set `stopsAt` is what makes the recording a question to the person.
 */
const ASKING = { ...RECORDING, stopsAt: '2026-03-07T10:00:00Z' }
const NEXT_RECORDING = { ...RECORDING, meeting: { ...CALL, id: 'call-2' } }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function fakeWindow({ x = 0, y = 0, width = 0, height = 0 }: Partial<Rectangle>, hash: string) {
  // Marked as gone before the event, so that listeners for "closed" already find the window
  // destroyed.
  const end = () => {
    window.isGone = true
    window.emit('closed')
  }
  const window = Object.assign(new EventEmitter(), {
    hash,
    bounds: { x, y, width, height },
    isGone: false,
    wasFocused: false,
    webContents: new EventEmitter(),
    // Only `show` counts as taking the focus; `showInactive` leaves the mark alone.
    show: () => void Object.assign(window, { wasFocused: true }),
    showInactive() {},
    isVisible: () => true,
    isMinimized: () => false,
    isDestroyed: (): boolean => window.isGone,
    getBounds: (): Rectangle => window.bounds,
    setBounds: (bounds: Rectangle) => void Object.assign(window, { bounds }),
    setAlwaysOnTop() {},
    setVisibleOnAllWorkspaces() {},
    setIgnoreMouseEvents: vi.fn(),
    close: end,
    destroy: end,
  })
  // Sent later, because the code under test adds its listener only after the window was returned.
  // An event sent at once would be missed.
  setTimeout(() => window.emit('ready-to-show'))
  return window
}

function setUp(firstScreen: NotchScreen) {
  const log = fakeLog()
  const recorder = fakeSource<RecorderState>(IDLE)
  const screen = fakeSource(firstScreen)
  const settings = createSettingsStore({ filePath: null, log })
  const made: ReturnType<typeof fakeWindow>[] = []
  const quit = fakeQuit()
  const floating = followRecordingsWithFloatingWindow({
    onStayOpen: quit.hooks.onStayOpen,
    recorder,
    settings,
    createWindow(options, hash) {
      made.push(fakeWindow(options, hash))
      return made.at(-1) as unknown as BrowserWindow // It has all that these windows use.
    },
    screens: {
      // One source plays the only screen, so pushing another screen replaces it and reports the
      // change.
      all: () => [screen.getState()],
      primary: screen.getState,
      pointer: () => ({ x: 0, y: 0 }),
      onChanged: screen.onStateChanged,
    },
    platform: 'darwin',
    log,
  })
  const open = () => made.filter(({ isGone }) => !isGone)
  // The states follow each other with no time between them. The one millisecond afterwards lets
  // new windows report that they are ready.
  function push(...states: RecorderState[]) {
    for (const state of states) recorder.push(state)
    vi.advanceTimersByTime(1)
  }
  const shown = () =>
    open()
      .map(({ hash }) => hash)
      .join()
  return { floating, quit, settings, screen, log, made, open, push, shown }
}

// Each row has the states that follow idle, then the page expected on a plain screen and the one
// on a screen with a notch. An empty string means no window at all.
test.each<[string, RecorderState[], string, string]>([
  ['a detected call', [DETECTED], 'offer', 'notch'],
  ['an accepted call', [DETECTED, PREPARING], 'offer', 'notch'],
  ['a call that is recorded unasked, before it starts', [PREPARING], '', ''],
  ['a start that fails', [DETECTED, PREPARING, FAILED], 'offer', 'offer'],
  ['a start that fails unasked', [PREPARING, FAILED], 'offer', 'offer'],
  ['a start that needs a workspace', [PREPARING, { status: 'needs-workspace', workspaces: [] }], 'offer', 'offer'],
  ['a call that is left to the notetaker', [PREPARING, SKIPPED], '', ''],
  ['a failed call that is over', [DETECTED, PREPARING, FAILED, IDLE], '', ''],
  ['a declined call', [DETECTED, SKIPPED], '', ''],
  ['a recording', [DETECTED, PREPARING, RECORDING], 'floating', 'notch'],
  ['a check-in', [RECORDING, ASKING], 'floating', 'floating'],
  ['lost sound', [RECORDING, { ...RECORDING, lost: 'sound' }], 'floating', 'floating'],
  ['a notice that was not sent', [RECORDING, { ...RECORDING, notice: 'not-sent' }], 'floating', 'floating'],
  ['a lost sign-in', [RECORDING, { ...RECORDING, signedOut: true }], 'floating', 'floating'],
  ['a recording that breaks off', [RECORDING, FAILED], 'floating', 'floating'],
  ['the next recording after a check-in', [RECORDING, ASKING, NEXT_RECORDING], 'floating', 'notch'],
  ['a call right after a recording', [RECORDING, DETECTED], 'offer', 'notch'],
])('%s', (_name, states, withoutNotch, withNotch) => {
  const results = [PLAIN, NOTCHED].map((screen) => {
    const { floating, made, push, shown } = setUp(screen)
    push(...states)
    // Says that the notch has finished closing. Without it, a notch that is on its way out would
    // still be counted as open.
    floating.notchAtRest()
    // Looks at closed windows as well: nothing that opens by itself may take the focus from the
    // person's work.
    expect(made.filter(({ wasFocused }) => wasFocused)).toEqual([])
    return shown()
  })
  expect(results).toEqual([withoutNotch, withNotch])
})

test('a closed window stays closed until there is something new', () => {
  const { floating, push, shown } = setUp(PLAIN)
  push(DETECTED)
  floating.closeOffer()
  // The meeting keeps its id, so a new title is not a new call and does not bring the offer back.
  push({ ...DETECTED, meeting: { ...CALL, title: 'Renamed' } })
  expect(shown()).toBe('')

  push(RECORDING)
  floating.close()
  push({ ...RECORDING, paused: true })
  expect(shown()).toBe('')
  push(ASKING)
  // Refused while the question is unanswered, so the full window stays.
  floating.shrink()
  expect(shown()).toBe('floating')
})

test.each([
  { platform: 'a Mac', staysInDock: true },
  { platform: 'Windows', staysInDock: false }, // There, `restore` would take the focus.
])('on $platform, a minimised recording comes back to ask, without the focus', ({ staysInDock }) => {
  const { open, push } = setUp(PLAIN)
  push(RECORDING)
  const showInactive = vi.fn()
  const restore = vi.fn()
  // On Windows the first `showInactive` already ends the minimised state, so `restore` must not
  // follow. On a Mac the window stays in the Dock until it is restored.
  const isMinimized = () => staysInDock || showInactive.mock.calls.length === 0
  // Replaced only after the first showing, so that the counts cover the question alone.
  Object.assign(open()[0] ?? {}, { showInactive, restore, isMinimized })
  push(ASKING)
  expect([showInactive.mock.calls.length, restore.mock.calls.length]).toEqual([1, staysInDock ? 1 : 0])
})

test('the end shows for a while, unless the next recording needs the window', () => {
  const { floating, quit, push, shown } = setUp(PLAIN)
  // The idle state starts the wait for closing, and the next recording has to cancel it. Otherwise
  // the window would be gone within the minute that follows.
  push(RECORDING, IDLE, NEXT_RECORDING)
  vi.advanceTimersByTime(60_000)
  push(IDLE)
  expect(shown()).toBe('floating')
  vi.advanceTimersByTime(10_000)
  expect(shown()).toBe('')

  floating.quitting()
  // Neither the call nor the recording opens anything during a quit. Once the app stays open, it
  // takes a new recording to bring a window.
  push(DETECTED, RECORDING)
  expect(shown()).toBe('')
  quit.stayOpen()
  push(NEXT_RECORDING)
  expect(shown()).toBe('floating')
})

test('the pill stays where it was dragged until the next recording, which starts as a pill', () => {
  const { floating, open, push, shown } = setUp(PLAIN)
  push(RECORDING)
  floating.shrink()
  floating.fitPill(184)
  const atDefault = floating.floatingBounds()
  // Stands for a drag. The right edge is now at 400 + 200 = 600, and that edge is what the pill
  // keeps.
  open()[0]?.setBounds({ x: 400, y: 300, width: 200, height: 56 })
  floating.expand()
  floating.shrink()
  floating.fitPill(284)
  // The window is 300 wide for a capsule of 284, so with its right edge at 600 it starts at x =
  // 300. It grew to the left.
  expect(floating.floatingBounds()).toMatchObject({ x: 300, y: 300, width: 300 })

  push(NEXT_RECORDING)
  floating.fitPill(184)
  // The new recording forgets the dragged place but keeps the small form, which the person chose
  // last.
  expect([shown(), floating.floatingBounds()]).toEqual(['pill', atDefault])
})

test('an offer and a recording move as the notch comes and goes, and the notch saves no choice', () => {
  const { floating, settings, screen, push, shown } = setUp(NOTCHED)
  push(DETECTED)
  settings.setNotchChoice('floating')
  expect(shown()).toBe('offer')
  settings.setNotchChoice('auto')
  push(RECORDING)
  // Done while the notch shows the recording. It decides the form after the notch is gone, but
  // `floatingView` is still "full" at the end.
  floating.shrink()
  screen.push(PLAIN)
  expect(shown()).toBe('pill')
  settings.setNotchChoice('notch')
  // On a screen without a notch, asking for one gives the capsule instead.
  expect(shown()).toBe('notch-capsule')
  screen.push(NOTCHED)
  expect([shown(), settings.get().floatingView]).toEqual(['notch', 'full'])
})

test.each([PLAIN, NOTCHED])('a crashed offer is destroyed, and the recording gets a new window', (screen) => {
  const { open, push, shown } = setUp(screen)
  push(DETECTED)
  open()[0]?.webContents.emit('render-process-gone', {}, { reason: 'crashed' })
  // The same call going on to its next step does not reopen a crashed offer. Only the recording is
  // new enough for a window.
  push(PREPARING)
  expect(shown()).toBe('')
  push(RECORDING)
  expect(open()).toHaveLength(1)
})

// Only a real failure of the main page closes the offer. An aborted load or a failing frame leaves
// it usable, so it has to stay.
test.each([
  ['fails', -6, true, ''],
  ['is aborted', -3, true, 'offer'],
  ['fails in a frame', -6, false, 'offer'],
])('an offer whose load %s', (_name, errorCode, isMainFrame, expected) => {
  const { open, push, shown } = setUp(PLAIN)
  push(DETECTED)
  open()[0]?.webContents.emit('did-fail-load', {}, errorCode, 'ERR', 'vemra://app', isMainFrame)
  expect(shown()).toBe(expected)
})

test('a reminder loses the notch to a call, and gets the same window once the call has rested', () => {
  const { floating, log, made, push, shown } = setUp(NOTCHED)
  const { reminderNotch } = floating
  const follower = { onChanged: vi.fn(), onShown: vi.fn(), onLost: vi.fn() }
  reminderNotch.follow(follower)
  expect(reminderNotch.open()).toBe(true)
  push(RECORDING)
  // The call holds the notch by now, so this late close from the reminder must leave it open.
  reminderNotch.close()
  expect([follower.onLost.mock.calls.length, reminderNotch.status(), shown()]).toEqual([1, 'taken', 'notch'])

  floating.setNotchInteractive(true)
  push(IDLE)
  vi.advanceTimersByTime(4_000)
  // The call is over, so a late request for clicks is turned down: the window goes on letting the
  // mouse through to what lies beneath.
  floating.setNotchInteractive(true)
  expect(made[0]?.setIgnoreMouseEvents).toHaveBeenLastCalledWith(true, { forward: true })
  expect([reminderNotch.status(), reminderNotch.open()]).toEqual(['wait', false])

  // The reminder tries again when it hears of a change. `made` still has one entry afterwards, so
  // the window was reused and not built anew.
  follower.onChanged.mockImplementation(reminderNotch.open)
  vi.advanceTimersByTime(60_000)
  expect([made.length, shown(), follower.onShown.mock.calls.length]).toEqual([1, 'notch', 1])

  reminderNotch.close()
  // This test never reports the notch at rest. The window goes within three seconds all the same,
  // and the log tells that it did not wait for rest.
  vi.advanceTimersByTime(3_000)
  expect([shown(), log.events]).toEqual(['', ['notch.closed_without_rest']])
})

test('the end of a call closes at once when somebody signs in', () => {
  const { floating, push, shown } = setUp(PLAIN)
  floating.setActive(true)
  push(RECORDING, IDLE)
  // Repeating the same value must not cut the end short. Going to false and back to true does.
  floating.setActive(true)
  expect(shown()).toBe('floating')
  floating.setActive(false)
  floating.setActive(true)
  expect(shown()).toBe('')
})
