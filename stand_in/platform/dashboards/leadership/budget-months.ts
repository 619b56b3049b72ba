import { monthsFromTo } from '../../../../src/web_parts/board/contract/board-months'
import { computeAgencyModel } from '../../../../src/web_parts/board/leadership/model/compute-agency-model'
import { defineStore, type PlatformState } from '../../state'
import { sheetMonths } from '../agency-month-input'
import { zelnorBudgetSource } from './zelnor-budget-source'

/** The months that the budget sheet has columns for. */
export const BUDGET_YEAR = monthsFromTo('2026-01', '2026-12')
export const BUDGET_MONTHS = monthsFromTo('2026-01', '2027-03')
export const ACTUAL_MONTHS = new Set(BUDGET_YEAR)

/** The month that the sheet's own summary shows. */
export function summaryMonth(state: PlatformState): string {
  return sheetMonths(state)[0] ?? ''
}

/** Tables ask for every month many times over. */
const keptMonths = defineStore(() => new Map<string, ReturnType<typeof readMonth>>())

/** A month as the board of the budget sheet has it, with pay. */
export function budgetMonth(state: PlatformState, month: string) {
  const kept = keptMonths(state)
  const key = `${summaryMonth(state)} ${month}`
  const read = kept.get(key) ?? readMonth(state, month)
  kept.set(key, read)
  return read
}

function readMonth(state: PlatformState, month: string) {
  const { current, zelnorBudget } = zelnorBudgetSource(state, month, ['nobody'])
  const { pnl } = computeAgencyModel(current.input)
  return { pnl, input: current.input, commissions: zelnorBudget.commissionsForecast ?? null }
}
