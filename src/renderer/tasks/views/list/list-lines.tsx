// The lines between the rows that say what is loading and what has failed.
import { Button } from '../../../shared/controls/button'
import { IconButton } from '../../../shared/controls/icon-button'
import { RetryButton } from '../../../shared/controls/retry-button'
import { cx } from '../../../shared/cx'
import { Spinner } from '../../../shared/states/spinner'
import { TaskIcon } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import { MORE_COPY, moreFailed } from '../../data/more-copy'
import type { PageEntry } from '../../data/use-task-more'
import type { SaveFailure } from '../../edits/save-failure'
import { CutText } from '../../pickers/picker-list'
import { indentOf, LINE_CLASS } from './list-look'

const SUBTASKS_COPY = { loading: 'Loading subtasks…', failed: 'Couldn’t load the subtasks.' }

/** From the page's margin to where a row's title begins. */
const TITLE_INSET_CLASS = 'ml-7'

type ListRowFailureProps = {
  readonly failure: SaveFailure
  readonly onRetry: () => void
  readonly onDismiss: () => void
}

/**
 * Dismissing is offered for every failure, a retry just for those that allow one.
 */
export function ListRowFailure({ failure, onRetry, onDismiss }: ListRowFailureProps) {
  return (
    <div role="alert" className={cx(LINE_CLASS, 'tone-red')}>
      <FailureText>{failure.message}</FailureText>
      {failure.canRetry && <RetryButton size="small" onClick={onRetry} />}
      <IconButton label={TASKS_COPY.dismiss} size="icon-small" onClick={onDismiss}>
        <TaskIcon name="close" />
      </IconButton>
    </div>
  )
}

/** A line has the height for two rows of small text, so that a failure is read in full. */
const FailureText = ({ children }: { readonly children: string }) => (
  <span data-tip-cut className={cx(TITLE_INSET_CLASS, 'line-clamp-2 type-caption')}>
    {children}
  </span>
)

type SubtasksNoteProps = { readonly state: 'loading' | 'failed'; readonly depth: number; readonly onRetry: () => void }

/**
 * `depth` is that of the missing subtasks, one more than their parent's. The text is indented by
 * one step less, in line with the parent: under a top row `depth` is 1 and the indent 0, and at
 * depth 3 it is 40 pixels.
 */
export function SubtasksNote({ state, depth, onRetry }: SubtasksNoteProps) {
  const isFailed = state === 'failed'
  // The key makes React put in a new element when loading turns into failure. The alert then
  // enters the page as a whole, instead of an existing status line changing its role.
  return (
    <div
      key={state}
      role={isFailed ? 'alert' : 'status'}
      className={cx(LINE_CLASS, isFailed ? 'text-destructive' : 'text-muted')}
    >
      <span style={{ paddingLeft: indentOf(depth - 1) }} className={cx(TITLE_INSET_CLASS, 'truncate')}>
        {SUBTASKS_COPY[state]}
      </span>
      {isFailed && <RetryButton size="small" onClick={onRetry} />}
    </div>
  )
}

/**
 * Shows where the paging of one section stands. `load` serves both the first request and the
 * retry, so a failed page is asked for again in the same way.
 */
export function ListMoreRow({ more: { state, load }, unavailable }: { more: PageEntry; unavailable: boolean }) {
  // Comes before the state, so no button is offered when further pages can't be loaded at all,
  // whatever the state says.
  if (unavailable) {
    return (
      <p className={cx(LINE_CLASS, 'text-muted')}>
        <CutText className={TITLE_INSET_CLASS}>{TASKS_COPY.moreOnWeb}</CutText>
      </p>
    )
  }
  switch (state.status) {
    case 'loading':
      return (
        <p role="status" aria-busy className={cx(LINE_CLASS, 'text-muted *:first:mx-1')}>
          <Spinner size="small" />
          {MORE_COPY.loadingTasks}
        </p>
      )
    case 'failed':
      // Both sentences are joined into one string because `FailureText` takes a single string,
      // which it clamps to two lines.
      return (
        <div role="alert" className={cx(LINE_CLASS, 'text-destructive')}>
          <FailureText>{`${moreFailed('tasks', state.reason)} ${MORE_COPY.tasksKept}`}</FailureText>
          <RetryButton size="small" onClick={load} />
        </div>
      )
    case 'idle':
      return (
        <div className={LINE_CLASS}>
          <Button variant="secondary" size="small" className={TITLE_INSET_CLASS} onClick={load}>
            {MORE_COPY.loadMore}
          </Button>
        </div>
      )
  }
}
