import type { AgencyModelInput } from '../../../src/web_parts/board/leadership/model/agency-input'
import { clientOverage } from '../../../src/web_parts/board/leadership/model/client-book'
import { type CockpitClient, computeCockpitModel } from '../../../src/web_parts/board/leadership/model/cockpit-model'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { agencyMonthInput } from './agency-month-input'
import { chance } from './chance'

/** The cockpits that stand in for a leadership board. They are worked out of the leadership board's own month. */

const seesSalaries = ({ role }: Caller) => role === 'owner' || role === 'admin'

type ClientValue = {
  readonly client: CockpitClient
  readonly strategist: string | null
  readonly retainer: number
  /** What was billed for hours beyond the retainer. */
  readonly bonus: number
  readonly labor: number
}

function clientValues(input: AgencyModelInput): readonly ClientValue[] {
  const { clients, costPerHour } = computeCockpitModel(input)
  return clients.flatMap((client, place) => {
    const row = input.clients[place]
    if (!row) return []
    const { overageBilling } = clientOverage(row, input.assumptions.overageRatePerHour)
    return {
      client,
      strategist: row.croStrategist ?? row.retentionStrategist ?? row.coStrategist,
      retainer: client.retainer ?? 0,
      bonus: overageBilling ?? 0,
      labor: Math.round((costPerHour ?? 0) * (client.actualHours ?? 0)),
    }
  })
}

function totalsOf(values: readonly ClientValue[]) {
  const sum = (key: 'retainer' | 'bonus' | 'labor') => values.reduce((total, value) => total + value[key], 0)
  return { retainer: sum('retainer'), bonus: sum('bonus'), ...profitOf(sum('retainer') + sum('bonus'), sum('labor')) }
}

function profitOf(revenue: number, labor: number) {
  const profit = revenue - labor
  return { revenue, labor, profit, margin: revenue > 0 ? (profit / revenue) * 100 : null }
}

function rangeOf({ month }: AgencyModelInput) {
  const [year = 0, number = 1] = month.split('-').map(Number)
  return { startDate: `${month}-01`, endDate: new Date(Date.UTC(year, number, 0)).toISOString().slice(0, 10) }
}

/** Without salaries in it for those who don't see them. */
export function capacityCockpit(state: PlatformState, caller: Caller) {
  const input = agencyMonthInput(state)
  const values = clientValues(input)
  const { retainer: _, bonus: __, ...tiles } = totalsOf(values)
  const range = rangeOf(input)
  const hidden = {
    ...{ range, salaries: 'hidden', tiles: { revenue: tiles.revenue }, roles: [], persons: [] },
    clients: values.map(({ client, retainer, bonus }) => ({ name: client.name, revenue: retainer + bonus })),
  }
  const persons = input.roster.map(({ person, role, roleText, salaryPerMonth }) => {
    return { label: person, labor: salaryPerMonth, role: roleText ?? role ?? '' }
  })
  const roles = [...new Set(persons.map(({ role }) => role))].map((role) => {
    const labor = persons.reduce((sum, person) => sum + (person.role === role ? (person.labor ?? 0) : 0), 0)
    return { label: role, role, labor }
  })
  const shown = {
    ...{ range, salaries: 'shown', tiles, roles, persons },
    clients: values.map(({ client, retainer, bonus, labor }) => {
      return { name: client.name, ...profitOf(retainer + bonus, labor) }
    }),
  }
  return { capacityCockpit: { status: 'ready', view: seesSalaries(caller) ? shown : hidden } }
}

type CockpitV10Options = { readonly facing?: string; readonly hasPeaks?: boolean }

export function cockpitV10(
  state: PlatformState,
  caller: Caller,
  { facing = 'internal', hasPeaks = false }: CockpitV10Options = {},
) {
  const input = agencyMonthInput(state)
  const values = clientValues(input)
  const { retainer, bonus, revenue: _, ...salaries } = totalsOf(values)
  const hasSalaries = facing === 'internal' && seesSalaries(caller)
  const clients = values.map((value) => {
    const { labor, profit, margin } = profitOf(value.retainer + value.bonus, value.labor)
    return {
      ...{ name: value.client.name, strategist: value.strategist },
      ...{ retainerRevenue: value.retainer, bonusRevenue: value.bonus },
      ...(hasSalaries && { laborSalary: labor, profit, margin, decision2027: value.client.verdict }),
    }
  })
  const view = {
    ...{ variant: hasSalaries ? 'internal-salaries' : 'revenue', range: rangeOf(input), clients },
    tiles: { retainerRevenue: retainer, bonusRevenue: bonus, ...(hasSalaries && salaries) },
  }
  return { cockpitV10: { facing, state: { status: 'ready', view }, ...(hasPeaks && { channelPeaks: CHANNEL_PEAKS }) } }
}

/** The app names this client "Sample client". */
const CHANNEL_PEAKS = {
  channels: [
    { id: 'email', label: 'E-mail', active: true },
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

function yearOf(seed: string, usual: number): readonly number[] {
  return Array.from({ length: 12 }, (_, month) => {
    const isPeak = month === 5 || month === 10
    return Math.round(usual * (0.8 + 0.4 * chance(`${seed} ${month}`)) * (isPeak ? 1.7 : 1))
  })
}
