/*
 * Turns the state of a task page's read into what is on screen: a skeleton, a message, a workspace
 * choice or the page. Ready data goes through one of two small components, whose hook decides
 * which read is shown, and on to the caller's function with that read's number. An error boundary
 * around it puts a message in place of a page that throws. Outside the hidden state, one scrolling
 * element holds all of this, and its ref goes to the hook that holds new reads back.
 */
import { type ReactNode, useRef } from 'react'
import { errorName } from '../../../bridge/error-name'
import { RetryButton } from '../../shared/controls/retry-button'
import { cx } from '../../shared/cx'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { InboxWorkspaceChoice } from '../../shared/workspace/inbox-workspace-choice'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { OpenOnWeb, TasksFailed, TasksMessage, TasksNotAvailable, TasksSignedOut } from '../common/tasks-states'
import type { TasksRead } from '../common/use-tasks-read'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { type PageRead, useFreshRead, useUnhurriedRead } from './use-unhurried-read'

export type TaskPageWords = {
  readonly failedTitle: string
  readonly notAvailableTitle: string
  readonly notAvailable: string
}

type StatesProps<Data> = {
  /** Named in the log. */
  readonly name: string
  readonly read: TasksRead<Data>
  readonly words: TaskPageWords
  readonly skeleton: ReactNode
  /** The page takes new data as it comes. Any other page is keyed by `shownRead`, and isn't replaced while in use. */
  readonly takesNewReads?: boolean
  /**
   * Use the data and number given here, not those of `read`: a page in use may still be showing an
   * older read.
   */
  readonly children: (data: Data, shownRead: number) => ReactNode
}

/** A task page below the tabs, or what stands in its place while there is none. */
export function TaskWebPageStates<Data>({ name, read, words, skeleton, takesNewReads, children }: StatesProps<Data>) {
  const { state } = read
  const pageRef = useRef<HTMLDivElement>(null)
  // The return comes after useRef, so the order of hooks is the same in every state.
  if (state.status === 'hidden') return null
  // Each way of taking reads has its own hook, and a hook can't be chosen by a condition, so a
  // component is chosen instead. Changing `takesNewReads` on a mounted page would therefore
  // remount it.
  const Page = takesNewReads ? FreshPage : UnhurriedPage
  // Older data is still shown while the new is read. Both kinds of page are marked busy, but only
  // one that takes new reads dims, and after 200 ms, so a quick read causes no flicker.
  const isPending = state.status === 'ready' && state.pending
  return (
    <div
      ref={pageRef}
      data-view-area
      tabIndex={-1}
      aria-busy={isPending}
      className={cx(
        'relative min-h-0 flex-1 overflow-y-auto outline-hidden transition-opacity duration-150',
        isPending && takesNewReads && 'opacity-60 delay-200',
      )}
    >
      {state.status === 'loading' && skeleton}
      {state.status === 'signed-out' && <TasksSignedOut />}
      {state.status === 'failed' && (
        <TasksFailed title={words.failedTitle} reason={state.reason} retrying={read.reading} onRetry={read.retry} />
      )}
      {state.status === 'not-available' && (
        <TasksNotAvailable words={{ title: words.notAvailableTitle, text: words.notAvailable }} />
      )}
      {state.status === 'needs-workspace' && <WorkspaceChoice />}
      {state.status === 'ready' && (
        <TaskWebPartFailed name={name}>
          <Page newest={{ ...read, data: state.data }} pageRef={pageRef}>
            {children}
          </Page>
        </TaskWebPartFailed>
      )}
    </div>
  )
}

type PageProps<Data> = {
  readonly newest: PageRead<Data>
  readonly pageRef: React.RefObject<HTMLDivElement | null>
  readonly children: StatesProps<Data>['children']
}

/**
 * Calling `children` here, below the error boundary, means that an error thrown by the caller's
 * function is caught as well.
 */
function FreshPage<Data>({ newest, children }: PageProps<Data>) {
  const shown = useFreshRead(newest)
  return children(shown.data, shown.shownRead)
}

/**
 * The ref lets the hook look at the page's element when a newer read waits to replace the shown
 * one.
 */
function UnhurriedPage<Data>({ newest, pageRef, children }: PageProps<Data>) {
  const shown = useUnhurriedRead(newest, pageRef)
  return children(shown.data, shown.shownRead)
}

type FailedProps = {
  readonly name: string
  /** Shows nothing in place of the part. */
  readonly quiet?: boolean
  readonly onFailed?: () => void
  readonly children: ReactNode
}

/** Keeps a web part that can't be shown from taking the rest of the screen with it. */
export function TaskWebPartFailed({ name, quiet = false, onFailed, children }: FailedProps) {
  // The boundary catches errors thrown while rendering, not those in event handlers or promises.
  // For a quiet part the fallback is false, which React renders as nothing.
  return (
    <ErrorBoundary
      onError={(error) => {
        // Only the part's name and the error's name are logged. `onFailed` is called for quiet
        // parts too, so their owner can drop what the part had reported.
        console.error('tasks.web_part_failed', { name, error: errorName(error) })
        onFailed?.()
      }}
      fallback={(retry) =>
        !quiet && (
          <TasksMessage alert title={TASK_PAGES_COPY.partFailedTitle} text={TASK_PAGES_COPY.partFailed}>
            <RetryButton onClick={retry} />
            <OpenOnWeb />
          </TasksMessage>
        )
      }
    >
      {children}
    </ErrorBoundary>
  )
}

/**
 * A component of its own, so that the workspace switch hook runs only while the choice is on
 * screen.
 */
function WorkspaceChoice() {
  return <InboxWorkspaceChoice change={useWorkspaceSwitch(false)} title={TASK_PAGES_COPY.chooseWorkspace} />
}

/** The bones of a page: a title with a button, and rows. */
export function PageSkeleton({ label, rowClass = 'h-14' }: { label: string; rowClass?: string }) {
  // The bones are hidden from assistive technology, which gets the label instead.
  return (
    <div className="px-4 py-6 sm:px-8">
      <SkeletonStatus>{label}</SkeletonStatus>
      <div aria-hidden className="grid gap-3">
        <Bone className="mb-3 h-5 w-48" />
        {['first', 'second', 'third', 'fourth'].map((row) => (
          <Bone key={row} className={rowClass} />
        ))}
      </div>
    </div>
  )
}
