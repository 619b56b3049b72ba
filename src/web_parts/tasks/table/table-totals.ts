import { isProgressDisplay, resolveMoneyCurrency } from '../../../bridge/tasks/field-config'
import { unwrapLegacyFieldValue } from '../../../bridge/tasks/field-values'
import { moneyText } from '../../../renderer/shared/tasks/money-text'
import { roundCents, roundSum } from '../../kit/rounding'
import type { IssueRow } from '../saves/issue-row'
import { estimateText } from './cells/estimate-cell'
import type { TableField } from './table-read'

type FieldConfig = TableField['config']

/** Numbers and money have a total. Progress has none: two halves aren't a whole. */
export function isSummedField({ type, config }: Pick<TableField, 'type' | 'config'>): boolean {
  return type === 'money' || (type === 'number' && !isProgressDisplay(config))
}

/** By column key. A column without a value has no total. Fields are blank for the relabelled tasks. */
export function computeTableTotals(
  rows: readonly IssueRow[],
  fields: readonly TableField[],
  relabelledTaskIds: readonly string[] = [],
): Readonly<Record<string, string>> {
  const relabelled = new Set(relabelledTaskIds)
  const withFields = rows.filter(({ id }) => !relabelled.has(id))
  const estimate = estimateText(rows.reduce((sum, row) => sum + (row.timeEstimateMs ?? 0), 0))
  const sums = fields.filter(isSummedField).flatMap((field) => {
    const sum = sumField(withFields, field)
    return sum === null ? [] : [[field.id, sum]]
  })
  return { ...(estimate !== null && { estimate }), ...Object.fromEntries(sums) }
}

/** Null when no row of the field's list has a value. */
function sumField(rows: readonly IssueRow[], { id, listId, type, config }: TableField): string | null {
  const values = rows.flatMap((row) => {
    if (row.listId !== listId) return []
    const stored = row.customFieldsJson[id]
    const value = type === 'money' ? readTableMoney(stored, config)?.amount : stored
    return typeof value === 'number' && Number.isFinite(value) ? [value] : []
  })
  if (values.length === 0) return null
  const sum = values.reduce((total, value) => total + value, 0)
  return type === 'money' ? moneyText(roundCents(sum), resolveMoneyCurrency(config)) : String(roundSum(sum, values))
}

/** Null for what can't be added to the field's total, such as an amount in another currency. */
function readTableMoney(stored: unknown, config: FieldConfig) {
  const currency = resolveMoneyCurrency(config)
  if (typeof stored === 'number') return Number.isFinite(stored) ? { amount: stored, currency } : null
  const value = unwrapLegacyFieldValue('money', stored)
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null
  const { amount, currency: own }: { amount?: unknown; currency?: unknown } = value
  if (typeof amount !== 'number' || !Number.isFinite(amount)) return null
  return own === undefined || own === currency ? { amount, currency } : null
}
