export type AuthUser = { readonly id: string; readonly email: string; readonly name: string | null }

export type AuthState =
  | { readonly status: 'signed-in'; readonly user: AuthUser }
  /** A password was accepted, the second factor is still to come. */
  | { readonly status: 'mfa-required' }
  /** `lost`: a session that was held in this run went away without being asked to. */
  | { readonly status: 'signed-out'; readonly cause: 'asked' | 'lost' | null }
  /** The backend is away, so nobody can tell whether the saved session still counts. */
  | { readonly status: 'offline' }
  /** This build has no backend to sign in to. */
  | { readonly status: 'unavailable' }

/** The message is shown as it stands. */
export type SignInAnswer = { readonly status: 'ok' } | { readonly status: 'failed'; readonly message: string }

/** When nothing better can be said. */
export const AUTH_ACTION_FAILED = 'Something went wrong. Please try again.'
