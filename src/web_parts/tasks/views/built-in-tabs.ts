import type { SavedView, SavedViewType } from './saved-view'

/** In lower case, as names are compared. */
const BUILT_IN_LABELS: Readonly<Partial<Record<SavedViewType, string>>> = {
  list: 'list',
  board: 'board',
  calendar: 'calendar',
  workload: 'workload',
}

/** The tab of the same type and name, which stands for a saved view that is named like it. */
export function builtInLabelOf({ name, viewType }: Pick<SavedView, 'name' | 'viewType'>): string | null {
  const label = BUILT_IN_LABELS[viewType]
  return label === name.toLowerCase() ? label : null
}

export function isShownAsTab(view: SavedView): boolean {
  return builtInLabelOf(view) === null
}
