import type { StoredListView } from '../../../bridge/tasks/saved-views'
import { TASKS_COPY } from '../common/tasks-copy'
import { type ListColumn, TITLE_KEY } from './list-columns'

export type ListGrouping = StoredListView['group']
/** `field` is a column's key, or `TITLE_KEY`. */
export type ListSort = { readonly field: string; readonly dir: 'asc' | 'desc' }
export type ColumnSide = 'before' | 'after'
export type ColumnWidths = Readonly<Record<string, number>>
export type SortField = { readonly key: string; readonly label: string }

/** The settings of one place's list view. */
export type ListViewChoice = Pick<StoredListView, 'group' | 'density' | 'subtasks'> & {
  readonly sort: ListSort | null
  readonly hidden: readonly string[]
  /** Column keys. Empty until an order is chosen. */
  readonly order: readonly string[]
}

/** What is in force once the choice has met the place's columns. */
export type ListLayout = {
  readonly all: readonly ListColumn[]
  readonly shown: readonly ListColumn[]
  readonly sort: ListSort | null
  readonly group: ListGrouping
  readonly groupOptions: readonly ListGrouping[]
}

export const DEFAULT_CHOICE: ListViewChoice = {
  sort: null,
  group: 'status',
  density: 'comfortable',
  subtasks: 'collapsed',
  hidden: [],
  order: [],
}

const ONE_LIST_GROUPINGS: readonly ListGrouping[] = ['none', 'status', 'priority', 'assignee']
/** Each list has statuses of its own, and is a section already. */
const SEVERAL_LISTS_GROUPINGS: readonly ListGrouping[] = ['none', 'priority', 'assignee']

/** `solo`: the place is one list. */
export function listLayout(
  columns: readonly ListColumn[],
  solo: boolean,
  choice: ListViewChoice,
  widths: ColumnWidths = {},
): ListLayout {
  const rank = ({ key }: ListColumn) => (choice.order.includes(key) ? choice.order.indexOf(key) : choice.order.length)
  const all = columns
    .toSorted((one, other) => rank(one) - rank(other))
    .map((column) => ({ ...column, width: widths[column.key] ?? column.width }))
  const notHidden = all.filter(({ key }) => !choice.hidden.includes(key))
  const shown = notHidden.length > 0 ? notHidden : all.slice(0, 1)
  const groupOptions = solo ? ONE_LIST_GROUPINGS : SEVERAL_LISTS_GROUPINGS
  return {
    all,
    shown,
    sort: sortFields(shown).some(({ key }) => key === choice.sort?.field) ? choice.sort : null,
    group: groupOptions.includes(choice.group) ? choice.group : 'none',
    groupOptions,
  }
}

export function sortFields(shown: readonly ListColumn[]): SortField[] {
  const sortable = shown.filter(({ key, detail }) => key !== 'image' && detail?.type !== 'files')
  return [{ key: TITLE_KEY, label: TASKS_COPY.task }, ...sortable.map(({ key, label }) => ({ key, label }))]
}

/** A click on a head sorts up, then down, then not at all. */
export function nextSort(sort: ListSort | null, field: string): ListSort | null {
  if (sort?.field !== field) return { field, dir: 'asc' }
  return sort.dir === 'asc' ? { field, dir: 'desc' } : null
}

export function movedColumnOrder(order: readonly string[], key: string, target: string, side: ColumnSide): string[] {
  if (key === target || !order.includes(key) || !order.includes(target)) return [...order]
  const others = order.filter((other) => other !== key)
  return others.toSpliced(others.indexOf(target) + (side === 'after' ? 1 : 0), 0, key)
}
