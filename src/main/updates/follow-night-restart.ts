/*
 * Watches for a moment in the night when a ready update can be installed without disturbing
 * anybody. Every source of change and a timer lead to the same `check`, which works everything out
 * again from the current state. It sets the next timer, tests the window and the obstacles, and
 * starts at most one restart for each night.
 */
import { type ClipRecorderState, isClipUnderWay } from '../../bridge/clips/clip-recording'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { updateWaitsFor } from '../../bridge/updates/update-state'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { LONGEST_WAIT_MS } from '../backend/longest-wait'
import type { StateSource } from '../backend/state-source'
import type { Updates } from './create-updates'
import { nextNightStart, nightRestartDue, nightWindowAt } from './night-window'

/**
 * Keeps the timer from firing in a tight loop when the night is only milliseconds away.
 */
const SHORTEST_WAIT_MS = 1_000

type Subscribe = (listener: () => void) => unknown
type Deps = {
  readonly updates: Pick<Updates, 'getState' | 'onStateChanged' | 'restartUnattended'>
  readonly recorder: StateSource<RecorderState>
  readonly clips: StateSource<ClipRecorderState>
  readonly enabled: () => boolean
  readonly unsavedWork: () => boolean
  /** Writes the reopen note. */
  readonly beforeRestart: () => void
  readonly onEnabledChanged: Subscribe
  readonly onUnsavedWorkChanged: Subscribe
  readonly onWake: Subscribe
  readonly log: Log
  readonly now?: () => number
  readonly schedule?: StartTimer
}

/** Installs a ready update during the night window: one try a night, never during a call or with unsaved work. */
export function followNightRestart(deps: Deps) {
  const { updates, recorder, enabled, unsavedWork, beforeRestart, log, now = Date.now, schedule = startTimer } = deps
  // `since` is when this run first saw the version ready. The same version keeps its time through
  // later checks; another version starts anew.
  let ready: { readonly version: string; readonly since: number } | null = null
  let triedNight: number | null = null
  // The obstacle that was logged last, so that repeated checks don't log the same one again.
  let waitsFor: 'call' | 'unsaved' | null = null
  let cancelTimer = () => {}

  function check() {
    const at = now()
    // Events call `check` too, and without this each of them would leave one more timer running.
    cancelTimer()
    // Without an update the time doesn't matter, and start-up is spared loading the time zones.
    const state = updates.getState()
    if (state.status !== 'ready') ready = null
    else if (ready?.version !== state.version) ready = { version: state.version, since: at }
    const untilNight = ready ? nextNightStart(at) - at : LONGEST_WAIT_MS
    // Set before the returns below, so that a next look is pending whatever they decide. The upper
    // limit makes a long wait happen in pieces, which is how a changed clock gets noticed.
    cancelTimer = schedule(Math.max(SHORTEST_WAIT_MS, Math.min(untilNight, LONGEST_WAIT_MS)), check)

    const night = ready && enabled() && nightRestartDue(ready.since, at) ? nightWindowAt(at) : null
    if (!ready || night === null) {
      waitsFor = null
      return
    }
    // `night` identifies the window, so a new night has a different value and allows a new try.
    if (night === triedNight) return

    const because = obstacle()
    if (because && because !== waitsFor) log.warn('updates.night_restart_waits', { version: ready.version, because })
    waitsFor = because
    if (because) return
    // Marked before the restart begins, because the restart can change the update state and so
    // call `check` again. A refused or failed try also uses up the night.
    triedNight = night
    void restart(ready.version)
  }

  function obstacle() {
    if (updateWaitsFor(recorder.getState())) return 'call'
    // The night of New York is the morning of Europe, where somebody may be recording a clip.
    return unsavedWork() || isClipUnderWay(deps.clips.getState()) ? 'unsaved' : null
  }

  // Handles its own errors, since `check` doesn't wait for it.
  async function restart(version: string) {
    log.info('updates.night_restart', { version })
    try {
      beforeRestart()
    } catch (error) {
      log.warn('updates.night_restart_note_failed', { error: errorMessage(error) }) // The update matters more.
    }
    try {
      const answer = await updates.restartUnattended()
      if (answer.status === 'refused') log.warn('updates.night_restart_refused', { reason: answer.reason })
    } catch (error) {
      log.error('updates.night_restart_failed', { error: errorMessage(error) })
    }
  }

  const { onEnabledChanged, onUnsavedWorkChanged, onWake } = deps
  for (const source of [updates, recorder, deps.clips]) source.onStateChanged(check)
  for (const subscribe of [onEnabledChanged, onUnsavedWorkChanged, onWake]) subscribe(check)
  // An update may be ready already, and this first look also starts the timer.
  check()
  return { check }
}
