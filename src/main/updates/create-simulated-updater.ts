/*
 * Stands in for the real updater during development by emitting the same events on timers. A check
 * announces itself, waits one step, then reports an update, an error or nothing new, and a found
 * update counts as downloaded one step later. Installing either quits the app or reports an error.
 */
import { EventEmitter } from 'node:events'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import type { Log } from '../backend/logger'
import type { Updater } from './updater'

const SIMULATED_STEP_MS = 700

export type SimulatedUpdate = {
  /** The version that a check finds. Null: the app is up to date. */
  readonly version: string | null
  readonly checkFails: boolean
  /** The install fails. */
  readonly fails: boolean
}
type Deps = SimulatedUpdate & { readonly quit: () => void; readonly log: Log; readonly schedule?: StartTimer }

/** An app that isn't packaged always gets the simulation, and a packaged one never does. */
export function chooseSimulatedUpdate(dev: boolean, env: NodeJS.ProcessEnv): SimulatedUpdate | null {
  if (!dev) return null
  return {
    version: env.VEMRA_SIMULATE_UPDATE_VERSION || null,
    checkFails: env.VEMRA_SIMULATE_UPDATE_CHECK_FAILS === '1',
    fails: env.VEMRA_SIMULATE_UPDATE_INSTALL_FAILS === '1',
  }
}

export function createSimulatedUpdater({
  version,
  checkFails,
  fails,
  quit,
  log,
  schedule = startTimer,
}: Deps): Updater {
  const events = new EventEmitter()
  const step = () => new Promise<void>((resolve) => schedule(SIMULATED_STEP_MS, resolve))
  return {
    on: events.on.bind(events),
    async checkForUpdates() {
      events.emit('checking-for-update')
      await step()
      // A version wins over `checkFails`: with both set, the update is found and the check
      // succeeds.
      if (version) {
        events.emit('update-available', { version })
        schedule(SIMULATED_STEP_MS, () => events.emit('update-downloaded', { version }))
      } else if (checkFails) {
        const error = new Error('Pretend check failed')
        // Reported twice, as an event and as a rejection. The update state changes on the event;
        // the rejection is only logged there.
        events.emit('error', error)
        throw error
      } else {
        events.emit('update-not-available')
      }
    },
    quitAndInstall() {
      log.info('updates.simulated_install', { version, fails })
      // The error comes after this method has returned, so the caller can't catch it and has to
      // listen for the event.
      if (version && fails) schedule(SIMULATED_STEP_MS, () => events.emit('error', new Error('Pretend install failed')))
      else quit()
    },
  }
}
