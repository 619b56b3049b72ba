import { setTimeout as sleep } from 'node:timers/promises'
import {
  type AuthChangeEvent,
  AuthClient,
  type AuthError,
  AuthRetryableFetchError,
  isAuthRefreshDiscardedError,
  type Session,
} from '@supabase/auth-js'
import { z } from 'zod'
import { createListeners } from '../../../bridge/create-listeners'
import { within } from '../../../bridge/time/start-timer'
import type { Fetch } from '../api/create-net-fetch'
import { createWorkUnderWay } from '../api/create-work-under-way'

export const STORAGE_KEY = 'session'
const READ_LIMIT_MS = 4000
const REQUEST_LIMIT_MS = 15_000
/** The library saves an answer at once, or drops it because another client was faster. */
const SAVE_LIMIT_MS = 1_000

/** The codes with which the backend refuses the session itself. */
const SESSION_REFUSALS: ReadonlySet<unknown> = new Set([
  'invalid_grant',
  'refresh_token_already_used',
  'refresh_token_not_found',
  'session_expired',
  'session_not_found',
  'user_banned',
  'user_not_found',
  'validation_failed', // The saved refresh token is malformed.
])

export type SignInClient = ReturnType<typeof createSignInClient>
type SessionRead = { readonly session: Session | null; readonly error: AuthError | null }
type Deps = {
  readonly url: string
  readonly anonKey: string
  readonly storage: {
    readonly getItem: (key: string) => Promise<string | null>
    readonly setItem: (key: string, value: string) => Promise<void>
    readonly removeItem: (key: string) => Promise<void>
  }
  readonly fetch: Fetch
  readonly readLimitMs?: number
  readonly requestLimitMs?: number
}

/**
 * Wraps the hosted backend's client library, which has three faults: it ends the sign-in on any error page from a
 * gateway or a captive portal, it retries for 25 s when the backend is down, and it caches any failure for a minute.
 * So other errors are turned into a 503, reads have a deadline, and a client that failed is replaced.
 */
export function createSignInClient({ url, anonKey, storage, fetch, ...limits }: Deps) {
  const { readLimitMs = READ_LIMIT_MS, requestLimitMs = REQUEST_LIMIT_MS } = limits
  let notifyChange = (_event: AuthChangeEvent) => {}
  /** Each uses up the saved session, so until its answer is saved, the next start couldn't sign in. */
  const refreshes = createWorkUnderWay()
  const refreshSaved = createListeners()
  let mayRefresh = true
  let current = start()

  function start() {
    let stopped = false
    const failures = createListeners()
    const client = new AuthClient({
      url: new URL('/auth/v1', url).href,
      headers: { apikey: anonKey },
      storageKey: STORAGE_KEY,
      storage,
      flowType: 'pkce',
      skipAutoInitialize: true, // Otherwise it would start refreshing again after it was stopped.
      async fetch(address, options) {
        // Once it is stopped, only its successor may use the refresh token.
        const reply = stopped ? null : await (isRefresh(address) ? refresh : askBackend)(address, options)
        if (reply) return reply
        failures.notify()
        return new Response('{}', { status: 503 })
      },
    })
    client.onAuthStateChange((event) => {
      if (event === 'TOKEN_REFRESHED') refreshSaved.notify()
      if (event !== 'INITIAL_SESSION') notifyChange(event)
    })
    void client.startAutoRefresh()
    return {
      client,
      onFailure: failures.add,
      stop() {
        stopped = true
        void client.stopAutoRefresh()
      },
    }
  }

  async function refresh(...request: Parameters<Fetch>): Promise<Response | null> {
    if (!mayRefresh) return null
    const reply = askBackend(...request)
    void refreshes.track(reply.then((answer) => (answer?.ok ? within(nextSave(), SAVE_LIMIT_MS) : null)))
    return reply
  }

  function nextSave() {
    return new Promise<void>((resolve) => {
      const stop = refreshSaved.add(() => {
        stop()
        resolve()
      })
    })
  }

  /** Null when the backend didn't answer, or something else answered in its place. */
  async function askBackend(...[address, options]: Parameters<Fetch>): Promise<Response | null> {
    try {
      const reply = await fetch(address, { ...options, signal: AbortSignal.timeout(requestLimitMs) })
      if (reply.status === 204) return reply
      if (!reply.headers.get('content-type')?.includes('json') || reply.status >= 500) return null
      // `expires_at` is by the backend's clock. Without it the library counts `expires_in` from now, by this computer's.
      const { expires_at: _, ...body } = z.record(z.string(), z.unknown()).parse(await reply.json())
      return !isRefresh(address) || isAboutSession(body) ? new Response(JSON.stringify(body), reply) : null
    } catch {
      return null // A network failure, the time limit, or a body that isn't JSON after all.
    }
  }

  /** Gives up after the read limit. With `waitWhileSlow`, only once a request has failed as well. */
  async function read(
    method: 'getSession' | 'refreshSession',
    waitWhileSlow: boolean,
    isSecond = false,
  ): Promise<SessionRead> {
    await storage.getItem(STORAGE_KEY) // The limit is for the backend. The keychain may wait long for the person.
    const used = current
    // Every request comes here, and for days nothing may fail: a read that is over must not go on listening.
    let stopListening = () => {}
    const failure = new Promise<void>((resolve) => {
      stopListening = used.onFailure(resolve)
    })
    const deadline = Promise.all([sleep(readLimitMs, null, { ref: false }), waitWhileSlow && failure])
    const answer = await Promise.race([
      used.client[method]().then(({ data, error }) => ({ session: data.session, error })),
      deadline.then(() => ({ session: null, error: new AuthRetryableFetchError('No answer in time', 0) })),
    ]).finally(stopListening)
    // After a refused `refreshSession` the caller signs out with this client, so it must go on.
    const mayRepeat = method === 'getSession' || answer.error instanceof AuthRetryableFetchError
    if (answer.error && mayRepeat && used === current) {
      used.stop()
      current = start()
    }
    // Another client, since replaced, has saved a newer session meanwhile: the person is still signed in.
    if (!isAuthRefreshDiscardedError(answer.error)) return answer
    if (!isSecond) return read('getSession', waitWhileSlow, true)
    return { session: null, error: new AuthRetryableFetchError('Overtaken twice', 0) }
  }

  return {
    /** Use it for one call only: a failed read replaces it. */
    now: () => current.client,
    /** Refreshes an expired session first. A window that waits for the state is better off with a quick "offline". */
    getSession: ({ waitWhileSlow = false } = {}) => read('getSession', waitWhileSlow),
    refreshSession: () => read('refreshSession', true),
    /** Deletes the saved session without asking the backend, and lets no request under way save another. */
    async forget() {
      current.stop()
      current = start()
      await storage.removeItem(STORAGE_KEY)
    },
    /** For a quit, once nothing needs the session any more: no refresh begins, and those under way are saved. */
    finishRefreshes() {
      mayRefresh = false
      return refreshes.settled()
    },
    allowRefreshes() {
      mayRefresh = true
    },
    /** Called when the session is created, refreshed or removed. */
    onChange(listener: (event: AuthChangeEvent) => void) {
      notifyChange = listener
    },
  }
}

const isRefresh = (address: Parameters<Fetch>[0]) => String(address).includes('grant_type=refresh_token')

/** Whether the answer to a refresh is a new session or a refusal of the old one. */
function isAboutSession({ access_token, code, error_code, error }: Record<string, unknown>): boolean {
  return typeof access_token === 'string' || [code, error_code, error].some((value) => SESSION_REFUSALS.has(value))
}
