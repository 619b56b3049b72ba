import { useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react'
import type { SavedListView, StoredListView } from '../../../bridge/tasks/saved-views'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { type TasksAnswer, useRetryWith, useTasksRead } from '../common/use-tasks-read'
import { usePlaceState } from '../data/use-place-state'
import { loggedByName, mayBeDone, type NotDone } from '../edits/save-failure'
import { scopeKey } from '../screen/placed-scope'
import type { ListColumn } from './list-columns'
import { DEFAULT_CHOICE } from './list-layout'
import { type HeldView, heldViewOf, storedViewOf } from './stored-list-view'
import { offReason } from './use-list-fields'
import { SAVED_VIEW_COPY } from './view-copy'

const DEFAULT_VIEW: HeldView = { view: DEFAULT_CHOICE, conditions: [] }

/** `said` is the outcome of the last save in this place. */
export type ViewSaveOffer =
  | { readonly offered: true; readonly saving: boolean; readonly said: string | null; readonly save: () => void }
  | { readonly offered: false; readonly reason: string }

type SaveState = {
  /** The answer of a save, which replaces that of the read. */
  readonly written: SavedListView | null
  /** The view that was read has been applied, or passed over. */
  readonly handled: boolean
  readonly saving: boolean
  readonly said: string | null
}
const FRESH: SaveState = { written: null, handled: false, saving: false, said: null }

type SavedListViewOptions = {
  readonly userId: string
  readonly scope: TaskScope | null
  /** Empty until the place's list has been read. */
  readonly columns: readonly ListColumn[]
  readonly current: HeldView
  /** The person has changed a setting here. A saved view that lands late then brings only its filter. */
  readonly touched: boolean
  /** There is a filter, or a saved view was applied or written here before. None is applied then. */
  readonly keepsFilter: boolean
  /** Does nothing once another place is shown. */
  readonly apply: (view: HeldView) => void
  readonly onSave: () => void
  readonly say: (text: string) => void
}

/** Reads a place's saved view, applies it once, and saves the current settings over it. */
export function useSavedListView(options: SavedListViewOptions) {
  const { userId, scope, columns, current, touched, keepsFilter, apply, onSave, say } = options
  const readScope = useInboxScope(userId).key
  const ask = readScope === null || !scope ? null : JSON.stringify([readScope, scopeKey(scope), 'saved-view'])
  const savedRead = useTasksRead(ask, ask, () => readSavedView(scope))
  const read = savedRead.state
  useRetryWith(columns, savedRead) // Every read of the view brings new columns.
  const [{ written, handled, saving, said }, update] = usePlaceState(ask, FRESH)
  const change = (fields: Partial<SaveState>) => update((now) => ({ ...now, ...fields }))

  const isKnown = read.status === 'ready' && !read.pending && columns.length > 0
  const saved = isKnown ? (written ?? read.data) : null
  const baseline = useMemo(() => (saved ? heldViewOf(saved.view, columns) : DEFAULT_VIEW), [saved, columns])

  const applyOnce = useEffectEvent(() => {
    change({ handled: true })
    if (saved && !keepsFilter) apply(touched ? { ...baseline, view: current.view } : baseline)
  })
  useLayoutEffect(() => {
    if (isKnown && !handled) applyOnce()
  }, [isKnown, handled])

  /** The view of a save that got no answer, as text. */
  const unanswered = useRef<string | null>(null)
  async function save() {
    if (!scope || saving) return
    beginUndoableChange()
    onSave()
    change({ saving: true })
    const view = storedViewOf(current, columns, saved?.view ?? null)
    const send = async (basedOn: string | null) => {
      const answer = await vemra.tasks.saveListView(scope, view, basedOn).catch(loggedByName('tasks.view_save_failed'))
      if (!mayBeDone(answer)) return answer
      const read = await readSavedView(scope).catch(loggedByName('tasks.view_unread'))
      const stored = read.status === 'ok' ? read.data : null
      return stored && textOf(stored.view) === textOf(view) ? ({ status: 'ok', saved: stored } as const) : answer
    }
    let answer = await send(saved?.updatedAt ?? null)
    // The stored view may be the person's own, whose answer was lost.
    if (answer.status === 'conflict' && textOf(answer.saved.view) === unanswered.current) {
      answer = await send(answer.saved.updatedAt)
    }
    unanswered.current = mayBeDone(answer) ? textOf(view) : null
    const message = answer.status === 'ok' ? SAVED_VIEW_COPY.saved : notSavedMessage(answer)
    change({ saving: false, said: message, ...('saved' in answer && { written: answer.saved }) })
    if (answer.status === 'conflict') apply(heldViewOf(answer.saved.view, columns))
    say(message)
  }

  const offer: ViewSaveOffer = isKnown
    ? { offered: true, saving, said, save: () => void save() }
    : { offered: false, reason: SAVED_VIEW_COPY[offReason(read)] }
  return { baseline, offer }
}

/** Equal for equal views, whatever the order of their keys. */
const textOf = (view: StoredListView) => JSON.stringify(Object.entries(view).sort())

async function readSavedView(scope: TaskScope | null): Promise<TasksAnswer<SavedListView | null>> {
  if (!scope) return { status: 'ok', data: null }
  const answer = await vemra.tasks.savedListView(scope)
  return answer.status === 'ok' ? { status: 'ok', data: answer.saved } : answer
}

function notSavedMessage(answer: NotDone<'saveListView'>): string {
  if (mayBeDone(answer)) return NOT_KNOWN
  switch (answer.status) {
    case 'conflict':
      return SAVED_VIEW_COPY.newerKept
    case 'invalid':
      return SAVED_VIEW_COPY.invalid
    case 'not-found':
      return SAVED_VIEW_COPY.gone
    case 'refused':
      return SAVED_VIEW_COPY.refused
    case 'not-available':
    case 'not-configured':
      return SAVED_VIEW_COPY.offNotAvailable
    case 'signed-out':
      return SAVED_VIEW_COPY.signedOut
    default:
      return SAVED_VIEW_COPY.failed
  }
}
