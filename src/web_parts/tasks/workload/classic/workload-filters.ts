// The filters of the earlier page. They live in its address.
import { useMemo } from 'react'
import { addDays, todayYmd } from '../../../../renderer/shared/dates/day-text'
import { isStatusKeyShape } from '../../../field-cells/status-vocabulary'
import { dueDay } from '../../../field-cells/task-due-cell'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { mondayOf } from '../model/weeks'
import type { WorkloadTask } from '../model/workload-task'

export const DUE_PRESETS = [
  { value: 'today', label: 'Today' },
  { value: 'overdue', label: 'Overdue' },
  { value: 'this_week', label: 'This week' },
  { value: 'this_month', label: 'This month' },
] as const
const CUSTOM = 'custom:'
/**
 * The order counts: serializeFiltersToSearchParams pairs these with its list of values by
 * position, so a key that is added or moved here has to be added or moved there too.
 */
const KEYS = ['status', 'assignee', 'due', 'folder'] as const
/**
 * The first colon ends the kind and the rest is the id, further colons and line breaks included:
 * "user:a:b" gives the id "a:b".
 */
const ASSIGNEE = /^(user|agent):(.*)$/s

export type AssigneeFilter =
  | { readonly kind: 'unassigned' }
  | { readonly kind: 'user'; readonly userId: string }
  | { readonly kind: 'agent'; readonly agentId: string }
export type DueFilter =
  | { readonly kind: 'preset'; readonly preset: (typeof DUE_PRESETS)[number]['value'] }
  | { readonly kind: 'custom'; readonly range: { readonly start: string; readonly end: string } }
/** An empty list, or no due filter, lets everything pass. */
export type SpaceFilters = {
  readonly status: readonly string[]
  readonly assignee: readonly AssigneeFilter[]
  readonly due: DueFilter | null
  readonly folder: readonly string[]
}
export const EMPTY_FILTERS: SpaceFilters = { status: [], assignee: [], due: null, folder: [] }

export const hasFilter = ({ status, assignee, due, folder }: SpaceFilters) =>
  due !== null || status.length + assignee.length + folder.length > 0

export function parseFiltersFromSearchParams(params: URLSearchParams): SpaceFilters {
  // A parameter that is missing and one that is empty both give an empty list. Empty pieces go
  // too, so "a,,b" gives "a" and "b".
  const pieces = (key: (typeof KEYS)[number]) => (params.get(key) ?? '').split(',').filter(Boolean)
  return {
    status: pieces('status').filter(isStatusKeyShape),
    assignee: pieces('assignee').flatMap(assigneeFilterOf),
    due: dueFilterOf(params.get('due') ?? ''),
    folder: pieces('folder'),
  }
}

/**
 * Made for flatMap: an object stays in the list as one item, while the empty array for an unknown
 * kind such as "team:7" leaves nothing behind.
 */
function assigneeFilterOf(piece: string): AssigneeFilter | [] {
  if (piece === 'unassigned') return { kind: piece }
  const [, kind, id = ''] = ASSIGNEE.exec(piece) ?? []
  if (kind === 'user') return { kind, userId: id }
  return kind === 'agent' ? { kind, agentId: id } : []
}

function dueFilterOf(value: string): DueFilter | null {
  const preset = DUE_PRESETS.find((known) => known.value === value)
  if (preset) return { kind: 'preset', preset: preset.value }
  // "custom:2026-03-01..2026-03-07" gives both ends. With one end missing or empty the result is
  // null, so there is no due filter. Whether the ends are real days is left to isInDueWindow.
  const [start, end] = value.startsWith(CUSTOM) ? value.slice(CUSTOM.length).split('..') : []
  return start && end ? { kind: 'custom', range: { start, end } } : null
}

export function serializeFiltersToSearchParams({ status, assignee, due, folder }: SpaceFilters): URLSearchParams {
  const assigneeText = (item: AssigneeFilter) => {
    if (item.kind === 'unassigned') return item.kind
    return item.kind === 'user' ? `user:${item.userId}` : `agent:${item.agentId}`
  }
  const dueText = due?.kind === 'custom' ? `${CUSTOM}${due.range.start}..${due.range.end}` : (due?.preset ?? '')
  const values = [status.join(','), assignee.map(assigneeText).join(','), dueText, folder.join(',')]
  return new URLSearchParams(KEYS.flatMap((key, at) => (values[at] ? [[key, values[at]]] : [])))
}

export function useSpaceFiltersUrlState() {
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  const filters = useMemo(() => parseFiltersFromSearchParams(searchParams), [searchParams])
  function setFilters(next: SpaceFilters) {
    updateSearchParams((params) => {
      // All four go first, because the serialized filters have no entry for one that was cleared,
      // and its old value would stay. Other parameters of the address are left alone.
      for (const key of KEYS) params.delete(key)
      for (const [key, value] of serializeFiltersToSearchParams(next)) params.set(key, value)
    })
  }
  return [filters, setFilters] as const
}

/** `due` is the day as it is written, whatever the computer's zone. `today` is the computer's. */
export function isInDueWindow(due: string, filter: DueFilter, today: string): boolean {
  if (filter.kind === 'custom') {
    const { start, end } = filter.range
    // The comparison below is of text, which follows the calendar when both sides are full
    // YYYY-MM-DD days. A range with a malformed end matches no task. Both ends belong to the
    // range.
    const areDays = [start, end].every((day) => day.length === 10 && dueDay(day) !== null)
    return areDays && due >= start && due <= end
  }
  const monday = mondayOf(today)
  // With Wednesday 2026-03-04 as today, this_week runs from Monday 2026-03-02 to Sunday
  // 2026-03-08, and this_month compares "2026-03". Overdue looks at the day alone, not at the
  // status.
  const matches = {
    today: due === today,
    overdue: due < today,
    this_week: due >= monday && due <= addDays(monday, 6),
    this_month: due.slice(0, 7) === today.slice(0, 7),
  }
  return matches[filter.preset]
}

export function applyWorkloadFilters(
  tasks: readonly WorkloadTask[],
  { status, assignee, due, folder }: SpaceFilters,
  today = todayYmd(),
): readonly WorkloadTask[] {
  // The address says "user" where a task says "human", so the kinds are matched by hand here.
  const isAssigned = ({ assignee: { kind, id } }: WorkloadTask) =>
    assignee.some((item) => {
      if (item.kind === 'unassigned') return kind === 'unassigned'
      return item.kind === 'user' ? kind === 'human' && id === item.userId : kind === 'agent' && id === item.agentId
    })
  // A task has to pass all four filters, but one match within a filter's list is enough. A task
  // without a date fails any due filter, and one without a folder fails any folder filter.
  return tasks.filter(
    (task) =>
      (status.length === 0 || status.includes(task.status)) &&
      (assignee.length === 0 || isAssigned(task)) &&
      (due === null || (task.dueDate !== null && isInDueWindow(task.dueDate.slice(0, 10), due, today))) &&
      (folder.length === 0 || (task.folderId !== null && folder.includes(task.folderId))),
  )
}
