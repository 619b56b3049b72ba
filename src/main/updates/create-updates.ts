/**
 * The update state follows the updater's events:
 *
 *   checking     → up-to-date, failed (also after a minute without an answer), or downloading
 *   downloading  → ready (on a Mac once it is staged), or failed
 *   ready        → downloading, only for another version
 *
 * Without an updater it stays "unavailable".
 */

import { createListeners } from '../../bridge/create-listeners'
import { busyRecording, type RecorderState } from '../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import type { RestartAnswer, UpdateState } from '../../bridge/updates/update-state'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { QuitHolder } from '../shell/lifecycle/finish-before-quit'
import type { SettingsStore } from '../shell/settings/create-settings-store'
import { CHECK_STALLS_MS, type CheckFailure, type CheckReason, checkFailureOf, shouldLook } from './check-rules'
import type { Staging, Updater } from './updater'

export type Updates = ReturnType<typeof createUpdates>

type Deps = {
  readonly updater: Updater | null
  readonly staging: Staging | null
  readonly recorder: { readonly getState: () => RecorderState }
  readonly settings: Pick<SettingsStore, 'get' | 'dismissUpdate'>
  readonly quit: QuitHolder
  readonly log: Log
  readonly now?: () => number
  readonly schedule?: StartTimer
}

export function createUpdates(deps: Deps) {
  const { updater, staging, recorder, settings, quit, log, now = Date.now, schedule = startTimer } = deps
  const listeners = createListeners<UpdateState>()
  // With an updater the state is "checking" even before the first check has started.
  let state: UpdateState = { status: updater ? 'checking' : 'unavailable' }
  // True from an accepted restart until the install fails or another update becomes ready. It also
  // tells an install error from other errors while the state is "ready".
  let installing = false
  // The version that is downloaded but not staged yet. Pages still see "downloading" during this
  // time.
  let awaitingStage: string | null = null
  // The check that is waiting for an outcome, with the way to stop its stall timer. At most one is
  // held.
  let inFlight: { readonly answer: Promise<unknown>; readonly cancelStall: () => void } | null = null
  // A check that was given up but whose promise is still open.
  let stalled: Promise<unknown> | null = null
  let lastStartedAt: number | null = null
  // Kept after a later success, so it only means something while the state is "failed".
  let failure: CheckFailure | null = null

  function setState(next: UpdateState) {
    state = next
    listeners.notify(next)
  }

  const isReadyWith = (version: string) => state.status === 'ready' && state.version === version

  updater?.on('checking-for-update', () => {
    // A new check must not hide an update that is ready or waiting to be staged.
    if (state.status !== 'ready' && awaitingStage === null) setState({ status: 'checking' })
  })
  updater?.on('update-not-available', () => {
    settleCheck()
    if (state.status !== 'ready') setState({ status: 'up-to-date' })
  })
  updater?.on('update-available', ({ version }) => {
    settleCheck()
    // Finding the same version again changes nothing. With 2.0.0 ready, a found 2.1.0 goes on and
    // replaces it with "downloading".
    if (isReadyWith(version) || awaitingStage === version) return
    log.info('updates.available', { version })
    awaitingStage = null
    setState({ status: 'downloading', version })
  })
  updater?.on('update-downloaded', ({ version }) => {
    if (isReadyWith(version)) return
    if (!staging) return becomeReady(version)
    log.info('updates.awaiting_stage', { version })
    awaitingStage = version
    if (state.status !== 'downloading' || state.version !== version) setState({ status: 'downloading', version })
  })
  updater?.on('error', (error) => {
    settleCheck()
    log.warn('updates.failed', { error: errorMessage(error) })
    // Once an update is ready, an error matters only if it belongs to an install. Otherwise the
    // ready update stays on offer.
    if (state.status !== 'ready') failCheck(checkFailureOf(errorMessage(error)))
    else if (installing) failInstall()
  })
  // The staging event names no version, so the remembered one is used. An event that nobody awaits
  // is ignored.
  staging?.onStaged(() => awaitingStage !== null && becomeReady(awaitingStage))

  function becomeReady(version: string) {
    log.info('updates.ready', { version })
    awaitingStage = null
    installing = false
    // The dismissal is stored by version, so it outlasts a restart of the app but doesn't carry
    // over to a newer update.
    const dismissed = settings.get().dismissedUpdateVersion === version
    setState({ status: 'ready', version, dismissed, installFailed: false })
  }

  function failCheck(kind: CheckFailure) {
    awaitingStage = null
    failure = kind
    setState({ status: 'failed' })
  }

  function failInstall() {
    installing = false
    quit.stayOpen()
    if (state.status === 'ready') setState({ ...state, installFailed: true })
  }

  /** Returns whether a check started. Its outcome arrives as a state. */
  function check(reason: CheckReason): boolean {
    const skip = (because: string) => {
      log.warn('updates.check_skipped', { reason, because })
      return false
    }
    if (!updater) return skip('unavailable')
    const obstacle = obstacleTo(reason)
    if (obstacle) return skip(obstacle)
    const answer = updater.checkForUpdates()
    // The updater may hand back the promise of a check that is still open. If that is the one
    // already given up, no new check has started, so neither the start time nor the stall timer is
    // touched.
    if (answer === stalled) return skip('stalled')

    log.info('updates.check', { reason })
    lastStartedAt = now()
    inFlight = { answer, cancelStall: schedule(CHECK_STALLS_MS, () => giveUpOn(answer)) }
    // The `catch` turns a failure into a log entry, so the last step runs for both outcomes. It
    // compares promises because a late answer must not settle a newer check.
    void answer
      // The error event tells of a download that fails.
      .then((found) => void found?.downloadPromise?.catch(() => {}))
      .catch((error) => log.warn('updates.check_failed', { error: errorMessage(error) }))
      .then(() => {
        if (stalled === answer) stalled = null
        if (inFlight?.answer === answer) settleCheck()
      })
    return true
  }

  // Returns the first reason against a check, or null. The order decides which reason is logged:
  // during a download it is "downloading", even if the last check was also too recent.
  function obstacleTo(reason: CheckReason): string | null {
    if (state.status === 'ready') return 'ready'
    if (awaitingStage !== null) return 'awaiting-stage'
    if (state.status === 'downloading') return 'downloading'
    if (inFlight) return 'checking'
    return shouldLook(reason, now(), lastStartedAt) ? null : 'too-soon'
  }

  function settleCheck() {
    inFlight?.cancelStall()
    inFlight = null
  }

  function giveUpOn(answer: Promise<unknown>) {
    log.warn('updates.check_stalled', { seconds: CHECK_STALLS_MS / 1000 })
    stalled = answer
    inFlight = null
    // A check can find an update and still be slow to answer, so a download or a ready update
    // isn't turned into a failure.
    if (state.status !== 'ready' && state.status !== 'downloading') failCheck('no-answer')
  }

  async function restart({ unattended }: { unattended: boolean }): Promise<RestartAnswer> {
    if (!updater || state.status !== 'ready') return refuseRestart('not-ready')
    if (busyRecording(recorder.getState())) return refuseRestart('call')
    // A second request during the install gets the same answer without starting another one.
    if (installing) return { status: 'restarting' }

    log.info('updates.restarting', { version: state.version, unattended })
    // Set before the first `await`, or a second request could slip through while the tasks finish.
    installing = true
    if (state.installFailed) setState({ ...state, installFailed: false })
    // On Windows the installer starts before the app quits, and would kill it while it still saves.
    await quit.finishTasks()
    try {
      // The first argument asks for a silent install, the second for starting the app afterwards.
      updater.quitAndInstall(unattended, unattended)
    } catch (error) {
      // The state records the failure for pages, and the rethrown error reaches whoever asked for
      // the restart.
      failInstall()
      throw error
    }
    return { status: 'restarting' }
  }

  function refuseRestart(reason: 'not-ready' | 'call'): RestartAnswer {
    log.warn('updates.restart_refused', { reason })
    return { status: 'refused', reason }
  }

  function dismiss(version: string) {
    if (state.status !== 'ready') return log.warn('updates.dismiss_not_ready', { status: state.status })
    // A page may still show an older version, and its dismissal must not count for the newer one.
    if (state.version !== version) return log.warn('updates.dismiss_not_ready', { version: state.version })
    if (state.dismissed) return
    settings.dismissUpdate(version)
    log.info('updates.dismissed', { version })
    setState({ ...state, dismissed: true })
  }

  return {
    getState: () => state,
    onStateChanged: listeners.add,
    check,
    failure: () => failure,
    isRestarting: () => installing,
    restartToUpdate: () => restart({ unattended: false }),
    /** Installs silently, and starts the app again. */
    restartUnattended: () => restart({ unattended: true }),
    dismiss,
  }
}

/** The updates as pages see them. */
export function createUpdatesArea({ getState, onStateChanged, check, restartToUpdate, dismiss }: Updates) {
  // A check from a page always carries the reason "settings", which puts it under the short
  // 10-second limit.
  return { getState, onStateChanged, check: () => check('settings'), restart: restartToUpdate, dismiss }
}
