/*
 * Turns a compare choice from the page's address into the months to read and the words that name
 * them. Parsing never fails: whatever it can't accept becomes the comparison with last month. The
 * plan is then made from the choice and the month shown, and goes through one naming step unless
 * the choice is last month, which has its own noun. Months are text such as "2026-03" throughout.
 */
import { monthLabel, monthShortLabel, monthShortName } from '../../contract/board-days'
import {
  isMonth,
  monthsFromTo,
  previousMonthOf,
  previousQuarterOf,
  sameMonthLastYearOf,
} from '../../contract/board-months'
import { COMPARE_NOUN } from '../view/compare-notes'

/** With which months a leadership board compares the one it shows. */

export type CompareChoice =
  | { readonly kind: 'last-month' | 'last-year' | 'last-quarter' }
  | { readonly kind: 'range'; readonly from: string; readonly to: string }

export type BaselinePlan = {
  readonly months: readonly string[]
  /** "vs Mar 2025". */
  readonly caption: string
  /** Follows a change: "Mar 2025". */
  readonly noun: string
  /** Names the baseline in the hover text of a change. */
  readonly priorName: string
}

type CompareName = Pick<BaselinePlan, 'caption' | 'noun' | 'priorName'>
type NamedBaseline =
  | { readonly kind: 'month'; readonly month: string }
  | { readonly kind: 'quarter'; readonly label: string }
  | { readonly kind: 'range'; readonly from: string; readonly to: string }

export const LAST_MONTH: CompareChoice = { kind: 'last-month' }
const LEADERSHIP_COMPARE_LAST_MONTH_NOUN = COMPARE_NOUN

/** "2026-01..2026-03". */
const RANGE_PATTERN = /^(\d{4}-\d\d)\.\.(\d{4}-\d\d)$/
const MAX_RANGE_MONTHS = 24

/** Reads a choice out of the page's address. */
export function parseCompareChoice(raw: string | null | undefined): CompareChoice {
  if (raw === 'last-year' || raw === 'last-quarter') return { kind: raw }
  // Without a match both ends are undefined, which leads to the default like a range with a
  // problem does.
  const [, from, to] = RANGE_PATTERN.exec(raw ?? '') ?? []
  return from && to && rangeProblem(from, to) === null ? { kind: 'range', from, to } : LAST_MONTH
}

/** The choice as the address holds it. `null` for last month, which needs no word. */
export function compareChoiceValue(choice: CompareChoice): string | null {
  if (choice.kind === 'range') return `${choice.from}..${choice.to}`
  return choice.kind === 'last-month' ? null : choice.kind
}

/** Why two months make no range to compare with. */
export function rangeProblem(from: string, to: string): string | null {
  if (!isMonth(from) || !isMonth(to)) return 'Choose two months.'
  // Comparing the text is enough, since year and month have a fixed width and the year comes
  // first.
  if (from > to) return 'The first month is after the last one.'
  // Goes back two years to the same month: for an end of 2026-03 this is 2024-03. The start must
  // lie after it, so 2024-04 is the earliest, which makes 24 months with both ends counted. The
  // division by 12 needs a limit of whole years.
  const earliest = `${Number(to.slice(0, 4)) - MAX_RANGE_MONTHS / 12}${to.slice(4)}`
  return from > earliest ? null : `Choose at most ${MAX_RANGE_MONTHS} months.`
}

export function planBaseline(choice: CompareChoice, shown: string): BaselinePlan {
  if (choice.kind === 'last-year') {
    const month = sameMonthLastYearOf(shown)
    return { months: [month], ...leadershipCompareName({ kind: 'month', month }) }
  }
  if (choice.kind === 'last-quarter') {
    const { label, months } = previousQuarterOf(shown)
    return { months, ...leadershipCompareName({ kind: 'quarter', label }) }
  }
  // A range stands by itself and doesn't move with the month shown, unlike the other choices.
  if (choice.kind === 'range') {
    const { from, to } = choice
    // Equal ends are named as a month, since the average of one month would be an odd thing to
    // announce.
    const name = leadershipCompareName(from === to ? { kind: 'month', month: from } : { kind: 'range', from, to })
    return { months: monthsFromTo(from, to), ...name }
  }
  const month = previousMonthOf(shown)
  return {
    months: [month],
    caption: `vs ${monthShortLabel(month)}`,
    noun: LEADERSHIP_COMPARE_LAST_MONTH_NOUN,
    priorName: monthLabel(month),
  }
}

/** Several months are compared as their average. */
function leadershipCompareName(baseline: NamedBaseline): CompareName {
  if (baseline.kind === 'month') {
    const noun = monthShortLabel(baseline.month)
    return { noun, caption: `vs ${noun}`, priorName: monthLabel(baseline.month) }
  }
  const noun = baseline.kind === 'quarter' ? baseline.label : rangeLabel(baseline.from, baseline.to)
  return { noun, caption: `vs ${noun}`, priorName: `Average month of ${noun}` }
}

/**
 * Names the year once when both ends share it, as in "Jan to Mar 2026", and twice otherwise, as in
 * "Dec 2025 to Jan 2026".
 */
function rangeLabel(from: string, to: string): string {
  const isOneYear = from.slice(0, 4) === to.slice(0, 4)
  return `${isOneYear ? monthShortName(from) : monthShortLabel(from)} to ${monthShortLabel(to)}`
}
