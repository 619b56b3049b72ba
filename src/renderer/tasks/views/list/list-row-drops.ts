/*
 * Works out which tasks a dragged row carries and turns their drop into a move, a reorder, a
 * refusal message or nothing. A drop on the tree goes straight to `rowMoves.move`. Any other point
 * goes through `planFor`, which finds the section, group and neighbouring task and leaves the
 * decision to `rowDropPlan`. Item keys tie the steps together, since they lead back to a row and,
 * by its indexes, to its section and group.
 */
import type { Task } from '../../../../bridge/tasks/task'
import type { ListContext } from './list-item-view'
import type { ListItem } from './list-items'
import type { RowDropPoint } from './list-row-drag'
import { type RowSide, rowDropPlan } from './row-drop-plan'

type RowItem = Extract<ListItem, { kind: 'row' }>

/** Which tasks a drag of a row carries, and what their drop does. */
export function listRowDrops(items: readonly ListItem[], { shapes, model, selection, rowMoves }: ListContext) {
  const rows = () => items.filter((item) => item.kind === 'row')
  const rowOf = (itemKey: string) => rows().find(({ key }) => key === itemKey)

  function carried(itemKey: string): Task[] {
    const picked = rowOf(itemKey)?.task
    if (!picked) return []
    // An unticked row travels alone: with a and b ticked, picking up c carries c and leaves the
    // selection out.
    if (!selection.has(picked.id)) return [picked]
    const ticked = rows().filter(({ task, depth }) => depth === 0 && selection.has(task.id))
    // Should a task have rows in several sections, keying by id carries it once, in the place of
    // its first row.
    return [...new Map(ticked.map(({ task }) => [task.id, task])).values()]
  }

  /** `pickedKey` is the item that was picked up. */
  function onDrop(tasks: readonly Task[], point: RowDropPoint, pickedKey: string) {
    const ids = tasks.map(({ id }) => id)
    if (point.kind === 'tree') {
      // One task from another list is enough to send all the ids; if all live there already,
      // nothing is sent.
      if (tasks.some(({ listId }) => listId !== point.listId))
        void rowMoves.move(ids, { listId: point.listId }, point.name)
      return
    }
    // A null plan matches none of the three checks, just like `none`, so the drop does nothing.
    const plan = planFor(tasks, point, pickedKey)
    if (plan?.kind === 'refused') rowMoves.say(plan.message)
    if (plan?.kind === 'reorder') void rowMoves.reorder(plan.task, plan.request, plan.show)
    if (plan?.kind === 'move')
      void rowMoves.move(ids, plan.target, plan.destination, { at: plan.show.at, show: plan.show })
  }

  function planFor(tasks: readonly Task[], point: Exclude<RowDropPoint, { kind: 'tree' }>, pickedKey: string) {
    const row = point.kind === 'row' ? rowOf(point.itemKey) : undefined
    const shape =
      point.kind === 'row'
        ? row && shapes[row.sectionIndex]
        : shapes.find(({ section }) => section.list.id === point.listId)
    if (!shape) return null
    const picked = rowOf(pickedKey)
    const from = picked && shapes[picked.sectionIndex]?.section
    const mark = row && shape.groups[row.groupIndex]?.mark
    // `standing` is filled only when the rows were picked up in a section of the same list. It
    // lets a task that is shown here but lives in another list count as being in this one.
    const target = {
      list: shape.section.list,
      groupStatus: mark?.kind === 'status' ? mark.status : null,
      over: row && point.kind === 'row' ? overTask(row, point.side) : null,
      standing: from && from.list.id === shape.section.list.id ? from.tasks : [],
    }
    const order = shape.groups.flatMap((group) => group.tasks)
    return rowDropPlan(tasks, target, order, model.layout)
  }

  /** Beside a subtask, rows land after the task that it belongs to. */
  function overTask(row: RowItem, side: RowSide) {
    if (row.depth === 0) return { taskId: row.task.id, side }
    const all = rows()
    // With rows a, b, c at depths 0, 1, 1, a drop on c looks back past b and lands below a.
    // `indexOf` compares by reference, which works because `rows()` filters the same item objects
    // each time.
    const owner = all.slice(0, all.indexOf(row)).findLast(({ depth }) => depth === 0)
    return { taskId: owner?.task.id ?? row.task.id, side: 'below' } as const
  }

  return { rowKeys: () => rows().map(({ key }) => key), carried, onDrop }
}
