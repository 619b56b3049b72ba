/*
 * Runs `useTaskWork` with `useShownLists` over a fake bridge and fake timers, behind a screen of
 * two buttons. Window focus stands for a change to the list. The tests count the requests that
 * follow it, for the view and for the pages held behind it, and check where a save that fails late
 * is told.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useNotePlace } from '../../shared/navigation/late-notes'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { HALL, listDataFixture, taskFixture } from '../common/task-fixtures'
import { LIST_CHANGES_EVERY_MS } from '../lists/use-list-changes'
import { useShownLists, WAIT_PER_PAGE_MS } from '../lists/use-shown-lists'
import { listScope } from '../screen/placed-scope'
import { useTaskView } from './use-task-view'
import { useTaskWork } from './use-task-work'

afterEach(() => void vi.useRealTimers())

const SCOPE = listScope('Projects', HALL.id)
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
/**
 * Each page's cursor is the index of the next, so `More` never runs out: the first page holds `t0`
 * and cursor `1`, and asking with `1` brings `t1` and cursor `2`.
 */
const pageAt = (index: number) => ({
  tasks: [taskFixture(`t${index}`, { title: 'Measure' })],
  nextCursor: String(index + 1),
})
const press = (name: string) => act(async () => screen.getByRole('button', { name }).click())

function Screen() {
  const work = useTaskWork(useInboxScope('ada'), useTaskView('ada', SCOPE, 'list', [], false), () => {})
  useShownLists(work)
  return (
    <>
      <input type="button" value="More" onClick={work.more.section(HALL.id).load} />
      <input type="button" value="Save" onClick={() => work.edits.save('t0', { priority: 'high' })} />
    </>
  )
}

/**
 * Stays mounted when `leave` renders null in place of the screen, so the place for notes outlives
 * the component that sent the save.
 */
function Frame({ children }: { children: ReactNode }) {
  useNotePlace('ada')
  return children
}

async function openList() {
  vi.useFakeTimers()
  const bridge = fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: { id: 'w', name: 'Tidewell' }, options: [] }) },
    tasks: {
      view: async () => ({ status: 'ok', data: listDataFixture(pageAt(0)) }),
      listChanges: async () => ({ status: 'ok', marks: {} }),
      listMore: async ({ cursor }) => ({ status: 'ok', ...pageAt(Number(cursor)) }),
    },
  })
  const { rerender } = render(<Screen />, {
    wrapper: ({ children }) => (
      <KeptPagesProvider userId="ada">
        <Frame>{children}</Frame>
      </KeptPagesProvider>
    ),
  })
  // Lets the workspace state and the first view read arrive. Until then there is no page to
  // continue and no task to save.
  await act(async () => {})
  return { bridge, leave: () => rerender(null) }
}

test.each([
  { held: 2, atOnce: 6, later: 6 },
  { held: 20, atOnce: 0, later: 20 },
])('three changes with $held pages held read $atOnce again at once, $later in all', async ({ held, ...expected }) => {
  const { bridge } = await openList()
  for (let page = 0; page < held; page += 1) await press('More')
  // Leaves out the requests that pressing `More` made itself.
  const pagesReread = () => bridge.requests('tasks.listMore').length - held

  for (let change = 0; change < 3; change += 1) await act(async () => fireEvent.focus(window))
  // The opening read and one for each change: the view is read at once however many pages are
  // held.
  expect(bridge.requests('tasks.view')).toHaveLength(4)
  const atOnce = pagesReread()
  // Time for three full rounds, 60 waits with 20 pages held. That only 20 pages were read shows
  // that the three changes shared one round.
  await act(() => vi.advanceTimersByTimeAsync(3 * held * WAIT_PER_PAGE_MS))
  expect({ atOnce, later: pagesReread() }).toEqual(expected)
})

test.each([
  { reread: 'could not reach the platform', answer: Promise.resolve(UNAVAILABLE), reads: 2 },
  { reread: 'is still out', answer: new Promise<never>(() => {}), reads: 1 },
  { reread: 'was told to wait', answer: Promise.resolve({ ...UNAVAILABLE, retryAfterMs: 60_000 }), reads: 1 },
  { reread: 'found nothing', answer: Promise.resolve({ status: 'not-found' } as const), reads: 1 },
])('a reread that $reread makes $reads in all with the polls after it', async ({ answer, reads }) => {
  await openList()
  // Set after the opening read, which so isn't counted. Only the first reread gets `answer`; a
  // later one gets the bridge's good answer, which is why the first case stops at two.
  const view = vi.spyOn(vemra.tasks, 'view').mockReturnValueOnce(answer)
  await act(async () => fireEvent.focus(window))
  for (let poll = 0; poll < 3; poll += 1) await act(() => vi.advanceTimersByTimeAsync(LIST_CHANGES_EVERY_MS))
  expect(view).toHaveBeenCalledTimes(reads)
})

test.each([
  { when: 'after the area was left', leaves: true, switches: false, notes: [/^“Measure”: Your change wasn’t saved/] },
  { when: 'while its row can show it', leaves: false, switches: false, notes: [] },
  { when: 'after a change of workspace', leaves: true, switches: true, notes: [/^Tidewell: “Measure”: Your change/] },
])('a save that fails $when is told as $notes', async ({ leaves, switches, notes }) => {
  const { bridge, leave } = await openList()
  await press('Save')
  if (leaves) leave()
  const chosen = { id: 'other', name: 'Other' }
  if (switches) await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen, options: [] })
  // The save is answered only now, so leaving and switching both happen while it is out. The note
  // names Tidewell, where the change was made, not the workspace chosen since.
  await bridge.answer('tasks.update', UNAVAILABLE)
  // The screen renders no task titles, so a match can only be a note.
  const told = screen.queryAllByText(/“Measure”/).map(({ textContent }) => textContent)
  expect(told).toEqual(notes.map((note) => expect.stringMatching(note)))
})
