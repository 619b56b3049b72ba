import { useState } from 'react'
import { AUTH_ACTION_FAILED, type SignInAnswer } from '../../bridge/account/auth-state'

/** The pending action of a sign-in screen, and its error. A success shows nothing, since the next screen follows. */
export function useAuthActions<Kind extends string>() {
  const [pending, setPending] = useState<Kind | null>(null)
  const [error, setError] = useState<string | null>(null)

  /** Resolves to true when the action failed. */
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

/** A failed answer carries its own message; a thrown error gets the generic one. */
export async function runAuthAction<Answer>(action: () => Promise<Answer>): Promise<Answer | SignInAnswer> {
  try {
    return await action()
  } catch (error) {
    console.error('auth.action_failed', error)
    return { status: 'failed', message: AUTH_ACTION_FAILED }
  }
}
