// What the workload planner, main's check of its requests and the server agree on.

/** The weeks that one read of the planner covers. */
export const WORKLOAD_V3_WEEKS = 6

/** Weekly hours that can be chosen for a person. */
export const WORKLOAD_CAPACITY_CHOICES = [8, 10, 12, 16, 20, 24] as const

/** For somebody without chosen or synced hours. */
export const WORKLOAD_V3_DEFAULT_CAPACITY_HOURS: (typeof WORKLOAD_CAPACITY_CHOICES)[number] = 20

/** Stands for nobody in maps by assignee. */
export const WORKLOAD_UNASSIGNED_KEY = 'unassigned'
