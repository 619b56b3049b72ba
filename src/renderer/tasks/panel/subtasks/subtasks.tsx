/*
 * Lists a task's subtasks under a count of the closed ones, and ends in an add button that gives
 * way to a text box. A typed title goes from `AddBox` through its text queue to `onAdd`, whose
 * answer is null or a message of refusal. Nothing is put into the list here: a new subtask appears
 * when the caller passes a new `subtasks`.
 */
import { type KeyboardEvent, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../../bridge/tasks/task-change'
import { cx } from '../../../shared/cx'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import { isEnter, takesEscape } from '../../../shared/fields/typing-keys'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import type { BegunWork } from '../../../shared/unsent/begin-work'
import { RefusedTexts } from '../../common/refused-texts'
import { TaskIcon } from '../../common/task-icon'
import { subtaskLine } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { useTextQueue } from '../../common/use-text-queue'
import { useFocusLater } from '../../pickers/use-focus-later'
import { tidyTitle } from '../../values/task-text'
import { SectionHead, ValueButton, viewOnlyUnless } from '../panel-parts'
import { SubtaskRow, type SubtaskRowProps } from './subtask-row'

type SubtasksProps = Omit<SubtaskRowProps, 'subtask'> & {
  /** Null when they couldn't be read. */
  readonly subtasks: readonly Task[] | null
  /** False when some further down are missing. */
  readonly complete: boolean
  /**
   * False holds back the add button and makes a change of `addAsked` do nothing, but a box that is
   * already open stays open.
   */
  readonly canAdd: boolean
  /** Answers null when it was added, else the message. */
  readonly onAdd: (title: string, begun: BegunWork) => Promise<string | null>
  /** Each change of it opens the add box. */
  readonly addAsked?: number
}

export function Subtasks({ subtasks, complete, canAdd, onAdd, addAsked = 0, ...row }: SubtasksProps) {
  const [isAdding, setAdding] = useState(false)
  // Starts at the value of the first render, so mounting with a number already there doesn't open
  // the box.
  const [askedSeen, setAskedSeen] = useState(addAsked)
  const { ref, focusLater } = useFocusLater<HTMLElement>()
  // State is set while rendering, which React allows when a condition ends it: it renders again at
  // once, and then the two are equal. The change is marked as seen even without `canAdd`, so going
  // from 1 to 2 while adding is off won't open the box later, when it is allowed.
  if (addAsked !== askedSeen) {
    setAskedSeen(addAsked)
    if (canAdd) setAdding(true)
  }
  // Null becomes an empty list for the count and the rows; the messages below still test
  // `subtasks` itself, to tell unread from none.
  const rows = subtasks ?? []
  // Counts closed statuses, whether or not they are done, among the rows at hand.
  const closedCount = rows.filter(({ status }) => status.closed).length

  return (
    <section ref={ref} aria-label={TASKS_COPY.subtasks}>
      <SectionHead
        icon="subtask"
        title={TASKS_COPY.subtasks}
        note={rows.length > 0 ? subtaskLine(closedCount, rows.length) : null}
      />
      {subtasks === null && <p className="py-1 text-muted">{PANEL_COPY.subtasksUnread}</p>}
      <ul className="empty:hidden">
        {rows.map((subtask) => (
          <SubtaskRow key={subtask.id} subtask={subtask} {...row} />
        ))}
      </ul>
      {subtasks !== null && !complete && <p className="py-1 text-muted">{PANEL_COPY.subtasksCut}</p>}
      {isAdding ? (
        <AddBox
          onAdd={onAdd}
          onLeave={() => setAdding(false)}
          onEscape={() => {
            setAdding(false)
            // The input goes away with the focus in it, and the add button isn't there until the
            // next render, so the focus has to be moved later. `onLeave` needs none of this, since
            // a blur means the focus is already going elsewhere.
            focusLater('[data-add-subtask]')
          }}
        />
      ) : (
        <ValueButton
          data-add-subtask
          disabledReason={viewOnlyUnless(canAdd)}
          onClick={() => setAdding(true)}
          className="text-muted"
        >
          <TaskIcon name="plus" className="size-3.5" />
          {PANEL_COPY.addSubtask}
        </ValueButton>
      )}
    </section>
  )
}

/**
 * A blur calls `onLeave` only while `queue.isIdle`; Escape calls `onEscape` without asking the
 * queue.
 */
type AddBoxProps = Pick<SubtasksProps, 'onAdd'> & { readonly onLeave: () => void; readonly onEscape: () => void }

/** It stays open after an add, for the next one. */
function AddBox({ onAdd, onLeave, onEscape }: AddBoxProps) {
  const inputRef = useRef<HTMLInputElement>(null)
  // How the latest add ended. The spoken message also waits for `waiting` to reach 0, so several
  // titles in a row are confirmed once the last is through.
  const [hasAdded, setAdded] = useState(false)
  const sayIfGone = useSayIfGone()
  const queue = useTextQueue(add, tidyTitle)
  const { text, refused, waiting } = queue

  // The refusal is used twice: for `sayIfGone`, and as the answer that the queue gets. Returning
  // null for a refused title would tell the queue that it was added.
  async function add(title: string, begun: BegunWork): Promise<string | null> {
    const refusal = await onAdd(title, begun)
    // A refusal sets this back to false, so that a title refused after one that was added isn't
    // announced as added.
    setAdded(refusal === null)
    if (refusal !== null) sayIfGone(refusal, title)
    return refusal
  }
  function onKeyDown(event: KeyboardEvent) {
    if (takesEscape(event)) onEscape()
    else if (isEnter(event)) queue.submit()
  }

  return (
    <>
      <input
        ref={inputRef}
        // biome-ignore lint/a11y/noAutofocus: the person just asked for this box.
        autoFocus
        dir="auto"
        aria-label={PANEL_COPY.subtaskName}
        placeholder={PANEL_COPY.subtaskName}
        maxLength={TASK_TITLE_MAX}
        autoComplete="off"
        value={text}
        onChange={({ target }) => queue.change(target.value)}
        onKeyDown={onKeyDown}
        onBlur={() => queue.isIdle && onLeave()}
        className={cx(FIELD_CLASS, 'h-8 w-full')}
      />
      <RefusedTexts
        refused={refused}
        onRetry={(text) => {
          // The focus goes back to the input before the retry, so that typing can go on there
          // whatever becomes of the pressed button.
          inputRef.current?.focus()
          queue.retry(text)
        }}
      />
      <p role="status" className="sr-only">
        {hasAdded && waiting === 0 && PANEL_COPY.subtaskAdded}
      </p>
    </>
  )
}
