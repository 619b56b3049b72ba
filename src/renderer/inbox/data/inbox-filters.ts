import type { InboxItemKind, InboxRow } from '../../../bridge/inbox/inbox-list'
import type { InboxPriority, InboxTaskEntry } from '../../../bridge/inbox/inbox-tasks'

export type InboxFilters = {
  /** "mine" shows only tasks, "agents" only items. */
  readonly segment: 'all' | 'mine' | 'agents'
  /** Labels of task statuses. Empty lets every task through, as with `priorities`. */
  readonly statuses: readonly string[]
  readonly priorities: readonly InboxPriority[]
  readonly kind: InboxItemKind | 'all'
  /** An agent's name, or "all". */
  readonly agent: string
}

export const NO_FILTERS: InboxFilters = { segment: 'all', statuses: [], priorities: [], kind: 'all', agent: 'all' }

export function filterRows(rows: readonly InboxRow[], { segment, kind, agent }: InboxFilters): readonly InboxRow[] {
  if (segment === 'mine') return []
  return rows.filter((row) => (kind === 'all' || row.kind === kind) && (agent === 'all' || row.agentName === agent))
}

export function filterTasks(tasks: readonly InboxTaskEntry[], filters: InboxFilters): readonly InboxTaskEntry[] {
  if (filters.segment === 'agents') return []
  const passes = (chosen: readonly string[], value?: string | null) =>
    chosen.length === 0 || chosen.some((one) => one === value)
  return tasks.filter(
    ({ status, priority }) => passes(filters.statuses, status?.label) && passes(filters.priorities, priority),
  )
}

/** Whether more than the segment narrows the lists. */
export const hasFilters = ({ statuses, priorities, kind, agent }: InboxFilters): boolean =>
  statuses.length > 0 || priorities.length > 0 || kind !== 'all' || agent !== 'all'
