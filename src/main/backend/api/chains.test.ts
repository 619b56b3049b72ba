import { afterEach, beforeEach, expect, test } from 'vitest'
import { net } from '../../../../stand_in/desktop/api/net'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../../../../stand_in/platform/start-platform'
import { createWorkspaceChoice } from '../workspace/create-workspace-choice'
import type { ApiRequest } from './api-answer'
import { createCallsRequests, type Requests } from './create-calls-requests'
import { createNetFetch, type Fetch } from './create-net-fetch'
import { createVemraClient } from './create-vemra-client'
import { createWorkUnderWay } from './create-work-under-way'

/**
 * The tests expect this change to be refused. What counts is for whom and where it was sent, not
 * that it succeeds.
 */
const CHANGE: ApiRequest = { method: 'POST', path: '/api/desktop/calls/none/share', body: {} }

let platform: Platform
// Each test gets a platform of its own, so faults and issued tokens don't carry over.
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/** Maren at Tidewell, on the real client. `sent` names the person and the workspace of each attempt. */
function signedIn(onWait: (ms: number) => unknown = () => {}) {
  const { tidewell, quietSchools } = platform.company.workspaces
  // Turns the workspace id in an address into its name, so that the expected lists can be read.
  const names = new Map([tidewell, quietSchools].map(({ id, name }) => [id, name]))
  const tokens = {
    maren: platform.tokens.issue(PEOPLE.maren, 'aal2'),
    priya: platform.tokens.issue(PEOPLE.priya, 'aal2'),
  }
  // The current person lives in an object because the token function reads it at each request.
  // Changing it affects later requests and leaves those already sent alone.
  const state = { person: 'maren' as keyof typeof tokens }
  const sent: string[] = []
  const netFetch = createNetFetch(net)
  const fetch: Fetch = (address, init) => {
    const token = new Headers(init?.headers).get('authorization')
    // The header holds a scheme before the token, so only its end is compared.
    const person = token?.endsWith(tokens.maren) ? 'maren' : 'priya'
    // The workspace travels as a query parameter. An address without one, or with an unknown id,
    // is recorded as "none".
    const workspaceId = new URL(String(address)).searchParams.get('merchantId') ?? ''
    sent.push(`${person} ${names.get(workspaceId) ?? 'none'}`)
    return netFetch(address, init)
  }
  const log = { debug() {}, info() {}, warn() {}, error() {} }
  const token = async () => tokens[state.person]
  const vemra = createVemraClient({
    apiUrl: platform.apiUrl,
    signIn: { getAccessToken: token, refreshAccessToken: token },
    fetch,
    log,
    // A wait that is given a signal never ends here. Any other wait runs `onWait` in place of the
    // delay, which lets a test act between two attempts without losing real time.
    wait: async (ms, signal) => (signal ? new Promise(() => {}) : void (await onWait(ms))),
  })
  const workspace = createWorkspaceChoice({ filePath: null, log })
  workspace.offer([tidewell, quietSchools])
  workspace.choose(tidewell.id)
  const work = createWorkUnderWay()
  const requests = createCallsRequests({ vemra, workspace, work, log })
  requests.setActive(true)
  // The sign-out comes before the new person's token is put in place, so the requests see the end
  // of one session and the start of another.
  function priyaSignsIn() {
    requests.setActive(false)
    state.person = 'priya'
    requests.setActive(true)
  }
  return { requests, work, sent, priyaSignsIn, chooseQuietSchools: () => void workspace.choose(quietSchools.id) }
}

/**
 * Makes a chain that sends the change, runs `between`, and sends it again. The chain's result is
 * the kind of the second answer.
 */
const twice = (between: () => unknown) => async (bound: Requests) => {
  await bound.ask(CHANGE)
  await between()
  return (await bound.ask(CHANGE))?.answer.kind
}

test('a chain stays in its workspace, and a page can name the one in which its work began', async () => {
  const { requests, sent, chooseQuietSchools } = signedIn()
  // Quiet Schools is chosen between the two changes, yet the second must still go to Tidewell.
  expect(await requests.chain(twice(chooseQuietSchools))).toBe('refused')
  // The choice is now Quiet Schools, so this goes to Tidewell only because the chain names it.
  await requests.chain((bound) => bound.ask(CHANGE), platform.company.workspaces.tidewell.id)
  await requests.ask(CHANGE)
  // Two changes from the first chain and one from the second make three for Tidewell. The last
  // one, outside any chain, follows the current choice.
  expect(sent).toEqual([...Array(3).fill('maren Tidewell Acoustics'), 'maren Quiet Schools'])
})

test("nothing of a chain leaves with the next person's sign-in", async () => {
  const { requests, sent, priyaSignsIn } = signedIn()
  const signals: AbortSignal[] = []
  const between = (bound: Requests) => {
    // The signal is taken before the other person signs in, since the test must show that this
    // very signal is aborted.
    signals.push(bound.signal())
    return twice(priyaSignsIn)(bound)
  }
  expect(await requests.chain(between)).toBe('signed-out')
  // The second change is missing here: it was answered as signed out without being sent under
  // either name.
  expect(sent).toEqual(['maren Tidewell Acoustics'])
  expect(signals.map(({ aborted }) => aborted)).toEqual([true])
})

test('a change that waits for its next attempt is given up when another person signs in', async () => {
  // The fault applies once, so a second attempt would get past it and show up in `sent`.
  platform.faults.add({ kind: 'refuse', status: 503, code: 'auth_unavailable', times: 1 })
  // The callback may use `priyaSignsIn` although this same statement declares it, because it runs
  // only later, when the client waits for its next attempt.
  const { requests, sent, priyaSignsIn } = signedIn(() => priyaSignsIn())
  expect(await requests.ask(CHANGE)).toMatchObject({ answer: { kind: 'signed-out' } })
  expect(sent).toEqual(['maren Tidewell Acoustics'])
})

test('a quit waits for a chain to its end, and for a single change, but for no read', async () => {
  const { requests, work, sent } = signedIn()
  let goOn = () => {}
  const pause = new Promise<void>((resolve) => {
    goOn = resolve
  })
  // Reads now take a minute. If the quit waited for them, the test would not finish in time.
  platform.faults.add({ kind: 'slow', ms: 60_000, method: 'GET' })
  void requests.ask({ method: 'GET', path: '/api/desktop/calls' })
  // The chain stops between its two changes until `goOn` is called, so it is still open when the
  // quit begins.
  void requests.chain(twice(() => pause))
  const settled = work.settled()
  // The read and the chain's first change have left. Only then does the single change start, while
  // the quit is already waiting.
  await expect.poll(() => sent).toHaveLength(2)
  void requests.ask(CHANGE)
  goOn()
  await settled
  // The read, the chain's two changes and the single one make four. The chain's second change was
  // sent after the wait had begun, so the wait covered the chain to its end.
  expect(sent).toHaveLength(4)
})
