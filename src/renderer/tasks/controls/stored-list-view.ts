// The web app saves the same record, with column keys of its own and with columns that this app doesn't have.
import type { StoredListView } from '../../../bridge/tasks/saved-views'
import type { FilterCondition } from '../../../bridge/tasks/task-filter'
import { plainCondition } from '../filters/use-task-filters'
import { type ListColumn, TITLE_KEY } from './list-columns'
import type { ListViewChoice } from './list-layout'

/** Every other key is the same in both apps. */
const STORED_KEYS = new Map([
  ['due', 'dueDate'],
  ['start', 'startDate'],
])

/** All that a saved view holds, in this app's terms. */
export type HeldView = { readonly view: ListViewChoice; readonly conditions: readonly FilterCondition[] }

export function heldViewOf(stored: StoredListView, columns: readonly ListColumn[]): HeldView {
  const { sort, group, density, subtasks } = stored
  const appKeys = new Map(columns.map(({ key }) => [storedKey(key), key]))
  const inApp = (keys: readonly string[]) => keys.flatMap((key) => appKeys.get(key) ?? [])
  const sortField = sort && (sort.field === TITLE_KEY ? TITLE_KEY : appKeys.get(sort.field))
  return {
    view: {
      ...{ group, density, subtasks },
      sort: sort && sortField ? { field: sortField, dir: sort.dir } : null,
      hidden: inApp(stored.hiddenColumns),
      order: inApp(stored.columnOrder),
    },
    conditions: stored.conditions.map(plainCondition),
  }
}

/** What `base`, the record it replaces, says about columns that only the web app has is carried over. */
export function storedViewOf(
  { view, conditions }: HeldView,
  columns: readonly ListColumn[],
  base: StoredListView | null,
): StoredListView {
  const drawn = new Set(columns.map(({ key }) => storedKey(key)))
  const hiddenOnWeb = base?.hiddenColumns.filter((key) => !drawn.has(key)) ?? []
  const baseOrder = base?.columnOrder ?? []
  return {
    v: 1,
    sort: view.sort && { field: storedKey(view.sort.field), dir: view.sort.dir },
    conditions: conditions.map(plainCondition),
    group: view.group,
    subtasks: view.subtasks,
    density: view.density,
    hiddenColumns: [...new Set([...hiddenOnWeb, ...view.hidden.map(storedKey)])],
    columnOrder: view.order.length === 0 ? baseOrder : mergedOrder(baseOrder, view.order.map(storedKey), drawn),
    ...(base?.members !== undefined && { members: base.members }),
  }
}

/** The web app's own columns keep their slots, and this app's fill the others in its order. */
function mergedOrder(baseOrder: readonly string[], appOrder: readonly string[], drawn: ReadonlySet<string>): string[] {
  const queue = appOrder.filter((key) => drawn.has(key) || !baseOrder.includes(key))
  const slots = baseOrder.flatMap((key) => (drawn.has(key) ? (queue.shift() ?? []) : key))
  return [...new Set([...slots, ...queue])]
}

const storedKey = (key: string) => STORED_KEYS.get(key) ?? key
