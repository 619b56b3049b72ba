import { useState } from 'react'
import { AUTH_ACTION_FAILED, type SignInAnswer } from '../../bridge/account/auth-state'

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

/** A sign-in action's answer carries its own sentence; what it throws gets one here. */
export async function runAuthAction<Answer>(action: () => Promise<Answer>): Promise<Answer | SignInAnswer> {
  try {
    return await action()
  } catch (error) {
    console.error('auth.action_failed', error)
    return { status: 'failed', message: AUTH_ACTION_FAILED }
  }
}
