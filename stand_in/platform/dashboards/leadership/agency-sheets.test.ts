/*
 * Checks that the tables read from the planning and budget sheets tell the same as the leadership
 * boards, that pay stays hidden unless the people to leave out are known, and that a member is
 * refused. Each read goes through `bindPage` with a one-entry page, as a caller with a role. One
 * state with a fixed clock serves all tests, so both sides of a comparison see the same months.
 */
import { expect, test } from 'vitest'
import {
  boundTabularDataset,
  isBoundTabularDataset,
} from '../../../../src/web_parts/board/data/datasets/bound-tabular-dataset'
import type { LeadershipBoardView } from '../../../../src/web_parts/board/leadership/view/leadership-board-view'
import type { Role } from '../../company/create-company'
import { PEOPLE } from '../../company/people'
import { createPlatformState } from '../../state'
import { bindPage } from '../bind-page'
import { summaryMonth } from './budget-months'

const now = () => Date.parse('2026-12-11T10:00:00Z')
const STATE = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
const SHEET = { spreadsheet_id: 'tidewell-planning' }
/**
 * Given to the board and to the roster tables alike, because their totals agree only when the same
 * people are left out.
 */
const LEFT_OUT = [PEOPLE.daniel.name]

async function read(source: string, params: Readonly<Record<string, unknown>>, role: Role = 'owner') {
  const caller = { person: PEOPLE.maren, workspace: STATE.company.workspaces.tidewell, role }
  const spec = { components: [], dataModel: { sources: { entry: { source, params } } } }
  const { sources } = await bindPage(STATE, caller, spec)
  return sources.entry
}

/**
 * A refused read leaves no dataset, so it fails at this check, with the source and its parameters
 * in the message, and not later as an empty list.
 */
async function rowsOf(source: string, params: Readonly<Record<string, unknown>>) {
  const entry = await read(source, { ...SHEET, ...params })
  const data = entry?.ok && entry.data
  expect(isBoundTabularDataset(data), `${source} ${JSON.stringify(params)}`).toBe(true)
  return boundTabularDataset(data)?.dataset.rows ?? []
}

async function boardOf(params: Readonly<Record<string, unknown>>): Promise<LeadershipBoardView> {
  const entry = await read('agency.leadership_board', params)
  const { board } = (entry?.ok ? entry.data : {}) as { board: LeadershipBoardView } // As the source of the board sends it.
  return board
}

test('the tables of the sheets agree with the boards over the same sheets', async () => {
  const board = await boardOf(SHEET)
  const headline = await rowsOf('agency.leadership_model', { table: 'headline' })
  const figureOf = (figure: string) => headline.find((row) => row.figure === figure)?.value
  // The board's figure is rounded to two decimals before it is compared. A missing tile becomes
  // NaN, which doesn't equal a missing row's undefined, so the test can't pass on two gaps.
  const tileOf = (key: string) => Number(board.kpis.find((tile) => tile.key === key)?.figure.value?.toFixed(2))
  expect([figureOf('Total MRR'), figureOf('Gross margin'), figureOf('Operating margin')]).toEqual(
    ['mrr', 'gross_margin', 'operating_margin'].map(tileOf),
  )

  const budget = await boardOf({ zelnor_spreadsheet_id: 'tidewell-budget', zelnor_excluded_people: LEFT_OUT })
  // The board is asked for no month, while the tables have a row for each, so this picks the row
  // to compare.
  const month = summaryMonth(STATE)
  const monthly = await rowsOf('agency.zelnor_budget', { table: 'monthly' })
  expect(monthly.find((row) => row.month === month)?.combined_revenue).toBe(budget.kpis[1]?.figure.value)
  // Compared to one decimal, so a difference below 0.05 passes.
  const margins = await rowsOf('agency.zelnor_budget_margin', {})
  expect(margins.find((row) => row.month === month)?.grow_contribution_margin_pct).toBeCloseTo(
    budget.zelnorBudget?.margins.lines[0]?.figure.value ?? 0,
    1,
  )
  const [team] = await rowsOf('agency.zelnor_budget_roster', { table: 'roster_totals', excluded_people: LEFT_OUT })
  expect(team?.amount).toBe(budget.roster.footer.salaries.value)
  // The board may list a person on several rows and the table has one for each. The set keeps the
  // first of each name, so the order has to agree too.
  const people = await rowsOf('agency.zelnor_budget_roster', { table: 'roster', excluded_people: LEFT_OUT })
  expect(people.map(({ person }) => person)).toEqual([...new Set(budget.roster.rows.map(({ person }) => person))])
})

// Covers no list, an empty one, an unknown name, and a known name beside an unknown one. The last
// shows that a single name that can't be matched is enough to hide all pay.
test.each([[undefined], [[]], [['Nobody Known']], [['Daniel', 'Nobody Known']]])(
  'no pay is shown when the people to leave out are %j',
  async (excluded_people) => {
    const params = excluded_people ? { excluded_people } : {}
    const people = await rowsOf('agency.zelnor_budget_roster', { table: 'roster', ...params })
    // Keeps the next check from passing on an empty roster.
    expect(people.length).toBeGreaterThan(5)
    expect(people.filter((row) => row.salary_month !== null)).toEqual([])
  },
)

// The whole answer is compared, so it can't carry any data beside the error.
test('only owners and admins get the sheets', async () => {
  const answer = await read('agency.leadership_model', { ...SHEET, table: 'headline' }, 'member')
  expect(answer).toEqual({ ok: false, error: 'access_denied' })
})
