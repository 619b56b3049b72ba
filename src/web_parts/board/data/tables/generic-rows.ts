import { isRecord } from '../../contract/bound-answer'
import { findCategoryRows } from '../../series/categories/category-rows'
import { DATASET_ROW_KEY } from '../datasets/dataset-limits'

/** Rows, columns and cells of a payload that has no reader of its own. */

export type GenericRow = Readonly<Record<string, unknown>>

/** Holds a row's link, which its first cell opens. */
export const ROW_URL_KEY = 'url'

const MAX_DEPTH = 5
const NOTHING = '—'
const ROW_KEYS = [
  ...['rows', 'results', 'items', 'records', 'data', 'nodes', 'edges', 'issues', 'deals', 'contacts', 'companies'],
  ...['campaigns', 'customers', 'products', 'orders', 'charges', 'payouts', 'invoices', 'subscriptions', 'values'],
]
const FLATTEN_KEYS = ['node', 'fields', 'properties', 'attributes', 'metrics', 'segments']
const PREFERRED_COLS = [
  ...['name', 'dealname', 'firstname', 'lastname', 'title', 'summary', 'key', 'identifier', 'label', 'date'],
  ...['status', 'state', 'priority', 'assignee', 'owner', 'amount', 'value', 'currency'],
]
const NAMED_BY = ['name', 'title', 'displayName', 'label', 'email', 'key']

/** The first list of records, at most five keys deep. A record by itself is no row. */
export function findRows(data: unknown, depth = 0): GenericRow[] | null {
  if (depth > MAX_DEPTH) return null
  if (Array.isArray(data)) {
    const rows = data.filter(isRecord).map(flattenRow)
    return rows.length > 0 ? rows : null
  }
  if (!isRecord(data)) return null
  for (const key of ROW_KEYS) {
    const rows = Object.hasOwn(data, key) ? findRows(data[key], depth + 1) : null
    if (rows) return rows
  }
  return null
}

/**
 * The rows of a payload: a new source can send them under any name. Where a list of rows is there and empty, no other
 * list stands in for it, such as the payload's errors.
 */
export function payloadRows(data: unknown): readonly GenericRow[] | null {
  return findRows(data) ?? (hasEmptyRows(data) ? null : findCategoryRows(data))
}

function hasEmptyRows(data: unknown, depth = 0): boolean {
  if (Array.isArray(data)) return data.length === 0
  if (!isRecord(data) || depth > MAX_DEPTH) return false
  return ROW_KEYS.some((key) => Object.hasOwn(data, key) && hasEmptyRows(data[key], depth + 1))
}

/** How the interfaces of connected tools say that a list goes on. */
const MORE_ROWS_SIGNS: readonly ((payload: GenericRow) => unknown)[] = [
  ({ has_more, hasMore, truncated }) => [has_more, hasMore, truncated].includes(true),
  ({ isLast }) => isLast === false,
  ({ pageInfo }) => isRecord(pageInfo) && pageInfo.hasNextPage === true,
  ({ paging }) => isRecord(paging) && paging.next,
  ({ nextPageToken, next_page_token, next_cursor }) => nextPageToken || next_page_token || next_cursor,
]

/** Whether a payload holds the first page of its rows, by what stands beside them or around them. */
export function saysMoreRows(data: unknown, depth = 0): boolean {
  if (depth > MAX_DEPTH || !isRecord(data)) return false
  if (MORE_ROWS_SIGNS.some((sign) => Boolean(sign(data)))) return true
  const key = ROW_KEYS.find((each) => Object.hasOwn(data, each) && findRows(data[each], depth + 1))
  return key !== undefined && saysMoreRows(data[key], depth + 1)
}

/** Lifts the entries of nested records into the row. The row's own entries win. */
function flattenRow(row: GenericRow): GenericRow {
  const nested = FLATTEN_KEYS.filter((key) => Object.hasOwn(row, key) && isRecord(row[key]))
  if (nested.length === 0) return row
  const flat = new Map<string, unknown>()
  for (const key of nested) {
    for (const [name, value] of Object.entries(row[key] as GenericRow)) {
      if (!Object.hasOwn(row, name)) flat.set(name, value)
    }
  }
  const own = Object.entries(row).filter(([key]) => !nested.includes(key))
  return Object.fromEntries([...own, ...flat])
}

export function renderCell(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'number' || typeof value === 'boolean') return String(value)
  const named = isRecord(value) ? NAMED_BY.map((key) => value[key]).find((name) => typeof name === 'string') : null
  return typeof named === 'string' ? named : NOTHING
}

function inferColumns(rows: readonly GenericRow[], max = 5): string[] {
  const keys = [...new Set(rows.slice(0, 8).flatMap((row) => Object.keys(row)))].filter((key) => !isReserved(key))
  const preferred = PREFERRED_COLS.filter((key) => keys.includes(key))
  const others = keys.filter((key) => !preferred.includes(key))
  return [...preferred, ...others].filter((key) => isFilled(rows, key)).slice(0, max)
}

/** The columns that a table names, as far as rows fill them, else those that say most. */
export function pickColumns(rows: readonly GenericRow[], explicit?: readonly string[], max = 6): string[] {
  const named = (explicit ?? []).filter((key) => key !== ROW_URL_KEY && isFilled(rows, key))
  return named.length > 0 ? named.slice(0, max) : inferColumns(rows, max)
}

/**
 * A copy with sorted keys: two values that differ in their order alone have equal ones.
 *
 * @public
 */
export function canonicalize(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(canonicalize)
  if (!isRecord(value)) return value
  const entries = Object.entries(value).filter(([, member]) => member !== undefined)
  entries.sort(([a], [b]) => (a < b ? -1 : 1))
  return Object.fromEntries(entries.map(([key, member]) => [key, canonicalize(member)]))
}

function isReserved(key: string): boolean {
  return key === ROW_URL_KEY || key === DATASET_ROW_KEY
}

function isFilled(rows: readonly GenericRow[], key: string): boolean {
  return rows.some((row) => Object.hasOwn(row, key) && renderCell(row[key]) !== NOTHING)
}
