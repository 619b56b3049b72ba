/** "done" ends the poll, "changed" brings it back to full speed, and the other two slow it down. */
export type ReadOutcome = 'done' | 'changed' | 'unchanged' | 'failed'

export type PacedPollOptions = {
  readonly intervalMs: number
  /** Ticks per read at full speed, and at the slowest. */
  readonly baseTicksPerRead: number
  readonly maxTicksPerRead: number
  readonly oneReadAtATime: boolean
  readonly readImmediately: boolean
  /** False ends the poll. */
  readonly isCurrent: () => boolean
  readonly holdFullSpeed: () => boolean
  /** Called on every tick, also while the page is hidden. */
  readonly onTick?: () => void
  readonly now: () => number
  readonly windowStartedAt: number
  readonly ceilingMs: () => number
  /** True: a return to the page starts the window anew. False: hidden time doesn't count. */
  readonly reopenOnReturn: boolean
  /** Called once each time the window is spent. The poll then ticks on without reading, until the window moves. */
  readonly onCeiling?: () => void
  readonly onReturn?: () => void
  readonly read: () => Promise<ReadOutcome>
}

/**
 * Polls at a pace that slows by one tick for each read that finds nothing new. It never reads while the page is hidden,
 * and reads at once on a return. Returns a stop function.
 */
export function startPacedPoll(options: PacedPollOptions): () => void {
  const { baseTicksPerRead, now } = options
  let isStopped = false
  let isReading = false
  let ticksPerRead = baseTicksPerRead
  let ticks = 0
  let hasReportedCeiling = false
  let { windowStartedAt } = options
  let hiddenMs = 0
  let hiddenSince = isHidden() ? now() : null

  function passesGates(): boolean {
    if (isStopped) return false
    if (!options.isCurrent()) {
      stop()
      return false
    }
    options.onTick?.()
    if (isHidden()) {
      hiddenSince ??= now()
      ticksPerRead = baseTicksPerRead
      ticks = 0
      return false
    }
    closeHiddenStretch()
    const isSpent = now() - windowStartedAt - hiddenMs >= options.ceilingMs()
    if (isSpent && !hasReportedCeiling) options.onCeiling?.()
    hasReportedCeiling = isSpent
    return !isSpent
  }

  function closeHiddenStretch() {
    if (hiddenSince === null) return
    if (options.reopenOnReturn) windowStartedAt = now()
    else hiddenMs += now() - hiddenSince
    hiddenSince = null
  }

  async function read() {
    ticks = 0
    if (isReading && options.oneReadAtATime) return
    isReading = true
    const outcome = await options.read().catch(() => 'failed')
    isReading = false
    if (isStopped) return
    if (outcome === 'done') stop()
    else if (outcome === 'changed' || options.holdFullSpeed()) ticksPerRead = baseTicksPerRead
    else ticksPerRead = Math.min(ticksPerRead + 1, options.maxTicksPerRead)
  }

  function tick() {
    if (passesGates() && ++ticks >= ticksPerRead) void read()
  }

  function followVisibility() {
    if (isHidden()) {
      hiddenSince ??= now()
      return
    }
    options.onReturn?.()
    if (!passesGates()) return
    ticksPerRead = baseTicksPerRead
    void read()
  }

  function stop() {
    isStopped = true
    clearInterval(timer)
    document.removeEventListener('visibilitychange', followVisibility)
  }

  const timer = setInterval(tick, options.intervalMs)
  document.addEventListener('visibilitychange', followVisibility)
  if (options.readImmediately && passesGates()) void read()
  return stop
}

const isHidden = () => document.visibilityState === 'hidden'
