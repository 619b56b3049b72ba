/*
 * Picks at most one meeting card from the meetings list, the recorder's state and the clock, and
 * shows it in a single reusable surface. Whatever can change the choice first writes to the shared
 * sets and variables, then calls `update`, which works out the card again and sets a timer for the
 * next change. A finished reminder goes into `done`, which keeps it from coming back. A surface
 * that closes or fails therefore finishes its reminder before the next choice is made.
 */
import { isDeepStrictEqual } from 'node:util'
import { createListeners } from '../../bridge/create-listeners'
import type { CardAnswer, MeetingCardState } from '../../bridge/meetings/meeting-card'
import type { MeetingsState, UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { LONGEST_WAIT_MS } from '../backend/longest-wait'
import type { OnStayOpen } from '../backend/quit-hooks'
import type { StateSource } from '../backend/state-source'
import {
  callNoticedSince,
  callTitleOf,
  cardEndsAt,
  cardLook,
  countsAsJoined,
  isInCardTime,
  isNewlyNoticedCall,
  nextCardChangeAt,
  reminderKey,
} from './card-rules'
import type { MeetingReminders } from './create-meeting-reminders'
import type { OpenSurface, ReminderSurface, SurfaceFailure } from './reminder-surfaces'

/** It also runs while a reminder waits for the notch, so it is longer than that wait. */
const READY_LIMIT_MS = 15_000
const OK: CardAnswer = { status: 'ok' }
const STALE: CardAnswer = { status: 'stale' }

export type MeetingCards = ReturnType<typeof createMeetingCards>

type Deps = {
  readonly meetings: Pick<MeetingReminders, 'onStateChanged' | 'join' | 'onJoined'>
  readonly recorder: StateSource<RecorderState>
  readonly recordsCalls: () => boolean
  readonly openWindow: OpenSurface
  /** For a card that can't be shown, or still waits behind another one when its meeting starts. */
  readonly notify: (meeting: UpcomingMeeting, join: () => void) => void
  readonly isOn?: () => boolean
  readonly onStayOpen: OnStayOpen
  readonly log: Log
  readonly now?: () => number
  readonly schedule?: StartTimer
}

/** Decides which meeting's card shows, one at a time, and answers its buttons. Every change goes through `update`. */
export function createMeetingCards(deps: Deps) {
  const { meetings, recorder, recordsCalls, openWindow, notify, onStayOpen, log } = deps
  const { isOn = () => true, now = Date.now, schedule = startTimer } = deps
  const listeners = createListeners<MeetingCardState>()
  /** Reminders that must not show again. */
  const done = new Set<string>()
  /** Reminders that were put off until their meeting starts. */
  const snoozed = new Set<string>()
  // Kept apart from `done`, because a meeting that was notified while it waited can still get its
  // card later.
  const notified = new Set<string>()
  let state: MeetingCardState = { status: 'none' }
  let listed: readonly UpcomingMeeting[] = []
  let surface: { readonly window: ReminderSurface; shown: boolean } | null = null
  let announcedKey: string | null = null
  let recorderBefore = recorder.getState()
  let callSince = callNoticedSince({ status: 'idle' }, recorderBefore, null, now())
  let stopped = false
  let cancelChange = () => {}
  let cancelReadyLimit = () => {}

  const shownKey = () => (state.status === 'shown' ? state.key : null)
  const notDone = () => listed.filter((meeting) => !done.has(reminderKey(meeting)))
  // The put-off lapses by itself: the key stays in the set, but counts only while the look is
  // 'soon'.
  const isPutOff = (meeting: UpcomingMeeting, at: number) =>
    snoozed.has(reminderKey(meeting)) && cardLook(meeting, at) === 'soon'
  const due = (at: number) => notDone().filter((meeting) => isInCardTime(meeting, at) && !isPutOff(meeting, at))

  meetings.onStateChanged((next) => {
    followList(next)
    update()
  })
  meetings.onJoined((meetingId, startsAt) => {
    // Only the one that was joined: tomorrow's instance of a recurring meeting still needs its reminder.
    markDone(listed.filter((meeting) => meeting.id === meetingId && meeting.startsAt === startsAt))
    update()
  })
  // `recorderBefore` must still hold the old state for both comparisons. It is replaced before
  // `update`, which reads the call's title from it.
  recorder.onStateChanged((next) => {
    const closed = isNewlyNoticedCall(recorderBefore, next)
      ? due(now()).filter((meeting) => countsAsJoined(meeting, now(), listed, callTitleOf(next)))
      : []
    if (closed.length > 0) log.info('meetings.card_closed_by_call', { cards: closed.length })
    markDone(closed)
    callSince = callNoticedSince(recorderBefore, next, callSince, now())
    recorderBefore = next
    update()
  })

  onStayOpen(() => {
    stopped = false
    update()
  })

  /** A list that merely failed to load forgets nothing: its reminders would come a second time. */
  function followList(next: MeetingsState) {
    listed = next.status === 'on' ? next.meetings : []
    if (next.status !== 'on' && next.status !== 'off') return
    const listedKeys = new Set(listed.map(reminderKey))
    // With 'off' the list is empty, so this forgets everything; with 'on' it forgets only
    // reminders whose meeting has gone. A Set allows deleting while it is iterated.
    for (const keys of [done, snoozed, notified]) for (const key of keys) if (!listedKeys.has(key)) keys.delete(key)
  }

  function markDone(finished: readonly UpcomingMeeting[], logEach?: string) {
    for (const meeting of finished) {
      done.add(reminderKey(meeting))
      if (logEach) log.info(logEach)
    }
  }

  // Derives everything from the current state, so it can be called repeatedly. The marking comes
  // before the choice, so that a finished reminder neither takes the card nor sets the timer.
  function update() {
    const at = now()
    cancelChange()
    if (state.status === 'shown' && at >= cardEndsAt(state.meeting)) done.add(state.key)
    if (!stopped) {
      const callTitle = callTitleOf(recorderBefore)
      const hasListedTitle = callTitle !== null && listed.some(({ title }) => title === callTitle)
      // During a call titled like the listed 'Review', a due 'Daily' keeps its reminder without
      // being checked. If the call has no title, or one that no listed meeting has,
      // `countsAsJoined` decides alone.
      const joined = due(at).filter(
        (meeting) =>
          // A meeting that becomes due during the call of another one still needs its reminder.
          !(hasListedTitle && callTitle !== meeting.title) && countsAsJoined(meeting, callSince, listed, callTitle),
      )
      markDone(joined, 'meetings.card_skipped_in_call')
      // A reminder that is due while reminders are switched off is used up, so it doesn't appear
      // when they are switched on again.
      if (!isOn()) markDone(due(at), 'meetings.reminder_off')
      const changeAt = nextCardChangeAt(notDone(), at)
      // When the limit cuts the wait short, `update` simply runs early and schedules again.
      if (changeAt !== null) cancelChange = schedule(Math.min(changeAt - at, LONGEST_WAIT_MS), update)
    }

    const keyBefore = shownKey()
    // The first in list order gets the card. The others aren't marked done, so they can follow
    // once it is finished.
    const [meeting, ...waiting] = stopped ? [] : due(at)
    for (const behind of waiting) if (cardLook(behind, at) === 'now') notifyOnce(behind)
    if (!meeting) {
      setState({ status: 'none' })
      // `takeSurface` clears `surface` before the close, so the resulting event isn't taken for
      // the person closing the card.
      return takeSurface()?.close()
    }
    const key = reminderKey(meeting)
    const place = surface?.window.place() ?? 'card'
    setState({ status: 'shown', key, meeting, look: cardLook(meeting, at), records: recordsCalls(), place })
    // One surface serves successive cards. It is told when the meeting changes, but not of a new
    // look for the same one.
    if (!surface) openSurface()
    else if (key !== keyBefore) surface.window.cardChanged()
    announce()
  }

  function setState(next: MeetingCardState) {
    if (isDeepStrictEqual(next, state)) return
    // Compares with the old state, so it must come before the assignment. A new look or place
    // keeps the key, and the card isn't logged twice.
    if (next.status === 'none' || next.key !== shownKey()) announcedKey = null
    state = next
    listeners.notify(next)
  }

  function announce() {
    if (state.status !== 'shown' || !surface?.shown || announcedKey === state.key) return
    announcedKey = state.key
    log.info('meetings.reminded', { platform: state.meeting.platform, via: state.place, look: state.look })
  }

  function openSurface() {
    // Stays null until `openWindow` has returned, so an event raised during that call is dropped,
    // as is one from a surface that has since been given up.
    let opened: typeof surface = null
    const whileOpen = <Args extends unknown[]>(handle: (...args: Args) => void) => {
      return (...args: Args) => void (opened && opened === surface && handle(...args))
    }
    try {
      const window = openWindow({
        onShown: whileOpen(surfaceShown),
        onMoved: whileOpen(awaitSurface),
        onClosed: whileOpen(surfaceClosed),
        onFailed: whileOpen(surfaceFailed),
      })
      opened = { window, shown: false }
    } catch (error) {
      log.error('meetings.card_window_failed', { error: errorMessage(error) })
      // This runs `update` again, which tries the next due meeting. It comes to an end because
      // each failure marks a reminder done.
      return surfaceFailed('not-created')
    }
    surface = opened
    awaitSurface()
  }

  /** The surface is new or has moved, and must show within the limit. */
  function awaitSurface() {
    if (!surface || state.status !== 'shown') return
    // After a move the surface counts as not shown, and the full limit starts again.
    surface.shown = false
    cancelReadyLimit()
    cancelReadyLimit = schedule(READY_LIMIT_MS, () => surfaceFailed('not-ready'))
    setState({ ...state, place: surface.window.place() })
  }

  function surfaceShown() {
    if (surface) surface.shown = true
    cancelReadyLimit()
    announce()
  }

  function surfaceClosed() {
    takeSurface()
    // Closing counts as dismissing. Without this, the `update` below would open the same card
    // again.
    if (state.status === 'shown') done.add(state.key)
    log.info('meetings.card_closed')
    update()
  }

  function surfaceFailed(reason: SurfaceFailure) {
    takeSurface()?.destroy()
    log.warn('meetings.card_not_shown', { reason })
    if (state.status === 'shown') {
      // Done although no card appeared, or `update` would open a surface for it again and again.
      // The notification takes its place, unless one was already sent.
      done.add(state.key)
      notifyOnce(state.meeting)
    }
    update()
  }

  function notifyOnce(meeting: UpcomingMeeting) {
    const key = reminderKey(meeting)
    if (notified.has(key)) return
    notified.add(key)
    // Nobody awaits this join, so its failure is logged here, whereas the card's own `join` passes
    // it to the caller.
    notify(meeting, () => {
      meetings
        .join(meeting.id, meeting.startsAt)
        .catch((error) => log.warn('meetings.join_refused', { error: errorMessage(error) }))
    })
  }

  /** From here on the surface's events are ignored. */
  function takeSurface(): ReminderSurface | undefined {
    const window = surface?.window
    surface = null
    cancelReadyLimit()
    return window
  }

  return {
    getState: () => state,
    onStateChanged: listeners.add,
    async join(key: string): Promise<CardAnswer> {
      if (state.status !== 'shown' || state.key !== key) return STALE
      await meetings.join(state.meeting.id, state.meeting.startsAt) // `onJoined` closes the card.
      return OK
    },
    remindAtStart(key: string): CardAnswer {
      // Once the look is no longer 'soon', a put-off would have no effect, so it is refused.
      if (state.status !== 'shown' || state.key !== key || cardLook(state.meeting, now()) !== 'soon') return STALE
      snoozed.add(key)
      log.info('meetings.card_put_off')
      update()
      return OK
    },
    dismiss(key: string): CardAnswer {
      if (shownKey() !== key) return STALE
      done.add(key)
      log.info('meetings.card_dismissed')
      update()
      return OK
    },
    fitHeight: (height: number) => surface?.window.fitHeight(height),
    refresh: update,
    quitting() {
      // `update` now closes the card and sets no new timer. Quitting itself doesn't finish the
      // reminder, so the card returns through `onStayOpen` if it is still due.
      stopped = true
      update()
    },
  }
}
