/*
 * Keeps a list of steps in state and gives each a random id, so that a row stays the same row when
 * its position or its step changes. The change functions are made once and work on the current
 * list, so several calls in a row add up. `actions` is derived from the rows, without the ids.
 */
import { useMemo, useState } from 'react'
import { randomUuidV4 } from '../../runtime/random-uuid-v4'
import type { AutomationStep } from '../recipe/recipe'

export type ActionRow = { readonly id: string; readonly step: AutomationStep }

const rowOf = (step: AutomationStep): ActionRow => ({ id: randomUuidV4(), step })

/** The actions of a rule in their order, as rows that can be moved. `first` is called once. */
export function useActionRows(first: () => readonly AutomationStep[]) {
  const [rows, setRows] = useState<readonly ActionRow[]>(() => first().map(rowOf))
  const actions = useMemo(() => rows.map(({ step }) => step), [rows])
  const [changes] = useState(() => ({
    // Every step gets a new id here, even one that was in the list before.
    replaceAll: (steps: readonly AutomationStep[]) => setRows(steps.map(rowOf)),
    append: (step: AutomationStep) => setRows((all) => [...all, rowOf(step)]),
    remove: (id: string) => setRows((all) => all.filter((row) => row.id !== id)),
    update: (id: string, change: (step: AutomationStep) => AutomationStep) =>
      setRows((all) => all.map((row) => (row.id === id ? { ...row, step: change(row.step) } : row))),
    /** Gives the row the place of another. */
    move: (id: string, targetId: string) =>
      setRows((all) => {
        // Both places are taken before the row is removed, so it ends at the target's old index:
        // in a, b, c, moving a to c gives b, c, a, and moving c to a gives c, a, b. An unknown id
        // changes nothing.
        const [from, to] = [all.findIndex((row) => row.id === id), all.findIndex((row) => row.id === targetId)]
        const moved = all[from]
        return moved && to >= 0 ? all.toSpliced(from, 1).toSpliced(to, 0, moved) : all
      }),
  }))
  return { rows, actions, ...changes }
}
