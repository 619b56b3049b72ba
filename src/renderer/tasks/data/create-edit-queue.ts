// A change of one field goes through three states:
//   pending  shown at once, and sent after the task's earlier changes have been answered
//   saved    shown with the server's value until a read that started after the answer is on screen
//   failed   no longer shown, and kept with its message for Try again
// Every change takes a rising number. An answer settles only the fields whose newest change is still its own.
// A card's place depends on the moves before it, so moves are sent and shown in the order in which they were made.
import type { Task } from '../../../bridge/tasks/task'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { createSnapshot, withEntry } from '../../shared/reads/create-snapshot'
import { beginUndoableChange } from '../../shared/undo-offers'
import { type BegunWork, beginWork } from '../../shared/unsent/begin-work'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { joinedFailure } from '../edits/joined-failure'
import { logged, mayBeDone, saveFailure, type TaskSaveFailure } from '../edits/save-failure'
import { type CardMove, changeOf, savedValues, type TaskDraft, type TaskDrafts } from '../edits/task-draft'

export type DraftField = keyof TaskDraft
export type OnSaved = (taskId: string, fields: readonly DraftField[], changeId: string) => void
export type OnFailed = (taskId: string, message: string) => void

/** `afterRead` is the number of reads that had started when the save was answered. */
type SavedEntry = { readonly values: TaskDraft; readonly afterRead: number }
/** Its `afterRead` is infinite until it is saved. */
type MoveEntry = CardMove & { readonly number: number; readonly afterRead: number }
type QueueState = {
  readonly moves: readonly MoveEntry[]
  readonly pending: TaskDrafts
  readonly saved: ReadonlyMap<string, readonly SavedEntry[]>
  readonly failures: ReadonlyMap<string, TaskSaveFailure>
}

type Deps = {
  readonly tasks: Pick<typeof vemra.tasks, 'update' | 'place' | 'detail'>
  /** False once the screen has moved on to another person or workspace. What waits is still sent to its own. */
  readonly isCurrent: () => boolean
  readonly startedReads: () => number
  readonly refresh: () => void
  readonly onSaved: OnSaved
  readonly onStored: (task: Task) => void
  readonly onFailed?: OnFailed
  readonly titleOf?: (taskId: string) => string | undefined
}
/** A change belongs to the person, the workspace and the task's title of the moment in which it was made. */
type Begun = BegunWork & { readonly sayFailed: (message: string) => void; readonly isNewest: () => boolean }

const NOT_DONE = { status: 'unavailable', retryAfterMs: null } as const

export function createEditQueue(deps: Deps) {
  const { tasks, isCurrent, startedReads, refresh, onSaved, onStored, onFailed, titleOf } = deps
  const state = createSnapshot<QueueState>({ moves: [], pending: new Map(), saved: new Map(), failures: new Map() })
  const sendChains = new Map<string, Promise<void>>()
  const newest = new Map<string, number>()
  let sequence = 0
  let lastMove = Promise.resolve()

  /** A quiet save is not offered for undo. */
  function save(taskId: string, draft: TaskDraft, quiet = false) {
    const number = ++sequence
    showPending(taskId, draft, number)
    const earlier = sendChains.get(taskId) ?? Promise.resolve()
    const { place } = draft
    const begun = beginChange(taskId)
    const turn = place ? Promise.all([earlier, lastMove]) : earlier
    const answered = turn.then(() => send(taskId, draft, number, quiet, begun))
    // Whatever goes wrong in showing the answer, the next change is sent.
    const sent = holdUntilSent(answered.catch((error) => console.error('tasks.save_not_shown', error)))
    sendChains.set(taskId, sent)
    if (!place) return
    lastMove = sent
    state.change({ moves: [...state.get().moves, { taskId, place, number, afterRead: Number.POSITIVE_INFINITY }] })
  }

  function beginChange(taskId: string): Begun {
    const title = titleOf?.(taskId)
    const say = lateNoteFromHere()
    const isNewest = beginUndoableChange()
    return { ...beginWork(), isNewest, sayFailed: (message) => say(withSubject(message, title)) }
  }

  function showPending(taskId: string, draft: TaskDraft, number: number) {
    for (const field of fieldsOf(draft)) newest.set(`${taskId} ${field}`, number)
    const { pending, failures } = state.get()
    state.change({
      pending: withEntry(pending, taskId, { ...pending.get(taskId), ...draft }),
      failures: withEntry(failures, taskId, unlessRetried(failures.get(taskId), draft)),
    })
  }

  async function send(taskId: string, draft: TaskDraft, number: number, quiet: boolean, begun: Begun) {
    if (begun.isOver()) return
    const { workspaceId } = begun
    const request = draft.place
      ? tasks.place(taskId, draft.place, workspaceId)
      : tasks.update(taskId, changeOf(draft), workspaceId)
    const sent = await request.catch(logged('tasks.save_failed'))
    const answer = (mayBeDone(sent) && !draft.place && (await savedAfterAll(taskId, draft, workspaceId))) || sent
    if (!isCurrent()) {
      if (answer.status !== 'ok') begun.sayFailed(saveFailure(answer).message)
      return
    }

    const stillMine = endPending(taskId, draft, number)
    if (draft.place) endMove(number, answer.status === 'ok')
    if (answer.status !== 'ok') {
      if (stillMine.length > 0) {
        const failure = { ...saveFailure(answer), draft: only(draft, stillMine) }
        setFailure(taskId, joinedFailure(state.get().failures.get(taskId), failure))
      }
      if (answer.status === 'board-changed') refresh()
      return
    }
    const { task } = answer
    const changeId = sent.status === 'ok' && 'changeId' in sent ? sent.changeId : null
    showSaved(taskId, savedValues(draft, task))
    if (task) onStored(task)
    const canOffer = !quiet && begun.isNewest() && stillMine.length === fieldsOf(draft).length
    if (changeId && canOffer) onSaved(taskId, stillMine, changeId)
    // Closing a task can do more on the server, such as making its next repeat.
    if (!task || draft.place || (draft.status && task.status.closed)) refresh()
  }

  /** After a lost answer the task is read, which tells whether it has the change. Null when that fails, too. */
  async function savedAfterAll(taskId: string, draft: TaskDraft, workspaceId: string) {
    const read = await tasks.detail(taskId, workspaceId).catch(logged('tasks.save_unread'))
    if (read.status !== 'ok') return null
    const { task } = read.detail
    const isSaved = JSON.stringify(changeOf(savedValues(draft, task))) === JSON.stringify(changeOf(draft))
    return isSaved ? ({ status: 'ok', task } as const) : NOT_DONE
  }

  function endMove(number: number, isSaved: boolean) {
    const settled = (move: MoveEntry) => (isSaved ? [{ ...move, afterRead: startedReads() }] : [])
    state.change({ moves: state.get().moves.flatMap((move) => (move.number === number ? settled(move) : move)) })
  }

  /** Returns the fields that no newer change has taken over. */
  function endPending(taskId: string, draft: TaskDraft, number: number): DraftField[] {
    const stillMine = fieldsOf(draft).filter((field) => newest.get(`${taskId} ${field}`) === number)
    const { pending } = state.get()
    const rest = without(pending.get(taskId) ?? {}, stillMine)
    state.change({ pending: withEntry(pending, taskId, isEmpty(rest) ? undefined : rest) })
    return stillMine
  }

  /** Older entries stay for their other fields, because a kept answer of another view may still need them. */
  function showSaved(taskId: string, values: TaskDraft) {
    const { saved } = state.get()
    const older = (saved.get(taskId) ?? []).map((entry) => ({
      ...entry,
      values: without(entry.values, fieldsOf(values)),
    }))
    const entries = [...older, { values, afterRead: startedReads() }].filter((entry) => !isEmpty(entry.values))
    state.change({ saved: withEntry(saved, taskId, entries) })
  }

  function setFailure(taskId: string, failure: TaskSaveFailure | undefined) {
    state.change({ failures: withEntry(state.get().failures, taskId, failure) })
    if (failure) onFailed?.(taskId, failure.message)
  }

  return {
    state,
    save,
    retry(taskId: string) {
      const failure = state.get().failures.get(taskId)
      if (failure) save(taskId, failure.draft)
    },
    dismiss: (taskId: string) => setFailure(taskId, undefined),

    /** Shows a task as an undo brought it back. */
    restore(task: Task) {
      if (!isCurrent()) return
      const { title, status, assignee, dueDay, startDay, priority, timelineColor, estimateMs } = task
      showSaved(task.id, { title, status, assignee, dueDay, startDay, priority, timelineColor, estimateMs })
      onStored(task)
    },

    /** Shows the changes of a bulk action. Call what it returns with the ids that were saved: the rest fall back. */
    showChanges(drafts: TaskDrafts) {
      const number = ++sequence
      for (const [taskId, draft] of drafts) showPending(taskId, draft, number)
      return (savedIds: ReadonlySet<string>) => {
        for (const [taskId, draft] of drafts) {
          endPending(taskId, draft, number)
          if (savedIds.has(taskId)) showSaved(taskId, draft)
        }
      }
    },
  }
}

/** What to lay over the answer of read number `shownRead`. */
export function shownDrafts(pending: TaskDrafts, saved: QueueState['saved'], shownRead: number): TaskDrafts {
  const drafts = new Map<string, TaskDraft>()
  const layOver = (taskId: string, draft: TaskDraft) => drafts.set(taskId, { ...drafts.get(taskId), ...draft })
  for (const [taskId, entries] of saved) {
    for (const { values, afterRead } of entries) if (afterRead >= shownRead) layOver(taskId, values)
  }
  for (const [taskId, draft] of pending) layOver(taskId, draft)
  return drafts
}

/** The failure without the fields that are being sent again. */
function unlessRetried(failure: TaskSaveFailure | undefined, draft: TaskDraft): TaskSaveFailure | undefined {
  if (!failure || failure.draft.place || draft.place) return undefined
  const rest = without(failure.draft, fieldsOf(draft))
  return isEmpty(rest) ? undefined : { ...failure, draft: rest }
}

function fieldsOf(draft: TaskDraft): DraftField[] {
  return Object.keys(draft) as DraftField[] // A draft has no other keys.
}

const isEmpty = (draft: TaskDraft) => fieldsOf(draft).length === 0

function only(draft: TaskDraft, fields: readonly DraftField[]): TaskDraft {
  return Object.fromEntries(fields.map((field) => [field, draft[field]]))
}

function without(draft: TaskDraft, fields: readonly DraftField[]): TaskDraft {
  return only(
    draft,
    fieldsOf(draft).filter((field) => !fields.includes(field)),
  )
}
