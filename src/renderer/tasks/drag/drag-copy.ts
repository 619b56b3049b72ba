/*
 * Gathers the texts for dragging cards on the board and rows in the list, in one record for each,
 * with functions where a title has to be filled in.
 */
import { taskCount } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { cancelled, pickedUp } from '../edits/drop-place'
import { ROW_COPY } from '../views/row-copy'

/**
 * Ends the instructions of both records, so the keys named here have to be right for cards and
 * rows alike.
 */
const DROP_HELP = 'Press Space or Enter to drop it, or Escape to cancel.'

/**
 * `cannotMove` is the text that `saveFailure` gives for a refused save, so a change to that
 * wording shows up here too.
 */
export const BOARD_DRAG_COPY = {
  pickedUp,
  cancelled,
  untitled: ROW_COPY.untitled,
  cannotMove: TASKS_COPY.saveRefused,
  handleHint: 'Drag to move, or press Space',
  instructions: `Press Space to pick up the card. Left and Right choose a column, Up and Down a place in its own. ${DROP_HELP}`,
}

export const ROW_DRAG_COPY = {
  pickedUp,
  cancelled,
  taskCount,
  untitled: ROW_COPY.untitled,
  notMoved: (title: string) => `Didn’t move ${title}.`,
  instructions: `Press Space to pick up the row. Up and Down choose its place. ${DROP_HELP}`,
  sortedOff: 'Tasks can’t be put in an order of your own while the list is sorted, or grouped by priority or assignee.',
  homesDiffer:
    'These tasks can’t be put there together: some of them belong to another list, and moving them would take them out of it.',
  reordered: (title: string) => `Moved “${title}”`,
  reorderBlocked: 'This list doesn’t allow the task in that place.',
  reorderStatus: 'That status isn’t on this list any more.',
  reorderStale: 'The list changed meanwhile, so the task is back. Try again.',
  reorderFailed: 'Couldn’t move the task — try again',
}
