// What the embedded task pages and the server both know.

/** The Table gets this many tasks of each list at most. */
export const TABLE_LIST_TASKS_MAX = 200

/** The cards of an Overview. */
export const OVERVIEW_CARD_TYPES = ['at_a_glance', 'lists', 'workload'] as const
export type OverviewCardType = (typeof OVERVIEW_CARD_TYPES)[number]

/** The measures of the at-a-glance card, in the order of its menu. */
export const GLANCE_CELLS = ['total', 'open', 'overdue', 'due_this_week', 'unassigned', 'done'] as const
export type GlanceCell = (typeof GLANCE_CELLS)[number]
