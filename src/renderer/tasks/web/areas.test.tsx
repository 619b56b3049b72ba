import { act, render, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { webRefresh } from '../../shared/web/web-signals'
import { spaceScope } from '../screen/placed-scope'
import { TaskAutomate } from './task-automate'
import { TaskOverviewArea } from './task-overview-area'
import { TaskTableArea } from './task-table-area'
import { TaskWorkloadArea } from './task-workload-area'

const SCOPE = spaceScope('s')
const AREA = { userId: 'ada', scope: SCOPE, hiddenIds: new Set<string>() }
const WORKLOAD = {
  redesign: true,
  window: { weekStart: '2026-03-02', weekEnd: '2026-03-08', today: '2026-03-04' },
  workload: null,
}

const ADA = { kind: 'human', id: 'ada', label: 'Ada' }
const sent = (id: string) => ({ id, title: id, status: 'open', listId: 'l', assignee: ADA })
const DATED = ['Measure', 'Tune'].map((id) => ({ ...sent(id), dueDate: '2026-03-04T00:00:00.000Z' }))
const UNDATED = [sent('Paint')]
const NOTES = { say: vi.fn(), sayFailure: vi.fn(), offerChange: vi.fn() }

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
})

const screenWith = (area: ReactNode) => <KeptPagesProvider userId="ada">{area}</KeptPagesProvider>
async function open(area: ReactNode) {
  const { rerender } = render(screenWith(area))
  await act(async () => {})
  return (next: ReactNode) => act(async () => rerender(screenWith(next)))
}
const answer = (status: number, body: object) =>
  bridge.answer('tasks.webRequest', { kind: 'answer', status, body: JSON.stringify(body) })
const requests = () => bridge.requests('tasks.webRequest').map(([{ method, path }]) => `${method} ${path}`)

const overview = (id: string | null, layoutSaved: boolean) => ({
  overview: {
    redesign: true,
    cards: [{ id, cardType: 'lists', position: 1 }],
    layoutSaved,
    canCreateList: true,
  },
})

test.each([
  { kept: overview('c', true), fails: false },
  { kept: overview(null, true), fails: true },
])('the starting cards of an Overview are kept first (fails: $fails)', async ({ kept, fails }) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await open(<TaskOverviewArea userId="ada" scope={SCOPE} folderName={null} />)
  await answer(200, overview(null, false))
  await answer(200, kept)
  expect(requests()).toEqual(['GET /api/spaces/s/overview', 'POST /api/spaces/s/overview/layout'])
  expect(screen.queryByText('The Overview couldn’t be loaded') !== null).toBe(fails)
})

test('a workload keeps the last week until the next is there, and reads again after a change', async () => {
  const area = (weekStart: string | null) => <TaskWorkloadArea {...AREA} weekStart={weekStart} />
  const show = await open(area(null))
  await answer(200, WORKLOAD)
  screen.getByText('No Lists here yet')
  await show(area('2026-03-09'))
  screen.getByText('No Lists here yet')
  await answer(404, { error: 'not_available' })
  screen.getByText('The Workload isn’t available here yet')
  await show(area(null))
  await answer(200, WORKLOAD)
  act(webRefresh)
  expect(requests().map((request) => request.split('?')[1])).toEqual([
    'spaceId=s',
    'spaceId=s&weekStart=2026-03-09',
    'spaceId=s',
    'spaceId=s',
  ])
})

test('the Workload leaves a deleted task out, and stays on screen until an undo has brought it back', async () => {
  const area = (hiddenIds: Set<string>) => <TaskWorkloadArea {...AREA} weekStart={null} hiddenIds={hiddenIds} />
  const body = { ...WORKLOAD, workload: { tasks: DATED, undatedTasks: UNDATED, undatedCount: 1 } }
  const show = await open(area(new Set(['Tune', 'Paint'])))
  await answer(200, body)
  await screen.findAllByText('Measure')
  expect(screen.queryByText(/Tune|Paint/)).toBeNull()
  expect(screen.queryByRole('button', { name: 'No date, 1 task' })).toBeNull()
  await show(area(new Set()))
  await answer(503, {})
  screen.getAllByText('Measure')
  act(webRefresh)
  await answer(200, body)
  await screen.findAllByText('Tune')
})

test('the Table leaves a deleted task out until it is back', async () => {
  const area = (hiddenIds: Set<string>) => <TaskTableArea {...AREA} {...NOTES} hiddenIds={hiddenIds} />
  const show = await open(area(new Set(['Tune'])))
  await answer(200, { lists: [{ id: 'l', name: 'Hall', statuses: [] }], tasks: DATED, customFields: [] })
  await screen.findAllByText('Measure')
  expect(screen.queryByText('Tune')).toBeNull()
  await show(area(new Set()))
  screen.getByText('Tune')
})

test('who has no workspace chosen is asked for one', async () => {
  await open(<TaskWorkloadArea {...AREA} weekStart={null} />)
  await answer(422, { error: 'workspace_required' })
  screen.getByRole('region', { name: 'Choose a workspace to see this page' })
})

test('a page that stays open is read again on a new day', async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23, 59) })
  await open(<TaskWorkloadArea {...AREA} weekStart={null} />)
  await answer(200, WORKLOAD)
  await act(() => vi.advanceTimersByTimeAsync(2 * 60_000))
  expect(requests()).toHaveLength(2)
  vi.useRealTimers()
})

test('automations are offered by the place that has them, and a no is asked again with the next read', async () => {
  const button = (listId: string, placeData: object) => (
    <TaskAutomate userId="ada" scope={{ ...SCOPE, listId }} placeName="Hall" placeData={placeData} />
  )
  const show = await open(button('a', {}))
  await bridge.answer('tasks.canAutomate', true)
  await show(button('a', {}))
  screen.getByRole('button', { name: 'Automate' })

  const read = {}
  await show(button('b', read))
  expect(screen.queryByRole('button')).toBeNull()
  await bridge.answer('tasks.canAutomate', false)
  await show(button('b', read))
  expect(screen.queryByRole('button')).toBeNull()
  await show(button('b', {}))
  await bridge.answer('tasks.canAutomate', true)
  screen.getByRole('button', { name: 'Automate' })
  expect(bridge.requests('tasks.canAutomate')).toEqual([[{ listId: 'a' }], [{ listId: 'b' }], [{ listId: 'b' }]])
})
