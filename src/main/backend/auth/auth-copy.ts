/*
 * Holds the sentences that a person reads when signing in or out fails, and picks the one for a
 * backend error. `messageFor` looks the error's code up in a private table; the exported tables
 * serve failures that are known without such a code.
 */
import { type AuthError, isAuthRetryableFetchError } from '@supabase/auth-js'
import { AUTH_ACTION_FAILED } from '../../../bridge/account/auth-state'
import type { OAuthCallbackError } from './listen-for-oauth-callback'

export const AUTH_COPY = {
  generic: AUTH_ACTION_FAILED,
  unreachable: "Vemra can't be reached. Check your connection, wait a moment and try again.",
  browserFailed: "The sign-in in your browser couldn't be finished. Try again.",
  noFactor: 'This account has no authenticator app set up. Sign in to Vemra on the web to add one.',
  invalidCode: "That code isn't right. Enter the one that your app shows now.",
  notForgotten: "Your sign-in couldn't be removed from this computer. Try again.",
  unavailable: "Sign-in isn't available in this copy of Vemra.",
}

/**
 * A cancelled sign-in needs no text. The `Record` type keeps a new reason from compiling until it
 * has one.
 */
export const BROWSER_FAILURE_COPY: Readonly<Record<Exclude<OAuthCallbackError['reason'], 'cancelled'>, string>> = {
  'port-in-use': 'Another program keeps your browser from coming back to Vemra. Sign in with your password instead.',
  timeout: "Your browser didn't come back in time. Try again.",
  rejected: 'Your browser came back without signing you in. Try again, or use your password.',
}

/** The backend's refusals that a person can do something about. */
const REFUSAL_COPY: Partial<Record<string, string>> = {
  invalid_credentials: "That email and password don't match. Check both and try again.",
  email_not_confirmed: "Your email address isn't confirmed yet. Open the link that we sent you.",
  over_request_rate_limit: 'There were too many tries. Wait a few minutes and try again.',
  user_banned: 'This account is locked. Ask an admin of your workspace.',
}

/**
 * The connection is tested first, so that a lost one isn't taken for a refusal. An error with an
 * unlisted code, or with none, gets `otherwise`, which lets a caller name its own step.
 */
export function messageFor(error: AuthError, otherwise: string = AUTH_COPY.generic): string {
  if (isAuthRetryableFetchError(error)) return AUTH_COPY.unreachable
  return REFUSAL_COPY[error.code ?? ''] ?? otherwise
}
