/*
 * Tests the cockpits from the small rules up to whole boards. The first tests call formatting,
 * sorting, parsing and focus functions directly, and the later ones render a board with a fetch
 * function of their own and work it as a user would. They share the sample data, so a change to
 * its names or amounts shows up in many expectations here.
 */
import { cleanup, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { WebPartRoot } from '../../kit/web-part-root'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { type BoardFetch, BoardFetchProvider } from '../contract/board-fetch'
import { CapacityCockpitBoard } from './capacity/capacity-cockpit-board'
import { parseCapacityCockpitPayload } from './capacity/capacity-cockpit-view'
import { cockpitValueRows, sortByMargin, valueRowFocuses } from './capacity/value-rows'
import { teamClientTotals } from './people/people-months'
import { peopleReviewPayloadSchema } from './people/people-review-view'
import { peopleReviewFailureOf } from './people/use-people-review'
import { rolePerformanceFocusTarget } from './role-performance/focus-target'
import { formatTarget, roleSummaryLine } from './role-performance/role-performance-copy'
import { rolePerformancePayloadSchema } from './role-performance/role-performance-view'
import { sentenceFor } from './role-performance/use-cockpit-role-performance'
import { SAMPLE_CAPACITY, SAMPLE_COCKPIT_V10, SAMPLE_ROLE_PERFORMANCE, samplePeopleReview } from './sample-cockpits'
import { formatCompactUsd } from './shared/cockpit-figures'
import { CockpitReadFailed } from './shared/read-cockpit'
import { newYorkMonthKey } from './v10/cockpit-months'
import { CockpitV10Entry } from './v10/cockpit-v10-board'
import { parseCockpitV10Payload } from './v10/cockpit-v10-served'

/**
 * The sample is narrowed once for the whole file, and a sample that isn't ready stops the file at
 * once with a clear message.
 */
const view = SAMPLE_CAPACITY.status === 'ready' ? SAMPLE_CAPACITY.view : null
if (!view) throw new Error('The sample has figures')

// The unit is chosen after rounding: 999.4 stays $999, while 999.5 rounds to 1000 and reads $1.0K.
// Halves go up, also for 1150, where a bare toFixed(1) of 1.15 would give 1.1. An amount that
// rounds to zero loses its minus, and millions are still told in thousands.
test.each([
  [null, '-'],
  [999.4, '$999'],
  [999.5, '$1.0K'],
  [1_150, '$1.2K'],
  [1_250, '$1.3K'],
  [2_500_000, '$2500.0K'],
  [-0.4, '$0'],
  [-1_500, '−$1.5K'],
])('%s dollars read %s', (value, text) => {
  expect(formatCompactUsd(value)).toBe(text)
})

// New York is four hours behind UTC in summer and five in winter, so April begins at 04:00 UTC,
// but December and January at 05:00. One second earlier it is still the month before.
test.each([
  ['2026-04-01T03:59:59Z', '2026-03'],
  ['2026-04-01T04:00:00Z', '2026-04'],
  ['2026-12-01T04:59:59Z', '2026-11'],
  ['2027-01-01T05:00:00Z', '2027-01'],
])('at %s it is %s in New York', (instant, month) => {
  expect(newYorkMonthKey(Date.parse(instant))).toBe(month)
})

// Turning the whole descending list round would put the client without a margin first, so both
// orders are checked. Roles have no margins at all, and 'asc' still puts the higher labour on top.
test('clients without a margin stand last in both orders, and roles stand by their labour', () => {
  const names = (grouping: 'client' | 'role', order: 'asc' | 'desc') =>
    sortByMargin(cockpitValueRows(view, grouping), order).map(({ name }) => name)
  expect(names('client', 'desc')).toEqual(['Kiyose Library', 'Harbour Hall', 'Sundial Hotels', 'Museum of Tides'])
  expect(names('client', 'asc')).toEqual(['Sundial Hotels', 'Harbour Hall', 'Kiyose Library', 'Museum of Tides'])
  expect(names('role', 'asc')).toEqual(['Strategists', 'Designers'])
})

test('a damaged row keeps the places of the people after it', () => {
  // The null can't be read as a person, so the schema puts a blank row in its place. Everybody
  // from the sample now stands one place later, and the designers, at places 4 and 5, have the
  // numbers 5 and 6. Were the null dropped, those numbers would point at other people.
  const persons = [null, ...view.persons]
  const payload = parseCapacityCockpitPayload({ capacityCockpit: { status: 'ready', view: { ...view, persons } } })
  // The fallback is there for the types. It wouldn't hide a failed parse, since in the sample
  // itself the designers are 4 and 5.
  const parsed = payload?.status === 'ready' ? payload.view : view
  expect(valueRowFocuses(parsed).get('person:1')).toEqual({ kind: 'person', person: '2' })
  expect(valueRowFocuses(parsed).get('role:1')).toEqual({ kind: 'role', role: 'Designer', people: ['5', '6'] })
})

test('an opening finds its people, and says when nobody is listed', () => {
  const performance = SAMPLE_ROLE_PERFORMANCE.status === 'ready' ? SAMPLE_ROLE_PERFORMANCE.view : null
  if (!performance) throw new Error('The sample has figures')
  // Person 9 isn't in the sample, so there is nowhere to scroll and nobody is set. The role is
  // found in spite of its blank and small letter, so its section is still scrolled to when none of
  // its people are listed. With salaries hidden nobody stays false, even though there is nothing
  // to scroll to.
  const opened = (focus: Parameters<typeof rolePerformanceFocusTarget>[1], salaries = 'shown') =>
    rolePerformanceFocusTarget({ ...performance, salaries }, focus)
  expect(opened({ kind: 'person', person: '2' }).scrollTo).toEqual({ section: 0, person: '2' })
  expect(opened({ kind: 'person', person: '9' })).toMatchObject({ scrollTo: null, nobody: true })
  expect(opened({ kind: 'role', role: ' designer', people: ['9'] })).toMatchObject({
    ...{ scrollTo: { section: 1, person: null }, nobody: true },
  })
  expect(opened({ kind: 'person', person: '2' }, 'hidden')).toMatchObject({ scrollTo: null, nobody: false })
})

// Each error goes through both reads: role performance gives the sentence, and the people review
// says whether trying again is offered. A 404 and a 500 share a sentence but differ in the retry,
// so the two have to be checked apart.
test.each([
  { error: new CockpitReadFailed(403), sentence: /access/, canRetry: false },
  { error: new CockpitReadFailed(409), sentence: /another workspace/, canRetry: false },
  { error: new CockpitReadFailed(404), sentence: /on the web/, canRetry: false },
  { error: new CockpitReadFailed(500), sentence: /on the web/, canRetry: true },
  { error: new TypeError('Failed to fetch'), sentence: /connection/, canRetry: true },
  { error: new SyntaxError('Unexpected token'), sentence: /couldn’t be read/, canRetry: true },
])('$error', ({ error, sentence, canRetry }) => {
  expect(sentenceFor(error)).toMatch(sentence)
  expect(peopleReviewFailureOf(error).canRetry).toBe(canRetry)
})

/**
 * The given function takes the place of the network, so a test decides each answer and can count
 * the calls.
 */
function show(board: React.ReactNode, send: BoardFetch) {
  render(
    <WebPartRoot>
      <BoardFetchProvider value={send}>
        <WorkspaceQueryProvider workspaceId="w1">{board}</WorkspaceQueryProvider>
      </BoardFetchProvider>
    </WebPartRoot>,
  )
}

test('a person’s row opens role performance there, is read once, and the table stays as it was left', async () => {
  // Set on the prototype, so a scroll counts whichever element it is called on.
  Element.prototype.scrollIntoView = vi.fn<Element['scrollIntoView']>()
  const send = vi.fn<BoardFetch>(async () => Response.json({ rolePerformance: SAMPLE_ROLE_PERFORMANCE }))
  show(<CapacityCockpitBoard title="Capacity" tag={null} cockpit={SAMPLE_CAPACITY} />, send)
  // The button is named after the order in force, so this click turns the table to lowest first.
  // The check after going back to Client depends on it.
  await userEvent.click(screen.getByRole('button', { name: /highest first/ }))
  await userEvent.click(screen.getByRole('radio', { name: 'Person' }))
  // Grouping and sorting work on the view already at hand, and role performance isn't mounted
  // before its first opening.
  expect(send).not.toHaveBeenCalled()
  // The cards repeat the names of the table, so the search for the button is kept inside the
  // table.
  const table = screen.getByRole('table', { name: 'Person' })
  await userEvent.click(within(table).getByRole('button', { name: 'Bram Visser' }))
  expect((await screen.findByText('Bram Visser', { selector: '[aria-current] *' })).textContent).toBe('Bram Visser')
  await vi.waitFor(() => expect(Element.prototype.scrollIntoView).toHaveBeenCalledOnce())
  // The person grouping and the turned order are component state, so finding them again shows that
  // the value panel wasn't mounted anew.
  await userEvent.click(screen.getByRole('tab', { name: 'Value' }))
  expect(screen.getByRole('radio', { name: 'Person' }).ariaChecked).toBe('true')
  await userEvent.click(screen.getByRole('radio', { name: 'Client' }))
  expect(screen.getByRole('button', { name: /lowest first/ })).toBeTruthy()
  // This time it is reached by its tab, which clears the opening, so no row may be marked as
  // current.
  await userEvent.click(screen.getByRole('tab', { name: 'Role performance' }))
  expect(document.querySelector('[aria-current]')).toBeNull()
  // Role performance was shown twice but read once. The query is cut off before comparing, and an
  // undefined method means a plain GET.
  expect(send.mock.calls.map(([address, init]) => [address.split('?')[0], init?.method])).toEqual([
    ['/api/cockpit/role-performance', undefined],
  ])
})

// Just the flag is changed; the view still holds labour, profit and margin. That none of these
// words appears is therefore the work of the board, across its tiles, headings and margin button.
test('without salaries there is revenue alone', () => {
  show(
    <CapacityCockpitBoard
      title="Capacity"
      tag={null}
      cockpit={{ status: 'ready', view: { ...view, salaries: 'hidden' } }}
    />,
    vi.fn(),
  )
  expect(screen.queryByText(/Labor|Profit|Margin/)).toBeNull()
  // An amount can stand in both the table and the cards, so more than one match is fine.
  expect(screen.getAllByText('$9.8K').length).toBeGreaterThan(0)
})

test('a failed people review can be read again, and the drawer leads on to the review', async () => {
  // Read at each request, so the same fetch function fails at first and answers once this is
  // turned on.
  let isUp = false
  show(<CockpitV10Entry title="People" served={SAMPLE_COCKPIT_V10} saved={false} />, async () =>
    isUp
      ? Response.json({ peopleReview: samplePeopleReview(newYorkMonthKey(Date.now()), 1) })
      : Response.json({}, { status: 500 }),
  )
  await userEvent.click(screen.getByRole('tab', { name: 'People' }))
  isUp = true
  await userEvent.click(await screen.findByRole('button', { name: 'Try again' }))
  await screen.findByText(/part of them/)
  // The button that had the focus goes away with the failure. The focus must have been moved on,
  // or it would fall back to the body and a keyboard user would lose the place.
  expect(document.activeElement).not.toBe(document.body)
  // textContent joins the cells without blanks, so the totals run together.
  expect(screen.getByRole('row', { name: /^Team/ }).textContent).toContain('2$14.7K$1.2K')
  await userEvent.click(screen.getByRole('button', { name: 'Open Bram Visser' }))
  const drawer = within(await screen.findByRole('dialog', { name: 'Bram Visser' }))
  await userEvent.click(drawer.getByRole('button', { name: 'Open the review' }))
  // Waited for, since the focus may move only after the click has been dealt with.
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Bram Visser'))
  expect(screen.getByRole('heading', { name: 'Bram Visser' })).toBeTruthy()
})

test('what wasn’t sent, or is a word of a newer version, is blank and never a zero', () => {
  const sample = samplePeopleReview('2026-03')
  const people = sample.status === 'ready' ? sample.view.people : []
  const [first, second, ...others] = people
  // A kind this version doesn't know. It should come out as 'unread' with its month kept, and not
  // cost the person the whole row.
  const newer = { kind: 'frozen', month: '2026-03' }
  // The first person's client is sent without a bonus, and the second person without an id. The
  // second can't be read, so four people remain and unread counts one.
  const sent = [
    { ...first, clients: [{ name: 'Harbour Hall', retainer: 9_800 }], months: [newer] },
    ...[{ ...second, id: null }, ...others],
  ]
  const review = { peopleReview: { ...sample, view: { people: sent, salaries: 'shown' } } }
  const { peopleReview } = peopleReviewPayloadSchema.parse(review)
  const read = peopleReview.status === 'ready' ? peopleReview.view : null
  expect([read?.people.length, read?.unread]).toEqual([4, 1])
  expect(read?.people[0]?.months).toEqual([{ kind: 'unread', month: '2026-03' }])
  // No bonus was sent, so its total is null; a 0 would claim that there was none.
  expect(teamClientTotals(read?.people ?? [])).toEqual({ clients: 1, retainer: 9_800, bonus: null })

  const kpi = { key: 'speed', name: 'Speed', target: 90, unit: 'hours' }
  // Cells belong to the KPIs by place. The first KPI has no name and is dropped, so the first cell
  // must go with it, or 'unscored' would end up under Speed.
  const cells = [{ kind: 'unscored', label: 'Of the nameless one' }, { kind: 'no_activity' }]
  const designers = [{ person: '1', name: 'Bram Visser', cells }]
  const role = { name: 'Designer', summary: { people: 2 }, kpis: [{ ...kpi, name: null }, kpi], people: designers }
  const view = { month: '2026-03', salaries: 'hidden', counts: {}, roles: [role] }
  const { rolePerformance } = rolePerformancePayloadSchema.parse({ rolePerformance: { status: 'ready', view } })
  const shown = rolePerformance.status === 'ready' ? rolePerformance.view.roles[0] : null
  expect(shown?.kpis.map(formatTarget)).toEqual(['-'])
  expect(shown?.people[0]?.cells).toEqual([{ kind: 'no_activity' }])
  // The summary was sent with a head count alone, so the line ends there and adds no zeros for the
  // rest.
  expect(shown && roleSummaryLine(shown.summary)).toBe('2 people')
})

test('a year of channels shows without a sale, whose pace is a sentence under them', () => {
  // 9,000 dollars in 9 days is 1,000 a day, so with 1 day left the sale is projected at 10,000,
  // short of its goal of 12,000.
  const sale = { label: 'Spring sale', done: 9_000, daysIn: 9, daysLeft: 1, goal: 12_000 }
  const peaks = (salePace: unknown) => ({
    channels: [{ id: 'email', label: 'Email', active: true }],
    ...{ lines: [{ channel: 'email', kind: 'revenue', values: [14_000] }], peaks: [], salePace },
  })
  for (const [salePace, sentences] of [[null, 0] as const, [sale, 1] as const]) {
    const served = parseCockpitV10Payload({ cockpitV10: { ...SAMPLE_COCKPIT_V10, channelPeaks: peaks(salePace) } })
    if (!served) throw new Error('It can’t be read')
    show(<CockpitV10Entry title="Cockpit" served={served} saved={false} />, vi.fn())
    expect(screen.getByRole('group', { name: 'Email' })).toBeTruthy()
    expect(screen.queryAllByText(/Spring sale · projected \$10.0K/)).toHaveLength(sentences)
    // Takes the board down before the next pass, which would otherwise find two groups named
    // Email.
    cleanup()
  }
})
