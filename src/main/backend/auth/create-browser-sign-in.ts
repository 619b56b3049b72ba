/*
 * Signs a person in with Google by opening the system's browser and waiting on a loopback port for
 * the code it brings back, which is then exchanged for a session. Each attempt goes through run,
 * which turns errors into answers and ends the listener. The attempts share one cancel flag and
 * one listener handle, so a new attempt first cancels the running one and waits for it to end.
 */
import type { SignInAnswer } from '../../../bridge/account/auth-state'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import { AUTH_COPY, BROWSER_FAILURE_COPY, messageFor } from './auth-copy'
import type { SignInClient } from './create-sign-in-client'
import { isOAuthCallbackError, listenForOAuthCallback, OAUTH_CALLBACK_PATH } from './listen-for-oauth-callback'

/** Registered with the backend for the released app. */
export const OAUTH_CALLBACK_PORT = 28517
const BROWSER_SIGN_IN_TIMEOUT_MS = 300_000

type BrowserSignInAnswer = SignInAnswer | { readonly status: 'cancelled' }
export type BrowserSignInDeps = {
  readonly client: SignInClient
  readonly backendUrl: string
  readonly openExternal: (url: string) => Promise<void>
  /** The browser came back with a code. */
  readonly onBrowserSignInFinished: () => void
  readonly log: Log
  readonly callbackPort?: number
  readonly browserSignInTimeoutMs?: number
}

/** Google sign-in in the system's browser, which returns to a loopback listener. One at a time. */
export function createBrowserSignIn(deps: BrowserSignInDeps) {
  const { client, backendUrl, openExternal, onBrowserSignInFinished, log } = deps
  const { callbackPort = OAUTH_CALLBACK_PORT, browserSignInTimeoutMs = BROWSER_SIGN_IN_TIMEOUT_MS } = deps
  let running: Promise<BrowserSignInAnswer> | null = null
  let isCancelled = false
  let cancelListener = () => {}

  // The flag covers the time before a listener exists, when cancelListener is still empty.
  function cancel() {
    isCancelled = true
    cancelListener()
  }

  async function signInThroughBrowser(): Promise<SignInAnswer> {
    // Clears what signIn set to stop the attempt before this one.
    isCancelled = false
    const listener = await listenForOAuthCallback({ port: callbackPort, timeoutMs: browserSignInTimeoutMs })
    cancelListener = listener.cancel
    if (isCancelled) {
      listener.cancel()
      await listener.code // Rejects.
    }
    // The port is read from the listener, since a callbackPort of 0 lets the system pick a free
    // one. The library only returns the address, so that it can be checked before it is opened.
    const { data, error } = await client.now().signInWithOAuth({
      provider: 'google',
      options: { redirectTo: `http://127.0.0.1:${listener.port}${OAUTH_CALLBACK_PATH}`, skipBrowserRedirect: true },
    })
    if (error) {
      log.warn('auth.google_start_failed', { code: error.code, status: error.status })
      return { status: 'failed', message: messageFor(error) }
    }
    if (!data.url || new URL(data.url).origin !== new URL(backendUrl).origin) {
      log.error('auth.google_url_rejected')
      return { status: 'failed', message: AUTH_COPY.generic }
    }
    await openExternal(data.url)
    const code = await listener.code
    onBrowserSignInFinished()
    const { error: refusal } = await client.now().exchangeCodeForSession(code)
    if (!refusal) return { status: 'ok' }
    log.warn('auth.google_exchange_failed', { code: refusal.code, status: refusal.status })
    return { status: 'failed', message: messageFor(refusal, AUTH_COPY.browserFailed) }
  }

  async function run(): Promise<BrowserSignInAnswer> {
    try {
      return await signInThroughBrowser()
    } catch (error) {
      if (!isOAuthCallbackError(error)) {
        log.error('auth.google_sign_in_failed', { error: errorMessage(error) })
        return { status: 'failed', message: AUTH_COPY.generic }
      }
      if (error.reason === 'cancelled') return { status: 'cancelled' }
      log.warn('auth.google_sign_in_incomplete', { reason: error.reason })
      return { status: 'failed', message: BROWSER_FAILURE_COPY[error.reason] }
    } finally {
      // Early returns, such as for a rejected address, would otherwise leave the listener waiting
      // until its timeout.
      cancelListener()
      cancelListener = () => {}
    }
  }

  return {
    /** A new press takes the place of an earlier wait, whose page may have been reloaded since. */
    async signIn(): Promise<BrowserSignInAnswer> {
      // A loop, since several presses can wait for the same attempt. If B and C both wait for A, B
      // starts first, and C then finds B running and cancels it, so the last press wins.
      while (running) {
        cancel()
        const earlier = await running
        if (earlier.status === 'ok') return earlier // The browser had come back already.
      }
      const mine = run()
      running = mine.finally(() => {
        running = null
      })
      return running
    },
    /** Does nothing once the browser came back. */
    cancel,
  }
}
