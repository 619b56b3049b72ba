import { useState } from 'react'
import type { SignInAnswer } from '../../bridge/account/auth-state'
import { runAuthAction } from './run-auth-action'

/** What a sign-in screen started, and what went wrong with it. A success shows nothing: the next screen follows. */
export function useAuthActions<Kind extends string>() {
  const [pending, setPending] = useState<Kind | null>(null)
  const [error, setError] = useState<string | null>(null)

  /** Tells whether the person must try again. */
  async function run(kind: Kind, action: () => Promise<SignInAnswer | { status: 'cancelled' }>): Promise<boolean> {
    setError(null)
    setPending(kind)
    const answer = await runAuthAction(action)
    setPending(null)
    if (answer.status === 'failed') setError(answer.message)
    return answer.status === 'failed'
  }
  return { pending, error, run }
}
