/*
 * Holds Electron's display-sleep blocker while a clip is starting, recording or paused, and gives
 * it up in any other state. `follow` takes recorder states one by one and may get the same status
 * repeatedly, since both paths do nothing when there is nothing to change.
 */
import type { PowerSaveBlocker } from 'electron'
import type { ClipRecorderState } from '../../../bridge/clips/clip-recording'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

/** Also while paused: a display that sleeps can end the capture. */
const AWAKE: readonly ClipRecorderState['status'][] = ['starting', 'recording', 'paused']

/** Keeps the display from sleeping during a clip. */
export function createClipKeepAwake(blocker: PowerSaveBlocker, log: Log) {
  let blockerId: number | null = null
  let hasFailed = false

  function take() {
    // After a failed start the later states of the same clip don't try again; `release` clears the
    // flag for the next clip.
    if (blockerId !== null || hasFailed) return
    try {
      blockerId = blocker.start('prevent-display-sleep')
      log.info('clips.keep_awake', { on: true })
    } catch (error) {
      hasFailed = true
      log.warn('clips.keep_awake_failed', { error: errorMessage(error) })
    }
  }

  function release() {
    hasFailed = false
    if (blockerId === null) return
    if (blocker.isStarted(blockerId)) blocker.stop(blockerId)
    blockerId = null
    log.info('clips.keep_awake', { on: false })
  }

  return { follow: ({ status }: ClipRecorderState) => (AWAKE.includes(status) ? take() : release()) }
}
