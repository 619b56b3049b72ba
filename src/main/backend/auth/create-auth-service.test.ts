/*
 * Runs the auth service against a local HTTP server that plays the sign-in backend, with a real
 * session file in a temporary folder. `startRun` builds one run of the app; calling it again in
 * the same test acts as a restart, because the file and the backend stay. Tests add faults to make
 * the backend slow, refusing or silent, and then compare answers, published states, the file and
 * the log. The last two tests use a hand-made client instead, to control what each read returns
 * and when.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { AuthRetryableFetchError } from '@supabase/auth-js'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type AccessTokens, createAccessTokens } from '../../../../stand_in/platform/access-tokens'
import { answerRequests } from '../../../../stand_in/platform/answer-requests'
import { createCompany } from '../../../../stand_in/platform/company/create-company'
import { LOCAL_PASSWORD, PEOPLE } from '../../../../stand_in/platform/company/people'
import { createFaults, type Fault } from '../../../../stand_in/platform/faults'
import { oneTimeCode } from '../../../../stand_in/platform/sign_in/one-time-code'
import { signInRoutes } from '../../../../stand_in/platform/sign_in/sign-in-routes'
import type { AuthState } from '../../../bridge/account/auth-state'
import { createWorkUnderWay } from '../api/create-work-under-way'
import { fakeQuit } from '../fake-quit'
import type { Log } from '../logger'
import { AUTH_COPY, BROWSER_FAILURE_COPY } from './auth-copy'
import { createAuthService } from './create-auth-service'
import { createSessionStore } from './create-session-store'
import { createSignInClient, type SignInClient } from './create-sign-in-client'

const HOUR_MS = 3_600_000 // As long as a token lasts.
const MAREN = { email: PEOPLE.maren.email, password: LOCAL_PASSWORD }
const NOOR = { email: PEOPLE.noor.email, password: LOCAL_PASSWORD }
const SIGNED_IN = { status: 'signed-in', user: { id: PEOPLE.maren.id, email: MAREN.email, name: 'Maren Solberg' } }

let folder: string
let filePath: string
let backendUrl: string
let logged: string[]
let log: Log
let closeBackend: () => void
let tokens: AccessTokens
let clients: SignInClient[]
/**
 * Shared by all tests, so `afterEach` has to clear it, or a fault would leak into the next test.
 */
const faults = createFaults()

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vemra-auth-'))
  filePath = join(folder, 'session')
  // The log writes to this array and not to `logged`, so a late line from one test can't turn up
  // in the next one's log.
  const lines: string[] = []
  const write = (event: string, context = {}) => void lines.push(`${event} ${JSON.stringify(context)}`)
  log = { debug: write, info: write, warn: write, error: write }
  logged = lines
  vi.spyOn(console, 'info').mockImplementation(() => {}) // The platform prints one-time codes,
  vi.spyOn(console, 'error').mockImplementation(() => {}) // and the client its failures.
  // Passes the real `Date.now` itself. A test that fakes `Date` later replaces the global, not
  // this function, so the backend's clock stays right.
  tokens = createAccessTokens({ now: Date.now })
  clients = []
  const world = { company: createCompany(Date.now()), tokens, now: Date.now }
  const server = createServer(answerRequests({ routes: signInRoutes(world), faults }))
  // Port 0 lets the system choose a free one. The address is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  backendUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // Closing alone would wait for open connections, such as one whose answer a fault still holds
  // back.
  closeBackend = () => server.close().closeAllConnections()
})

afterEach(async () => {
  faults.clear()
  closeBackend()
  await Promise.all(clients.map((client) => client.finishRefreshes())) // They write to the folder.
  rmSync(folder, { recursive: true })
  // Checked after every test, so each path that a test takes also proves that its log lines are
  // clean of these. "eyJ" is how a JSON Web Token begins, and six digits in a row could be a
  // one-time code.
  expect(logged.join('\n')).not.toMatch(/@|eyJ|quiet-room|[?&=]code|\b\d{6}\b/) // No secrets and no e-mail addresses.
})

type Run = {
  readonly openExternal?: (url: string) => Promise<void>
  readonly trustedUrl?: string
  readonly readLimitMs?: number
  readonly requestLimitMs?: number
  readonly keychainOpens?: Promise<unknown>
}

/** A run of the app. The file of an earlier one is still there. */
function startRun({
  openExternal = async () => {},
  trustedUrl = backendUrl,
  readLimitMs = 4000,
  requestLimitMs,
  keychainOpens,
}: Run = {}) {
  // Without `keychainOpens` the cipher is ready at once; with it, only when that promise resolves.
  // It leaves the text as it is, which lets tests read and edit the session file.
  const cipher = Promise.resolve(keychainOpens).then(() => ({
    encrypt: async (text: string) => Buffer.from(text),
    decrypt: async (bytes: Buffer) => String(bytes),
  }))
  // A session file that can't be read fails the test instead of passing for a signed-out start.
  const storage = createSessionStore({ filePath, cipher, onUnreadable: (error) => expect.unreachable(String(error)) })
  const client = createSignInClient({ url: backendUrl, anonKey: 'key', storage, fetch, readLimitMs, requestLimitMs })
  clients.push(client)
  const onBrowserSignInFinished = vi.fn()
  const quit = fakeQuit()
  const work = createWorkUnderWay()
  const { onShutdown } = quit.hooks
  const clearPageCache = vi.fn(async () => {})
  // The client keeps the real `backendUrl`, while the service may be given another one to trust.
  // Only the test of the browser's address lets them differ.
  const wired = { client, backendUrl: trustedUrl, openExternal, onBrowserSignInFinished, work, onShutdown, log }
  const auth = createAuthService({ ...wired, clearPageCache, callbackPort: 0, offlineRetryMs: 50 })
  // Collects the states in the order of their arrival, so `at(-1)` is the newest.
  const published: AuthState[] = []
  auth.onStateChanged((state) => void published.push(state))
  return { auth, client, published, onBrowserSignInFinished, work, quit, clearPageCache }
}

/** The state that the app usually finds in the morning. */
function letSavedTokenExpire() {
  const entries = JSON.parse(readFileSync(filePath, 'utf8'))
  // The session is JSON inside a JSON string, hence the double parsing and writing. An
  // `expires_at` of 1 is one second into 1970, long past for any clock. Call this before
  // `startRun`, so that the new run finds the changed file.
  const session = { ...JSON.parse(entries.session), expires_at: 1 }
  writeFileSync(filePath, JSON.stringify({ ...entries, session: JSON.stringify(session) }))
}

test('a password signs in, and the next run is signed in too, until the person signs out', async () => {
  const { auth, published } = startRun()
  expect(await auth.getState()).toEqual({ status: 'signed-out', cause: null })
  // The refused try comes first, to show that it doesn't stand in the way of the right password.
  expect(await auth.signInWithPassword({ ...MAREN, password: 'no' })).toMatchObject({ status: 'failed' })
  expect(await auth.signInWithPassword(MAREN)).toEqual({ status: 'ok' })
  expect(published.at(-1)).toEqual(SIGNED_IN)

  const next = startRun()
  expect(await next.auth.getState()).toEqual(SIGNED_IN)
  expect(await next.auth.signOut()).toEqual({ status: 'ok' })
  expect(next.published.at(-1)).toEqual({ status: 'signed-out', cause: 'asked' })
  // The cause is null again: "asked" belongs to the run in which the person signed out, and isn't
  // saved.
  expect(await startRun().auth.getState()).toEqual({ status: 'signed-out', cause: null })
})

test('a slow keychain prompt does not count as offline', async () => {
  await startRun().auth.signInWithPassword(MAREN)
  // The keychain takes 200 ms and a read may take 50. This passes only if the limit leaves out the
  // wait for the cipher.
  const next = startRun({ keychainOpens: sleep(200), readLimitMs: 50 })
  expect(await next.auth.getState()).toEqual(SIGNED_IN)
})

test('too many tries are reported as such, not as a lost connection', async () => {
  faults.add({ kind: 'refuse', status: 429, code: 'over_request_rate_limit' })
  const answer = await startRun().auth.signInWithPassword(MAREN)
  // The text comes from the table of refusals. If a 429 counted as a retryable network error,
  // `messageFor` would say that Vemra can't be reached.
  expect(answer).toEqual({ status: 'failed', message: expect.stringContaining('too many tries') })
})

test('a second factor must be given', async () => {
  const { auth, published } = startRun()
  await auth.signInWithPassword(NOOR)
  expect(published.at(-1)).toEqual({ status: 'mfa-required' })
  expect(await auth.verifyMfa('000000')).toEqual({ status: 'failed', message: AUTH_COPY.invalidCode })
  faults.add({ kind: 'drop', path: '/auth/v1/factors/phone', times: 1 }) // The other app's check still arrives.
  // One app refuses the code, but the other one's check got no answer, so the code can't be called
  // wrong. The fault is used up after this one time, and the right code goes through below.
  expect(await auth.verifyMfa('000000')).toEqual({ status: 'failed', message: AUTH_COPY.unreachable })
  expect(await auth.verifyMfa(oneTimeCode(PEOPLE.noor, Date.now()))).toEqual({ status: 'ok' })
  expect(published.at(-1)).toMatchObject({ status: 'signed-in', user: { name: 'Noor Haddad' } })
})

test.each([
  { decision: 'allow', answer: { status: 'ok' }, cameBack: 1 },
  { decision: 'refuse', answer: { status: 'failed', message: BROWSER_FAILURE_COPY.rejected }, cameBack: 0 },
])('Google answers $decision', async ({ decision, answer, cameBack }) => {
  // Plays the browser: `fetch` follows the redirects back to the app by itself. It isn't awaited,
  // since a real browser also opens without waiting for the person's decision.
  const openExternal = async (url: string) => void fetch(`${url}&decision=${decision}`)
  const { auth, onBrowserSignInFinished } = startRun({ openExternal })
  expect(await auth.signInWithGoogle()).toEqual(answer)
  expect(onBrowserSignInFinished).toHaveBeenCalledTimes(cameBack)
  expect((await auth.getState()).status).toBe(cameBack ? 'signed-in' : 'signed-out')
})

test('a new press takes the place of a sign-in that waits in the browser', async () => {
  const openExternal = vi.fn(async () => {})
  const { auth } = startRun({ openExternal })
  const first = auth.signInWithGoogle()
  // The first sign-in must have reached the browser before the second press, or the test wouldn't
  // cover one that waits there.
  await vi.waitFor(() => expect(openExternal).toHaveBeenCalledTimes(1))
  const second = auth.signInWithGoogle()
  expect(await first).toEqual({ status: 'cancelled' })
  await vi.waitFor(() => expect(openExternal).toHaveBeenCalledTimes(2))
  auth.cancelGoogleSignIn()
  expect(await second).toEqual({ status: 'cancelled' })
  // Being cancelled is no failure, so neither sign-in leaves a line in the log.
  expect(logged).toEqual([])
})

test('the browser is sent to the backend and nowhere else', async () => {
  const openExternal = vi.fn(async () => {})
  // The client builds the sign-in address from the local server's URL, which isn't the trusted one
  // here. The service has to notice that before it opens anything.
  const { auth } = startRun({ openExternal, trustedUrl: 'https://backend.example' })
  expect(await auth.signInWithGoogle()).toMatchObject({ status: 'failed' })
  expect(openExternal).not.toHaveBeenCalled()
})

test.each<Fault & { name: string }>([
  { name: "a Wi-Fi portal's page", kind: 'nonsense' },
  { name: 'too many requests', kind: 'refuse', status: 429, code: 'over_request_rate_limit' },
  { name: 'a dropped connection', kind: 'drop' },
  { name: 'no answer in time', kind: 'slow', ms: 60_000 },
])('an expired token meets $name: offline, then signed in as soon as the fault ends', async ({ name: _, ...fault }) => {
  await startRun().auth.signInWithPassword(MAREN)
  letSavedTokenExpire()
  faults.add(fault)

  // The slow fault holds its answer for 60 seconds, so the request gets a limit of 500 ms, to end
  // within the test. The other faults keep the client's own limit.
  const { auth, published } = startRun({ readLimitMs: 150, requestLimitMs: fault.kind === 'slow' ? 500 : undefined })
  expect(await auth.getState()).toEqual({ status: 'offline' })
  // Throwing keeps "can't tell" apart from null, which means that nobody is signed in. The API
  // client answers "unreachable" to the one and "signed-out" to the other.
  await expect(auth.getAccessToken()).rejects.toThrow()
  await expect(auth.refreshAccessToken()).rejects.toThrow()
  expect(await auth.signOut()).toEqual({ status: 'failed', message: AUTH_COPY.unreachable })
  faults.clear()
  // Nothing is called after the fault ends, so the service must find its way back by itself. The
  // longer timeout leaves room for several tries.
  await vi.waitFor(() => expect(published.at(-1)).toEqual(SIGNED_IN), { timeout: 3000 })
})

test('a slow refresh is waited for', async () => {
  await startRun().auth.signInWithPassword(MAREN)
  letSavedTokenExpire()
  faults.add({ kind: 'slow', ms: 200, path: '/auth/v1/token' })
  // The refresh takes ten times the read limit of 20 ms, and both calls must still return a token
  // rather than throw.
  const { auth } = startRun({ readLimitMs: 20 })
  expect(await auth.getAccessToken()).toEqual(expect.any(String))
  expect(await auth.refreshAccessToken()).toEqual(expect.any(String))
})

test('a quit waits until a refresh under way is saved, and begins no other', async () => {
  await startRun().auth.signInWithPassword(MAREN)
  letSavedTokenExpire()
  const { auth, client } = startRun()
  faults.add({ kind: 'slow', ms: 200, path: '/auth/v1/token', times: 1 })
  // Spied on only after the first sign-in, so its token doesn't count. The expected single call is
  // the refresh.
  const issued = vi.spyOn(tokens, 'issue')
  void auth.getAccessToken()
  // Long enough for the refresh to be on its way, and well short of the 200 ms after which it is
  // answered.
  await sleep(50)
  await client.finishRefreshes()
  expect(issued).toHaveBeenCalledTimes(1)
  // A token that was issued but not saved would leave the next run with an old session, so the
  // file must hold the new one when `finishRefreshes` resolves.
  expect(readFileSync(filePath, 'utf8')).toContain(issued.mock.results[0]?.value)

  await expect(auth.refreshAccessToken()).rejects.toThrow()
  // The count hasn't moved: the rejected refresh got no token from the backend.
  expect(issued).toHaveBeenCalledTimes(1)
  client.allowRefreshes() // An update failed, and the app stays open.
  expect(await auth.refreshAccessToken()).toEqual(expect.any(String))
})

test.each([
  { status: 408, code: 'request_timeout' },
  { status: 401, code: 'invalid_api_key' },
  { status: 403, code: 'blocked' },
  { status: 404, code: 'no_route' },
])("a gateway's $status to a refresh doesn't end the sign-in", async (refusal) => {
  await startRun().auth.signInWithPassword(MAREN)
  const { auth } = startRun({ readLimitMs: 50 })
  faults.add({ kind: 'refuse', ...refusal, path: '/auth/v1/token' })
  await expect(auth.refreshAccessToken()).rejects.toThrow()
  // A fresh run reads the file, which shows that the refusal didn't remove the session. Only codes
  // such as "refresh_token_not_found", used in the next test, may do that.
  expect(await startRun().auth.getState()).toEqual(SIGNED_IN)
})

test.each([
  ['is new', 3600],
  ['is about to expire', 60],
])('a refused session whose token %s ends the sign-in once, also with concurrent refreshes', async (_, lifeSeconds) => {
  // Set before the sign-in, because a token gets its lifetime when it is issued.
  tokens.lifeSeconds = lifeSeconds
  const { auth, published } = startRun()
  await auth.signInWithPassword(MAREN)
  // An earlier sign-out in the same run mustn't colour the later loss: the cause has to be "lost"
  // in the end, not "asked".
  await auth.signOut()
  await auth.signInWithPassword(MAREN)
  faults.add({ kind: 'refuse', status: 400, code: 'refresh_token_not_found', path: '/auth/v1/token' })

  const { getAccessToken, refreshAccessToken: refresh } = auth
  // Two refreshes start together and a third follows a request for the token. All learn of the
  // same refusal, yet the loss may be logged only once.
  expect(await Promise.all([refresh(), refresh(), getAccessToken().then(refresh)])).toEqual([null, null, null])
  expect(published.at(-1)).toEqual({ status: 'signed-out', cause: 'lost' })
  expect(logged.filter((line) => line.startsWith('auth.sign_in_lost'))).toHaveLength(1)
  expect(await auth.getAccessToken()).toBeNull()
  expect(existsSync(filePath)).toBe(false)
})

test('a sign-out fails while the session file cannot be removed', async () => {
  const { auth, published } = startRun()
  await auth.signInWithPassword(MAREN)
  rmSync(filePath)
  mkdirSync(filePath) // A folder can't be removed like a file.
  // The second try must fail like the first. If the first had dropped the session from memory, the
  // second could report success with the file still in place.
  for (const _ of [1, 2]) expect(await auth.signOut()).toEqual({ status: 'failed', message: AUTH_COPY.notForgotten })
  expect(published.at(-1)).toEqual(SIGNED_IN)

  rmdirSync(filePath)
  writeFileSync(filePath, 'the session of before')
  // Once the path holds an ordinary file again, the same run can finish the sign-out.
  expect(await auth.signOut()).toEqual({ status: 'ok' })
  expect(published.at(-1)).toEqual({ status: 'signed-out', cause: 'asked' })
  expect(existsSync(filePath)).toBe(false)
})

test.each([false, true])('a quit removes what such a sign-out left, but no new sign-in (%s)', async (signsInAgain) => {
  const { auth, quit } = startRun()
  await auth.signInWithPassword(MAREN)
  const saved = readFileSync(filePath)
  rmSync(filePath)
  mkdirSync(filePath)
  expect(await auth.signOut()).toMatchObject({ status: 'failed' })
  rmdirSync(filePath)
  // Puts the old session back where the failed sign-out couldn't remove it, so that the quit has
  // something to clear up.
  writeFileSync(filePath, saved)
  if (signsInAgain) await auth.signInWithPassword(MAREN)
  await quit.shutDown()
  // Without a new sign-in the quit removes the leftover file. With one, the file belongs to the
  // new session and must survive.
  expect(existsSync(filePath)).toBe(signsInAgain)
})

test('a sign-out sends first what was begun', async () => {
  const { auth, work } = startRun()
  await auth.signInWithPassword(MAREN)
  let sent = () => {}
  const sending = new Promise<void>((resolve) => {
    sent = resolve
  })
  void work.track(sending)
  const signingOut = auth.signOut()
  await sleep(50)
  // While a tracked change is still open, the token has to stay available, because that change may
  // need it to be sent.
  expect(await auth.getAccessToken()).not.toBeNull()
  sent()
  expect(await signingOut).toEqual({ status: 'ok' })
})

test.each<{ fault: Fault }>([{ fault: { kind: 'slow', ms: 20_000 } }, { fault: { kind: 'drop' } }])(
  'a quit finishes a sign-out that meets $fault',
  async ({ fault }) => {
    const { auth, quit, clearPageCache } = startRun()
    await auth.signInWithPassword(MAREN)
    faults.add({ ...fault, path: '/auth/v1/logout' })
    // Not awaited: the quit begins while the sign-out is still under way, and has to wait for its
    // local part.
    void auth.signOut()
    await quit.shutDown()
    expect(existsSync(filePath)).toBe(false)
    expect(clearPageCache).toHaveBeenCalled()
    // The backend never confirmed the sign-out, but the next run must find nobody signed in.
    expect(await startRun().auth.getState()).toEqual({ status: 'signed-out', cause: null })
  },
)

test('a quit finishes a sign-out in time, although a change hangs', async () => {
  const { auth, work, quit } = startRun()
  await auth.signInWithPassword(MAREN)
  void work.track(new Promise(() => {}))
  // Only the timers are faked, so files and connections work as usual. This comes before the
  // sign-out, whose time limits then run on the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  void auth.signOut()
  void quit.shutDown()
  // Less than the 8 000 ms of `ALL_SENT_LIMIT_MS`, so a quit has to give up on the hanging change
  // sooner than that.
  await vi.advanceTimersByTimeAsync(5_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(existsSync(filePath)).toBe(false))
})

/** The backend keeps the real time. */
function moveClock(byMs: number) {
  // Only `Date` is faked, and it stands still. A second call starts from the moved time, so shifts
  // add up.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + byMs })
  onTestFinished(() => void vi.useRealTimers())
}

test('a clock that runs ahead makes no difference', async () => {
  // Tokens last an hour, so by this clock each new one looks as if it had expired an hour ago.
  moveClock(2 * HOUR_MS)
  const { auth, published } = startRun()
  const issued = vi.spyOn(tokens, 'issue')
  await auth.signInWithPassword(MAREN)
  expect(published.at(-1)).toEqual(SIGNED_IN)
  expect(await auth.getAccessToken()).toEqual(issued.mock.results[0]?.value)
  // A single issued token shows that the wrong clock set off no refresh.
  expect(issued).toHaveBeenCalledTimes(1)
})

test('a sign-in that was ended elsewhere lasts as long as its token, and not a minute longer', async () => {
  const { auth, published, clearPageCache } = startRun()
  await auth.signInWithPassword(MAREN)
  faults.add({ kind: 'refuse', status: 400, code: 'refresh_token_not_found', path: '/auth/v1/token' })
  // Half a minute of the token's hour is left. The refresh is refused, but the token still works
  // and is handed out.
  moveClock(HOUR_MS - 30_000)
  expect(await auth.getAccessToken()).toEqual(expect.any(String))
  // Together with the first shift this is one hour and 10 seconds after the sign-in, so the token
  // has run out.
  moveClock(40_000)
  expect(await auth.getAccessToken()).toBeNull()
  // The state may be published after the null has been returned, hence the waiting.
  await vi.waitFor(() => expect(published.at(-1)).toEqual({ status: 'signed-out', cause: 'lost' }))
  await vi.waitFor(() => expect(clearPageCache).toHaveBeenCalled())
})

test('signs in when every token is about to expire', async () => {
  tokens.lifeSeconds = 1
  const { auth, published } = startRun()
  const refresh = vi.spyOn(tokens, 'issue')
  await auth.signInWithPassword(MAREN)
  await vi.waitFor(() => expect(published.at(-1)).toEqual(SIGNED_IN))
  // Gives a loop time to show itself. A few refreshes are fine with tokens that last one second; a
  // dozen within this time aren't.
  await sleep(100)
  expect(refresh.mock.calls.length).toBeLessThan(12) // No endless refresh loop.
})

test('a network failure is offline, not a request for the second factor', async () => {
  // The session itself can be read, and only the question about the second factor fails. Taking
  // its missing data for an answer would ask the person for a code.
  const levels = async () => ({ data: null, error: new AuthRetryableFetchError('fetch failed', 0) })
  const client = {
    getSession: async () => ({ session: { user: {} }, error: null }),
    now: () => ({ mfa: { getAuthenticatorAssuranceLevel: levels } }),
    onChange() {},
  } as unknown as SignInClient // Only what reading the state uses.
  const auth = createAuthService({
    client,
    backendUrl,
    log,
    openExternal: async () => {},
    onBrowserSignInFinished() {},
    work: createWorkUnderWay(),
    onShutdown() {},
    clearPageCache: async () => {},
  })
  expect(await auth.getState()).toEqual({ status: 'offline' })
})

test('listeners get the newest state last, despite a throwing listener and a slow read', async () => {
  // Holds the resolver of each read, so the test decides which one ends first.
  const reads: ((email: string) => void)[] = []
  // Equal levels mean that no second factor is due, so each read leads to "signed-in".
  const levels = { data: { currentLevel: 'aal1', nextLevel: 'aal1' }, error: null }
  // Replaced by the service's own listener when it subscribes, so that calling it acts as a change
  // in the client.
  let change = () => {}
  const client = {
    getSession: () =>
      new Promise((resolve) =>
        reads.push((id) => resolve({ session: { user: { id, email: '', user_metadata: {} } }, error: null })),
      ),
    now: () => ({ mfa: { getAuthenticatorAssuranceLevel: async () => levels } }),
    onChange: (listener: () => void) => {
      change = listener
    },
  } as unknown as SignInClient // Only what reading the state uses.
  const auth = createAuthService({
    ...{ client, backendUrl, log, openExternal: async () => {}, onBrowserSignInFinished() {} },
    ...{ work: createWorkUnderWay(), onShutdown() {}, clearPageCache: async () => {} },
  })
  const published: unknown[] = []
  // Registered first: if its error weren't caught, the listener after it would get nothing.
  auth.onStateChanged(() => {
    throw new Error('No window')
  })
  auth.onStateChanged((state) => void published.push(state))
  change()
  // Both reads are open now, and the later one is answered first.
  await vi.waitFor(() => expect(reads).toHaveLength(2))
  reads[1]?.('newer')
  await vi.waitFor(() => expect(published).toHaveLength(1))
  reads[0]?.('older')
  // Lets pending promise callbacks run, so that a wrongly published older state would be in the
  // list by now.
  await new Promise(setImmediate)
  expect(published).toMatchObject([{ user: { id: 'newer' } }])
  // One line for one publication: the older read was dropped before it reached any listener.
  expect(logged).toEqual(['auth.state_publish_failed {"error":"No window"}'])
})
