import { usePlaceState } from '../data/use-place-state'
import { DEFAULT_CHOICE, type ListViewChoice } from './list-layout'

type Settings = {
  readonly view: ListViewChoice
  /** The person has changed a setting here. Applying a saved view doesn't count. */
  readonly touched: boolean
  /** A saved view has been applied or written here, and isn't applied again after a look at another tab. */
  readonly applied: boolean
  /** The keys of the statuses whose groups are hidden. They are never saved. */
  readonly hidden: readonly string[]
}
const FRESH: Settings = { view: DEFAULT_CHOICE, touched: false, applied: false, hidden: [] }

export type TaskListSettings = ReturnType<typeof useTaskListView>

/** The list view's settings. They last while the place is shown. */
export function useTaskListView(place: string | null) {
  const [settings, update] = usePlaceState(place, FRESH)
  return {
    ...settings,
    change: (fields: Partial<ListViewChoice>) =>
      update((now) => ({ ...now, view: { ...now.view, ...fields }, touched: true })),
    /** The default choice is no saved view: one that comes after a reset to it is applied whole. */
    apply: (view: ListViewChoice) =>
      update((now) => ({ ...now, view, touched: false, applied: now.applied || view !== DEFAULT_CHOICE })),
    markApplied: () => update((now) => ({ ...now, applied: true })),
    hideStatus: (key: string) =>
      update((now) => (now.hidden.includes(key) ? now : { ...now, hidden: [...now.hidden, key] })),
    showStatuses: (keys: readonly string[]) =>
      update((now) => ({ ...now, hidden: now.hidden.filter((key) => !keys.includes(key)) })),
  }
}
