import { isRecord } from '../../contract/bound-answer'
import { labelValue } from './category-labels'

export type CategoryRow = Readonly<Record<string, unknown>>

const MAX_DEPTH = 3
/** Where rows are looked for first. */
const CATEGORY_ROW_KEYS = ['rows', 'data', 'items', 'results', 'records', 'campaigns', 'flows']
/** Records inside a row whose fields are the row's own. */
const CATEGORY_FLATTEN_KEYS = ['attributes', 'properties', 'fields', 'metrics', 'statistics', 'segments']

/** The rows of a payload, wherever they stand in it. */
export function findCategoryRows(data: unknown, depth = 0): CategoryRow[] | null {
  if (depth > MAX_DEPTH) return null
  if (Array.isArray(data)) {
    const rows = data.filter(isRecord).map(flattenCategoryRow)
    return rows.length > 0 ? rows : null
  }
  if (!isRecord(data)) return null
  const named = CATEGORY_ROW_KEYS.filter((key) => Object.hasOwn(data, key))
  const lists = Object.keys(data).filter((key) => !CATEGORY_ROW_KEYS.includes(key) && Array.isArray(data[key]))
  for (const key of [...named, ...lists]) {
    const rows = findCategoryRows(data[key], depth + 1)
    if (rows) return rows
  }
  return null
}

/** The row's own fields win over those of its nested records. */
function flattenCategoryRow(row: CategoryRow): CategoryRow {
  return CATEGORY_FLATTEN_KEYS.reduce((flat, key) => {
    const { [key]: nested, ...own } = flat
    return isRecord(nested) ? { ...nested, ...own } : flat
  }, row)
}

/** Every key of every row, in order of first appearance. */
export function rowKeys(rows: readonly CategoryRow[]): string[] {
  return [...new Set(rows.flatMap((row) => Object.keys(row)))]
}

/** The labels of the rows under a key. Rows without one are left out. */
export function labelsUnder(rows: readonly CategoryRow[], key: string): string[] {
  return rows.flatMap((row) => labelValue(row[key]) ?? [])
}
