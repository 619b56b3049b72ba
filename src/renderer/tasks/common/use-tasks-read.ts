import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { KeptReads, Verdict } from '../../shared/reads/create-kept-reads'
import { inboxRefusalOutcome, type ReadFailure } from '../../shared/reads/inbox-refusal-outcome'
import { useReadWhenOnline } from '../../shared/reads/use-window-return'

export type TasksFailReason = 'thrown' | 'not-found' | 'unavailable' | 'rate-limited'
export type TasksAnswer<Data> = { readonly status: 'ok'; readonly data: Data } | Exclude<ReadFailure, 'thrown'>

export type TasksReadState<Data> =
  | { readonly status: 'loading' }
  /** `pending`: the data is from an earlier read, perhaps of another key, and the current one is still out. */
  | { readonly status: 'ready'; readonly data: Data; readonly pending: boolean }
  | { readonly status: 'failed'; readonly reason: TasksFailReason }
  | { readonly status: 'not-available' | 'signed-out' | 'needs-workspace' | 'hidden' }

export type TasksRead<Data> = {
  readonly state: TasksReadState<Data>
  readonly reading: boolean
  /** Reads again, and shows a failure. */
  readonly retry: () => void
  /** Reads again, and keeps what is shown if that fails. */
  readonly refresh: () => void
  /** Kept data is shown because the newest read failed in passing. */
  readonly refreshFailed: boolean
  /** The last `refresh` couldn't reach the platform, so the data may be out of date. */
  readonly missedRefresh: boolean
  /** Reads are numbered from 1 as they start. With these two, an edit can tell when a read that includes it is shown. */
  readonly shownRead: number
  readonly startedReads: () => number
}

/** What `useKeptStore` gives. */
type Kept<Data> = { readonly store: KeptReads<Data> | null; readonly workspace: string | null }
type Result<Data> = TasksAnswer<Data> | 'thrown'
type Shown<Data> = { readonly key: string; readonly keep: string | null; readonly data: Data; readonly read: number }

/**
 * The read hook of the task screens. A new `key` starts a read, and null reads nothing. While it is out, data that was
 * read under the same `keep` stays on screen: pass the key itself if another key's data must never show.
 */
export function useTasksRead<Data>(
  key: string | null,
  keep: string | null,
  read: () => Promise<TasksAnswer<Data>>,
  kept: Kept<Data> | null = null,
): TasksRead<Data> {
  const [{ attempt, quietFor }, setRequest] = useState({ attempt: 0, quietFor: null as string | null })
  const [answered, setAnswered] = useState<{ key: string; attempt: number; result: Result<Data> } | null>(null)
  const [shown, setShown] = useState<Shown<Data> | null>(null)
  const started = useRef(0)
  const { store = null, workspace = null } = kept ?? {}

  const start = useEffectEvent(async (key: string) => {
    const noted = { key, keep, read: ++started.current }
    try {
      // The first read shares one that is in flight, such as a prefetch.
      const isKept = store !== null && workspace !== null
      const result = await (isKept ? store.ask(workspace, key, read, tasksVerdict, { afresh: attempt > 0 }) : read())
      return { noted, result }
    } catch (error) {
      console.error('tasks.read_failed', error)
      return { noted, result: 'thrown' as const }
    }
  })
  useEffect(() => {
    if (key === null) return
    let isCurrent = true
    void start(key).then(({ noted, result }) => {
      if (!isCurrent) return
      setAnswered({ key, attempt, result })
      if (isOk(result)) setShown({ ...noted, data: result.data })
    })
    return () => {
      isCurrent = false
      setAnswered(null) // Coming back to this key must not show its old answer as the new one.
    }
  }, [key, attempt])

  const landed = answered?.key === key && answered.attempt === attempt ? answered.result : null
  const before = key !== null && workspace !== null ? store?.read(workspace, key) : undefined
  const last = before ?? (shown?.keep === keep ? shown.data : undefined)
  const hasFailed = landed !== null && !isOk(landed)
  const failedQuietly = hasFailed && shown?.key === key && quietFor === key && last !== undefined
  const missedRefresh =
    failedQuietly && landed !== 'thrown' && landed.status === 'unavailable' && landed.retryAfterMs === null
  const canRecover = hasFailed && !failedQuietly && failedInPassing(landed)
  const refreshFailed = canRecover && before !== undefined
  const retry = useCallback(() => setRequest(({ attempt }) => ({ attempt: attempt + 1, quietFor: null })), [])
  useReadWhenOnline(canRecover, retry)

  function stateNow(): TasksReadState<Data> {
    if (last !== undefined && (failedQuietly || refreshFailed)) return { status: 'ready', data: last, pending: false }
    if (landed !== null) return stateOf(landed)
    return last === undefined ? { status: 'loading' } : { status: 'ready', data: last, pending: true }
  }

  return {
    state: stateNow(),
    reading: key !== null && landed === null,
    retry,
    refresh: useCallback(() => setRequest(({ attempt }) => ({ attempt: attempt + 1, quietFor: key })), [key]),
    refreshFailed,
    missedRefresh,
    shownRead: shown?.read ?? 0,
    startedReads: useCallback(() => started.current, []),
  }
}

/** For a read with no Try again of its own. If it has failed, it is retried when `fresh`, data of another read, arrives. */
export function useRetryWith(fresh: unknown, read: Pick<TasksRead<unknown>, 'state' | 'refreshFailed' | 'retry'>) {
  const retryIfFailed = useEffectEvent(() => (read.state.status === 'failed' || read.refreshFailed) && read.retry())
  useEffect(() => {
    if (fresh) retryIfFailed()
  }, [fresh])
}

/** What an answer means for the kept reads. A prefetch passes it too. */
export function tasksVerdict<Data>(answer: TasksAnswer<Data>): Verdict<Data> {
  if (answer.status === 'ok') return { keep: answer.data }
  return failedInPassing(answer) ? 'failed' : 'gone'
}

function failedInPassing(result: ReadFailure): boolean {
  return result === 'thrown' || result.status === 'unavailable' || result.status === 'rate-limited'
}

function isOk<Data>(result: Result<Data>): result is Extract<TasksAnswer<Data>, { status: 'ok' }> {
  return result !== 'thrown' && result.status === 'ok'
}

function stateOf<Data>(result: Result<Data>): TasksReadState<Data> {
  if (result === 'thrown') return { status: 'failed', reason: 'thrown' }
  if (result.status === 'ok') return { status: 'ready', data: result.data, pending: false }
  if (result.status === 'not-found') return { status: 'failed', reason: 'not-found' }
  if (result.status === 'not-available' || result.status === 'signed-out') return { status: result.status }
  const outcome = inboxRefusalOutcome(result)
  return outcome.status === 'failed' ? outcome : { status: outcome.status }
}
