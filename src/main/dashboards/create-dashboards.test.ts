/*
 * Runs the dashboards service against a platform started afresh for each test, so real requests
 * and refusals pass through it. `dashboardsFor` signs a person in and records the links that would
 * go to the browser. Faults added to the platform replace its normal answer, which is how the
 * tests reach refusals that the company's data would not give. A fault has to be added after the
 * calls that should still succeed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import type { FaultEffect } from '../../../stand_in/platform/faults'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createWorkUnderWay } from '../backend/api/create-work-under-way'
import { createDashboards } from './create-dashboards'

const WEB = 'https://vemra.example.com'

let platform: Platform
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/**
 * Without a second argument the web address is `WEB`; an explicit null stands for an app that has
 * no web address.
 */
function dashboardsFor(person: Person, vemraOrigin: string | null = WEB) {
  const client = apiClientFor(platform, person)
  const opened: string[] = []
  const dashboards = createDashboards({ ...client, vemraOrigin, openInBrowser: async (url) => opened.push(url) })
  dashboards.setActive(true)
  // Gives an empty string when the list is refused or holds no dashboard of that name.
  async function idOf(name: string) {
    const answer = await dashboards.list()
    return (answer.status === 'ok' && answer.dashboards.find((row) => row.name === name)?.id) || ''
  }
  return { ...client, dashboards, opened, idOf }
}

test('somebody with one workspace reads a shared dashboard, page by page, and may not change it', async () => {
  const { dashboards, idOf } = dashboardsFor(PEOPLE.priya)
  const dashboardId = await idOf('Weekly figures')
  const first = await dashboards.get({ dashboardId, pageId: null })
  if (first.status !== 'ok') throw new Error(first.status)
  // No workspace was chosen here, so the dashboard's own id takes its place, and the link has no
  // workspace in it.
  expect(first).toMatchObject({ workspaceId: dashboardId, webLink: `${WEB}/dashboards?dashboard=${dashboardId}` })
  const pageId = first.detail.pages[1]?.id ?? ''
  expect(await dashboards.get({ dashboardId, pageId })).toMatchObject({ detail: { pageId } })
  expect(await dashboards.rename({ dashboardId, name: 'Mine now' })).toEqual({ status: 'not-owner' })
  // Both ids try to leave the dashboards path. The first ends as an ordinary "not-found"; the
  // second is refused by throwing, which reaches the caller as a rejection.
  expect(await dashboards.get({ dashboardId: '../me', pageId: null })).toEqual({ status: 'not-found' })
  await expect(dashboards.get({ dashboardId: '..', pageId: null })).rejects.toThrow()
})

test('a refusal with words keeps the workspace; one without them gives it up', async () => {
  const { dashboards, workspace, idOf } = dashboardsFor(PEOPLE.maren)
  expect(await dashboards.list()).toMatchObject({ status: 'needs-workspace' })
  await workspace.choose(platform.company.workspaces.tidewell.id)
  const dashboardId = await idOf('Project health')
  // The platform's own 403 carries a message, so it concerns this dashboard only. The fault
  // further down has the same status without a message.
  expect(await dashboards.delete({ dashboardId })).toEqual({ status: 'not-owner' })
  expect(workspace.get()).not.toBeNull()
  platform.faults.add({ kind: 'refuse', status: 403, code: 'forbidden' })
  expect(await dashboards.delete({ dashboardId })).toEqual({ status: 'forbidden' })
  // Polled, as the workspace need not be given up by the time the answer is there.
  await expect.poll(workspace.get).toBeNull()
})

/**
 * With the two 404 cases in this table, the code decides: "not_found" means that the dashboard is
 * gone, any other 404 that the route is.
 */
const refusal = (status: number, code: string): FaultEffect => ({ kind: 'refuse', status, code })
test.each([
  { effect: refusal(400, 'name_too_long'), status: 'name-refused' },
  { effect: refusal(405, 'method'), status: 'not-available' },
  { effect: { kind: 'missing' }, status: 'not-available' },
  { effect: refusal(404, 'not_found'), status: 'not-found' },
  { effect: refusal(503, 'down'), status: 'unavailable' },
] satisfies { effect: FaultEffect; status: string }[])(
  'a rename refused with $effect is "$status"',
  async (refused) => {
    const { dashboards } = dashboardsFor(PEOPLE.priya)
    // Limited to PATCH, so that the fault meets the rename. It answers in place of the platform,
    // and "d1" need not exist.
    platform.faults.add({ ...refused.effect, method: 'PATCH' })
    expect(await dashboards.rename({ dashboardId: 'd1', name: 'Name' })).toMatchObject({ status: refused.status })
  },
)

test('a quit waits for a rename', async () => {
  const work = createWorkUnderWay()
  const client = apiClientFor(platform, PEOPLE.maren)
  client.workspace.offer([platform.company.workspaces.tidewell])
  client.workspace.choose(platform.company.workspaces.tidewell.id)
  const dashboards = createDashboards({
    ...client,
    // The options come last, so that the service's list of changing routes reaches the requests
    // that report to `work`.
    createRequests: (options) => createCallsRequests({ ...client, work, ...options }),
    vemraOrigin: WEB,
    openInBrowser: async () => {},
  })
  const names = async () => {
    const answer = await dashboards.list()
    return answer.status === 'ok' ? answer.dashboards.map(({ id, name }) => `${id} ${name}`) : []
  }
  // Each row is "id name", so the part before the first space is the id.
  const [dashboardId = ''] = (await names()).find((row) => row.endsWith(' Weekly figures'))?.split(' ') ?? []
  platform.faults.add({ kind: 'slow', ms: 50, method: 'PATCH' })
  // Not awaited: `settled` alone has to hold the test back. The 50 ms delay keeps the rename under
  // way when it is called.
  void dashboards.rename({ dashboardId, name: 'Our week' })
  await work.settled()
  expect(await names()).toContain(`${dashboardId} Our week`)
})

test('a server without dashboards still gives the way to the web', async () => {
  const { dashboards } = dashboardsFor(PEOPLE.priya)
  platform.faults.add({ kind: 'missing' })
  expect(await dashboards.list()).toEqual({ status: 'not-available', webLink: `${WEB}/dashboards` })
})

test('only pages of the web app are opened', async () => {
  const { dashboards, opened } = dashboardsFor(PEOPLE.priya)
  expect(await dashboards.openOnWeb({ dashboardId: null })).toEqual({ status: 'opened' })
  expect(await dashboards.openLink({ path: '/clients' })).toEqual({ status: 'opened' })
  // A browser reads a path with two leading slashes as another host, so it must not count as a
  // page of the web app.
  expect(await dashboards.openLink({ path: '//evil.example.com' })).toMatchObject({ status: 'failed' })
  expect(opened).toEqual([`${WEB}/dashboards`, `${WEB}/clients`])
  expect(await dashboardsFor(PEOPLE.priya, null).dashboards.openOnWeb({ dashboardId: null })).toMatchObject({
    status: 'failed',
  })
})
