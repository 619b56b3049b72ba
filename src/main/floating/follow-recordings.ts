/*
 * Keeps at most one view of a call on screen by turning recorder states into openings and closings
 * of the offer card, full window, pill and notch. `followRecorder` compares the old and new state
 * through the floating rules, then hands over to `showForm`, `offerCall` or `closeLater`. Those
 * three share one close timer, so each cancels it before doing its own work. Changes of screens or
 * settings go through `followScreens`, which moves what is already open. The returned methods
 * serve requests from the windows and the app, and change `form` only through `chooseForm`.
 */
import type { Point } from 'electron'
import { createListeners } from '../../bridge/create-listeners'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import type { CreateWindow } from '../backend/card-window'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { isSamePlace, type NotchScreen, notchPlaceFor } from '../backend/notch-place'
import type { OnStayOpen } from '../backend/quit-hooks'
import type { StateSource } from '../backend/state-source'
import type { SettingsStore } from '../shell/settings/create-settings-store'
import {
  type Form,
  floatingStep,
  forcesFullWindow,
  holdsNotch,
  nextForm,
  offerAction,
  offerBelongsInNotch,
  shrinkRefusal,
  startsRecording,
} from './floating-rules'
import { fullWindow, offerWindow, pillWindow } from './floating-windows'
import type { NotchSurface } from './notch-surface'
import { notchWindow } from './notch-window'
import { shareNotch } from './share-notch'

/**
 * Applies when the full window or the pill is open at the end of a recording; with the notch
 * alone, the shorter delay below is used.
 */
const ENDED_CLOSE_MS = 10_000
/** Shorter than the page's ended view, so that the close is pending when the page reports rest. */
const NOTCH_ENDED_CLOSE_MS = 4_000

export type Floating = ReturnType<typeof followRecordingsWithFloatingWindow>

type Screens = {
  readonly all: () => readonly NotchScreen[]
  readonly primary: () => NotchScreen
  readonly pointer: () => Point
  /** A display was added, removed or changed. */
  readonly onChanged: (listener: () => void) => void
}
type Deps = {
  readonly recorder: StateSource<RecorderState>
  readonly settings: Pick<SettingsStore, 'get' | 'onChanged' | 'setFloatingView'>
  readonly createWindow: CreateWindow
  readonly screens: Screens
  readonly platform: string
  readonly onStayOpen: OnStayOpen
  readonly log: Log
  /** Turns the drawn notch into the one that is used. */
  readonly notchFrom?: (drawn: NotchSurface) => NotchSurface
  readonly schedule?: StartTimer
}

/** Opens and closes the offer card, the full window, the pill and the call's notch as the recorder's state changes. */
export function followRecordingsWithFloatingWindow(deps: Deps) {
  const { recorder, settings, createWindow, screens, platform, onStayOpen, log } = deps
  const { notchFrom = (drawn) => drawn, schedule: later = startTimer } = deps
  const boundsListeners = createListeners()
  // Nothing opens for the state found here. It is only what the first change gets compared with.
  let previous = recorder.getState()
  // Has two values in use: 'full', and 'pill', which also stands for the notch whenever
  // `notchPlace` is set.
  let form: Form = 'full'
  let notchPlace = currentNotchPlace()
  // While true, `showForm` and `offerCall` open nothing, though state and screen changes are still
  // tracked.
  let isQuitting = false
  let cancelClose = () => {}
  /** The forms still show a recording that has ended. */
  let showsEnded = false
  let isSignedIn = false
  onStayOpen(() => {
    isQuitting = false
  })

  const windowDeps = {
    createWindow,
    platform,
    primaryWorkArea: () => screens.primary().workArea,
    onChanged() {
      boundsListeners.notify()
    },
  }
  const offer = offerWindow({ ...windowDeps, log })
  const full = fullWindow(windowDeps)
  const pill = pillWindow({ ...windowDeps, workAreas: () => screens.all().map(({ workArea }) => workArea) })
  // The notch reads the recorder's state and the place through callbacks, so it sees their values
  // at the time of asking and not those of start-up.
  const shared = shareNotch({
    notch: notchFrom(notchWindow({ createWindow, platform, log, later })),
    holdsCall: () => holdsNotch(recorder.getState()),
    place: () => notchPlace,
    later,
  })
  const notch = shared.call

  const isRecording = () => recorder.getState().status === 'recording'
  const isFormShown = () => full.isOpen() || pill.isOpen() || notch.isOpen()

  recorder.onStateChanged(followRecorder)
  screens.onChanged(followScreens)
  settings.onChanged(followScreens)

  function followRecorder(next: RecorderState) {
    const before = previous
    // Set before anything opens, because `offerCall` reads `previous` as the current state.
    previous = next
    const step = floatingStep(before, next)
    if (step === 'close') {
      offer.close()
      return closeForms()
    }

    const action = offerAction(before, next)
    // An offer that stays but no longer belongs in the notch is offered again, which moves it from
    // the notch to the card.
    const outgrowsNotch = action === 'keep' && notch.isOpen() && !offerBelongsInNotch(next)
    if (action === 'open' || outgrowsNotch) offerCall()

    // The default view is 'pill' wherever there is a notch. A saved 'full' counts only on screens
    // without one.
    const wanted = nextForm(before, next, form, notchPlace ? 'pill' : settings.get().floatingView)
    // Must be worked out before `form` is overwritten, or the comparison with `wanted` could not
    // find a difference.
    const mustShow = forcesFullWindow(before, next) || wanted !== form
    form = wanted
    if (startsRecording(before, next)) pill.forgetPlace()
    if (next.status === 'recording' && (step === 'open' || mustShow)) showForm({ focus: false })
    // `showForm` cancels the timer and resets `showsEnded`, so `closeLater` has to come after it.
    if (step === 'ended') {
      if (mustShow && isFormShown()) showForm({ focus: false })
      closeLater()
    }
    // `showForm` leaves the offer card alone, so the card is closed here, once the form is up.
    if (action === 'close') offer.close()
  }

  function showForm({ focus }: { focus: boolean }) {
    if (isQuitting) return
    showsEnded = false
    cancelClose()
    // With form 'pill', a notch place selects the notch and no place selects the pill. The chosen
    // one opens before the others close.
    const shown = form === 'full' ? full : notchPlace ? notch : pill
    if (form === 'full') full.reveal(focus)
    else if (notchPlace) notch.open(notchPlace)
    else pill.reveal(focus)
    for (const other of [full, pill, notch]) if (other !== shown) other.close()
  }

  function offerCall() {
    if (isQuitting) return
    cancelClose()
    // A null place covers both a screen without a notch and an offer that does not belong there;
    // either way the card is used.
    const place = offerBelongsInNotch(previous) ? notchPlace : null
    if (place) notch.open(place)
    else offer.open()
    for (const other of [place ? offer : notch, full, pill]) other.close()
  }

  function closeLater() {
    cancelClose()
    // With nothing open there is nothing to close, and `showsEnded` must stay false.
    if (!isFormShown()) return
    showsEnded = true
    cancelClose = later(full.isOpen() || pill.isOpen() ? ENDED_CLOSE_MS : NOTCH_ENDED_CLOSE_MS, closeForms)
  }

  // The windows close at once, while the notch is asked to wait until it is at rest.
  function closeForms() {
    cancelClose()
    showsEnded = false
    notch.closeWhenAtRest()
    full.close()
    pill.close()
  }

  // Runs on every settings change too, so an unchanged place returns early. An offer is placed
  // anew and a live recording in form 'pill' switches surface: if its notch disappears, `showForm`
  // opens the pill and closes the notch.
  function followScreens() {
    const place = currentNotchPlace()
    if (isSamePlace(place, notchPlace)) return
    log.info('floating.notch_changed', { notch: !place ? 'none' : place.notched ? 'notch' : 'capsule' })
    // Stored before `placeChanged`, since the shared notch reads it through its `place` callback.
    notchPlace = place
    shared.placeChanged()
    if (isQuitting) return
    if (offerBelongsInNotch(previous) && (notch.isOpen() || offer.bounds())) offerCall()
    else if (isRecording() && form === 'pill' && (notch.isOpen() || pill.isOpen())) showForm({ focus: false })
    else if (!place) notch.close()
  }

  function currentNotchPlace() {
    return notchPlaceFor(settings.get().notchChoice, screens.all(), screens.primary().id, platform)
  }

  // The form changes on screen first, so a failed save costs only the remembered choice and is
  // logged.
  function chooseForm(view: Form) {
    form = view
    showForm({ focus: true })
    if (view === 'pill' && notchPlace) return // The notch is the default anyway. The choice is for screens without one.
    try {
      settings.setFloatingView(view)
    } catch (error) {
      log.error('floating.choice_not_saved', { view, error: errorMessage(error) })
    }
  }

  return {
    /** The next person must not read the end of the last one's call. */
    setActive(signedIn: boolean) {
      // Only the step from signed out to signed in counts. `closeForms` would let the notch linger
      // until rest, hence the immediate `close` after it.
      if (signedIn && !isSignedIn && showsEnded) {
        closeForms()
        notch.close()
      }
      isSignedIn = signedIn
    },
    reminderNotch: shared.reminder,
    show() {
      if (isRecording()) showForm({ focus: true })
    },
    shrink() {
      const reason = shrinkRefusal(recorder.getState())
      if (reason) log.warn('floating.shrink_refused', { reason })
      else chooseForm('pill')
    },
    expand() {
      if (isRecording()) chooseForm('full')
      else log.warn('floating.expand_refused', { reason: 'not-recording' })
    },
    fitPill: pill.fit,
    fitOffer: offer.fitHeight,
    closeOffer() {
      if (offer.close()) log.info('floating.offer_closed')
    },
    close() {
      // The notch alone is not closed by this request. The log line precedes the closing because
      // it reads which window is open.
      if (!full.isOpen() && !pill.isOpen()) return
      log.info('floating.closed', { form: full.isOpen() ? 'full' : 'pill' })
      closeForms()
    },
    setNotchInteractive: notch.setInteractive,
    notchAtRest: notch.atRest,
    isPointerOverPill: () => pill.contains(screens.pointer()),
    // Stops the pending close and leaves open windows as they are; `onStayOpen` lifts the block.
    quitting() {
      isQuitting = true
      cancelClose()
    },
    /** The window that meeting cards must not cover. */
    floatingBounds: () => full.bounds() ?? offer.bounds() ?? pill.bounds(),
    onFloatingBoundsChanged: boundsListeners.add,
  }
}
