/*
 * Makes up what each person logged in a week, and how much of it was billable, from a table of
 * contracts and seeded chances. The seed holds the name and the Monday, so people and weeks draw
 * apart from each other.
 */
import { addDays } from '../../../src/renderer/shared/dates/day-text'
import { weekStartOf } from '../../../src/web_parts/board/series/weeks/iso-weeks'
import { PEOPLE, type Person } from '../company/people'
import type { PlatformState } from '../state'
import { chance } from './chance'

/** The hours that Tidewell's people log, week by week, against those of their contracts. */

const { maren, noor, daniel, idris, lucia, tomasz, aiko, priya, samuel, elena, yusuf, chloe } = PEOPLE
const FULL_WEEK = 40

type Contract = { readonly person: Person; readonly weeklyHours: number | null }

const CONTRACTS: readonly Contract[] = [
  ...[maren, noor, idris, tomasz, priya, samuel, yusuf].map((person) => ({ person, weeklyHours: FULL_WEEK })),
  ...[lucia, aiko, elena].map((person) => ({ person, weeklyHours: 32 })),
  { person: daniel, weeklyHours: 24 },
  /** A trainee has no contract that says how many. */
  { person: chloe, weeklyHours: null },
]

export type LoggedHours = Contract & { readonly logged: number; readonly billable: number }

export function hoursOfWeek(weekStart: string): readonly LoggedHours[] {
  return CONTRACTS.map(({ person, weeklyHours }) => {
    const seed = `hours ${person.name} ${weekStart}`
    // Rounded to half hours. With a chance of 0.5, 40 hours give 40 × 0.925 = 37 logged, of which
    // 70%, rounded to 26, is billable. Without a contract the sum starts from a full week, but
    // `weeklyHours` stays null in the answer.
    const logged = Math.round((weeklyHours ?? FULL_WEEK) * (0.7 + 0.45 * chance(seed)) * 2) / 2
    return {
      person,
      weeklyHours,
      logged,
      billable: Math.round(logged * (0.5 + 0.4 * chance(`${seed} billable`)) * 2) / 2,
    }
  })
}

/** The Monday of the last whole week. */
export function lastWholeWeek(state: PlatformState): string {
  // On Sunday 2026-05-03 the running week began on 04-27, so this gives 04-20.
  return addDays(weekStartOf(new Date(state.now()).toISOString().slice(0, 10)), -7)
}
