import { useState } from 'react'
import { useRead } from '../shared/reads/use-read'
import { REJECTED, type Rejected } from '../shared/writes/settle'

type Ok<Answer> = Extract<Answer, { readonly status: 'ok' }>
type Held<Answer> = {
  readonly answer: Ok<Answer>
  readonly readNumber: number
  /** How many reads have answered "ok" so far. */
  readonly readsLanded: number
}

/**
 * A read that is repeated after each change. `answer` is that of the newest read, "loading" until it lands. `held` is
 * the last "ok" answer, which stays meanwhile. Reads are numbered from 0.
 */
export function useHeldRead<Answer extends { readonly status: string }>(logName: string, read: () => Promise<Answer>) {
  const { state, attempt, retry } = useRead<Answer | Rejected>({ key: logName, read, rejected: REJECTED, logName })
  const [held, setHeld] = useState<Held<Answer> | null>(null)
  if (isOk<Answer>(state) && held?.answer !== state) {
    setHeld({ answer: state, readNumber: attempt, readsLanded: (held?.readsLanded ?? 0) + 1 })
  }
  return { answer: state, held, latestRead: attempt, reload: retry }
}

function isOk<Answer>(state: { readonly status: string }): state is Ok<Answer> & { readonly status: 'ok' } {
  return state.status === 'ok'
}
