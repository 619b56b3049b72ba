import { setTimeout as sleep } from 'node:timers/promises'
import {
  type AuthChangeEvent,
  AuthClient,
  type AuthError,
  AuthRetryableFetchError,
  type Session,
} from '@supabase/auth-js'

const STORAGE_KEY = 'session'
const READ_LIMIT_MS = 4000
const REQUEST_LIMIT_MS = 15_000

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
  readonly request: typeof fetch
  readonly readLimitMs?: number
}

/**
 * The hosted backend's published client, cured of three habits: it takes a busy backend or a Wi-Fi portal's page for the
 * end of the sign-in, it answers after 25 s when the backend is away, and it repeats that failure for a minute.
 */
export function createSignInClient({ url, anonKey, storage, request, readLimitMs = READ_LIMIT_MS }: Deps) {
  let tellChange = (_event: AuthChangeEvent) => {}
  let current = start()

  function start() {
    let stopped = false
    const client = new AuthClient({
      url: new URL('/auth/v1', url).href,
      headers: { apikey: anonKey },
      storageKey: STORAGE_KEY,
      storage,
      flowType: 'pkce',
      skipAutoInitialize: true, // It would begin to refresh by itself after it was stopped.
      // Once it is stopped, only its successor may use the refresh token.
      fetch: (address, options) => (stopped ? unreachable() : askBackend(request, address, options)),
    })
    client.onAuthStateChange((event) => event !== 'INITIAL_SESSION' && tellChange(event))
    void client.startAutoRefresh()
    return {
      client,
      stop() {
        stopped = true
        void client.stopAutoRefresh()
      },
    }
  }

  async function readInTime(read: (client: typeof current.client) => Promise<SessionRead>): Promise<SessionRead> {
    await storage.getItem(STORAGE_KEY) // The limit is for the backend. A keychain waits for the person, who may take long.
    const asked = current
    const late = { session: null, error: new AuthRetryableFetchError('No answer in time', 0) }
    const answer = await Promise.race([read(asked.client), sleep(readLimitMs, late, { ref: false })])
    if (answer.error instanceof AuthRetryableFetchError && asked === current) {
      asked.stop()
      current = start()
    }
    return answer
  }

  return {
    /** For one call: after a failed read there is another. */
    now: () => current.client,
    /** Refreshes an expired session first. */
    getSession: () =>
      readInTime(async (client) => {
        const { data, error } = await client.getSession()
        return { session: data.session, error }
      }),
    refreshSession: () =>
      readInTime(async (client) => {
        const { data, error } = await client.refreshSession()
        return { session: data.session, error }
      }),
    /** The session came, was refreshed or went. */
    onChange(listener: (event: AuthChangeEvent) => void) {
      tellChange = listener
    },
  }
}

/** Only the backend's own refusal may end a sign-in. All other trouble looks as if the backend was away. */
async function askBackend(request: typeof fetch, ...[address, options]: Parameters<typeof fetch>): Promise<Response> {
  try {
    const reply = await request(address, { ...options, signal: AbortSignal.timeout(REQUEST_LIMIT_MS) })
    const isItsOwn = reply.status === 204 || reply.headers.get('content-type')?.includes('json')
    return isItsOwn && reply.status !== 429 ? reply : unreachable()
  } catch {
    return unreachable() // What is thrown here can only be a dead line or the time limit.
  }
}

async function unreachable() {
  return new Response('{}', { status: 503 })
}
