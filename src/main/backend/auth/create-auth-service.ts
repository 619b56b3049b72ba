import { setTimeout as sleep } from 'node:timers/promises'
import { type AuthError, isAuthRetryableFetchError, isAuthSessionMissingError, type User } from '@supabase/auth-js'
import type { AuthState, AuthUser, SignInAnswer } from '../../../bridge/account/auth-state'
import { within } from '../../../bridge/time/start-timer'
import { ALL_SENT_LIMIT_MS, type WorkUnderWay } from '../api/create-work-under-way'
import { errorMessage } from '../error-message'
import type { OnShutdown } from '../quit-hooks'
import { AUTH_COPY, messageFor } from './auth-copy'
import type { AuthService } from './auth-service'
import { type BrowserSignInDeps, createBrowserSignIn } from './create-browser-sign-in'

const OFFLINE_RETRY_MS = 10_000

/**
 * How long a quit during a sign-out waits for other changes, and then for the answer to the sign-out. The page may have
 * taken four of the quit's ten seconds already.
 */
const QUIT_WORK_MS = 4_000
const SIGN_OUT_ANSWER_MS = 1_000

type Deps = BrowserSignInDeps & {
  readonly work: WorkUnderWay
  readonly onShutdown: OnShutdown
  /** Pages cache pictures of calls on disk, unencrypted. */
  readonly clearPageCache: () => Promise<unknown>
  readonly offlineRetryMs?: number
}

/** Keeps the person signed in to the hosted backend, and publishes every change of state. */
export function createAuthService({
  offlineRetryMs = OFFLINE_RETRY_MS,
  work,
  onShutdown,
  clearPageCache,
  ...deps
}: Deps): AuthService {
  const { client, log } = deps
  const browser = createBrowserSignIn(deps)
  const listeners = new Set<(state: AuthState) => void>()
  let newestPublish = 0
  let followingRefresh = false
  let retryIsPending = false
  let hadSession = false
  /** Stays true until a session is seen again. */
  let askedToSignOut = false
  let signingOut = false
  let endingLost: Promise<void> | null = null
  let clearing: Promise<unknown> = Promise.resolve()
  let signOutUnderWay: Promise<SignInAnswer> | null = null

  async function getState(): Promise<AuthState> {
    const { session, error } = await client.getSession()
    if (!session && isAuthRetryableFetchError(error)) return offline(error)
    if (error) log.error('auth.session_read_failed', codesOf(error))
    if (!session) return { status: 'signed-out', cause: askedToSignOut ? 'asked' : hadSession ? 'lost' : null }
    hadSession = true
    if (!signingOut) askedToSignOut = false

    const levels = client.now().mfa.getAuthenticatorAssuranceLevel()
    const { data: level, error: unread } = await levels.catch((error: AuthError) => ({ data: null, error }))
    // While tokens are about to expire, this read goes to the backend, too.
    if (isAuthRetryableFetchError(unread)) return offline(unread)
    if (unread) log.error('auth.mfa_level_read_failed', codesOf(unread))
    // A session whose level can't be read is not let through.
    const needsSecondFactor = !level || (level.currentLevel === 'aal1' && level.nextLevel === 'aal2')
    return needsSecondFactor ? { status: 'mfa-required' } : { status: 'signed-in', user: userOf(session.user) }
  }

  function offline({ status }: AuthError): AuthState {
    log.warn('auth.offline', { status })
    void publishLater()
    return { status: 'offline' }
  }

  /** A publish that a newer one overtook is dropped, or "signed-in" could follow "signed-out". */
  async function publish() {
    newestPublish += 1
    const mine = newestPublish
    try {
      const state = await getState()
      if (mine === newestPublish) for (const listener of listeners) notify(listener, state)
    } catch (error) {
      log.error('auth.state_publish_failed', { error: errorMessage(error) })
    }
  }

  function notify(listener: (state: AuthState) => void, state: AuthState) {
    try {
      listener(state)
    } catch (error) {
      log.error('auth.state_publish_failed', { error: errorMessage(error) }) // The other listeners still run.
    }
  }

  async function publishLater() {
    if (retryIsPending) return
    retryIsPending = true
    await sleep(offlineRetryMs, null, { ref: false })
    retryIsPending = false
    await publish()
  }

  async function published(answer: SignInAnswer): Promise<SignInAnswer> {
    if (answer.status === 'ok') await publish()
    return answer
  }

  function refused(event: string, error: AuthError, otherwise?: string): SignInAnswer {
    log.warn(event, codesOf(error))
    return { status: 'failed', message: messageFor(error, otherwise) }
  }

  async function verify(code: string): Promise<SignInAnswer> {
    const { mfa } = client.now()
    const { data: factors, error } = await mfa.listFactors()
    if (error) return refused('auth.mfa_factors_failed', error)
    // The code may come from any of the person's authenticator apps, such as a backup's.
    let answer: SignInAnswer = { status: 'failed', message: AUTH_COPY.noFactor }
    let unanswered: SignInAnswer | null = null
    for (const { id, status } of factors.totp) {
      if (status !== 'verified') continue
      const { error: wrong } = await mfa.challengeAndVerify({ factorId: id, code })
      if (!wrong) return { status: 'ok' }
      if (isAnswered(wrong)) answer = refused('auth.mfa_verify_failed', wrong, AUTH_COPY.invalidCode)
      else unanswered = refused('auth.mfa_verify_failed', wrong)
    }
    return unanswered ?? answer // Only if every app refused the code is it wrong.
  }

  async function dropSession(): Promise<SignInAnswer> {
    const before = await client.getSession()
    // The library would retry for half a minute.
    if (isAuthRetryableFetchError(before.error)) return refused('auth.sign_out_failed', before.error)
    const { error } = await client.now().signOut({ scope: 'local' })
    if (!error) return { status: 'ok' }
    const refusal = refused('auth.sign_out_failed', error)
    const after = await client.getSession()
    return after.session || isAuthRetryableFetchError(after.error) ? refusal : { status: 'ok' }
  }

  async function signOut(leaveBehind: boolean): Promise<SignInAnswer> {
    if (!leaveBehind) await within(work.settled(), ALL_SENT_LIMIT_MS)
    askedToSignOut = true
    signingOut = true
    let answer: SignInAnswer
    try {
      answer = await dropSession()
    } catch (error) {
      // The file would sign the person in again at the next start, so this is no success.
      log.error('auth.session_not_removed', { error: errorMessage(error) })
      return { status: 'failed', message: AUTH_COPY.notForgotten }
    } finally {
      signingOut = false
    }
    if (answer.status === 'failed') askedToSignOut = false
    await published(answer)
    if (answer.status === 'ok') await forgetPictures()
    return answer
  }

  // Whoever quits during a sign-out, or after one that couldn't remove the file, must not be signed in at the next start.
  onShutdown(async () => {
    await clearing
    if (signOutUnderWay) {
      await within(work.settled(), QUIT_WORK_MS) // What was begun before it still needs the session.
      const answer = signOutUnderWay && (await within(signOutUnderWay, SIGN_OUT_ANSWER_MS))
      if (answer?.status === 'ok') return
      log.warn('auth.session_dropped_at_quit')
    } else if (!askedToSignOut) return
    await client.forget()
    await forgetPictures()
  })

  /** Every sign-out ends here, once the pages know of it. */
  async function forgetPictures() {
    clearing = clearPageCache().catch((error) =>
      log.error('auth.page_cache_not_cleared', { error: errorMessage(error) }),
    )
    await clearing
  }

  async function endLostSignIn() {
    const ended = client.now().signOut({ scope: 'local' })
    const { error } = await ended.catch((error: AuthError) => ({ error })) // Whatever remains, the sign-in is over.
    if (error) log.warn('auth.lost_sign_in_end_failed', codesOf(error))
    log.warn('auth.sign_in_lost')
    await publish()
    await forgetPictures()
  }

  // Deferred: calling the client from inside its own callback isn't safe.
  client.onChange((event) => {
    // The library also ends a sign-in by itself, when the backend refuses to renew it.
    if (event === 'SIGNED_OUT') return void setImmediate(() => publish().then(forgetPictures))
    if (event !== 'TOKEN_REFRESHED') return void setImmediate(publish)
    if (followingRefresh) return // Caused by the publish itself: with tokens of a minute, every read refreshes.
    followingRefresh = true
    setImmediate(async () => {
      await publish()
      followingRefresh = false
    })
  })
  setImmediate(publish) // The first state, for the listeners that start-up has added by then.

  return {
    getState,
    onStateChanged(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    async signInWithPassword({ email, password }) {
      const { error } = await client.now().signInWithPassword({ email, password })
      return published(error ? refused('auth.password_sign_in_failed', error) : { status: 'ok' })
    },
    async signInWithGoogle() {
      const answer = await browser.signIn()
      if (answer.status === 'ok') await publish()
      return answer
    },
    cancelGoogleSignIn: browser.cancel,
    verifyMfa: async (code) => published(await verify(code)),
    signOut(leaveBehind = false) {
      const ending = signOut(leaveBehind).finally(() => {
        if (signOutUnderWay === ending) signOutUnderWay = null
      })
      signOutUnderWay = ending
      return ending
    },
    async getAccessToken() {
      const { session, error } = await client.getSession({ waitWhileSlow: true })
      if (!session && isAuthRetryableFetchError(error)) throw error
      if (error) log.error('auth.session_read_failed', codesOf(error))
      return session?.access_token ?? null
    },
    async refreshAccessToken() {
      const { session, error } = await client.refreshSession()
      if (!error) return session?.access_token ?? null
      if (isAuthRetryableFetchError(error)) throw error
      log.warn('auth.refresh_failed', codesOf(error))
      const held = (await client.getSession()).session
      if (isAuthSessionMissingError(error) && !held) return null
      endingLost ??= endLostSignIn().finally(() => {
        endingLost = null
      })
      await endingLost
      return null
    },
  }
}

/** The backend has looked at what was sent, and refused it. */
function isAnswered(error: AuthError) {
  return !isAuthRetryableFetchError(error) && error.status !== 429 && (error.status ?? 500) < 500
}

function codesOf({ code, status }: AuthError) {
  return { code, status }
}

function userOf({ id, email = '', user_metadata }: User): AuthUser {
  const name: unknown = user_metadata.full_name ?? user_metadata.name
  return { id, email, name: typeof name === 'string' && name.trim() ? name.trim() : null }
}
