// What the panel saves itself. The task's own fields go through its host's edit queue instead.

import { useRef, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import type { FieldWrite, PanelField } from '../../../bridge/tasks/task-fields'
import { beginUndoableChange } from '../../shared/undo-offers'
import { type BegunWork, beginWork } from '../../shared/unsent/begin-work'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { TASKS_COPY } from '../common/tasks-copy'
import { useAddOnce } from '../common/use-add-once'
import { useSayIfGone } from '../common/use-say-if-gone'
import { logged, mayBeDone, saveFailure } from '../edits/save-failure'
import { applyDraft, changeOf, type TaskDraft, type TaskDrafts } from '../edits/task-draft'
import { fieldAfterSave, holdsSeveral, ownFieldChange } from '../values/panel-field-values'
import { type TaskDetailRead, withSavedTask } from './use-task-detail'

/** Changes of subtasks. Each shows at once, and falls back with a message when it is refused. */
export function usePanelSaves({ patch, refresh }: TaskDetailRead, onSaved?: () => void) {
  const [pending, setPending] = useState<TaskDrafts>(new Map())
  const [message, setMessage] = useState<string | null>(null)
  const sayIfGone = useSayIfGone()
  /** By subtask id, its newest save. */
  const newestSaves = useRef(new Map<string, Promise<unknown>>())

  async function save({ id, title }: Task, draft: TaskDraft) {
    beginUndoableChange()
    setMessage(null)
    setPending((drafts) => new Map(drafts).set(id, { ...drafts.get(id), ...draft }))
    // One after the other, so that a quick second change can't be overtaken by the first.
    const { workspaceId, isOver } = beginWork()
    const send = async () =>
      isOver()
        ? ({ status: 'signed-out' } as const)
        : vemra.tasks.update(id, changeOf(draft), workspaceId).catch(logged('tasks.subtask_save_failed'))
    const saving = holdUntilSent(newestSaves.current.get(id)?.then(send) ?? send())
    newestSaves.current.set(id, saving)
    const answer = await saving
    if (newestSaves.current.get(id) === saving) {
      newestSaves.current.delete(id)
      setPending((drafts) => new Map([...drafts].filter(([taskId]) => taskId !== id)))
    }
    if (answer.status === 'ok') {
      patch((detail) => withSavedTask(detail, answer.task))
      return onSaved?.()
    }
    const failure = saveFailure(answer)
    setMessage(failure.message)
    sayIfGone(failure.message, title)
    if (failure.canRetry) refresh() // It may have gone through.
  }

  return {
    shown: (task: Task) => applyDraft(task, pending.get(task.id)),
    save: (task: Task, draft: TaskDraft) => void save(task, draft),
    message,
    dismiss: () => setMessage(null),
  }
}

/** Saves whose section shows the outcome. None rejects. */
export function useDirectSaves(taskId: string, { state, patch, refresh }: TaskDetailRead, onSaved?: () => void) {
  const { addOnce } = useAddOnce()

  async function readDescription(): Promise<string | null> {
    const answer = await vemra.tasks.detail(taskId).catch(logged('tasks.description_unread'))
    return answer.status === 'ok' ? (answer.detail.description ?? '') : null
  }

  /** The field as it is stored now. Null if it is gone, undefined if that can't be read. */
  async function readField(fieldId: string, workspaceId: string): Promise<PanelField | null | undefined> {
    const answer = await vemra.tasks.detail(taskId, workspaceId).catch(logged('tasks.field_unread'))
    if (answer.status !== 'ok' || !answer.detail.fields) return undefined
    return answer.detail.fields.find(({ id }) => id === fieldId) ?? null
  }

  return {
    readDescription,

    /** Null when it was added, else the message. */
    async addSubtask(title: string, { workspaceId }: BegunWork): Promise<string | null> {
      const answer = await addOnce({
        content: title,
        knownIds: () => new Set(state.status === 'ready' ? state.detail.subtasks[taskId]?.map(({ id }) => id) : []),
        send: () => vemra.tasks.addSubtask(taskId, { title }, workspaceId).catch(logged('tasks.subtask_add_failed')),
        async findNew(knownIds) {
          const read = await vemra.tasks.detail(taskId, workspaceId).catch(logged('tasks.subtasks_unread'))
          if (read.status !== 'ok' || read.detail.unread.includes('subtasks')) return null
          const subtasks = read.detail.subtasks[taskId] ?? []
          return subtasks.filter((subtask) => !knownIds.has(subtask.id) && subtask.title === title)
        },
      })
      const isAdded = answer.status === 'ok' || answer.status === 'arrived'
      const failure = isAdded ? null : saveFailure(answer, mayBeDone(answer))
      // An add that wasn't confirmed may have arrived, and must show before it is tried again.
      if (!failure || failure.canRetry) refresh()
      if (!failure) onSaved?.()
      return failure?.message ?? null
    },

    /** `opened` is the field as the person saw it. Null when it was saved, else the message. */
    async saveField(opened: PanelField, edited: FieldWrite, begun: BegunWork): Promise<string | null> {
      if (begun.isOver()) return null // Nobody of theirs is left to tell.
      const { id } = opened
      const stored = holdsSeveral(edited) ? await readField(id, begun.workspaceId) : null
      if (stored === undefined) return TASKS_COPY.saveFailed
      const value = stored ? ownFieldChange(opened, edited, stored) : edited
      const answer = await vemra.tasks
        .update(taskId, { fields: { [id]: value } }, begun.workspaceId)
        .catch(logged('tasks.field_save_failed'))
      if (mayBeDone(answer)) refresh()
      if (answer.status !== 'ok') return saveFailure(answer).message
      const saved = (field: PanelField) => (field.id === id ? fieldAfterSave(stored ?? field, value) : field)
      patch((detail) => ({ ...detail, fields: detail.fields?.map(saved) ?? null }))
      onSaved?.()
      return null
    },

    async saveDescription(description: string): Promise<boolean> {
      beginUndoableChange()
      const answer = await vemra.tasks.update(taskId, { description }).catch(logged('tasks.description_save_failed'))
      const isSaved = answer.status === 'ok' || (mayBeDone(answer) && (await readDescription()) === description)
      if (!isSaved) return false
      patch((detail) => ({ ...detail, description }))
      onSaved?.()
      return true
    },
  }
}
