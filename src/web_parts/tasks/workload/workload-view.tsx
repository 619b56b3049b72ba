import { ClassicWorkload } from './classic/classic-workload'
import { WorkloadV3 } from './planner/workload-planner'
import type { WorkloadViewProps } from './workload-view-props'

/** The planner, or the earlier page where that still applies. */
export function WorkloadView(props: WorkloadViewProps) {
  return props.redesignEnabled ? <WorkloadV3 {...props} /> : <ClassicWorkload {...props} />
}
