import type { AuthState, SignInAnswer } from '../../../bridge/account/auth-state'

export type AuthService = {
  readonly getState: () => Promise<AuthState>
  readonly onStateChanged: (listener: (state: AuthState) => void) => () => void
  readonly signInWithPassword: (credentials: { email: string; password: string }) => Promise<SignInAnswer>
  readonly signInWithGoogle: () => Promise<SignInAnswer | { readonly status: 'cancelled' }>
  readonly cancelGoogleSignIn: () => void
  readonly verifyMfa: (code: string) => Promise<SignInAnswer>
  /** What was begun is still sent, unless the person leaves it behind. */
  readonly signOut: (leaveBehind?: boolean) => Promise<SignInAnswer>
  /** For the API client alone. Null: nobody is signed in. Throws when the backend can't be reached. */
  readonly getAccessToken: () => Promise<string | null>
  readonly refreshAccessToken: () => Promise<string | null>
}
