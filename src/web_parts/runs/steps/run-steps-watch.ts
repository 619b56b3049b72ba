// One watch reads a run's new steps for every screen that shows them. It stops for good ("final") when the run has
// ended, and until the next join ("cap") when its followers' time is up.
import { startVisibleInterval } from '../../../renderer/shared/reads/start-visible-interval'
import type { AppQueryCache } from '../../runtime/query/create-app-query-cache'
import {
  isEnding,
  isFinalRunEnd,
  isRunStepsSettled,
  SAFETY_NET_RECONCILIATION_WINDOW_MS,
  safetyNetReconciliationEnd,
} from './run-endings'
import { keptSteps, lastRunStepId, type StepsPage, type StepsReader, writeRead } from './run-steps-copy'

export const LIVE_TAIL_INTERVAL_MS = 2_000
/**
 * Each read that finds nothing adds a tick to the wait, up to this many. At 2,000 ms a quiet run
 * is read after 2, 6, 12 and 20 seconds, and then every 8.
 */
const LIVE_TAIL_MAX_TICKS_PER_READ = 4

export type WatchedRun = {
  readonly cache: AppQueryCache
  readonly agentId: string
  readonly runId: string
  readonly read: StepsReader
}

/** One screen that shows the run. */
export type Follower = {
  readonly intervalMs: number
  /**
   * A time on the clock, not a duration. The latest among the followers counts, until a
   * reconciliation window takes its place.
   */
  readonly deadline: number
  /** The watch never reads beside the copy's own read. */
  readonly isCopyReading: () => boolean
  readonly onChange: () => void
}

export class RunStepsWatch {
  /**
   * What the followers were last told. `halt` clears `running` but leaves this as it is.
   */
  state: 'not-started' | 'following' | 'stopped' = 'not-started'

  private readonly run: WatchedRun
  private readonly followers = new Set<Follower>()
  private running = false
  private stoppedFor: 'final' | 'cap' | null = null
  /** Moves on with every halt, which drops the answer of a read that is still out. */
  private generation = 0
  private intervalMs = LIVE_TAIL_INTERVAL_MS
  /**
   * Once set, it replaces the followers' deadlines, and reaching it ends the watch for good.
   */
  private reconcileUntil: number | null = null
  private ticksPerRead = 1
  private ticksSinceRead = 0
  private readInFlight = false
  private hiddenSinceLastTick = false
  private stopTicking: (() => void) | null = null
  private deadlineTimer: ReturnType<typeof setTimeout> | undefined

  constructor(run: WatchedRun) {
    this.run = run
  }

  isRunning = () => this.running
  isEmpty = () => this.followers.size === 0
  writesIntoReleasedCache = () => this.run.cache.isReleased()

  join(follower: Follower): void {
    // Added before the start, because `retune` needs at least one follower to take an interval and
    // a deadline from, and `publish` should reach the new one too.
    this.followers.add(follower)
    if (this.running) this.retune()
    else if (this.stoppedFor !== 'final') this.start()
  }

  leave(follower: Follower): void {
    this.followers.delete(follower)
    if (this.isEmpty()) this.halt()
    else if (this.running) this.retune()
  }

  copyChanged(): void {
    if (this.running) this.stoppedByEndingInCopy()
  }

  /** Stops everything without telling the followers. */
  halt(): void {
    this.generation++
    this.running = false
    // The dropped answer returns before it would clear this flag. Left set, it would keep a
    // restarted watch from ever reading again.
    this.readInFlight = false
    this.stopTicking?.()
    this.stopTicking = null
    clearTimeout(this.deadlineTimer)
    document.removeEventListener('visibilitychange', this.followVisibility)
  }

  private start(): void {
    const events = this.copy()?.events ?? []
    if (isRunStepsSettled(events, Date.now())) {
      this.stop('final')
      return
    }
    // Set before `retune`, whose deadline timer depends on it. It stays null for a run without an
    // ending.
    this.reconcileUntil = safetyNetReconciliationEnd(events)
    this.resetPace()
    this.running = true
    this.stoppedFor = null
    document.addEventListener('visibilitychange', this.followVisibility)
    this.retune()
    this.publish('following')
  }

  private stop(reason: 'final' | 'cap'): void {
    // Halts first, so a follower that looks at the watch from `onChange` finds it no longer
    // running.
    this.halt()
    this.stoppedFor = reason
    this.publish('stopped')
  }

  private publish(state: RunStepsWatch['state']): void {
    if (state === this.state) return
    this.state = state
    for (const follower of [...this.followers]) follower.onChange()
  }

  private retune(): void {
    const shortestInterval = Math.min(...[...this.followers].map(({ intervalMs }) => intervalMs))
    // An unchanged interval keeps ticking, since a restart at every join or leave would put off
    // the next tick.
    if (!this.stopTicking || shortestInterval !== this.intervalMs) {
      this.stopTicking?.()
      this.intervalMs = shortestInterval
      this.stopTicking = startVisibleInterval(() => this.tick(), this.intervalMs)
    }
    this.armDeadline()
  }

  /** The interval rests while the page is hidden, and doesn't fire on a return. */
  private readonly followVisibility = () => {
    if (document.visibilityState === 'hidden') this.hiddenSinceLastTick = true
    else this.tick()
  }

  private tick(): void {
    if (this.writesIntoReleasedCache()) this.halt()
    else if (Date.now() >= this.deadline()) this.stopAtDeadline()
    else if (!this.copyIsReading() && !this.stoppedByEndingInCopy()) {
      // A tick skipped for the copy's own read leaves the flag set, so the next one still reads
      // without the backed-off wait.
      if (this.hiddenSinceLastTick) this.resetPace()
      void this.readNewSteps()
    }
  }

  /** An ending can also reach the copy by its own read, or by a load of more steps. */
  private stoppedByEndingInCopy(): boolean {
    const events = this.copy()?.events ?? []
    // Without a window, a safety net's ending counts once its own time lies 120,000 ms back. With
    // one open, only a final ending counts here, and the deadline sees to the rest.
    const isOver = this.reconcileUntil === null ? isRunStepsSettled(events, Date.now()) : events.some(isFinalRunEnd)
    if (isOver) this.stop('final')
    else this.reconcileTill(safetyNetReconciliationEnd(events))
    return isOver
  }

  private async readNewSteps(): Promise<void> {
    // With three ticks per read, the first two return here and the third reads.
    if (++this.ticksSinceRead < this.ticksPerRead) return
    this.ticksSinceRead = 0
    if (this.readInFlight) return

    const { generation } = this
    const { agentId, runId, read } = this.run
    // Noted before the wait, because the copy may grow meanwhile and the page must be merged as
    // the answer to this cursor.
    const afterId = lastRunStepId(this.copy())
    this.readInFlight = true
    // A failed read gives undefined, which slows the pace just as an empty page does and leaves
    // the copy alone.
    const page = await read(agentId, runId, afterId).catch((error) => {
      const message = error instanceof Error ? error.message : String(error)
      console.warn('[use-run-events] live-tail poll tick failed', { agentId, runId, error: message })
    })
    // The watch was halted while the read was out. `readInFlight` isn't touched, as it may now
    // stand for a newer read.
    if (generation !== this.generation) return
    this.readInFlight = false
    this.ticksPerRead = page?.events.length ? 1 : Math.min(this.ticksPerRead + 1, LIVE_TAIL_MAX_TICKS_PER_READ)
    if (this.writesIntoReleasedCache()) this.halt()
    else if (page) this.takePage(page, afterId)
  }

  private takePage(page: StepsPage, afterId: number | undefined): void {
    // Written before any stop, so that followers told of it find the last steps in the copy.
    writeRead(this.run.cache, this.run.runId, afterId, page)
    if (page.events.some(isFinalRunEnd)) this.stop('final')
    else if (page.events.some(isEnding)) this.reconcileTill(Date.now() + SAFETY_NET_RECONCILIATION_WINDOW_MS)
  }

  /** Opens the reconciliation window, unless one is open. */
  private reconcileTill(end: number | null): void {
    // The first end holds. Otherwise each sight of the same ending could move it.
    if (end === null || this.reconcileUntil !== null) return
    this.reconcileUntil = end
    this.armDeadline()
  }

  private deadline(): number {
    // Needs a follower when no window is open: the maximum of nothing is -Infinity, which would
    // count as long past.
    return this.reconcileUntil ?? Math.max(...[...this.followers].map(({ deadline }) => deadline))
  }

  /** Unlike the reads, the deadline doesn't rest while the page is hidden. */
  private armDeadline(): void {
    clearTimeout(this.deadlineTimer)
    this.deadlineTimer = setTimeout(() => this.stopAtDeadline(), Math.max(0, this.deadline() - Date.now()))
  }

  private stopAtDeadline(): void {
    this.stop(this.reconcileUntil === null ? 'cap' : 'final')
  }

  private resetPace(): void {
    this.ticksPerRead = 1
    this.ticksSinceRead = 0
    this.hiddenSinceLastTick = false
  }

  private copy() {
    return keptSteps(this.run.cache, this.run.runId)
  }

  private copyIsReading(): boolean {
    return [...this.followers].some((follower) => follower.isCopyReading())
  }
}
