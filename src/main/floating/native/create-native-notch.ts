/*
 * Merges the recorder's state, reminder cards and clips into the one view that the helper process
 * should draw, and routes the helper's messages back to actions, clip listeners or pending
 * questions. Each source changes the variables held here and then has `update` choose: `shownClip`
 * first, otherwise `callView`. A failure is final: from then on `update` sends nothing and `open`
 * is ignored. Shutdown stops the helper but keeps the variables, so a quit that is called off can
 * start another and fill it again.
 */
import { createListeners } from '../../../bridge/create-listeners'
import type { ShownCard } from '../../../bridge/meetings/meeting-card'
import { applyLiveCallUpdate, type LiveCall, type LiveCallUpdate } from '../../../bridge/recorder/live-call'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../../bridge/time/start-timer'
import type { ClipMessage, ClipNotchView, ShownClip } from '../../backend/clip-notch-protocol'
import { isSamePlace, type NotchPlace } from '../../backend/notch-place'
import type { QuitHooks } from '../../backend/quit-hooks'
import { holdsNotch } from '../floating-rules'
import { createClipExtras } from './create-clip-extras'
import { type ActionDeps, createHelperActions, type NotchCards } from './create-helper-actions'
import type { HelperMessage } from './helper-protocol'
import { type NotchView, notchViewOf, reminderViewOf } from './notch-views'
import type { HelperEvents, HelperFailure, NotchHelper } from './supervise-notch-helper'

const NOTICE_MS = 6_000
/**
 * A reminder's view depends on the current time, so it is rebuilt at this pace while shown.
 */
const REMINDER_TICK_MS = 5_000
const HIDDEN: NotchView = { kind: 'hidden' }

type NativeFailure = HelperFailure | 'no-screen'
export type NativeNotch = ReturnType<typeof createNativeNotch>

export type NativeNotchDeps = ActionDeps &
  QuitHooks & {
    readonly recorder: {
      readonly getLive: () => LiveCall | null
      readonly onLiveChanged: (listener: (update: LiveCallUpdate) => void) => unknown
    }
    readonly startHelper: (events: HelperEvents) => NotchHelper
    readonly locale: string
    readonly now?: () => number
    readonly schedule?: StartTimer
  }

/**
 * The notch as the native helper draws it. Everything that the helper shows is held here, so that a restarted one gets
 * it all again. Every change goes through `update`, which sends only what differs from what was sent last.
 */
export function createNativeNotch(deps: NativeNotchDeps) {
  const { recorder, startHelper, locale, onShutdown, onStayOpen, log, now = Date.now, schedule = startTimer } = deps
  const shownListeners = createListeners()
  const failedListeners = createListeners<NativeFailure>()
  const clipListeners = createListeners<ClipMessage>()
  let state = recorder.getState()
  let live = recorder.getLive()
  let cards: NotchCards | null = null
  // Remembers which reminder was last seen, so that a notice about one is not carried over to the
  // next.
  let reminderKey: string | null = null
  let place: NotchPlace | null = null
  /** A recording ended while the notch was open. */
  let hasEnded = false
  let notice: string | null = null
  let clip: ShownClip | null = null
  /** The helper found no notch for this clip. */
  let clipsUnderMenuBar = false
  let failure: NativeFailure | null = null
  let sentPlace: NotchPlace | null = null
  // A fresh helper is taken to show nothing, so a hidden view is not sent at first.
  let sentView = JSON.stringify(HIDDEN)
  let cancelNotice = () => {}
  let cancelTick = () => {}

  // Asks about the call's view, so a reminder lying behind a clip still counts as shown.
  const actions = createHelperActions(deps, { showNotice, showsReminder: () => callView().kind === 'reminder' })
  // Created before the helper starts, because `fail` may run during the start and uses it. `send`
  // reads `helper` at each call and so reaches a replacement too.
  const clipExtras = createClipExtras({
    send: (command) => helper.send(command),
    hasFailed: () => failure !== null,
    log,
    schedule,
  })
  const helperEvents = { onMessage: receive, onFailed: fail, onRestarted: sendEverythingAgain }
  let helper = startHelper(helperEvents)
  recorder.onStateChanged(followRecorder)
  recorder.onLiveChanged((change) => {
    live = applyLiveCallUpdate(live, change)
    update()
  })

  function followRecorder(next: RecorderState) {
    // Needs the old `state`, so it comes before the assignment. The mark stays until `close`,
    // though a call that holds the notch takes precedence in `callView`.
    if (place && state.status === 'recording' && next.status !== 'recording') hasEnded = true
    if (next.status !== state.status) clearNotice()
    state = next
    update()
  }

  function followCards() {
    const key = reminderInNotch()?.key ?? null
    if (key !== reminderKey) clearNotice()
    reminderKey = key
    update()
  }

  function reminderInNotch(): ShownCard | null {
    const card = cards?.getState()
    return card?.status === 'shown' && card.place === 'notch' ? card : null
  }

  // The order sets the priority: a call that holds the notch, then the ended view, then a
  // reminder. Without a place, all of them are hidden.
  function callView(): NotchView {
    if (!place) return HIDDEN
    if (holdsNotch(state)) return notchViewOf(state, live, notice)
    if (hasEnded) return { kind: 'ended' }
    const reminder = reminderInNotch()
    return reminder ? reminderViewOf(reminder, now(), locale, notice) : HIDDEN
  }

  function shownClip(): ShownClip | null {
    if (!clip || yieldsTo(clip.view, callView())) return null
    // A copy with `notched` false makes the place differ from the one sent, so `update` sends it
    // again.
    return clipsUnderMenuBar ? { ...clip, place: { ...clip.place, notched: false } } : clip
  }

  function update() {
    // Comes before the failure check, so that a failed notch does not keep ticking.
    cancelTick()
    if (failure) return
    const { view, place: at } = shownClip() ?? { view: callView(), place }
    // The place goes out ahead of the view that is to appear there. A null place is not sent,
    // since the view is then hidden.
    if (at && !isSamePlace(at, sentPlace)) {
      sentPlace = at
      helper.send({ type: 'place', screen: at.screen.bounds, notched: at.notched })
    }
    // Set before the early return below. Otherwise the first tick without a visible change would
    // end the ticking.
    if (view.kind === 'reminder') cancelTick = schedule(REMINDER_TICK_MS, update)
    const text = JSON.stringify(view)
    if (text === sentView) return
    sentView = text
    helper.send({ type: 'show', view })
  }

  function notPlaced() {
    // Only a clip placed in a notch gets a second try. With no clip shown, or one already under
    // the menu bar, the helper has no screen left to use.
    if (!shownClip()?.place.notched) return fail('no-screen')
    log.warn('notch_native.clip_notch_not_found')
    clipsUnderMenuBar = true
    // The clip's view has not changed, so the record of what was sent is reset to have it sent
    // once more.
    sentView = JSON.stringify(HIDDEN)
    update()
  }

  function sendEverythingAgain() {
    clipExtras.sendAgain()
    // Forgetting both sent values makes `update` treat the place and any visible view as new.
    sentPlace = null
    sentView = JSON.stringify(HIDDEN)
    update()
  }

  function receive(message: HelperMessage) {
    switch (message.type) {
      case 'ready':
        return log.info('notch_native.ready')
      case 'placed':
        log.info('notch_native.placed', { ok: message.ok, notch: message.notch })
        if (!message.ok) notPlaced()
        return
      case 'action':
        return void actions.callAction(message.action)
      case 'reminder-action':
        return void actions.reminderAction(cards, message.action, message.key)
      case 'clip-action':
      case 'clip-source':
      case 'clip-pick':
      case 'clip-switch':
        // Also refuses messages while a clip exists but yields to an offer or a reminder.
        if (!shownClip()) return log.warn('notch_native.clip_message_refused', { type: message.type })
        clipListeners.notify(message)
        return
      case 'window-apps':
        return clipExtras.windowAppsAnswered(message.request, message.apps)
      case 'bubble-moved':
        return clipExtras.bubbleMoved(message.bounds)
      case 'problem':
        return log.warn('notch_native.helper_problem', { event: message.event, detail: message.detail })
      case 'scene':
        return log.info('notch_native.scene', { reason: message.reason, detail: message.detail })
    }
  }

  function showNotice(text: string) {
    // A second notice gets its full 6 seconds, as the first one's timer would otherwise remove it
    // early.
    cancelNotice()
    notice = text
    cancelNotice = schedule(NOTICE_MS, () => {
      notice = null
      update()
    })
    update()
  }

  // Sends nothing itself; `followRecorder`, `followCards` and `close` call `update` afterwards.
  function clearNotice() {
    cancelNotice()
    notice = null
  }

  /** It can be called while `startHelper` is still running, with any failure but "no-screen". */
  function fail(reason: NativeFailure) {
    // The first reason stands, and listeners hear of one failure only.
    if (failure) return
    failure = reason
    clipExtras.giveUpRequests()
    // `helper` has no value yet while `startHelper` is running. The other reasons can arrive then,
    // so they must not touch it.
    if (reason === 'no-screen') void helper.stop()
    failedListeners.notify(reason)
  }

  const isOpen = () => place !== null && !failure

  // A clip stays visible, as it brings its own place. `sentPlace` is kept, so opening again at the
  // same place sends just the view.
  function close(): boolean {
    const wasOpen = isOpen()
    place = null
    hasEnded = false
    clearNotice()
    update()
    return wasOpen
  }

  onShutdown(() => {
    clearNotice()
    cancelTick()
    return helper.stop()
  })
  onStayOpen(() => {
    // A notch that failed before the quit stays failed and gets no new helper.
    if (failure) return
    helper = startHelper(helperEvents)
    sendEverythingAgain()
  })

  return {
    open(at: NotchPlace) {
      if (failure) return
      place = at
      update()
      // Listeners are told of each call, even if the notch was already open.
      shownListeners.notify()
    },
    close,
    // The helper folds its shape back and follows the pointer by itself, and it fails only as a whole.
    closeWhenAtRest: () => void close(),
    atRest() {},
    setInteractive() {},
    onGone() {},
    isOpen,
    onShown: shownListeners.add,
    followReminders(followed: NotchCards) {
      cards = followed
      followed.onStateChanged(followCards)
      // Takes in a card that was already shown before following began.
      followCards()
    },
    ...clipExtras.operations,
    showClip(next: ShownClip | null) {
      clip = next
      // Kept from one view of a clip to the next, and reset when the clip goes, so that a later
      // clip tries the notch again.
      if (!next) clipsUnderMenuBar = false
      update()
    },
    onClipMessage: clipListeners.add,
    failed: () => failure !== null,
    onFailed: failedListeners.add,
  }
}

/** A clip takes the notch, except from an offer or a reminder that would pass while it records or lies there saved. */
function yieldsTo(clip: ClipNotchView, call: NotchView): boolean {
  // A 'clip-saving' view keeps the notch even from an offer, while 'clip-ready' gives way to a
  // reminder. Neither yields to a recorded call.
  const isLasting = clip.kind === 'clip-recording' || clip.kind === 'clip-ready'
  return isLasting && (call.kind === 'detected' || call.kind === 'reminder')
}
