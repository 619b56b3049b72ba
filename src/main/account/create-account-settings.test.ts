import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { BillingReply, ProfileReply, UsageReply } from './account-replies'
import { createAccountSettings, tabLines } from './create-account-settings'

let platform: Platform
// The fixed clock keeps the dates expected below the same on whatever day the tests run.
beforeAll(async () => {
  platform = await startPlatform({ plain: true, now: () => Date.parse('2026-03-10T12:00:00Z') })
})
// The tests share one platform, so a fault left in place would refuse requests of the next test.
afterEach(() => platform.faults.clear())
afterAll(() => platform.stop())

/**
 * Each call makes new settings. The client's other parts are returned too, so that a test can look
 * at the workspace choice behind the answers.
 */
function signIn(person: Person) {
  const backend = apiClientFor(platform, person)
  const account = createAccountSettings({
    requests: createCallsRequests({ ...backend, subject: 'Settings' }),
    photos: backend.photos,
  })
  account.setActive(true)
  return { ...backend, account }
}

/**
 * Matches by prefix, so a test proves that a photo was read without fixing its bytes.
 */
const PNG = expect.stringMatching(/^data:image\/png;base64,iVBOR/)

test('an admin reads every page of the settings', async () => {
  const { account } = signIn(PEOPLE.daniel)
  const { name, email } = PEOPLE.daniel
  expect(await account.profile()).toEqual({
    status: 'ok',
    profile: { name, email, role: 'admin', timeZone: 'Europe/London', photo: PNG },
  })
  const team = await account.team()
  expect(team).toMatchObject({ status: 'ok', members: { length: 12 } })
  // The team's photos go through the same reader as the profile's, so the admin must appear among
  // the members with a photo too.
  expect(team).toHaveProperty('members', expect.arrayContaining([expect.objectContaining({ name, photo: PNG })]))
  expect(await account.workspace()).toMatchObject({
    workspace: { name: 'Tidewell Acoustics', timeZone: 'Europe/Oslo' },
  })
  expect(await account.models()).toMatchObject({ models: { defaultModel: 'Balanced' } })
  expect(await account.billing()).toMatchObject({
    billing: { planName: 'Team', meter: { kind: 'metered', total: 4_000 }, renewsOn: '2026-04-01' },
  })
  const usage = await account.usage()
  expect(usage).toMatchObject({ usage: { scope: 'workspace', from: '2026-03-01', byPerson: { length: 8 } } })
})

test('faces include the team when it is readable, and always the person', async () => {
  const { account } = signIn(PEOPLE.priya)
  // The settings lower-case the ids that they use as keys, so this lookup relies on an id that is
  // already in lower case.
  const people = expect.objectContaining({ [PEOPLE.aiko.id]: PNG })
  expect(await account.faces()).toEqual({ status: 'ok', faces: { own: PNG, people } })

  // Only the team is refused now. The person's own photo must survive, with an empty record in
  // place of the colleagues.
  platform.faults.add({ kind: 'refuse', status: 403, code: 'forbidden', path: '/api/desktop/team' })
  expect(await account.faces()).toEqual({ status: 'ok', faces: { own: PNG, people: {} } })

  // The fault on the team still holds, so both reads fail. The answer is then the team's
  // "forbidden", not what the 503 would give.
  platform.faults.add({ kind: 'refuse', status: 503, code: 'busy', path: '/api/desktop/me' })
  expect(await account.faces()).toEqual({ status: 'forbidden' })
})

// The status alone doesn't decide: of the two 403s, "admin_only" closes just this page, while
// "forbidden" means that the workspace is lost and its choice is dropped. Both 404s give the same
// answer and leave the choice alone.
test.each([
  { code: 'admin_only', status: 403, answer: { status: 'owners-and-admins-only' }, keepsChoice: true },
  { code: 'forbidden', status: 403, answer: { status: 'forbidden' }, keepsChoice: false },
  { code: 'no_such_route', status: 404, answer: { status: 'not-available' }, keepsChoice: true },
  { code: 'not_found', status: 404, answer: { status: 'not-available' }, keepsChoice: true },
])('billing refused with $status $code', async ({ code, status, answer, keepsChoice }) => {
  const { account, workspace } = signIn(PEOPLE.maren)
  // A workspace must be chosen before the refusal, or there would be no choice to keep or lose.
  workspace.offer([platform.company.workspaces.tidewell])
  workspace.choose(platform.company.workspaces.tidewell.id)
  platform.faults.add({ kind: 'refuse', status, code })
  expect(await account.billing()).toEqual(answer)
  // Polling leaves room for the choice to be dropped a little after the answer arrives.
  await expect.poll(() => workspace.get() !== null).toBe(keepsChoice)
})

test('a photo is read once for each sign-in', async () => {
  const { account } = signIn(PEOPLE.priya)
  await account.profile()
  // From here on storage refuses every photo, so one that still appears can only come from the
  // cache.
  platform.faults.add({ kind: 'refuse', status: 404, code: 'not_found', path: '/storage/' })
  account.setActive(true) // No change: the session was only refreshed.
  expect(await account.profile()).toMatchObject({ profile: { photo: PNG } })
  // Signing out and in again is a real change, which empties the cache. The next read meets the
  // 404, and the profile still arrives, with a null photo.
  account.setActive(false)
  account.setActive(true)
  expect(await account.profile()).toMatchObject({ profile: { photo: null } })
})

/**
 * The row has no `detail`, and the usage below has no `ownCredits`: both may be left out.
 */
const ROWS = { rows: [{ label: 'Idris', credits: 9 }] }
const USAGE = { from: '2026-03-01', to: '2026-03-31', includesEstimated: false, workspaceCredits: 9, scope: 'own' }
// The usage case covers both forms of an empty extra: `byPerson` omits `rest` and `unassigned`,
// while `byAgent` sends them as null.
test.each([
  ['profile', ProfileReply, { email: 'idris@example.com', role: 'member', timezone: 'Europe/Oslo' }],
  ['billing', BillingReply, { plan: { name: 'Team' }, usage: { kind: 'unlimited' } }],
  ['usage', UsageReply, { ...USAGE, byPerson: ROWS, byAgent: { ...ROWS, rest: null, unassigned: null } }],
])('the %s is read without what may be null', (_, schema, sent) => {
  expect(schema.safeParse(sent)).toMatchObject({ success: true })
})

// The order matters as well as the content: the rows, then the omitted ones, then the unassigned
// credits. The count of 1,234 is large enough to show the thousands separator.
test('omitted and unassigned credits get lines of their own', () => {
  const row = { label: 'Idris', detail: null, credits: 9 }
  const lines = tabLines({
    rows: [row],
    rest: { count: 1_234, credits: 5 },
    unassigned: { label: 'Nobody', credits: 1 },
  })
  expect(lines).toEqual([
    row,
    { label: '1,234 more', detail: null, credits: 5 },
    { label: 'Nobody', detail: null, credits: 1 },
  ])
})
