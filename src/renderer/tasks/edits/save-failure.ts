// The message for each way in which a save, an add, an undo or a delete can fail.
import type { DesktopApi } from '../../../bridge/contract'
import { errorName } from '../../../bridge/error-name'
import { isRefusedRequest } from '../../../bridge/refused-request'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { TASKS_COPY, UNDO_COPY } from '../common/tasks-copy'
import type { TaskDraft } from './task-draft'

type Tasks = DesktopApi['tasks']

/** Stands in for the answer of a bridge call that was rejected. `isRefused`: nothing was changed. */
export const THROWN: { readonly status: 'thrown'; readonly isRefused?: true } = { status: 'thrown' }

/** What these operations answer when they don't work. */
export type NotDone<Operation extends keyof Tasks> =
  Exclude<Awaited<ReturnType<Tasks[Operation]>>, { status: 'ok' }> | typeof THROWN

export type SaveFailure = { readonly message: string; readonly canRetry: boolean }
/** A failed save of a task's own fields. A retry sends `draft` again. */
export type TaskSaveFailure = SaveFailure & {
  readonly draft: TaskDraft
  /** The message without the fields that it names. */
  readonly reason?: string
}

/** No answer came to a request that may have arrived, or none that could be read. */
export const mayBeDone = (answer: { readonly status: string; readonly mayBeDone?: true; readonly isRefused?: true }) =>
  (answer.status === 'thrown' && !answer.isRefused) || answer.mayBeDone === true

type SaveRefusal = NotDone<'update' | 'place' | 'create' | 'addSubtask'>

const INVALID_COPY = {
  status: TASKS_COPY.saveStatusGone,
  assignee: TASKS_COPY.saveAssigneeGone,
  dates: TASKS_COPY.addDatesRefused,
}

export function saveFailure(result: SaveRefusal, adding = false): SaveFailure {
  const canRetry = result.status === 'unavailable' || result.status === 'thrown'
  return { message: saveMessage(result, adding), canRetry }
}

function saveMessage(result: SaveRefusal, adding: boolean): string {
  switch (result.status) {
    case 'not-found':
    case 'forbidden':
      return adding ? TASKS_COPY.addGone : TASKS_COPY.saveGone
    case 'refused':
      return adding ? TASKS_COPY.addRefused : TASKS_COPY.saveRefused
    case 'invalid':
      return result.field === 'dates' && !adding ? TASKS_COPY.saveDatesRefused : INVALID_COPY[result.field]
    case 'signed-out':
      return TASKS_COPY.saveSignedOut
    case 'needs-workspace':
    case 'workspace-archived':
    case 'not-provisioned':
      return TASKS_COPY.saveWorkspace
    case 'not-available':
    case 'not-configured':
      return TASKS_COPY.saveNotAvailable
    case 'not-placed':
      return TASKS_COPY.placeNotKept
    case 'board-changed':
      return TASKS_COPY.placeBoardChanged
    case 'not-movable':
      return TASKS_COPY.placeNotMovable
    case 'field-refused':
      return result.message
    case 'unavailable':
    case 'thrown':
      if (adding && !('isRefused' in result)) return TASKS_COPY.addUnconfirmed
      return mayBeDone(result) ? NOT_KNOWN : TASKS_COPY.saveFailed
  }
}

export function undoFailure(result: NotDone<'undo'>): string {
  if (mayBeDone(result)) return NOT_KNOWN
  switch (result.status) {
    case 'not-undone':
      return result.message
    case 'not-found':
      return UNDO_COPY.undoGone
    case 'refused':
      return UNDO_COPY.undoRefused
    case 'not-available':
    case 'not-configured':
      return UNDO_COPY.undoNotAvailable
    case 'signed-out':
      return UNDO_COPY.undoSignedOut
    default:
      return UNDO_COPY.undoFailed
  }
}

export function deleteFailure(result: NotDone<'deleteTask'>): string {
  switch (result.status) {
    case 'refused':
      return UNDO_COPY.deleteRefused
    case 'not-available':
    case 'not-configured':
      return UNDO_COPY.deleteNotAvailable
    case 'signed-out':
      return UNDO_COPY.deleteSignedOut
    case 'unavailable':
    case 'thrown':
      return UNDO_COPY.deleteMaybe
    default:
      return UNDO_COPY.deleteFailed
  }
}

/** The `catch` of a bridge call: it logs the error under this event, and answers `THROWN`. */
export function logged(event: string) {
  return (error: unknown) => {
    console.error(event, error)
    return thrown(error)
  }
}

/** The same for a request with a person's own words, which the error's message may quote. */
export function loggedByName(event: string) {
  return (error: unknown) => {
    console.error(event, { error: errorName(error) })
    return thrown(error)
  }
}

const thrown = (error: unknown): typeof THROWN => (isRefusedRequest(error) ? { ...THROWN, isRefused: true } : THROWN)
