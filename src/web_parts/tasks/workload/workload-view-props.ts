import type { SentRecord } from '../sent-records'
import type { WorkloadRead } from './workload-read'

type Workload = NonNullable<WorkloadRead['workload']>

/** New reads arrive as new properties: the page stays mounted for as long as its place is open. */
export type WorkloadViewProps = {
  readonly spaceId: string
  readonly initialTasks: readonly SentRecord[]
  readonly initialWeeklyCapacityHoursByUserId: Workload['weeklyCapacityHoursByUserId']
  /** Both are moments in UTC: the beginning of the first day and the end of the last. */
  readonly weekStart: string
  readonly weekEnd: string
  readonly folderId?: string
  readonly listScoped: boolean
  readonly redesignEnabled: boolean
  readonly createTargets: WorkloadRead['addTo']
  readonly statusColumnsByListId: WorkloadRead['statusColumnsByListId']
  readonly currentUserId: string
  readonly spaceMembers: WorkloadRead['members']
  readonly agents: WorkloadRead['agents']

  // Only with the redesign.
  readonly undatedTasks?: readonly SentRecord[]
  readonly undatedCount?: number
  readonly capacityOrigin?: string
  readonly today?: string
  readonly storedCapacityHoursByUserId?: Workload['weeklyCapacityHoursByUserId']
  readonly lateEstimateMsByAssignee?: Workload['weeklyCapacityHoursByUserId']
  readonly canEditCapacity?: boolean
  readonly editableTaskIds?: readonly string[]
}
