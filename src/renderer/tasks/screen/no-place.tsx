/*
 * Fills the tasks screen when no place can be shown. While the tree may still bring the place it
 * draws skeletons; after that it puts the plain header above a message chosen by the state of the
 * read. Retrying goes through the tree's own read.
 */
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import { Button } from '../../shared/controls/button'
import { ScreenHeader } from '../../shared/controls/screen-header'
import { EmptyState } from '../../shared/states/empty-state'
import { WorkspaceQuestion } from '../../shared/workspace/workspace-question'
import { TaskIcon } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { TasksFailed, TasksNotAvailable, TasksSignedOut, TasksSkeleton } from '../common/tasks-states'
import type { TasksRead } from '../common/use-tasks-read'
import { STRUCTURE_COPY } from '../structure/structure-copy'
import { TasksHeaderSkeleton } from './tasks-header'

type NoPlaceProps = {
  readonly tree: TasksRead<SpaceTree>
  readonly canPickWorkspace: boolean
  /**
   * Null leaves out the button that creates a space.
   */
  readonly onNewSpace: (() => void) | null
}

/** The screen while there is no place to show, and why. */
export function NoPlace(props: NoPlaceProps) {
  // Pending data counts as loading only while `shownRead` is 0. Later reads leave the message in
  // place instead of swapping it for skeletons.
  const { state } = props.tree
  // A tree from an earlier visit may not hold the place yet.
  if (state.status === 'loading' || (state.status === 'ready' && state.pending && props.tree.shownRead === 0)) {
    return (
      <>
        <TasksHeaderSkeleton />
        <TasksSkeleton />
      </>
    )
  }
  return (
    <>
      <ScreenHeader title={TASKS_COPY.title} />
      <div className="min-h-0 flex-1 overflow-y-auto">
        <Reason {...props} />
      </div>
    </>
  )
}

function Reason({ tree: { state, reading, retry }, canPickWorkspace, onNewSpace }: NoPlaceProps) {
  const icon = <TaskIcon name="layers" />
  switch (state.status) {
    case 'ready':
      // There are spaces, but the wanted place isn't among them. Only an empty tree leads to the
      // offer to create a space.
      if (state.data.length > 0) return <EmptyState icon={icon} title={TASKS_COPY.notFound} />
      return (
        <EmptyState icon={icon} title={TASKS_COPY.noSpacesTitle} description={TASKS_COPY.noSpaces}>
          {onNewSpace && (
            <Button size="form" aria-haspopup="dialog" onClick={onNewSpace}>
              {STRUCTURE_COPY.createSpace}
            </Button>
          )}
        </EmptyState>
      )
    case 'failed':
      return <TasksFailed reason={state.reason} retrying={reading} onRetry={retry} />
    case 'needs-workspace':
      // The question is of no use to someone who can't pick a workspace, so they get the general
      // failure with a retry.
      if (!canPickWorkspace) return <TasksFailed reason="thrown" retrying={reading} onRetry={retry} />
      return <WorkspaceQuestion icon={icon} shows={TASKS_COPY.needsWorkspace} />
    case 'signed-out':
      return <TasksSignedOut />
    case 'not-available':
      return <TasksNotAvailable />
    // `NoPlace` draws skeletons for `loading` before it gets here, so in practice only `hidden`
    // leaves the space under the header empty.
    case 'loading':
    case 'hidden':
      return null
  }
}
