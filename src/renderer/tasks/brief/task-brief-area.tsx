/*
 * Shows the brief of a space, folder or list, or the state that stands in its way. The scope
 * becomes a place, `PlaceBrief` reads that place's brief and picks what to show, and `ReadyBrief`
 * puts the web editor on the page with a notice about unsaved text above it. The read is handed
 * down whole, so that the notice can ask for a reload and the editor can start over with what was
 * read.
 */
import { type ReactNode, useRef } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { BriefPlace, BriefRecord } from '../../../bridge/tasks/brief'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { RetryButton } from '../../shared/controls/retry-button'
import { BriefNotice } from '../../shared/kept-text/brief-notice'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { InboxWorkspaceChoice } from '../../shared/workspace/inbox-workspace-choice'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { TASKS_FAIL_REASONS } from '../common/tasks-copy'
import { TasksFailed, TasksMessage, TasksNotAvailable, TasksSignedOut } from '../common/tasks-states'
import type { TasksRead } from '../common/use-tasks-read'
import { briefPlaceOf, canReadBrief, useTaskBrief } from './use-task-brief'

/**
 * The editor comes through a dynamic import, apart from the rest of the tab, and the skeleton
 * given as `fallback` fills its place meanwhile.
 */
const WebBrief = lazyComponent(async () => (await import('../../../web_parts/briefs/web-brief')).WebBrief)

/** The notices about unsaved text have theirs in `KEPT_TEXT_COPY`. */
const TASK_BRIEF_COPY = {
  loading: 'Loading the brief…',
  failedTitle: 'The brief couldn’t be loaded',
  notAvailableTitle: 'The brief isn’t available here yet',
  notAvailable:
    'Your Vemra doesn’t send the brief to the app yet: it needs a newer version of Vemra. You can still open it in Vemra on the web.',
  chooseWorkspace: 'Choose a workspace to see the brief',
  editorFailed: 'Couldn’t open the brief.',
  limitsLead: 'Check for updates is on Vemra on the web for now.',
}
/**
 * Shared by the skeleton and the brief, so the text appears where its placeholder stood.
 */
const PAGE_CLASS = 'px-4 pt-6 pb-16 sm:px-8'

type PlaceProps = { readonly userId: string; readonly place: BriefPlace }
type ReadProps = PlaceProps & { readonly read: TasksRead<BriefRecord> }

/** The Brief tab of a space, folder or list. */
export function TaskBriefArea({ userId, scope }: { userId: string; scope: TaskScope }) {
  const place = briefPlaceOf(scope)
  // The key gives another place a component of its own, so no state of the last one, such as its
  // editor, is carried over.
  return <PlaceBrief key={place.placeId} userId={userId} place={place} />
}

function PlaceBrief({ userId, place }: PlaceProps) {
  const read = useTaskBrief(userId, place)
  const { state } = read
  // This and the next state leave before the scrolling frame is drawn.
  if (state.status === 'hidden') return null
  if (state.status === 'signed-out') return <TasksSignedOut />
  return (
    // `BriefNotice` stands in for the editor's own banner, and offers more than a reload.
    <div className="relative min-h-0 flex-1 overflow-y-auto **:data-[testid=brief-conflict-banner]:hidden">
      {state.status === 'loading' && (
        <div className={PAGE_CLASS}>
          <BriefSkeleton />
        </div>
      )}
      {state.status === 'failed' && (
        <TasksFailed
          title={TASK_BRIEF_COPY.failedTitle}
          reason={state.reason}
          retrying={read.reading}
          onRetry={read.retry}
        />
      )}
      {state.status === 'not-available' && (
        <TasksNotAvailable words={{ title: TASK_BRIEF_COPY.notAvailableTitle, text: TASK_BRIEF_COPY.notAvailable }} />
      )}
      {state.status === 'needs-workspace' && <WorkspaceChoice />}
      {state.status === 'ready' && <ReadyBrief {...{ userId, place, read }} brief={state.data} />}
    </div>
  )
}

function ReadyBrief({ userId, place, read, brief }: ReadProps & { readonly brief: BriefRecord }) {
  const { key, workspace } = useInboxScope(userId)
  const pageRef = useRef<HTMLDivElement>(null)
  // Saves by pressing the editor's own button, found by its exact label within this page. If that
  // label changes in the editor it must change here too; with no such button nothing happens.
  const saveNow = () => pageRef.current?.querySelector<HTMLElement>('button[aria-label="Save"]')?.click()
  // The editor is keyed by `shownRead`: when that changes, it is mounted again with the new brief
  // and doesn't keep its old state. Someone who can't edit sees neither the notice nor the line
  // about limits, and that line needs `canLead` as well.
  return (
    <div ref={pageRef} className={PAGE_CLASS}>
      <div className="max-w-3xl">
        {brief.canEdit && (
          <BriefNotice place={place} onReload={read.retry} readNewer={() => canReadBrief(place)} saveNow={saveNow} />
        )}
        {brief.canEdit && brief.canLead && <p className="mb-3 text-muted type-caption">{TASK_BRIEF_COPY.limitsLead}</p>}
        <WebBriefFailed>
          <WebBrief
            key={read.shownRead}
            brief={brief}
            workspaceId={key ?? place.placeId}
            appWorkspace={workspace ?? ''}
            fallback={<BriefSkeleton />}
          />
        </WebBriefFailed>
      </div>
    </div>
  )
}

/**
 * Stops an error thrown while the editor renders, so the notice above it stays up and only the
 * editor gives way to a message with a retry. The log gets what `errorName` returns and not the
 * error itself.
 */
function WebBriefFailed({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary
      onError={(error) => console.error('tasks.brief_editor_failed', { error: errorName(error) })}
      fallback={(retry) => (
        <TasksMessage alert title={TASK_BRIEF_COPY.editorFailed} text={TASKS_FAIL_REASONS.thrown}>
          <RetryButton onClick={retry} />
        </TasksMessage>
      )}
    >
      {children}
    </ErrorBoundary>
  )
}

/**
 * A component of its own, so that the hook runs only when a workspace has to be chosen.
 */
function WorkspaceChoice() {
  return <InboxWorkspaceChoice change={useWorkspaceSwitch(false)} title={TASK_BRIEF_COPY.chooseWorkspace} />
}

/**
 * Stands in for two waits, first for the brief and then for the editor, so they look like one.
 * Screen readers get the status text and not the bars.
 */
function BriefSkeleton() {
  return (
    <>
      <SkeletonStatus>{TASK_BRIEF_COPY.loading}</SkeletonStatus>
      <div aria-hidden className="grid max-w-lg gap-3">
        <Bone className="mt-1.5 mb-13 h-5 w-1/2" />
        <Bone className="h-3.5 w-full" />
        <Bone className="h-3.5 w-11/12" />
        <Bone className="h-3.5 w-2/3" />
      </div>
    </>
  )
}
