/**
 * Where a reminder shows. It prefers the notch, and falls back to a card window:
 *
 *   waiting  a call's notch is still closing   → notch when it is free; card after the wait limit
 *   notch                                      → card when it doesn't show in time, or a call takes it
 *   card                                       → notch only if the notch was off, or was taken and the meeting changes
 */
import type { CardPlace } from '../../bridge/meetings/meeting-card'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { NotchStatus, ReminderNotch } from '../backend/notch-place'

const NOTCH_WAIT_LIMIT_MS = 10_000
/** The drawn notch is a new window, whose page can take seconds to load on a busy computer. */
const NOTCH_SHOW_LIMIT_MS = 10_000

export type SurfaceFailure = 'not-ready' | 'not-created' | 'load-failed' | 'renderer-gone'
export type SurfaceEvents = {
  readonly onShown: () => void
  readonly onFailed: (reason: SurfaceFailure) => void
  readonly onMoved: () => void
  /** By the person or the system. */
  readonly onClosed: () => void
}
export type CardWindow = {
  readonly fitHeight: (height: number) => void
  readonly close: () => void
  readonly destroy: () => void
}
export type ReminderSurface = CardWindow & {
  readonly place: () => CardPlace
  /** The surface now shows another meeting. */
  readonly cardChanged: () => void
}
export type OpenSurface = (events: SurfaceEvents) => ReminderSurface
export type OpenCard = (events: Omit<SurfaceEvents, 'onMoved'>) => CardWindow

type Deps = {
  readonly notch: ReminderNotch
  readonly openCard: OpenCard
  readonly log: Log
  /** The notch reports while it is still being opened, so reactions to it wait until the current work is done. */
  readonly soon?: (run: () => void) => void
  readonly schedule?: StartTimer
}
type Why = NotchStatus | 'failed'

export function reminderSurfaces({ soon = queueMicrotask, schedule = startTimer, ...deps }: Deps): OpenSurface {
  return (events) => openSurface(events, { ...deps, soon, schedule })
}

function openSurface(events: SurfaceEvents, { notch, openCard, log, soon, schedule }: Required<Deps>): ReminderSurface {
  let place: CardPlace = 'waiting'
  let card: { readonly window: CardWindow; why: Why } | null = null
  let isClosed = false
  let cancelLimit = () => {}
  const stopFollowing = notch.follow({ onChanged: notchChanged, onShown: notchShown, onLost: notchLost })

  function start() {
    const status = notch.status()
    if (status === 'wait') cancelLimit = schedule(NOTCH_WAIT_LIMIT_MS, () => moveToCard('failed', 'waited'))
    else if (status !== 'free' || !openInNotch()) openInCard(status)
  }

  function openInNotch(): boolean {
    const before = { place, cancelLimit }
    place = 'notch'
    cancelLimit = schedule(NOTCH_SHOW_LIMIT_MS, () => moveToCard('failed', 'not-shown'))
    if (notch.open()) {
      before.cancelLimit()
      return true
    }
    cancelLimit()
    place = before.place
    cancelLimit = before.cancelLimit
    return false
  }

  function openInCard(why: Why) {
    place = 'card'
    const isCurrent = () => !isClosed && card?.window === window
    const window: CardWindow = openCard({
      onShown: () => isCurrent() && events.onShown(),
      onFailed: (reason) => isCurrent() && events.onFailed(reason),
      onClosed() {
        if (!isCurrent()) return
        end()
        events.onClosed()
      },
    })
    card = { window, why }
  }

  function moveToCard(why: Why, reason: string) {
    const wasInNotch = place === 'notch'
    cancelLimit()
    place = 'card'
    if (wasInNotch) notch.close()
    log.info('meetings.reminder_moved', { to: 'card', reason })
    events.onMoved()
    try {
      openInCard(why)
    } catch (error) {
      log.error('meetings.card_window_failed', { error: errorMessage(error) })
      events.onFailed('not-created')
    }
  }

  function moveToNotch(reason: string) {
    if (!openInNotch()) return
    log.info('meetings.reminder_moved', { to: 'notch', reason })
    events.onMoved()
    const left = card
    card = null
    left?.window.close()
  }

  function notchChanged() {
    const status = notch.status()
    if (place === 'waiting') {
      if (status !== 'free') soon(stopWaitingIfHopeless)
      else if (openInNotch()) events.onMoved()
    } else if (card?.why === 'off') {
      card.why = status
      if (status === 'free') moveToNotch('notch-used')
    }
  }

  function stopWaitingIfHopeless() {
    const status = notch.status()
    if (isClosed || place !== 'waiting' || status === 'free' || status === 'wait') return
    moveToCard(status, `notch-${status}`)
  }

  function notchShown() {
    if (place !== 'notch') return
    cancelLimit()
    soon(() => !isClosed && place === 'notch' && events.onShown())
  }

  function notchLost() {
    soon(() => {
      if (isClosed || place !== 'notch') return
      const status = notch.status()
      moveToCard(status === 'free' ? 'failed' : status, 'notch-lost')
    })
  }

  function end(endCard?: 'close' | 'destroy') {
    if (isClosed) return
    isClosed = true
    stopFollowing()
    cancelLimit()
    if (place === 'notch') notch.close()
    if (endCard) card?.window[endCard]()
  }

  try {
    start()
  } catch (error) {
    end()
    throw error
  }
  return {
    place: () => place,
    cardChanged() {
      if (card?.why === 'taken' && notch.status() === 'free') moveToNotch('next-meeting')
    },
    fitHeight: (height) => card?.window.fitHeight(height),
    close: () => end('close'),
    destroy: () => end('destroy'),
  }
}
