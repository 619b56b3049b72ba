// A session is one start of our own, or one adopted run that was already in flight. It ends with the run's result, at
// the ceiling ("handoff"), with Stop watching, or with the next session. An answer counts only while the session or
// the generation that asked for it is current, so what the person does always wins over an answer on its way.
//
// One poll runs at a time: the follow of the session or, between sessions, the search for runs in flight.
import { createSnapshot } from '../../renderer/shared/reads/create-snapshot'
import { AGENT_MISSING, type AgentRun, FAILED_START, MANUAL_SOURCE, type RunPhase, terminalPhaseFor } from './agent-run'
import {
  type Baseline,
  decodeFetcherResult,
  type LatestRuns,
  liveRunQuery,
  pollQuery,
  RUN_IN_PROGRESS_ERROR,
  type RunDispatcher,
  type RunFetcher,
  RunLatestFetchError,
  type RunQuery,
  type StartAcknowledgement,
} from './run-requests'
import { type ReadOutcome, startPacedPoll } from './start-paced-poll'

const RUN_STATUS_MAX_TICKS_PER_READ = 5
const LIVE_RUN_DISCOVERY_TICKS_PER_READ = 8

export type RunSettings = {
  readonly agentId: string
  /** The space that a start is aimed at. */
  readonly targetSpaceId: string | null
  /** Only this space's runs are read. */
  readonly spaceId: string | undefined
  readonly intervalMs: number
  /** From then on a run is "runningLong". */
  readonly softenMs: number
  /** Also look for runs that are already in flight, and follow them. */
  readonly followLiveRuns: boolean
  /** How long one run is followed, counting only the time that the page is visible. */
  readonly capMs: number
  readonly now: () => number
  readonly dispatcher: RunDispatcher
  readonly fetcher: RunFetcher
}

type RunView = {
  readonly phase: RunPhase
  readonly elapsedMs: number
  readonly result: AgentRun | null
  /** The agent can't be run by hand. */
  readonly nonRunnable: boolean
  /** The start was refused because a run is already going. */
  readonly runInProgress: boolean
  readonly isCheckingAgain: boolean
  readonly inFlightRunId: string | null
  /** The start waits behind a run that was already going. */
  readonly isQueued: boolean
  readonly liveRunStartedAt: string | null
  readonly liveRunContentPrivate: boolean
  /** How often a followed run has vanished. */
  readonly letGoCount: number
}

type Session = {
  readonly startedAt: number
  readonly windowStartedAt: number
  /** The adopted run. Null for a start of our own. */
  readonly followedId: string | null
  readonly queuedBehindId: string | null
  baseline: Baseline
  /** Tells whether a read has found something new. */
  lastSeen: string | null
}

const NOTHING_WATCHED = { inFlightRunId: null, isQueued: false, liveRunStartedAt: null, liveRunContentPrivate: false }
const BLANK = { ...NOTHING_WATCHED, elapsedMs: 0, result: null, runInProgress: false }

export function createRunFollower(settings: () => RunSettings) {
  const view = createSnapshot<RunView>({
    ...BLANK,
    phase: 'idle',
    nonRunnable: false,
    isCheckingAgain: false,
    letGoCount: 0,
  })
  /** Runs that the person stopped watching, which aren't adopted again. */
  const letGo = new Set<string>()
  let isMounted = false
  let generation = 0
  let current: Session | null = null
  /** The session once the server has accepted it. It outlasts the ceiling, for "Check again". */
  let dispatched: Session | null = null
  let knownLiveRunId: string | null = null
  let lastLiveReadAt = Number.NEGATIVE_INFINITY
  let poll: { readonly of: Session | 'discovery'; stop?: () => void } | null = null

  const now = () => settings().now()
  const isCurrent = (session: Session) => isMounted && current === session
  const read = async (query: RunQuery) => decodeFetcherResult(await settings().fetcher(settings().agentId, query))
  const readFor = ({ followedId, baseline }: Session) =>
    read(followedId ? liveRunQuery(settings().spaceId) : pollQuery(baseline, settings().spaceId))

  function progressOf({ startedAt }: Session) {
    const elapsedMs = now() - startedAt
    return { elapsedMs, phase: elapsedMs >= settings().softenMs ? 'runningLong' : 'running' } as const
  }

  function show(change: Partial<RunView>) {
    view.change(change)
    syncPoll()
  }

  function endSession(change: Partial<RunView>) {
    current = null
    dispatched = null
    show({ ...NOTHING_WATCHED, ...change })
  }

  function settleOnRun(result: AgentRun) {
    knownLiveRunId = null
    endSession({ result, phase: terminalPhaseFor(result) })
  }

  async function runNow(): Promise<void> {
    const { agentId, dispatcher, followLiveRuns } = settings()
    const session = beginSession({ startedAt: now(), queuedBehindId: followLiveRuns ? knownLiveRunId : null })
    letGo.clear()
    show({ ...BLANK, phase: 'running', nonRunnable: false })

    session.baseline = await readBaseline()
    if (!isCurrent(session)) return
    let answer: StartAcknowledgement = { ok: false, status: 0 }
    try {
      answer = await dispatcher(agentId, settings().targetSpaceId)
    } catch (error) {
      if (isCurrent(session)) console.warn('agent-run-result.dispatch_failed', error)
    }
    if (!isCurrent(session)) return
    if (!answer.ok) return endSession(refusalView(answer))
    dispatched = session
    show({ isQueued: session.queuedBehindId !== null })
  }

  function beginSession(own: Pick<Session, 'startedAt'> & Partial<Session>): Session {
    generation++
    dispatched = null
    const blank = { followedId: null, queuedBehindId: null, baseline: { runId: null }, lastSeen: null }
    current = { ...blank, windowStartedAt: now(), ...own }
    return current
  }

  async function readBaseline(): Promise<Baseline> {
    const { spaceId } = settings()
    const query = { source: MANUAL_SOURCE, ...(spaceId && { spaceId }) }
    try {
      const { run } = await read(query).catch(() => read(query))
      return { runId: run?.id ?? null }
    } catch (error) {
      console.warn('agent-run-result.baseline_capture_failed', error)
      return { runId: null, since: new Date(now()).toISOString() }
    }
  }

  function adopt(run: AgentRun) {
    const serverStart = Date.parse(run.startedAt ?? '')
    const hasStart = !Number.isNaN(serverStart)
    // The server's clock may be ahead of ours.
    const startedAt = hasStart ? Math.min(serverStart, now()) : now()
    dispatched = beginSession({ startedAt, followedId: run.id, lastSeen: markerOf(run) })
    knownLiveRunId = run.id
    show({
      ...BLANK,
      ...progressOf(dispatched),
      inFlightRunId: run.id,
      liveRunStartedAt: (hasStart && run.startedAt) || null,
      liveRunContentPrivate: run.contentPrivate === true,
    })
  }

  function syncPoll() {
    const wanted = wantedPoll()
    if (wanted === (poll?.of ?? null)) return
    poll?.stop?.()
    const next: typeof poll = wanted && { of: wanted }
    poll = next
    if (!next) return
    next.stop = next.of === 'discovery' ? startDiscovery() : startFollow(next.of)
    if (poll !== next) next.stop() // It met its ceiling as it started.
  }

  function wantedPoll() {
    if (!isMounted) return null
    if (current) return dispatched
    return settings().followLiveRuns && view.get().phase !== 'handoff' ? 'discovery' : null
  }

  function startFollow(session: Session) {
    const { intervalMs, followLiveRuns } = settings()
    return startPacedPoll({
      intervalMs,
      baseTicksPerRead: 1,
      maxTicksPerRead: followLiveRuns ? RUN_STATUS_MAX_TICKS_PER_READ : 1,
      oneReadAtATime: followLiveRuns,
      readImmediately: session.followedId === null,
      isCurrent: () => isCurrent(session),
      holdFullSpeed: () => progressOf(session).phase === 'running',
      onTick: () => view.change(progressOf(session)),
      now,
      windowStartedAt: session.windowStartedAt,
      ceilingMs: () => settings().capMs,
      reopenOnReturn: false,
      onCeiling() {
        letGoOf(view.get().inFlightRunId)
        current = null
        show({ phase: 'handoff' })
      },
      read: () => pollOnce(session),
    })
  }

  async function pollOnce(session: Session): Promise<ReadOutcome> {
    let runs: LatestRuns
    try {
      runs = await readFor(session)
    } catch (error) {
      if (!(error instanceof RunLatestFetchError && error.status === 404)) {
        console.warn('agent-run-result.poll_failed', error)
        return 'failed'
      }
      if (isCurrent(session)) settleOnRun(AGENT_MISSING)
      return 'done'
    }
    if (!isCurrent(session)) return 'done'
    lastLiveReadAt = now()
    if (endsSession(session, runs)) return 'done'

    const inFlight = runs.inFlightRun?.id === session.queuedBehindId ? null : runs.inFlightRun
    view.change({ inFlightRunId: inFlight?.id ?? null, ...(inFlight && { isQueued: false }) })
    const seen = inFlight && (session.followedId ? markerOf(inFlight) : inFlight.id)
    const hasChanged = seen !== session.lastSeen
    session.lastSeen = seen
    return hasChanged ? 'changed' : 'unchanged'
  }

  /** Acts on an answer that ends the session, and tells whether this one did. */
  function endsSession({ followedId, queuedBehindId }: Session, { run, inFlightRun }: LatestRuns): boolean {
    const isOurs = followedId ? run?.id === followedId : run?.source === MANUAL_SOURCE && run.id !== queuedBehindId
    if (run && isOurs) settleOnRun(run)
    else if (!followedId || inFlightRun?.id === followedId) return false
    else if (inFlightRun && !letGo.has(inFlightRun.id)) adopt(inFlightRun)
    else {
      knownLiveRunId = null
      endSession({ phase: 'idle', letGoCount: view.get().letGoCount + 1 })
    }
    return true
  }

  function startDiscovery() {
    const { intervalMs } = settings()
    return startPacedPoll({
      intervalMs,
      baseTicksPerRead: LIVE_RUN_DISCOVERY_TICKS_PER_READ,
      maxTicksPerRead: LIVE_RUN_DISCOVERY_TICKS_PER_READ,
      oneReadAtATime: true,
      readImmediately: now() - lastLiveReadAt >= intervalMs * LIVE_RUN_DISCOVERY_TICKS_PER_READ,
      isCurrent: () => current === null,
      holdFullSpeed: () => false,
      now,
      windowStartedAt: now(),
      ceilingMs: () => settings().capMs,
      reopenOnReturn: true,
      onReturn: () => letGo.clear(),
      read: discoverOnce,
    })
  }

  async function discoverOnce(): Promise<ReadOutcome> {
    const askedIn = generation
    const runs = await read(liveRunQuery(settings().spaceId)).catch((error) => {
      console.warn('agent-run-result.live_run_read_failed', error)
    })
    if (!runs) return 'failed'
    if (!isMounted || current) return 'done'
    if (askedIn !== generation) return 'unchanged'
    lastLiveReadAt = now()

    const { run, inFlightRun } = runs
    const liveRun = inFlightRun?.id === run?.id ? null : inFlightRun
    knownLiveRunId = liveRun?.id ?? null
    // A run that the server took for lost can still come to an end of its own.
    const { result, phase } = view.get()
    if (run && run.id === result?.id && (run.status !== result.status || terminalPhaseFor(run) !== phase)) {
      show({ result: run, phase: terminalPhaseFor(run) })
    }
    if (!liveRun || letGo.has(liveRun.id)) return 'unchanged'
    adopt(liveRun)
    return 'done'
  }

  async function checkAgain(): Promise<void> {
    const session = dispatched
    if (!session || view.get().isCheckingAgain) return
    const askedIn = generation
    view.change({ isCheckingAgain: true })
    const runs = await readFor(session).catch((error) => console.warn('agent-run-result.check_again_failed', error))
    view.change({ isCheckingAgain: false })
    if (!runs || !isMounted || askedIn !== generation) return
    if (session.followedId) lastLiveReadAt = now()
    endsSession(session, runs)
  }

  function cancel(): void {
    letGoOf(view.get().inFlightRunId)
    letGoOf((current ?? dispatched)?.queuedBehindId)
    generation++
    endSession({ ...BLANK, phase: 'idle', isCheckingAgain: false })
  }

  function letGoOf(runId: string | null | undefined) {
    if (runId) letGo.add(runId)
  }

  function setMounted(mounted: boolean) {
    isMounted = mounted
    syncPoll()
  }

  return {
    view: view.get,
    subscribe: view.subscribe,
    runNow,
    checkAgain,
    cancel,
    /** Lets the polls run, until the returned function is called. */
    mount(): () => void {
      setMounted(true)
      return () => setMounted(false)
    },
  }
}

function refusalView({ status, error }: StartAcknowledgement): Partial<RunView> {
  if (status === 501) return { phase: 'idle', nonRunnable: true }
  if (status === 409 && error === RUN_IN_PROGRESS_ERROR) return { phase: 'notRun', runInProgress: true }
  return { phase: 'error', result: FAILED_START }
}

const markerOf = ({ id, status }: AgentRun) => `${id} ${status}`
