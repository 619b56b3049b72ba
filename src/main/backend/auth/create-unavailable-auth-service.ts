import { AUTH_COPY } from './auth-copy'
import type { AuthService } from './auth-service'

/** Takes the sign-in service's place in a build that names no backend. */
export function createUnavailableAuthService(): AuthService {
  const refuse = async () => ({ status: 'failed', message: AUTH_COPY.unavailable }) as const
  return {
    getState: async () => ({ status: 'unavailable' }),
    onStateChanged: () => () => {},
    signInWithPassword: refuse,
    signInWithGoogle: refuse,
    cancelGoogleSignIn() {},
    verifyMfa: refuse,
    signOut: refuse,
    getAccessToken: async () => null,
    refreshAccessToken: async () => null,
  }
}
