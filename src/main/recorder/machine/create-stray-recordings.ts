import type { StartTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { RecordingEngine } from '../engine/recording-engine'
import { STOP_CONFIRM_MS, STOP_RETRY_MS } from './recorder-limits'

type Deps = {
  readonly sdk: Pick<RecordingEngine, 'stopRecording'>
  readonly log: Log
  readonly schedule: StartTimer
  /** Something that held back the next recording is gone. */
  readonly onCleared: () => void
}

/** What the engine records, or may still begin to record, although no attempt waits for it. */
export function createStrayRecordings({ sdk, log, schedule, onCleared }: Deps) {
  const running = new Map<string, { cancelTimer?: () => void }>()
  /** Starts that were asked of the engine and then given up, each with the function that cancels its time limit. */
  const abandonedStarts = new Map<string, () => void>()

  /**
   * Keeps asking until the engine accepts, reports the end or restarts. An accepted stop isn't the end yet: that is
   * reported later, and would otherwise count for the next recording of the same call.
   */
  function stop(id: string) {
    if (running.has(id)) return
    const stray: { cancelTimer?: () => void } = {}
    running.set(id, stray)
    forgetStart(id)

    async function askToStop() {
      try {
        await sdk.stopRecording(id)
      } catch (error) {
        log.error('recorder.stop_failed', { reason: 'nobody_waiting', error: errorMessage(error) })
        if (running.get(id) === stray) stray.cancelTimer = schedule(STOP_RETRY_MS, askToStop)
        return
      }
      if (running.get(id) === stray) stray.cancelTimer = schedule(STOP_CONFIRM_MS, () => ended(id))
    }
    void askToStop()
  }

  function ended(id: string) {
    running.get(id)?.cancelTimer?.()
    if (running.delete(id)) onCleared()
  }

  function forgetStart(id: string) {
    abandonedStarts.get(id)?.()
    return abandonedStarts.delete(id)
  }

  function startFailed(id: string) {
    if (forgetStart(id)) onCleared()
  }

  /** For a start that never came. A refusal most likely means that there is nothing to stop, so it isn't retried. */
  function cancelStart(id: string) {
    sdk.stopRecording(id).catch((error) => log.warn('recorder.stop_refused', { error: errorMessage(error) }))
    startFailed(id)
  }

  return {
    stop,
    ended,
    startFailed,
    cancelStart,
    isAnyRunning: () => running.size > 0,

    /** Events name only the call, so a late start can't be told from the next attempt's: that attempt must wait. */
    mayStillStart: (id: string) => abandonedStarts.has(id),
    abandonStart(id: string, withinMs: number) {
      const cancelLimit = schedule(withinMs, () => cancelStart(id))
      abandonedStarts.set(id, cancelLimit)
    },

    clear() {
      for (const { cancelTimer } of running.values()) cancelTimer?.()
      for (const cancelLimit of abandonedStarts.values()) cancelLimit()
      running.clear()
      abandonedStarts.clear()
    },
  }
}
