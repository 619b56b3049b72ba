/*
 * Checks how a board's other months are chosen, asked for, read and described. The tables of cases
 * cover the compare choice in the address, the months behind it and the months that a change makes
 * stale. The reading tests run the real readers over a fake `send`, so they also exercise the
 * shared request code with its time limit and abort. The last test follows answers on to what is
 * drawn, with payloads from the sample server.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { networkFailure } from '../../../../renderer/shared/web/web-response'
import { createSavedBoardServer, SAMPLE_SOURCE, SAMPLE_SPEC_BODY } from '../gallery/saved-board-server'
import { LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS, type SavedBoardRead } from './ask-render-blocks'
import { carriedMonthNoteOf, drawnFromAnswer, givenBoardMonth, monthsOutdatedBy } from './board-month'
import { type CompareChoice, compareChoiceValue, parseCompareChoice, planBaseline } from './compare-choice'
import { leadershipMonthSpecBody } from './month-spec-body'
import { readBoardBaselines } from './read-board-baselines'
import { readBoardMonth } from './read-board-month'

// Restores the real clock even when a test fails halfway, so fake timers can't leak into the next
// one.
afterEach(() => vi.useRealTimers())

// Each row is checked both ways: the address is read into the choice, and the choice must be
// written back as the same address.
test.each<[string | null, CompareChoice]>([
  ['last-year', { kind: 'last-year' }],
  ['last-quarter', { kind: 'last-quarter' }],
  ['2025-11..2026-01', { kind: 'range', from: '2025-11', to: '2026-01' }],
  [null, { kind: 'last-month' }],
])('the address holds %s', (value, choice) => {
  expect(parseCompareChoice(value)).toEqual(choice)
  expect(compareChoiceValue(choice)).toBe(value)
})

// Every row fails for a different reason: the default is not a word that is read, an unknown word,
// a range that runs backwards, months that don't exist, a range that is too long, and a single
// month without an end.
test.each(['last-month', 'yesterday', '2026-02..2026-01', '2026-13..2026-14', '0001-01..9999-12', '2026-01'])(
  'an address with %s compares with last month',
  (value) => expect(parseCompareChoice(value)).toEqual({ kind: 'last-month' }),
)

// A quarter means the last full one before the month shown: November 2025 lies in Q4 and so reads
// Q3. A range whose two ends are equal is named like a single month.
test.each<[string, CompareChoice, string, string]>([
  ['2026-01', { kind: 'last-month' }, '2025-12', 'vs Dec 2025'],
  ['2026-01', { kind: 'last-year' }, '2025-01', 'vs Jan 2025'],
  ['2025-02', { kind: 'last-quarter' }, '2024-10 2024-11 2024-12', 'vs Q4 2024'],
  ['2025-11', { kind: 'last-quarter' }, '2025-07 2025-08 2025-09', 'vs Q3 2025'],
  ['2026-03', { kind: 'range', from: '2025-12', to: '2026-01' }, '2025-12 2026-01', 'vs Dec 2025 to Jan 2026'],
  ['2026-03', { kind: 'range', from: '2025-12', to: '2025-12' }, '2025-12', 'vs Dec 2025'],
])('%s against %j reads %s', (shown, choice, months, caption) => {
  expect(planBaseline(choice, shown)).toMatchObject({ months: months.split(' '), caption })
})

// In the third row March is the latest month on the sheet, as April and May are carried, so both
// go stale with it. February in the fourth row isn't, so only the month after it follows. The word
// `board` stands for a change to every month and returns the whole list.
test.each<[string, readonly string[], readonly string[]]>([
  ['2026-03', [], ['2026-03', '2026-04']],
  ['2025-12', [], ['2025-12', '2026-01']],
  ['2026-03', ['2026-05', '2026-04'], ['2026-03', '2026-04', '2026-05']],
  ['2026-02', ['2026-05', '2026-04'], ['2026-02', '2026-03']],
  ['board', [], ['2026-05', '2026-04', '2026-03', '2026-02']],
])('a change in %s, with %j carried, outdates %j', (month, carried, outdated) => {
  expect(monthsOutdatedBy(month, ['2026-05', '2026-04', '2026-03', '2026-02'], carried)).toEqual(outdated)
})

test('a read of a month asks for the board’s own cards alone', () => {
  const board = { id: 'board', component: 'LeadershipBoard', title: 'Leadership', data: { path: '/sources/board' } }
  const tasks = { id: 'tasks', component: 'DataTable', title: 'Tasks', data: { path: '/sources/tasks' } }
  const sources = {
    board: { source: 'agency.leadership_board', params: { spreadsheet_id: 'sheet' } },
    tasks: { source: 'list.tasks', params: { list_id: 'one' } },
  }
  // Builds the specification from the cards given, so the expected result is simply the same board
  // made without the other card.
  const specOf = (...cards: readonly { readonly id: string }[]) =>
    JSON.stringify({
      components: [{ id: 'root', component: 'Column', children: cards.map(({ id }) => id) }, ...cards],
      dataModel: { sources: Object.fromEntries(cards.map(({ id }) => [id, sources[id as keyof typeof sources]])) },
    })
  expect(JSON.parse(leadershipMonthSpecBody(specOf(board, tasks), 'board'))).toEqual(JSON.parse(specOf(board)))
  // Where there is nothing to cut, the board is absent or the text can't be read as a
  // specification, the text comes back unchanged.
  for (const whole of [specOf(board), specOf(tasks), 'no JSON', '{}']) {
    expect(leadershipMonthSpecBody(whole, 'board')).toBe(whole)
  }
  expect(leadershipMonthSpecBody(specOf(board, tasks), 'other')).toBe(specOf(board, tasks))
})

const place = (send: SavedBoardRead['send'], signal = new AbortController().signal): SavedBoardRead => ({
  ...{ dashboardId: 'd1', source: SAMPLE_SOURCE, reads: { specBody: SAMPLE_SPEC_BODY, controls: null } },
  ...{ signal, send },
})
const entry = (data: unknown) => Response.json({ sources: { [SAMPLE_SOURCE]: data } })

// Holds the answer, then the failure of a month read, then that of a baseline read. The first
// carries the HTTP status as a number, or null without one, while the second sorts failures into
// words such as `busy` for 429. A throttled payload arrives as a good response and must still
// fail.
test.each<[() => Response, object, object]>([
  [
    () => Response.json(null, { status: 429 }),
    { message: 'render-blocks 429', status: 429 },
    { message: 'render-blocks 429', status: 'busy' },
  ],
  [
    () => Response.json(null, { status: 403 }),
    { message: 'render-blocks 403', status: 403 },
    { message: 'render-blocks 403', status: 'unreadable' },
  ],
  [
    () => Response.json([]),
    { message: 'render-blocks answered with something other than a board', status: null },
    { message: 'render-blocks answered with something other than the baselines', status: 'unreadable' },
  ],
  [
    () => entry({ ok: true, data: { throttled: true } }),
    { message: 'Harvest would not read 2026-01 right now', isHarvestBusy: true },
    { message: 'render-blocks answered with something other than the baselines' },
  ],
  [
    () => {
      throw networkFailure()
    },
    { message: 'Failed to fetch', status: null },
    { message: 'Failed to fetch', month: '2026-01' },
  ],
])('a read that fails says how', async (answer, monthFailure, baselineFailure) => {
  // Makes a new answer for each call, because the body of a `Response` can be read only once and
  // both readers ask. Being async, it also turns the thrown network failure into a rejection.
  const send = async () => answer()
  await expect(readBoardMonth({ ...place(send), month: '2026-01' })).rejects.toMatchObject(monthFailure)
  await expect(readBoardBaselines({ ...place(send), months: ['2026-01'] })).rejects.toMatchObject(baselineFailure)
})

test('a read ends at its time limit, and with its caller', async () => {
  vi.useFakeTimers()
  const signals: (AbortSignal | null | undefined)[] = []
  const send: SavedBoardRead['send'] = (_address, init) => {
    signals.push(init?.signal)
    // Never settles and ignores the abort, so only the race inside the read can end it.
    return new Promise(() => {})
  }
  // The expectation is attached before the clock moves. Otherwise the read would reject with
  // nobody listening.
  const tooLong = expect(readBoardMonth({ ...place(send), month: '2026-01' })).rejects.toThrow(
    `month 2026-01 was not read within ${LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS} ms`,
  )
  await vi.advanceTimersByTimeAsync(LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS)
  await tooLong
  const caller = new AbortController()
  const left = expect(readBoardMonth({ ...place(send, caller.signal), month: '2026-01' })).rejects.toMatchObject({
    status: null,
  })
  caller.abort()
  await left
  // The first signal was aborted by the time limit and the second through the caller, so both ways
  // must reach the request.
  expect(signals.map((signal) => signal?.aborted)).toEqual([true, true])
  // The second read ended long before its limit, so its timer has to be cleared as well.
  expect(vi.getTimerCount()).toBe(0)
})

test('an answer becomes the month that it holds, a problem, or nothing', () => {
  const server = createSavedBoardServer({ now: () => 0 })
  const drawn = (data: unknown) => drawnFromAnswer({ sources: { board: data as never } }, 'board', '2026-01')
  expect(drawn({ ok: false, error: 'The sheet is gone.' })).toEqual({
    ...{ kind: 'problem', month: '2026-01', error: 'The sheet is gone.' },
  })
  expect(drawn({ ok: false, error: 'access_denied' })).toBe(null)
  // `constructor` exists on every plain object by inheritance and must not pass for a source.
  expect(drawnFromAnswer({ sources: {} }, 'constructor', '2026-01')).toBe(null)

  // The answer for April holds March rows, and the month comes from the payload, not from the
  // 2026-01 that was asked for.
  const carried = drawn({ ok: true, data: server.payloadOf('2026-04') })
  expect(carried && carriedMonthNoteOf(carried)).toBe(
    'April 2026 is not on the sheet yet, so the sheet’s March 2026 rows are shown. April 2026’s Harvest hours could not be read.',
  )
  expect(givenBoardMonth(server.payloadOf('2026-02'))).toMatchObject({ note: null, pill: { label: 'February 2026' } })
  // Data that is no board gives an empty pill instead of an error.
  expect(givenBoardMonth('nothing')).toMatchObject({ pill: { label: '', months: [], selected: '' } })
})
