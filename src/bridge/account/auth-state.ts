export type AuthUser = { readonly id: string; readonly email: string; readonly name: string | null }

export type AuthState =
  | { readonly status: 'signed-in'; readonly user: AuthUser }
  /** A password was accepted, the second factor is still to come. */
  | { readonly status: 'mfa-required' }
  /** `lost`: a session that was held in this run went away without being asked to. */
  | { readonly status: 'signed-out'; readonly cause: 'asked' | 'lost' | null }
  /** The backend is unreachable, so it is unknown whether the saved session is still valid. */
  | { readonly status: 'offline' }
  /** This build has no backend to sign in to. */
  | { readonly status: 'unavailable' }

/** The message is shown to the person unchanged. */
export type SignInAnswer = { readonly status: 'ok' } | { readonly status: 'failed'; readonly message: string }

/** The fallback message. */
export const AUTH_ACTION_FAILED = 'Something went wrong. Please try again.'
