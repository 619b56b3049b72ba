/*
 * Turns one read of a place's workload into the properties of WorkloadView and puts the page into
 * a frame. WebWorkload keeps workspaceId for the frame and hands the rest to workloadViewProps,
 * which gives null when the read has no workload, so that no frame is drawn either. The fields
 * that only the redesign takes are added in one conditional spread at the end.
 */
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { WebPageFrame } from '../web-page-frame'
import type { WorkloadRead } from './workload-read'
import { WorkloadView } from './workload-view'
import type { WorkloadViewProps } from './workload-view-props'

/** The same ones each time: the page takes new ones for a new read. */
const NO_TASKS: readonly never[] = []
const NO_HOURS = {}

type WebWorkloadProps = {
  readonly scope: TaskScope
  readonly read: WorkloadRead
  readonly workspaceId: string
  readonly userId: string
}

/** The workload page of a place. A place without lists has none. */
export function WebWorkload({ workspaceId, ...props }: WebWorkloadProps) {
  const view = workloadViewProps(props)
  return (
    view && (
      <WebPageFrame workspaceId={workspaceId} inline>
        <WorkloadView {...view} />
      </WebPageFrame>
    )
  )
}

/**
 * Optional fields that are null in the read are left out, not passed as null. folderId is given
 * only for a folder without a list, as listScoped marks a list. The days of the window become UTC
 * moments that take in the whole last day: a weekEnd of 2026-03-15 becomes
 * 2026-03-15T23:59:59.999Z.
 */
function workloadViewProps({ scope, read, userId }: Omit<WebWorkloadProps, 'workspaceId'>): WorkloadViewProps | null {
  const { window, workload, redesign, editableTaskIds } = read
  if (!workload) return null
  const { capacityOrigin, lateEstimateMsByAssignee } = workload
  return {
    spaceId: scope.spaceId,
    ...(scope.folderId !== null && scope.listId === null && { folderId: scope.folderId }),
    listScoped: scope.listId !== null,
    initialTasks: workload.tasks,
    initialWeeklyCapacityHoursByUserId: workload.weeklyCapacityHoursByUserId,
    weekStart: `${window.weekStart}T00:00:00.000Z`,
    weekEnd: `${window.weekEnd}T23:59:59.999Z`,
    redesignEnabled: redesign,
    createTargets: read.addTo,
    statusColumnsByListId: read.statusColumnsByListId,
    currentUserId: userId,
    spaceMembers: read.members,
    agents: read.agents,
    ...(redesign && {
      undatedTasks: workload.undatedTasks ?? NO_TASKS,
      ...(workload.undatedCount !== null && { undatedCount: workload.undatedCount }),
      ...(capacityOrigin !== null && { capacityOrigin }),
      today: window.today,
      storedCapacityHoursByUserId: workload.storedCapacityHoursByUserId ?? NO_HOURS,
      ...(lateEstimateMsByAssignee !== null && { lateEstimateMsByAssignee }),
      canEditCapacity: read.canEditCapacity,
      editableTaskIds,
    }),
  }
}
