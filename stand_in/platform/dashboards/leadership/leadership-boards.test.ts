/*
 * Reads leadership boards through `bindPage` and checks them as a client would receive them: sent
 * as JSON and parsed by the view's schema. The first test reads four kinds of board and looks for
 * the special cases that the sources put in, such as moved changes, unmatched hours and a carried
 * month. The others cover a cockpit without tracked hours, agreement with the client rollup, and
 * roles that are refused. All share one state with a fixed clock.
 */
import { expect, test } from 'vitest'
import { previousMonthOf } from '../../../../src/web_parts/board/contract/board-months'
import {
  type LeadershipBoardView,
  leadershipBoardViewSchema,
} from '../../../../src/web_parts/board/leadership/view/leadership-board-view'
import type { Role } from '../../company/create-company'
import { PEOPLE } from '../../company/people'
import { createPlatformState } from '../../state'
import { runningMonth, sheetMonths } from '../agency-month-input'
import { bindPage } from '../bind-page'
import { COCKPIT_SPREADSHEET_ID, UNCONNECTED_COCKPIT_ID } from '../sources/clients/agency-leadership-board'

const now = () => Date.parse('2026-03-11T10:00:00Z')
const STATE = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
const SHEET = { spreadsheet_id: 'tidewell-planning' }

async function read(source: string, params: Readonly<Record<string, unknown>> = {}, role: Role = 'owner') {
  const caller = { person: PEOPLE.maren, workspace: STATE.company.workspaces.tidewell, role }
  const spec = { components: [], dataModel: { sources: { entry: { source, params } } } }
  const { sources } = await bindPage(STATE, caller, spec)
  return sources.entry
}

/**
 * A refused read has no board to parse and fails here, so the tests needn't check for it. The trip
 * through JSON drops undefined keys, as sending does, and the comparison then shows any key that
 * the schema doesn't know.
 */
async function boardOf(params: Readonly<Record<string, unknown>>): Promise<LeadershipBoardView> {
  const entry = await read('agency.leadership_board', params)
  const sent = JSON.parse(JSON.stringify(entry?.ok && entry.data))
  const board = leadershipBoardViewSchema.parse(sent.board)
  expect(board, 'the schema drops nothing').toEqual(sent.board)
  return board
}

test('every board that is served comes out of its check whole, and without a figure that is none', async () => {
  const boards = {
    month: await boardOf(SHEET),
    cockpit: await boardOf({ spreadsheet_id: COCKPIT_SPREADSHEET_ID }),
    budget: await boardOf({ zelnor_spreadsheet_id: 'budget', zelnor_excluded_people: ['Daniel'] }),
    running: await boardOf({ ...SHEET, month: runningMonth(STATE) }),
  }
  // JSON writes a NaN number as null, so what this can find are such words inside texts.
  expect(JSON.stringify(boards)).not.toMatch(/NaN|Infinity|undefined/)
  const { month, cockpit, budget, running } = boards
  // A change that moved counts as "moved" whatever its state, so the three kinds can be told apart
  // in one set.
  const states = Object.values(month.overrides).map(({ state, movedFrom }) => (movedFrom ? 'moved' : state))
  expect(new Set(states)).toEqual(new Set(['applied', 'stale', 'moved']))
  expect([month.notices.length, running.notices.length], 'only the newest month has the whole sheet').toEqual([0, 1])
  // This and the added leader below come from the changes that `leadersChanges` makes.
  expect(month.removed).toHaveLength(1)
  expect(month.costs.leadership.some(({ key }) => key.startsWith('added-'))).toBe(true)
  // `[{}]` asks for exactly one entry with any content: the company's own work, and one person who
  // isn't on the roster.
  expect(month.harvest).toMatchObject({ status: 'read', unmatchedClients: [{}], unmatchedPeople: [{}] })
  expect(cockpit.cockpitView?.waterfall?.rows).toHaveLength(12)
  expect(budget.zelnorBudget?.commissionsScalePct).toBe(80)
  expect(budget.roster.rows.filter(({ listedTwice }) => listedTwice)).toHaveLength(2)
  expect(running.header).toMatchObject({ carriedFrom: previousMonthOf(runningMonth(STATE)), hasPrevious: false })
  // The list starts with the month after the newest one, which isn't on the sheet yet, so it is
  // skipped here.
  expect(month.header.months?.slice(1)).toEqual(sheetMonths(STATE))
  // Compares the people in order, so the added leader and the removed one have to show in both
  // months.
  const leadersOf = ({ costs }: LeadershipBoardView) => costs.leadership.map(({ person }) => person)
  expect(leadersOf(running), 'a carried month has the changes of the month that it shows').toEqual(leadersOf(month))
})

test('without tracked hours, nothing that follows from them has a figure', async () => {
  const { cockpitView, production, kpis } = await boardOf({ spreadsheet_id: UNCONNECTED_COCKPIT_ID })
  // Gathers the lines by key over all panels, since either key may occur in more than one.
  const used = production.panels.flatMap(({ lines }) =>
    lines.filter(({ key }) => key === 'used' || key === 'offshore_cost'),
  )
  const profit = cockpitView?.waterfall?.rows.at(-1)?.monthly
  const figures = [...used, ...kpis.filter(({ key }) => key.endsWith('margin'))].map(({ figure }) => figure)
  // The length counts as well: a line or tile that goes missing makes fewer than seven, and a
  // missing waterfall row gives undefined, which isn't null.
  expect([...figures, profit].map((figure) => figure?.value)).toEqual(Array(7).fill(null))
})

test('a month agrees with the other boards about the same clients', async () => {
  const { clients, waterfall } = await boardOf(SHEET)
  const rollup = await read('agency.client_rollup', { metric: 'mrr' })
  // The rollup answers in hundredths of the board's unit, so a retainer of 8,500 is 850,000 there.
  expect(rollup).toMatchObject({ data: { value: (clients.footer.retainer.value ?? 0) * 100 } })
  // A missing row gives NaN and not 0, so a part that is gone spoils the sum instead of passing as
  // nothing.
  const revenueOf = (key: string) => waterfall.find((row) => row.key === key)?.revenue.value ?? Number.NaN
  // Revenue is split in two steps: first into retainer, overage and builds, then the retainer by
  // kind of service.
  expect(revenueOf('revenue')).toBe(revenueOf('retainer') + revenueOf('overage') + revenueOf('builds'))
  expect(revenueOf('retainer')).toBe(revenueOf('cro') + revenueOf('retention') + revenueOf('both'))
})

// Both roles get the plain refusal, compared as a whole.
test.each(['member', 'guest'] as const)('a %s gets no leadership figures', async (role) => {
  expect(await read('agency.leadership_board', SHEET, role)).toEqual({ ok: false, error: 'access_denied' })
})
