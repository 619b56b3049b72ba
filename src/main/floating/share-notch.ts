/*
 * Lends one notch surface to two users, calls and meeting reminders. Both handles work on the same
 * `tenant`, and opening for a call takes the notch from a reminder. When a call leaves, a rest
 * timer keeps reminders out for a moment. Followers hear of these changes and can ask `status`
 * again.
 */
import type { StartTimer } from '../../bridge/time/start-timer'
import type { NotchFollower, NotchPlace, NotchStatus, ReminderNotch } from '../backend/notch-place'
import type { NotchSurface } from './notch-surface'

/** The pause between a call leaving the notch and a reminder growing out of it. */
const NOTCH_REST_MS = 500

type Deps = {
  readonly notch: NotchSurface
  readonly holdsCall: () => boolean
  readonly place: () => NotchPlace | null
  readonly later: StartTimer
}

/** One notch for calls and meeting reminders. It has one tenant at a time, and a call always gets it. */
export function shareNotch({ notch, holdsCall, place, later }: Deps) {
  const followers = new Set<NotchFollower>()
  let tenant: 'call' | 'reminder' | null = null
  /** Set during the rest period after a call. */
  let cancelRest: (() => void) | null = null

  function tell(event: keyof NotchFollower) {
    // Iterates over a copy, so a follower may leave or join while being told.
    for (const follower of [...followers]) follower[event]()
  }

  // The tenant changes before the notch does, so that events fired by the notch already see the
  // new one. Followers hear 'onLost' only if a reminder held it.
  function changeTenant(next: typeof tenant, changeNotch: () => void) {
    const left = tenant
    tenant = next
    changeNotch()
    tell(left === 'reminder' ? 'onLost' : 'onChanged')
  }

  function endRest() {
    cancelRest?.()
    cancelRest = null
  }

  function callLeaves(closeNotch: () => void) {
    endRest()
    cancelRest = later(NOTCH_REST_MS, () => {
      endRest()
      tell('onChanged')
    })
    // Comes after the rest is set, so followers told here read 'wait' and not 'free'.
    changeTenant(null, closeNotch)
  }

  // The order matters: no place outranks a call, and a call outranks the rest period. A reminder's
  // own tenancy still reads as 'free'.
  function status(): NotchStatus {
    if (!place()) return 'off'
    if (holdsCall()) return 'taken'
    return tenant === 'call' || cancelRest ? 'wait' : 'free'
  }

  notch.onShown(() => tenant === 'reminder' && tell('onShown'))
  notch.onGone(() => changeTenant(null, () => {}))

  const call: NotchSurface = {
    ...notch,
    open(at) {
      endRest()
      changeTenant('call', () => notch.open(at))
    },
    close() {
      // Read first, because `isOpen` is false as soon as the call is no longer tenant.
      const wasOpen = call.isOpen()
      if (tenant === 'call') callLeaves(notch.close)
      return wasOpen
    },
    closeWhenAtRest() {
      if (tenant === 'call') callLeaves(notch.closeWhenAtRest)
    },
    isOpen: () => tenant === 'call' && notch.isOpen(),
  }

  const reminder: ReminderNotch = {
    status,
    open() {
      const at = place()
      if (!at || status() !== 'free') return false
      // Set before opening, as a notch that is already visible reports onShown at once, and that
      // is passed on only for a reminder.
      tenant = 'reminder'
      notch.open(at)
      return true
    },
    close() {
      if (tenant !== 'reminder') return
      tenant = null
      notch.closeWhenAtRest()
    },
    follow(follower) {
      followers.add(follower)
      return () => void followers.delete(follower)
    },
  }

  // Moves or closes only a reminder's notch; for a call it just tells the followers.
  function placeChanged() {
    const at = place()
    if (tenant === 'reminder') {
      if (at) notch.open(at)
      else changeTenant(null, notch.close)
    }
    tell('onChanged')
  }

  return { call, reminder, placeChanged }
}
