/*
 * Holds what narrows a place's tasks (filters, search text and the saved filter they came from)
 * and the list of saved filters for that place. Both are kept by usePlaceState under a key made
 * from the place, and callers get values and functions as one control. Reads and saves go through
 * the vemra bridge for a scope and a view. A save counts as made once its filter is in the answer
 * or found in a fresh list. It then joins the held list, and is marked as open if the filters
 * haven't changed.
 */
import type { SavedFilter, SavedFilterView } from '../../../bridge/tasks/saved-views'
import type { NarrowingFilters, TaskNarrowing } from '../../../bridge/tasks/task-narrowing'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { beginUndoableChange } from '../../shared/undo-offers'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { usePlaceState } from '../data/use-place-state'
import { loggedByName, mayBeDone } from '../edits/save-failure'
import { NARROW_COPY } from './narrow-copy'

type Held = TaskNarrowing & { readonly savedName: string | null }
export type SavedFilters =
  | { readonly status: 'idle' | 'loading' | 'not-available' | 'failed' }
  | { readonly status: 'ready'; readonly list: readonly SavedFilter[] }
type SaveResult = { readonly saved: true } | { readonly saved: false; readonly message: string }

const NO_FILTERS: NarrowingFilters = { status: [], assignee: [], due: null, folder: [] }
const NO_NARROWING: Held = { filters: NO_FILTERS, q: '', viewId: null, savedName: null }
const IDLE: SavedFilters = { status: 'idle' }
/**
 * Statuses without an entry get the general saveFailed text in notSaved.
 */
const SAVE_FAILURES: Readonly<Record<string, string>> = {
  invalid: NARROW_COPY.saveInvalid,
  'not-available': NARROW_COPY.saveNotAvailable,
  refused: NARROW_COPY.saveRefused,
}

export type NarrowingControl = ReturnType<typeof useViewNarrowing>

/**
 * The quick filters and the search text of a place's board or calendar, and its saved filters. The server applies them.
 * `opened` is a saved view that was opened on the place: it begins with its own filters, and takes them with it.
 */
export function useViewNarrowing(
  place: string | null,
  scope: TaskScope | null,
  view: SavedFilterView,
  opened: SavedFilter | null = null,
) {
  // A view opened on a place has a key of its own, so its filters don't mix with the place's:
  // place 'p' and view '7' give 'p/7'. The list of saved filters below uses the plain place, and
  // so is shared by both.
  const [{ savedName, ...narrowing }, update] = usePlaceState(
    opened ? `${place}/${opened.id}` : place,
    opened ? heldOf(opened, '') : NO_NARROWING,
  )
  const [saved, updateSaved] = usePlaceState<SavedFilters>(place, IDLE)

  function setFilters(filters: NarrowingFilters) {
    // Filters set by hand no longer match a saved one, so viewId and savedName go back to null.
    // Only the search text is carried over.
    update(({ q }) => ({ ...NO_NARROWING, filters, q }))
  }
  function openSaved(filter: SavedFilter | null) {
    if (filter) update(({ q }) => heldOf(filter, q))
    else setFilters(NO_FILTERS)
  }

  async function readSaved() {
    if (!scope) return
    updateSaved(() => ({ status: 'loading' }))
    const answer = await vemra.tasks.savedFilters(scope, view).catch(loggedByName('tasks.saved_filters_failed'))
    if (answer.status === 'ok') updateSaved(() => ({ status: 'ready', list: answer.savedFilters }))
    else updateSaved(() => ({ status: answer.status === 'not-available' ? answer.status : 'failed' }))
  }

  /** After a save whose answer was lost. A second one would add the filter again. */
  async function findNew(name: string) {
    // Without a list from before the save, an older filter of the same name couldn't be told from
    // the new one.
    if (!scope || saved.status !== 'ready') return undefined
    const answer = await vemra.tasks.savedFilters(scope, view).catch(loggedByName('tasks.saved_filters_failed'))
    if (answer.status !== 'ok') return undefined
    // `saved` is the list as it was when the save began. If it held 'Mine' with id 1 and the fresh
    // list has 'Mine' with ids 1 and 2, the one with id 2 is found.
    return answer.savedFilters.find((filter) => filter.name === name && !saved.list.some(({ id }) => id === filter.id))
  }

  async function save(name: string): Promise<SaveResult> {
    const { filters } = narrowing
    if (!scope || !filtersNarrow(filters)) return { saved: false, message: NARROW_COPY.saveFirst }
    beginUndoableChange()
    const answer = await vemra.tasks
      .saveFilter(scope, { name: name.trim(), view, filters })
      .catch(loggedByName('tasks.save_filter_failed'))
    // Only an answer that leaves the outcome open leads to a second read. A plain refusal gives
    // false here and is reported below.
    const savedFilter = answer.status === 'ok' ? answer.savedFilter : mayBeDone(answer) && (await findNew(name.trim()))
    if (!savedFilter) return { saved: false, message: notSaved(answer) }
    // Filters that were changed meanwhile are no longer the saved ones.
    update((now) => (now.filters === filters ? { ...now, viewId: savedFilter.id, savedName: savedFilter.name } : now))
    updateSaved((now) => (now.status === 'ready' ? { ...now, list: [...now.list, savedFilter] } : now))
    return { saved: true }
  }

  return {
    ...{ narrowing, savedName, saved, setFilters, openSaved, readSaved, save },
    narrows: narrows(narrowing),
    // Searching keeps viewId, so a saved filter stays marked as open while its tasks are searched.
    setQuery: (q: string) => update((now) => ({ ...now, q })),
    clear: () => update(() => NO_NARROWING),
  }
}

function notSaved(answer: { readonly status: string; readonly mayBeDone?: true }): string {
  return mayBeDone(answer) ? NOT_KNOWN : (SAVE_FAILURES[answer.status] ?? NARROW_COPY.saveFailed)
}

const heldOf = ({ id, name, filters }: SavedFilter, q: string): Held => ({ filters, q, viewId: id, savedName: name })

export function filtersCount({ status, assignee, due, folder }: NarrowingFilters): number {
  // A due filter counts as one, whatever it holds: two statuses, one folder and a due filter make
  // 4.
  return status.length + assignee.length + folder.length + (due ? 1 : 0)
}

export const filtersNarrow = (filters: NarrowingFilters) => filtersCount(filters) > 0

export const narrows = ({ filters, q }: TaskNarrowing) => filtersNarrow(filters) || q.trim() !== ''
