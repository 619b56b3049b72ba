import { daysInMonth } from '../../../../renderer/shared/dates/day-text'
import type { RosterMember, ZelnorLeftOutTeam } from './agency-input'
import type { ZelnorFte } from './agency-model'
import { div, hundredths, known } from './arithmetic'

const NOBODY_LEFT_OUT: ZelnorLeftOutTeam = { supply: 0, people: 0, unreadable: 0 }

/** The first and the last day of a month "2026-03". */
export function zelnorMonthDays(month: string): { readonly first: string; readonly last: string } {
  const number = Number(month.slice(5, 7))
  const isMonth = number >= 1 && number <= 12
  const days = isMonth ? daysInMonth(Number(month.slice(0, 4)), number) : 31
  return { first: `${month}-01`, last: `${month}-${days}` }
}

/** The people on a Zelnor Budget sheet's team in a month, against what the accounts need. */
export function zelnorMonthFte(
  roster: readonly RosterMember[],
  month: string,
  accounts: number,
  leftOut: ZelnorLeftOutTeam = NOBODY_LEFT_OUT,
  rosterUnread?: string,
): ZelnorFte {
  const unknown = { supply: null, demand: null, capacity: null, people: 0, unreadable: 0, accounts }
  if (rosterUnread !== undefined) return { ...unknown, problem: 'roster_unread', rosterProblem: rosterUnread }
  if (leftOut.unread) {
    const { problem } = leftOut
    return { ...unknown, problem: 'left_out_unread', ...(problem !== undefined && { leftOutProblem: problem }) }
  }
  const isUnreadable = (member: RosterMember) => member.datesUnreadable === true && growWeight(member) > 0
  const unreadable = roster.filter(isUnreadable).length + leftOut.unreadable
  const { first, last } = zelnorMonthDays(month)
  const team = roster.filter(
    ({ datesUnreadable, startDate, endDate }) =>
      !datesUnreadable && (!startDate || startDate <= last) && (!endDate || endDate >= first),
  )
  const people = team.length + leftOut.people
  if (unreadable > 0 || leftOut.supply === null) {
    return { ...unknown, people, unreadable, problem: 'dates_unreadable' }
  }
  const supply = hundredths(team.reduce((total, member) => total + growWeight(member), leftOut.supply))
  if (people === 0) return { ...unknown, supply, problem: 'no_team' }
  const capacity = averageCapacity(team)
  if (capacity === null) return { ...unknown, people, supply, problem: 'no_capacity' }
  return { supply, demand: div(accounts, capacity), capacity, people, accounts, unreadable, problem: null }
}

/** Weighted by how much of their time people give. Those who are left out have no capacity on the sheet. */
function averageCapacity(team: readonly RosterMember[]): number | null {
  let weights = 0
  let accounts = 0
  for (const member of team) {
    const capacity = known(member.capacityAccounts) ?? 0
    const weight = growWeight(member)
    if (capacity <= 0 || weight === 0) continue
    weights += weight
    accounts += weight * capacity
  }
  return div(accounts, weights)
}

/** The sheet leaves the cell blank for people who don't work for this unit. */
function growWeight({ growAllocationPct }: RosterMember): number {
  return Math.min(100, Math.max(0, known(growAllocationPct) ?? 0)) / 100
}
