/*
 * Holds the wording for loading further tasks or cards, how many are loaded, and why a load
 * failed.
 */
import type { TasksFailReason } from '../common/use-tasks-read'

export const MORE_COPY = {
  loadMore: 'Load more',
  loadingTasks: 'Loading more tasks…',
  loading: 'Loading…',
  cardsKept: 'The ones that are loaded stay.',
  tasksKept: 'The ones above stay.',
}

export const loadedOf = (loaded: number, total: number) => `${loaded} of ${total}`
export const cardsLoadedOf = (loaded: number, total: number) => `${loadedOf(loaded, total)} cards loaded`

/**
 * Each text brings its own colon, so a reason without an entry, such as `thrown`, still leaves a
 * whole sentence.
 */
const REASONS: Partial<Record<TasksFailReason, string>> = {
  unavailable: ': Vemra couldn’t be reached',
  'rate-limited': ': Vemra is busy',
}

/** `things` is "tasks" or "cards". */
export const moreFailed = (things: string, reason: TasksFailReason) =>
  `Couldn’t load more ${things}${REASONS[reason] ?? ''}.`
