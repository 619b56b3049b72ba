/*
 * Runs the dashboard routes on a started platform and checks what different people get from them.
 * Each test calls `started` for a platform of its own, so tasks, inboxes and sharing changed in
 * one test don't reach another. The overview is read through the app's own parser, which also
 * proves that the app accepts the draw. Most tests read, change one thing and read again,
 * comparing the difference instead of a fixed figure.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { DashboardDetail, DashboardSummary } from '../../../src/bridge/dashboards/dashboards'
import { cardsDataOf, readFixedCardsDraw } from '../../../src/web_parts/board/overview/fixed-cards-draw'
import { runCommand } from '../commands'
import { PEOPLE, type Person } from '../company/people'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'
import { placeNamed, taskTitled } from '../tasks/tasks-for'

const PATH = '/api/desktop/dashboards'

async function started() {
  const platform = await startPlatform({ plain: true })
  // Registered right after the start, so the platform stops even when an assertion fails.
  onTestFinished(() => platform.stop())
  const list = async (person: Person): Promise<readonly DashboardSummary[]> =>
    (await requestAs(platform, person, 'GET', PATH)).dashboards
  async function overviewOf(person: Person) {
    const { id } = (await list(person)).find(({ name }) => name === 'Company overview') ?? { id: '' }
    const { fixedCards }: DashboardDetail = await requestAs(platform, person, 'GET', `${PATH}/${id}`)
    const draw = readFixedCardsDraw(fixedCards)
    if (!draw) throw new Error('The app would not read this draw')
    return draw
  }
  return { platform, list, overviewOf }
}

test('a finished task leaves the ring, and a closed folder shows only to those inside', async () => {
  const { platform, overviewOf } = await started()
  // Folders of all sources are flattened into one list of names, as only the presence of a folder
  // matters here.
  const foldersOf = async (person: Person) =>
    (await overviewOf(person)).sourceTree.flatMap(({ folders }) => folders.map(({ name }) => name))
  expect(await foldersOf(PEOPLE.daniel)).toContain('Finance')
  expect(await foldersOf(PEOPLE.tomasz)).not.toContain('Finance')

  // Reads the overview anew on each call, so the second count can't come from the first draw.
  async function openWork() {
    const workload = cardsDataOf((await overviewOf(PEOPLE.maren)).answers).workloadBySpaceId
    if (workload.status !== 'ready') throw new Error(workload.status)
    return workload.value.get(placeNamed(platform, 'Projects').id)?.total ?? 0
  }
  const before = await openWork()
  // The task is changed directly in the platform's state, without a request.
  taskTitled(platform, 'Order fabric samples for the seats').status = 'done'
  expect(await openWork()).toBe(before - 1)
})

test("the overview counts what waits in the reader's own inbox", async () => {
  const { platform, overviewOf } = await started()
  // `Object(undefined)` is an empty object, so a missing glance gives `undefined` and a failed
  // comparison rather than a type error.
  const waiting = async () => Object(Object((await overviewOf(PEOPLE.maren)).glance).value).approvalsWaitingCount
  await requestAs(platform, PEOPLE.priya, 'GET', '/api/desktop/inbox/items') // Hers wait for her alone.
  const { items } = await requestAs(platform, PEOPLE.maren, 'GET', '/api/desktop/inbox/items')
  const decisions = items.filter(({ kind }: { kind: string }) => kind === 'decision')
  // Both sides come from Maren's requests, so the test holds for any number of decisions above
  // zero; rejecting one must lower the count by exactly one.
  expect(await waiting()).toBe(decisions.length)
  await requestAs(platform, PEOPLE.maren, 'POST', `/api/desktop/inbox/items/${decisions[0].id}/reject`)
  expect(await waiting()).toBe(decisions.length - 1)
})

test("boards that only show what a dashboard can do are listed after the company's own", async () => {
  const { list } = await started()
  const names = (await list(PEOPLE.maren)).map(({ name }) => name)
  // A missing "Every chart" has index -1 and fails too.
  expect(names.indexOf('Every chart')).toBeGreaterThan(names.indexOf('Web shop'))
})

test('a colleague shares, renames and withdraws a dashboard', async () => {
  const { platform, list } = await started()
  // Idris doesn't own the board, so what he sees depends on its sharing alone.
  const names = async () => (await list(PEOPLE.idris)).map(({ name }) => name)
  // No sharing comes before this, so the next check also shows that Idris can see the board from
  // the start.
  runCommand('dashboard rename', platform)
  expect(await names()).toContain('Projects at a glance')
  runCommand('dashboard withdraw', platform)
  expect(await names()).not.toContain('Projects at a glance')
  // The new name has to return: withdrawing changes who sees the board, not what it is called.
  runCommand('dashboard share', platform)
  expect(await names()).toContain('Projects at a glance')
})
