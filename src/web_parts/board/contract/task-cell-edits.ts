import { createContext, useContext } from 'react'

export type TaskCellTarget = { readonly kind: 'title' } | { readonly kind: 'field'; readonly fieldId: string }
export type TaskCellEdit = { readonly taskId: string; readonly target: TaskCellTarget; readonly value: unknown }

export type A2uiTaskCellEdits = {
  /** Answers whether the edit was saved. */
  readonly edit: (edit: TaskCellEdit, previous: unknown) => Promise<boolean>
}

const TaskCellEdits = createContext<A2uiTaskCellEdits | null>(null)

/** For a board whose tables over a List may change its tasks. The app's boards are only read. */
export const A2uiTaskCellEditsProvider = TaskCellEdits.Provider

export function useA2uiTaskCellEdits(): A2uiTaskCellEdits | null {
  return useContext(TaskCellEdits)
}
