/*
 * Turns the agency's month into two views of revenue, pay and profit. `agencyMonthInput` supplies
 * the month, `valueRows` reduces it to a row for each client and one for the rest, and both
 * cockpits add up those same rows, so their totals agree. `capacityCockpit` and `cockpitV10` then
 * decide by the caller's role whether figures about pay go into the answer. The channel peaks are
 * constant sample figures that are attached on request and don't depend on the month.
 */
import type { AgencyModelInput } from '../../../src/web_parts/board/leadership/model/agency-input'
import { clientOverage } from '../../../src/web_parts/board/leadership/model/client-book'
import { computeCockpitModel } from '../../../src/web_parts/board/leadership/model/cockpit-model'
import { computeAgencyModel } from '../../../src/web_parts/board/leadership/model/compute-agency-model'
import { BOARD_ROSTER_ROLE_LABEL } from '../../../src/web_parts/board/leadership/view/role-labels'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { agencyMonthInput, daysOf } from './agency-month-input'
import { chance } from './chance'
import { grouped } from './shop/shop-figures'

/** The cockpits that stand in for a leadership board. They are worked out of the leadership board's own month. */

const seesSalaries = ({ role }: Caller) => role === 'owner' || role === 'admin'

type ValueRow = {
  readonly name: string
  readonly strategist: string | null
  readonly verdict: string | null
  readonly retainer: number
  /** What was billed beyond the retainers. */
  readonly bonus: number
  readonly labor: number
}

/** One for each client, and one for what belongs to none. Together they are the revenue and the pay of the month. */
function valueRows(input: AgencyModelInput): readonly ValueRow[] {
  const { pnl, roster } = computeAgencyModel(input)
  const { clients, costPerHour } = computeCockpitModel(input)
  // `place` pairs each client with its entry in the cockpit model, so this relies on the model
  // keeping the order of `input.clients`. Labor is priced at one average cost for each hour, not
  // at the pay of those who worked; a missing cost or missing hours count as 0.
  const rows = input.clients.map((client, place): ValueRow => {
    const { overageBilling } = clientOverage(client, input.assumptions.overageRatePerHour)
    return {
      name: client.name,
      strategist: client.croStrategist ?? client.retentionStrategist,
      verdict: clients[place]?.verdict ?? null,
      retainer: client.retainerPerMonth ?? 0,
      bonus: overageBilling ?? 0,
      labor: (costPerHour ?? 0) * (client.actualHours ?? 0),
    }
  })
  // Whatever pay the clients' hours don't use up goes to the last row. With salaries of 28,000 and
  // 20,000 spread over clients, it carries 8,000, and the column adds up to the salaries again. It
  // turns negative if the clients' labor exceeds the salaries.
  const labor = (roster.salaries ?? 0) - totalOf(rows, 'labor')
  const other = { strategist: null, verdict: null, retainer: 0, bonus: pnl.buildRevenue ?? 0, labor }
  return [...rows, { name: 'Builds and own work', ...other }]
}

function totalOf(rows: readonly ValueRow[], key: 'retainer' | 'bonus' | 'labor'): number {
  return rows.reduce((total, row) => total + row[key], 0)
}

/**
 * Margin is a percentage: revenue 200 and labor 150 give profit 50 and margin 25. Without revenue
 * it is null, which avoids a division by zero.
 */
function profitOf(revenue: number, labor: number) {
  const profit = revenue - labor
  return { revenue, labor, profit, margin: revenue > 0 ? (profit / revenue) * 100 : null }
}

function rangeOf({ month }: AgencyModelInput) {
  const { start: startDate, end: endDate } = daysOf(month)
  return { startDate, endDate }
}

/** Without salaries in it for those who don't see them. */
export function capacityCockpit(state: PlatformState, caller: Caller) {
  const input = agencyMonthInput(state)
  const rows = valueRows(input)
  const revenue = totalOf(rows, 'retainer') + totalOf(rows, 'bonus')
  const range = rangeOf(input)
  // This branch builds its own view from name and revenue instead of blanking fields in the full
  // one. A figure about pay that is added to `rows` later therefore doesn't slip through, as long
  // as it isn't picked here.
  if (!seesSalaries(caller)) {
    const clients = rows.map(({ name, retainer, bonus }) => ({ name, revenue: retainer + bonus }))
    const view = { range, salaries: 'hidden', tiles: { revenue }, clients, roles: [], persons: [] }
    return { capacityCockpit: { status: 'ready', view } }
  }
  // Somebody without a role gets an empty label, and ends up in a group of that name below.
  const persons = input.roster.map(({ person, role, salaryPerMonth }) => {
    return { label: person, labor: salaryPerMonth, role: role ? BOARD_ROSTER_ROLE_LABEL[role] : '' }
  })
  // Pay is summed by the role's label, so two roles with the same label would share a line. A
  // missing salary adds 0 to the sum.
  const roles = [...grouped(persons, ({ role }) => role)].map(([role, of]) => {
    return { label: role, role, labor: of.reduce((sum, { labor }) => sum + (labor ?? 0), 0) }
  })
  const view = {
    ...{ range, salaries: 'shown', tiles: profitOf(revenue, totalOf(rows, 'labor')), roles, persons },
    clients: rows.map(({ name, retainer, bonus, labor }) => ({ name, ...profitOf(retainer + bonus, labor) })),
  }
  return { capacityCockpit: { status: 'ready', view } }
}

type CockpitV10Options = { readonly facing?: string; readonly hasPeaks?: boolean }

export function cockpitV10(
  state: PlatformState,
  caller: Caller,
  { facing = 'internal', hasPeaks = false }: CockpitV10Options = {},
) {
  const input = agencyMonthInput(state)
  const rows = valueRows(input)
  // Both are needed: an owner who asks for a view that isn't internal gets the revenue variant
  // too.
  const hasSalaries = facing === 'internal' && seesSalaries(caller)
  // Spreading `false` adds nothing, so without salaries the pay, profit, margin and verdict are
  // absent from each client rather than null.
  const clients = rows.map(({ name, strategist, verdict, retainer, bonus, labor: laborSalary }) => {
    const { profit, margin } = profitOf(retainer + bonus, laborSalary)
    return {
      ...{ name, strategist, retainerRevenue: retainer, bonusRevenue: bonus },
      ...(hasSalaries && { laborSalary, profit, margin, decision2027: verdict }),
    }
  })
  const [retainerRevenue, bonusRevenue] = [totalOf(rows, 'retainer'), totalOf(rows, 'bonus')]
  // Worked out for every caller, but it reaches the answer only through the `hasSalaries` spread
  // in `tiles`. The margin comes from the totals and isn't an average of the clients' margins.
  const { labor, profit, margin } = profitOf(retainerRevenue + bonusRevenue, totalOf(rows, 'labor'))
  const tiles = { retainerRevenue, bonusRevenue, ...(hasSalaries && { labor, profit, margin }) }
  const view = { variant: hasSalaries ? 'internal-salaries' : 'revenue', range: rangeOf(input), clients, tiles }
  // `channelPeaks` is left out altogether unless `hasPeaks` is set.
  return { cockpitV10: { facing, state: { status: 'ready', view }, ...(hasPeaks && { channelPeaks: CHANNEL_PEAKS }) } }
}

/** The app names this client "Sample client". */
const CHANNEL_PEAKS = {
  channels: [
    { id: 'email', label: 'Email', active: true },
    { id: 'ads', label: 'Ads', active: true },
    { id: 'search', label: 'Search', active: false },
  ],
  lines: [
    { channel: 'email', kind: 'revenue', values: yearOf('email', 14_000) },
    { channel: 'ads', kind: 'revenue', values: yearOf('ads', 22_000) },
    { channel: 'ads', kind: 'spend', values: yearOf('spend', 7_000) },
  ],
  peaks: [
    { monthIndex: 5, kind: 'natural' },
    { monthIndex: 10, kind: 'planned' },
  ],
  salePace: { label: 'Winter sale', done: 18_400, daysIn: 9, daysLeft: 5, goal: 30_000 },
}

/**
 * Has to stay a function declaration, since `CHANNEL_PEAKS` above calls it while the module loads.
 * Months count from 0, so 5 and 10 are the same months as `monthIndex` in `peaks`. A usual 14,000
 * with a chance of 0.5 gives 14,000 in a normal month and 23,800 in a peak.
 */
function yearOf(seed: string, usual: number): readonly number[] {
  return Array.from({ length: 12 }, (_, month) => {
    const isPeak = month === 5 || month === 10
    return Math.round(usual * (0.8 + 0.4 * chance(`${seed} ${month}`)) * (isPeak ? 1.7 : 1))
  })
}
