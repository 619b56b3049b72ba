import type { BotLive } from '../../../../bridge/calls/bot-live'
import { botStillWorking } from '../../../../bridge/calls/call-values'
import { startVisibleInterval } from '../../../shared/reads/start-visible-interval'

const BOT_POLL_MS = 3_000
/** Consecutive failures, two minutes at least: a network change must not remove the pause button during a recording. */
export const MAX_FAILED_READS = 40
/** Ten hours: longer than any meeting. */
const MAX_CHECKS = 12_000

type Watch = {
  readonly callId: string
  /** The order of the last line that is held. */
  readonly cursor: number | null
  /** Incremented whenever a press starts or settles. */
  readonly presses: () => number
  /** `isStale`: a press happened while this poll was in flight, so only its transcript lines are usable. */
  readonly onAnswer: (live: BotLive, about: { readonly isDone: boolean; readonly isStale: boolean }) => void
  readonly onUnavailable: () => void
  readonly onGiveUp: () => void
  /** Reads the call again, and resolves to whether the answer reached the screen. */
  readonly refresh: () => Promise<boolean>
}

/** Polls the notetaker every few seconds until the call record says it is done. Returns a stop function. */
export function watchBot({ callId, presses, refresh, ...tell }: Watch): () => void {
  let cursor = tell.cursor
  let checks = 0
  let failed = 0
  let isConfirmed = false
  let isPolling = false
  let isBehind = false
  let isOver = false

  function stop() {
    isOver = true
    stopInterval()
  }
  function giveUp() {
    stop()
    tell.onGiveUp()
  }
  function fail() {
    failed += 1
    if (failed >= MAX_FAILED_READS) giveUp()
    else tell.onUnavailable()
  }

  async function poll() {
    const pressesBefore = presses()
    const answer = await vemra.calls.botLive(callId, cursor)
    if (isOver) return
    if (answer.status === 'not-found') {
      console.warn('calls.bot_live_not_found')
      return giveUp()
    }
    if (answer.status !== 'ok') {
      console.warn('calls.bot_live_refused', { status: answer.status })
      return fail()
    }
    const { live } = answer
    const isStale = presses() !== pressesBefore
    const isDone = !isStale && !botStillWorking(live.state)
    if (!isStale && !isDone) failed = 0
    for (const { order } of live.lines) cursor = Math.max(cursor ?? order, order)
    tell.onAnswer(live, { isDone, isStale })
    isBehind = live.hasMore && live.lines.length > 0
    if (!isDone) return
    isConfirmed = await refresh()
    if (isConfirmed || isOver) return
    console.warn('calls.bot_live_reread_not_shown')
    fail()
  }

  async function check() {
    if (isPolling) return // A slow answer must not be overtaken by a newer one.
    checks += 1
    if (isConfirmed) {
      // The call was read again and still lists the notetaker as active: the two sources disagree.
      isConfirmed = false
      failed += 1
      if (failed >= MAX_FAILED_READS) return giveUp()
    }
    isPolling = true
    isBehind = false
    try {
      await poll()
    } catch (error) {
      console.error('calls.bot_live_failed', error)
      if (!isOver) fail()
    } finally {
      isPolling = false
    }
    if (isOver) return
    if (checks >= MAX_CHECKS) giveUp()
    else if (isBehind) void check()
  }

  const stopInterval = startVisibleInterval(() => void check(), BOT_POLL_MS)
  return stop
}
