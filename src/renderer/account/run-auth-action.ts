import { AUTH_ACTION_FAILED, type SignInAnswer } from '../../bridge/account/auth-state'

/** A sign-in action's answer carries its own sentence; what it throws gets one here. */
export async function runAuthAction<Answer>(action: () => Promise<Answer>): Promise<Answer | SignInAnswer> {
  try {
    return await action()
  } catch (error) {
    console.error('auth.action_failed', error)
    return { status: 'failed', message: AUTH_ACTION_FAILED }
  }
}
