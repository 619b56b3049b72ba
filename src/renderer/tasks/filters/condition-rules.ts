import {
  type FilterCondition,
  type FilterField,
  type FilterFieldType,
  type FilterUnit,
  isPreset,
  TASK_FILTER_LIMITS,
  TASK_FILTER_NONE,
  TASK_FILTER_TYPE_OPS,
  takesNoValue,
} from '../../../bridge/tasks/task-filter'
import { HOUR_MS } from '../../../bridge/time/time-units'
import { leadingDay, shortDay } from '../../shared/tasks/days'
import { TASK_DATE_PRESET_LABEL, TASK_FILTER_NONE_LABEL, TASK_FILTER_OP_LABEL } from './filter-copy'

const WORKDAY_HOURS = 8
/** So many decimal places of an hour tell any two milliseconds apart. */
const HOUR_DECIMALS_MAX = 7
const NUMBER_RE = /^(-?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?)\s*([a-z%]*)$/
const UNIT_SUFFIXES: Readonly<Record<FilterUnit, readonly string[]>> = {
  plain: [''],
  percent: ['', '%'],
  hours: ['', 'h', 'd'],
}

/** Whether it is complete enough to be sent. */
export function conditionReady({ field, op, value }: FilterCondition, type: FilterFieldType): boolean {
  if (!TASK_FILTER_TYPE_OPS[type].some((allowed) => allowed === op)) return false
  if (takesNoValue(op)) return true
  switch (type) {
    case 'enum':
      return Array.isArray(value) && value.length > 0
    case 'date':
      return op === 'is' ? isPreset(value) : isWholeDay(value)
    case 'text':
      return typeof value === 'string' && value.trim() !== '' && value.length <= TASK_FILTER_LIMITS.text
    case 'number':
      // No task has an estimate of zero: that is "not set".
      return Number.isFinite(value) && !(field === 'estimate' && op === 'eq' && value === 0)
    default:
      return false
  }
}

/** A day input reports the year 0002 at the first digit of 2026. */
function isWholeDay(value: FilterCondition['value']): boolean {
  return typeof value === 'string' && leadingDay(value) === value && !value.startsWith('0')
}

/** With the first operator of the field's type, and no value yet. */
export function newCondition({ key, type }: FilterField): FilterCondition {
  const [op] = TASK_FILTER_TYPE_OPS[type]
  return { field: key, op, value: takesNoValue(op) ? null : emptyValue(type) }
}

/** The condition with another operator. Its value stays where the new operator can use it. */
export function withOp<Condition extends FilterCondition>(condition: Condition, op: string, type: FilterFieldType) {
  return { ...condition, op, value: valueAfterOp(condition, op, type) }
}

function valueAfterOp(old: FilterCondition, op: string, type: FilterFieldType): FilterCondition['value'] {
  if (takesNoValue(op)) return null
  if (type === 'date') return (old.op === 'is') === (op === 'is') ? old.value : ''
  return takesNoValue(old.op) ? emptyValue(type) : old.value
}

function emptyValue(type: FilterFieldType): FilterCondition['value'] {
  if (type === 'enum') return []
  return type === 'number' ? null : ''
}

/** Hours come back as milliseconds, and "1d" is a work day. Null for a text that is no number of this unit. */
export function parseFilterNumber(text: string, unit: FilterUnit = 'plain'): number | null {
  const [, digits, suffix = ''] = NUMBER_RE.exec(text.trim().toLowerCase()) ?? []
  const typed = Number(digits)
  if (!UNIT_SUFFIXES[unit].includes(suffix) || (typed < 0 && unit !== 'plain')) return null
  const value = unit === 'hours' ? Math.round(typed * HOUR_MS * (suffix === 'd' ? WORKDAY_HOURS : 1)) : typed
  return Number.isFinite(value) ? value : null
}

/** The shortest text that `parseFilterNumber` reads back as this number. */
export function formatFilterNumber(value: number, unit: FilterUnit = 'plain'): string {
  if (unit !== 'hours') return unit === 'percent' ? `${value}%` : String(value)
  const hoursTo = (decimals: number) => `${(value / HOUR_MS).toFixed(decimals)}h`
  let decimals = 0
  while (decimals < HOUR_DECIMALS_MAX && parseFilterNumber(hoursTo(decimals), unit) !== value) decimals += 1
  return hoursTo(decimals)
}

/** Empty for an operator that takes no value. */
export function filterValueLabel({ op, value }: FilterCondition, field: FilterField): string {
  if (takesNoValue(op) || value === null) return ''
  if (typeof value === 'number') return formatFilterNumber(value, field.unit)
  if (typeof value === 'object') return value.map((picked) => optionLabel(picked, field)).join(', ')
  if (field.type !== 'date') return value.trim()
  return isPreset(value) ? TASK_DATE_PRESET_LABEL[value] : shortDay(value)
}

/** "Status is To do, Done". */
export function filterChipText(condition: FilterCondition, field: FilterField): string {
  const operator = TASK_FILTER_OP_LABEL[condition.op] ?? condition.op
  return `${field.label} ${operator} ${filterValueLabel(condition, field)}`.trimEnd()
}

function optionLabel(picked: string, { options }: FilterField): string {
  const label = options?.find(({ value }) => value === picked)?.label
  return label ?? (picked === TASK_FILTER_NONE ? TASK_FILTER_NONE_LABEL : picked)
}
