import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { startVisibleInterval } from '../../../renderer/shared/reads/start-visible-interval'

type Fetcher<Data> = (run: { readonly isPolling: boolean }) => Promise<Data>

type Options<Data> = {
  readonly enabled?: boolean
  readonly initialData?: Data | null
  /** Names what is read. Another key reads again, and drops the answers to the old one. */
  readonly requestKey?: string | null
  /** In milliseconds. Polls only while the page is visible. */
  readonly pollInterval?: number
}

export type AsyncRead<Data> = {
  /** The last good answer. Neither a failure nor a new key empties it. */
  readonly data: Data | null
  /** Polls don't count. */
  readonly isLoading: boolean
  readonly error: Error | null
  /** Reads again, even while disabled. Settles when that read ends, and never rejects. */
  readonly refetch: () => Promise<void>
}

type RunKind = 'read' | 'refetch' | 'poll'

/** A read that is not kept in the cache. The newest read wins; a poll never supersedes one. */
export function useAsync<Data>(fetcher: Fetcher<Data>, options: Options<Data> = {}): AsyncRead<Data> {
  const { enabled = true, initialData = null, requestKey, pollInterval } = options
  const [data, setData] = useState(initialData)
  const [error, setError] = useState<Error | null>(null)
  const [running, setRunning] = useState({ read: 0, refetch: 0 })
  const epoch = useMemo(() => ({ enabled, requestKey }), [enabled, requestKey])
  const [startedEpoch, setStartedEpoch] = useState<typeof epoch | null>(null)
  const live = useRef({ fetcher, generation: 0, isMounted: false }).current

  useLayoutEffect(() => {
    live.fetcher = fetcher
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the end of an epoch makes its runs stale.
  useLayoutEffect(() => {
    live.isMounted = true
    return () => {
      live.isMounted = false
      live.generation += 1
    }
  }, [live, epoch])

  const run = useCallback(
    async (kind: RunKind) => {
      if (!live.isMounted) return
      const count = (change: number) => {
        if (kind !== 'poll') setRunning((counts) => ({ ...counts, [kind]: counts[kind] + change }))
      }
      if (kind !== 'poll') live.generation += 1
      const { generation } = live
      count(1)
      setError(null)
      try {
        const answer = await live.fetcher({ isPolling: kind === 'poll' })
        if (generation === live.generation) setData(() => answer)
      } catch (failure) {
        if (generation === live.generation) setError(failure instanceof Error ? failure : new Error(String(failure)))
      } finally {
        count(-1)
      }
    },
    [live],
  )

  useEffect(() => {
    if (!epoch.enabled) return undefined
    setStartedEpoch(epoch)
    void run('read')
    return pollInterval ? startVisibleInterval(() => void run('poll'), pollInterval) : undefined
  }, [epoch, pollInterval, run])

  const refetch = useCallback(() => run('refetch'), [run])
  const isLoading = running.refetch > 0 || (enabled && (running.read > 0 || startedEpoch !== epoch))
  return { data, isLoading, error, refetch }
}
