/*
 * Tests the overview board from the outside, by rendering it with raw draws and reading the page,
 * and tests a few pure helpers directly. The board tests share one draw that mixes good, failed,
 * unknown and unreadable parts, and vary it by spreading. The tests of pending answers and of
 * refused approvals hold the promises themselves, so they decide when an answer arrives.
 */
import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { BoardFetchProvider } from '../contract/board-fetch'
import type { BoardAnswer, SettledAnswer } from './board-answer'
import { clientsRollupEmptyMessage } from './cards/clients-rollup-card'
import { donutSegment } from './cards/donut-segment'
import { RecentDecisionsCard } from './cards/recent-decisions-card'
import { resolveListSource } from './cards/source-lists-card'
import { DesktopFixedCardBoard } from './desktop-fixed-card-board'
import { formatRelative } from './format-relative'
import { BoardCardBoundary, BoardLoadingStatus } from './frame/board-answer-gate'
import type { Decision } from './unsent-answers'

/**
 * The envelope of a successful answer. A failed one is { ok: false } without a value.
 */
const ready = (value: unknown) => ({ ok: true, value })
/**
 * The decision queue has no answer here, 'hologram' is no known template, and the last entry is no
 * card at all. The second 'x' repeats an id, and the 7 among the anomalies can't be read as one.
 */
const DRAW = {
  cards: [
    { id: 'a', templateKey: 'anomaly_feed' },
    { id: 'q', templateKey: 'decision_queue' },
    { id: 'x', templateKey: 'hologram', config: 'none' },
    { id: 'x', templateKey: 'hologram' },
    'not a card',
  ],
  answers: {
    clientsRollup: { ok: false },
    recurringTasks: ready([]),
    anomalyFeed: ready([
      { id: '1', severity: 'high', findingType: 'connector_health', title: 'google_ads disconnected' },
      7,
    ]),
  },
  theme: 'brand',
}

test('each card stands alone: one fails, one is never sent, one is unknown, and a bad item is left out', () => {
  render(<DesktopFixedCardBoard draw={DRAW} workspaceId="w" fallback="On the web" />)
  const region = (name: string) => within(screen.getByRole('region', { name }))
  // The note's parent starts with the card's label, so the match proves which card has failed.
  expect(screen.getByText('Couldn’t load this card.').parentElement?.textContent).toMatch(/^Clients/)
  expect(screen.getByText('This part shows on the web for now.').parentElement?.textContent).toMatch(/^Decision queue/)
  expect(region('Recurring tasks, 0 items').getByRole('link', { name: 'Schedule an agent' })).toBeTruthy()
  // The count of 1 shows that the 7 was dropped before the card was drawn.
  expect(region('Anomaly feed, 1 items').getByText('Google Ads')).toBeTruthy()
  // Two cards share the id 'x', and one of them is drawn.
  expect(screen.getAllByText('Unknown card')).toHaveLength(1)
})

test('a step of the score may come without a link and a reason', () => {
  // `href` and `comingSoon` are left out of the row, which must not cost the row its place.
  const rows = [{ id: 'voice', label: 'Voice agents', count: 0 }]
  const view = { score: 72, fillPercent: 72, companyViewHref: '/company', rows }
  const draw = { ...DRAW, aiFirst: ready({ status: 'ready', view }) }
  render(<DesktopFixedCardBoard draw={draw} workspaceId="w" fallback="On the web" />)
  expect(screen.getByRole('button', { name: /^Voice agents/ })).toBeTruthy()
})

// The first two draws fail the schema, one as a whole and one by its `answers`. The third is
// readable, and its shared flag wins over the cards that it carries.
test.each([
  { draw: null, shows: 'On the web' },
  { draw: { ...DRAW, answers: null }, shows: 'On the web' },
  { draw: { ...DRAW, shared: true }, shows: 'Nothing to show yet' },
])('instead of a board: $shows', ({ draw, shows }) => {
  render(<DesktopFixedCardBoard draw={draw} workspaceId="w" fallback="On the web" />)
  expect(screen.getByText(shows)).toBeTruthy()
  // A drawn board has a Recurring tasks cell whatever its cards are, so its absence proves that no
  // board was drawn.
  expect(screen.queryByText('Recurring tasks')).toBeNull()
})

test('a pending card is announced, and gets another try with another answer after a fault in it', async () => {
  // The fault below is expected. The boundary logs it as a warning and React reports it as an
  // error, so both are silenced.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Gives `settle` a type and a value before the promise exists. The executor runs at once, so the
  // real resolver is in place before anything is rendered.
  let settle = (_answer: SettledAnswer<string>) => {}
  const settles = new Promise<SettledAnswer<string>>((resolve) => {
    settle = resolve
  })
  const show = (answer: BoardAnswer<string>) => (
    <>
      <BoardLoadingStatus answers={[answer]} />
      <BoardCardBoundary answer={answer} label="Notes">
        {(text) => {
          // Throws while rendering, since an error boundary doesn't catch faults from event
          // handlers or later callbacks.
          if (text === 'broken') throw new Error(text)
          return text
        }}
      </BoardCardBoundary>
    </>
  )
  const { rerender } = render(show({ status: 'pending', settles }))
  expect(screen.getByText('Loading dashboard cards…')).toBeTruthy()
  // The async act waits for the promise callbacks and the render that they cause, so the next
  // lines see the settled board.
  await act(async () => settle({ status: 'ready', value: 'broken' }))
  // The answer has settled, so the loading text goes even though its content broke.
  expect(screen.queryByText('Loading dashboard cards…')).toBeNull()
  expect(screen.getByText('Notes')).toBeTruthy()
  // A new answer object is what clears the boundary's failed state. Rendering again with the old
  // one would keep the error.
  rerender(show({ status: 'ready', value: 'mended' }))
  expect(screen.getByText('mended')).toBeTruthy()
})

/**
 * The title doubles as the id, so titles must differ within a test.
 */
const decision = (title: string): Decision => ({
  id: title,
  title,
  urgency: 'normal',
  agentName: 'Tender',
  createdAt: '',
})

test('refused approvals go back to the places that they had', async () => {
  // Holds one resolver per request, in the order of the clicks. Nothing is refused until the test
  // calls it, which leaves time to see the list without both rows.
  const answers: (() => void)[] = []
  const refuse = () =>
    new Promise<Response>((resolve) => answers.push(() => resolve(Response.json({ error: 'no' }, { status: 403 }))))
  render(
    <BoardFetchProvider value={refuse}>
      <RecentDecisionsCard initial={['A', 'B', 'C', 'D'].map(decision)} />
    </BoardFetchProvider>,
  )
  // The row's text begins with the title, and the titles are single letters, so the first
  // character is enough.
  const titles = () => screen.queryAllByRole('listitem').map(({ textContent }) => textContent?.[0])
  const approve = (title: string) =>
    userEvent.click(within(screen.getByText(title).closest('li') as HTMLElement).getByText('Approve')) // Each is in a row.
  await approve('A')
  await approve('C')
  expect(titles()).toEqual(['B', 'D'])
  await act(async () => answers[0]?.())
  await act(async () => answers[1]?.())
  await vi.waitFor(() => expect(titles()).toEqual(['A', 'C', 'B', 'D']))
})

const MINUTE = 60_000
test.each([
  [-10 * MINUTE, 'just now'],
  [29_000, 'just now'],
  [30_000, '1m ago'],
  [59.5 * MINUTE, '1h ago'],
  [89 * MINUTE, '1h ago'],
  [90 * MINUTE, '2h ago'],
  [23.5 * 60 * MINUTE, '1d ago'],
  [400 * 24 * 60 * MINUTE, '400d ago'],
])('after %d ms it reads "%s"', (ms, text) => {
  // A fixed time is passed as `now`, so the result doesn't depend on the clock.
  const now = Date.parse('2026-03-07T12:00:00Z')
  expect(formatRelative(new Date(now - ms).toISOString(), now)).toBe(text)
  expect(formatRelative('yesterday', now)).toBe('')
})

test('a single status draws almost the whole ring, and half a ring is no large arc', () => {
  // An SVG arc that ends where it starts draws nothing, so a full turn has to stop just short of
  // its start at 2 0. Its large-arc flag is 1, while half a turn keeps it at 0.
  expect(donutSegment(0, 0, 2, 1, 0, 2 * Math.PI)).toMatch(/^M 2 0 A 2 2 0 1 1 1\.99\S* -0\.00\S* L/)
  expect(donutSegment(0, 0, 2, 1, 0, Math.PI)).toContain('A 2 2 0 0 1')
})

test('a list under another folder is not found', () => {
  const list = { id: 'l', name: 'List', color: null, taskCount: 1 }
  // Folder 'f' holds the list and 'g' is empty. Asking for 'l' under 'g' must not fall back to the
  // one under 'f'.
  const folder = (id: string, lists = [list]) => ({ id, name: id, color: null, listCount: lists.length, lists })
  const tree = [{ id: 's', name: 'Space', folders: [folder('f'), folder('g', [])] }]
  expect(resolveListSource(tree, { spaceId: 's', folderId: 'f', listId: 'l' })?.list).toBe(list)
  expect(resolveListSource(tree, { spaceId: 's', folderId: 'g', listId: 'l' })).toBeNull()
})

const count = { countTotal: 0, countLabel: '', inactiveCount: 0 }
// The later cases add to the earlier ones to show which message wins: a private note replaces the
// general text about sharing, and a count of listed clients wins over the note. Undefined stands
// for a rollup without its optional `count`.
test.each([
  { given: undefined, says: /^No clients yet/ },
  { given: { ...count, inactiveCount: 3 }, says: /^No active clients/ },
  { given: { ...count, countTotal: 5 }, says: /^No clients are shared/ },
  { given: { ...count, countTotal: 5, hiddenPrivateNote: '5 are private' }, says: /^5 are private/ },
  { given: { ...count, countTotal: 5, hiddenPrivateNote: 'n', listedActiveCount: 2 }, says: /listed on the Clients/ },
])('without clients in it the card says $says', ({ given, says }) => {
  expect(clientsRollupEmptyMessage(given)).toMatch(says)
})
