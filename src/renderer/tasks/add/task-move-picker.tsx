/*
 * A picker that moves one task to another list. It reads the lists when it opens, has `moveGroups`
 * turn them into groups, and sends a pick through `move`, which gives the caller either the new
 * list's name or a message and then closes the card. The picker itself shows only the loading, a
 * failed read and a move under way.
 */
import { useState } from 'react'
import type { AddableSpace } from '../../../bridge/tasks/task-change'
import { useRead } from '../../shared/reads/use-read'
import { beginUndoableChange } from '../../shared/undo-offers'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { logged, mayBeDone, type NotDone } from '../edits/save-failure'
import { type Anchored, PickerCard, PickerNote } from '../pickers/picker-card'
import { PickerList } from '../pickers/picker-list'
import { moveGroups } from './move-groups'

const MOVE_COPY = {
  title: 'Move to list',
  loading: 'Loading lists…',
  listsFailed: 'Your lists couldn’t be loaded.',
  notAvailable: 'Moving a task from the app needs a newer version of Vemra.',
  search: 'Search lists',
  noMatch: 'No lists match',
  moving: 'Moving…',
  failed: 'The task wasn’t moved. Try again.',
  invalidList: 'The task wasn’t moved: that list can’t take it.',
  refused: 'The task wasn’t moved: you can view it but not change it.',
  gone: 'The task wasn’t moved: it no longer exists.',
  unreachable: 'The task wasn’t moved: we couldn’t reach Vemra. Check your connection and try again.',
}

export const movedTo = (listName: string) => `Task moved to ${listName}`

/**
 * The loading state isn't listed, since `useRead` adds it.
 */
type ListsState =
  | { readonly status: 'ready'; readonly spaces: readonly AddableSpace[] }
  | { readonly status: 'failed'; readonly message: string }

type TaskMovePickerProps = Anchored & {
  readonly taskId: string
  /** The task's present list. */
  readonly listId: string | null
  readonly onMoved: (listName: string) => void
  readonly onFailed: (message: string) => void
}

/** Moves a task to another list of the workspace, and closes. Its caller says what came of it. */
export function TaskMovePicker({ taskId, listId, onMoved, onFailed, ...card }: TaskMovePickerProps) {
  // An answer other than `ok` is already a failed state when it leaves `readLists`; `rejected` is
  // for a call that throws.
  const { state } = useRead<ListsState>({
    key: 'lists',
    read: readLists,
    rejected: { status: 'failed', message: MOVE_COPY.listsFailed },
    logName: 'tasks.move_lists_unread',
  })
  const [isMoving, setMoving] = useState(false)
  // The task's own list is marked and not left out, so it can be picked, and `move` has to ignore
  // it.
  const groups = state.status === 'ready' ? moveGroups(state.spaces, { current: listId }) : []

  async function move(toListId: string) {
    // A second pick during a move would send the task on to yet another list.
    if (toListId === listId || isMoving) return
    beginUndoableChange()
    // Isn't set back, because the card closes once the answer is in.
    setMoving(true)
    // The answer is used for its status only, so the name for `onMoved` comes from the groups that
    // the pick was made in.
    const picked = groups.flatMap(({ options }) => options).find(({ key }) => key === toListId)
    const answer = await vemra.tasks.moveTask(taskId, toListId).catch(logged('tasks.move_failed'))
    if (answer.status === 'ok') onMoved(picked?.text ?? '')
    else onFailed(moveNotDone(answer))
    // Comes last, so the caller has heard the outcome before the card goes, whether the task moved
    // or not.
    card.onClose()
  }

  return (
    <PickerCard {...card} label={MOVE_COPY.title} width="w-80">
      {/* From the start, so that its search box takes what is typed while the lists load. */}
      <PickerList
        label={MOVE_COPY.title}
        searchLabel={MOVE_COPY.search}
        noMatch={state.status === 'ready' ? MOVE_COPY.noMatch : undefined}
        groups={groups}
        onPick={move}
      />
      {state.status === 'loading' && <PickerNote role="status">{MOVE_COPY.loading}</PickerNote>}
      {state.status === 'failed' && <PickerNote>{state.message}</PickerNote>}
      {isMoving && (
        <div className="sticky bottom-0 border-border border-t bg-elevated">
          <PickerNote role="status">{MOVE_COPY.moving}</PickerNote>
        </div>
      )}
    </PickerCard>
  )
}

async function readLists(): Promise<ListsState> {
  const answer = await vemra.tasks.addableLists()
  if (answer.status === 'ok') return { status: 'ready', spaces: answer.spaces }
  return {
    status: 'failed',
    message: answer.status === 'not-available' ? MOVE_COPY.notAvailable : MOVE_COPY.listsFailed,
  }
}

function moveNotDone(answer: NotDone<'moveTask'>): string {
  // Must come before the switch, whose messages nearly all say that the task wasn't moved. That
  // can't be said when the move may have gone through.
  if (mayBeDone(answer)) return NOT_KNOWN
  switch (answer.status) {
    case 'invalid-list':
      return MOVE_COPY.invalidList
    case 'refused':
      return MOVE_COPY.refused
    case 'not-found':
      return MOVE_COPY.gone
    case 'not-available':
      return MOVE_COPY.notAvailable
    case 'unavailable':
      return MOVE_COPY.unreachable
    default:
      return MOVE_COPY.failed
  }
}
