import { useEffect, useEffectEvent, useState } from 'react'

export const LOADING = { status: 'loading' } as const
export type Loading = typeof LOADING

type ReadOptions<State> = {
  /** What is read, compared by identity: a new key starts a new read. Null reads nothing. */
  readonly key: unknown
  /** The newest function given is the one that runs. */
  readonly read: () => Promise<State>
  /** Shown when the read throws. */
  readonly rejected: State
  /** The event under which a thrown read is logged. */
  readonly logName: string
}

type Read<State> = {
  readonly state: State | Loading
  /** The last answer to the same key, also while it is read again. */
  readonly latest: State | Loading
  /** How often `retry` has been called. */
  readonly attempt: number
  readonly retry: () => void
}

/** One uncached read for each key and each retry. It is loading until its own answer lands; older answers are dropped. */
export function useRead<State>({ key, read, rejected, logName }: ReadOptions<State>): Read<State> {
  const [attempt, setAttempt] = useState(0)
  const [landed, setLanded] = useState<{ key: unknown; attempt: number | null; state: State } | null>(null)

  const run = useEffectEvent(async () => {
    try {
      return await read()
    } catch (error) {
      console.error(logName, error)
      return rejected
    }
  })
  useEffect(() => {
    if (key === null) return
    let isCurrent = true
    void run().then((state) => isCurrent && setLanded({ key, attempt, state }))
    return () => {
      isCurrent = false
      // Coming back to this key must not show its old answer as the new one.
      setLanded((last) => last && { ...last, attempt: null })
    }
  }, [key, attempt])

  const latest = landed !== null && landed.key === key ? landed.state : LOADING
  return {
    state: landed?.attempt === attempt ? latest : LOADING,
    latest,
    attempt,
    retry: () => setAttempt((count) => count + 1),
  }
}
