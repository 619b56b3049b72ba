/*
 * Shows a task's changes in a section that opens on demand, and lets a change be undone after a
 * question. Opening mounts the entries, whose hook reads the first page; a row's button only sets
 * the entry to ask about, and confirming sends the undo. Its answer becomes a line above the list,
 * and the history is then read again unless the undo surely didn't happen. Rows are found by DOM
 * id, both to follow a change to the one that undid it and to rescue the focus.
 */
import { useId, useState } from 'react'
import type { HistoryEntry } from '../../../../bridge/tasks/task-detail'
import { Button } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { useNow } from '../../../shared/dates/use-now'
import { QuestionDialog } from '../../../shared/overlays/question-dialog'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { TaskIcon } from '../../common/task-icon'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged, mayBeDone, undoFailure } from '../../edits/save-failure'
import { Age } from '../age'
import { ChipButton, ReadFailed, StatusLine } from '../section-parts'
import { changeSentence, confirmSentence, HISTORY_COPY, ORIGIN_LABELS } from './history-copy'
import { useHistory } from './use-history'

type TaskHistoryProps = {
  readonly taskId: string
  readonly taskTitle: string
  readonly onUndone: () => void
}

/** Nothing is read until it is opened, and closing it forgets what was. */
export function TaskHistory(props: TaskHistoryProps) {
  // One id serves the toggle and the region it controls, and lets the focus find its way back to
  // the toggle.
  const id = useId()
  const [isOpen, setOpen] = useState(false)
  return (
    <section aria-labelledby={`${id}-toggle`}>
      <h3>
        <button
          type="button"
          id={`${id}-toggle`}
          aria-expanded={isOpen}
          aria-controls={isOpen ? id : undefined}
          onClick={() => setOpen(!isOpen)}
          className="flex min-h-8 items-center gap-2 rounded-control type-strong any-pointer-coarse:min-h-11"
        >
          <TaskIcon name="next" className={cx('size-3.5 text-muted', isOpen && 'rotate-90')} />
          {HISTORY_COPY.title}
        </button>
      </h3>
      {isOpen && (
        <div id={id}>
          <HistoryEntries
            key={props.taskId}
            {...props}
            onLeave={() => document.getElementById(`${id}-toggle`)?.focus()}
          />
        </div>
      )}
    </section>
  )
}

/** `onLeave` takes the focus before a new read removes the rows. */
function HistoryEntries({ taskId, taskTitle, onUndone, onLeave }: TaskHistoryProps & { onLeave: () => void }) {
  const { state, reload, readEarlier } = useHistory(taskId)
  // Holds the whole entry, since the question names its field and earlier value. Null keeps the
  // dialog closed.
  const [asking, setAsking] = useState<HistoryEntry | null>(null)
  const [undoingId, setUndoingId] = useState<string | null>(null)
  // Kept apart from the read's state, so the message stays on screen while the list is loading
  // again.
  const [outcome, setOutcome] = useState<string | null>(null)
  const now = useNow()
  const sayIfGone = useSayIfGone()

  // The message is shown here and also handed to `sayIfGone`, for failures that concern the task
  // as a whole.
  function fail(message: string) {
    setOutcome(message)
    sayIfGone(message)
  }

  async function undo({ id }: HistoryEntry) {
    beginUndoableChange()
    // The dialog closes before the wait; from here on the row itself shows that the undo is
    // running.
    setAsking(null)
    setUndoingId(id)
    // The catch turns a rejected call into an answer, so the lines below run either way and the
    // row can't stay busy after a failure.
    const answer = await vemra.tasks.undo(taskId, id).catch(logged('tasks.history_undo_failed'))
    setUndoingId(null)
    // An undo that threw and can't have taken effect leaves the list as it was, so the rows stay
    // and nothing is read. One that may have been done goes on to the message and the new read
    // below.
    if (answer.status === 'thrown' && !mayBeDone(answer)) return fail(HISTORY_COPY.undoFailed)
    if (answer.status === 'ok') {
      setOutcome(HISTORY_COPY.undone)
      onUndone()
    } else {
      fail(undoFailure(answer))
    }
    // Must come before `reload`, which sets the loading state and so takes the rows away. The
    // focus is moved only if it is still in the undone row, so somebody who has gone on elsewhere
    // isn't pulled back.
    if (rowOf(id)?.contains(document.activeElement)) onLeave()
    // Also reached after a refusal, because the rows may be out of date by then.
    reload()
  }

  return (
    <>
      {outcome && <StatusLine isError={outcome !== HISTORY_COPY.undone}>{outcome}</StatusLine>}
      {state.status === 'loading' && <StatusLine>{HISTORY_COPY.loading}</StatusLine>}
      {state.status === 'not-available' && <p className="py-1 text-muted">{HISTORY_COPY.notAvailable}</p>}
      {state.status === 'failed' && <ReadFailed copy={HISTORY_COPY} onRetry={reload} />}
      {state.status === 'ready' && state.entries.length === 0 && state.nextBefore === null && (
        <div className="mt-1 rounded-card border border-border border-dashed p-4 text-center">
          <p className="type-strong">{HISTORY_COPY.emptyTitle}</p>
          <p className="text-muted">{HISTORY_COPY.emptyDescription}</p>
        </div>
      )}
      {state.status === 'ready' && (
        <ol className="empty:hidden">
          {state.entries.map((entry) => (
            <HistoryRow key={entry.id} entry={entry} now={now} undoingId={undoingId} onUndo={() => setAsking(entry)} />
          ))}
        </ol>
      )}
      {state.status === 'ready' && state.nextBefore !== null && (
        <div className="mt-1">
          {state.earlier === 'failed' && <StatusLine isError>{HISTORY_COPY.earlierFailed}</StatusLine>}
          <Button variant="secondary" size="small" busy={state.earlier === 'loading'} onClick={readEarlier}>
            {state.earlier === 'loading' ? HISTORY_COPY.loadingEarlier : HISTORY_COPY.showEarlier}
          </Button>
        </div>
      )}
      <QuestionDialog
        open={asking !== null}
        copy={{
          title: HISTORY_COPY.confirmTitle,
          text: asking ? confirmSentence(asking, taskTitle) : '',
          cancel: HISTORY_COPY.cancel,
          confirm: HISTORY_COPY.confirm,
        }}
        onCancel={() => setAsking(null)}
        onConfirm={() => asking && undo(asking)}
      />
    </>
  )
}

/**
 * The row's DOM id and the lookup below both come from here, so they can't drift apart: change "7"
 * is `change-7`.
 */
const rowId = (changeId: string) => `change-${changeId}`
const rowOf = (changeId: string) => document.getElementById(rowId(changeId))

type HistoryRowProps = { entry: HistoryEntry; now: number; undoingId: string | null; onUndo: () => void }

/**
 * `undoneBy` leads to the row of the undoing change. If that row isn't among the loaded ones, the
 * lookup gives null and the press does nothing.
 */
function HistoryRow({ entry, now, undoingId, onUndo }: HistoryRowProps) {
  const { id, at, origin, undoneBy, canUndo } = entry
  // One undo runs at a time: while "a" is being undone, row "a" is busy and the buttons of the
  // other rows are disabled with a reason.
  const isUndoing = undoingId === id
  return (
    <li
      id={rowId(id)}
      tabIndex={-1}
      className="-mx-2 flex items-start gap-2 rounded-control py-1.5 pl-2 -outline-offset-2"
    >
      <div className="min-w-0 grow">
        <p className="text-secondary wrap-anywhere">{changeSentence(entry)}</p>
        <p className="text-muted type-caption">
          <Age at={at} now={now} />
          {origin && ` · ${ORIGIN_LABELS[origin]}`}{' '}
          {undoneBy && (
            <button
              type="button"
              onClick={() => rowOf(undoneBy.changeId)?.focus()}
              className="hover:text-primary hover:underline"
            >
              · {HISTORY_COPY.undoneBy} {undoneBy.actorName ?? PANEL_COPY.someone}
            </button>
          )}
        </p>
      </div>
      {canUndo && (
        <ChipButton
          icon="undo"
          busy={isUndoing}
          disabledReason={undoingId === null || isUndoing ? null : HISTORY_COPY.undoing}
          onClick={onUndo}
        >
          {isUndoing ? HISTORY_COPY.undoing : HISTORY_COPY.undo}
        </ChipButton>
      )}
    </li>
  )
}
