/*
 * Defines the quick filters and turns them into flat text and back. Writing joins the entries of
 * each filter with commas, and reading splits them, checks each entry and skips those that don't
 * fit, so a damaged or foreign text gives fewer filters instead of an error. The two directions
 * share the prefixes for people and custom dates, and have to change together.
 */
import { z } from 'zod'
import { isUuid } from '../is-uuid'
import { TASK_DATE_PRESETS } from './task-filter'

export const TASK_FILTER_KEYS = ['status', 'assignee', 'due', 'folder'] as const

const SLUG = /^[a-z0-9_-]{1,64}$/
const YMD = /^\d{4}-\d{2}-\d{2}$/
const CUSTOM_DUE = 'custom:'
const USER = 'user:'

const assigneeFilterSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('unassigned') }),
  z.object({ kind: z.literal('user'), id: z.string() }),
])
const dueFilterSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('preset'), preset: z.enum(TASK_DATE_PRESETS) }),
  z.object({ kind: z.literal('custom'), from: z.iso.date(), to: z.iso.date() }),
])

/** The quick filters of the board and the calendar. */
export const taskNarrowingSchema = z.object({
  filters: z.object({
    status: z.string().array().readonly(),
    assignee: assigneeFilterSchema.array().readonly(),
    due: dueFilterSchema.nullable(),
    folder: z.string().array().readonly(),
  }),
  /** The board's search. */
  q: z.string(),
  /** The saved filter that this was opened from. */
  viewId: z.string().nullable(),
})

export type TaskNarrowing = Readonly<z.infer<typeof taskNarrowingSchema>>
export type NarrowingFilters = Readonly<TaskNarrowing['filters']>
export type AssigneeFilter = z.infer<typeof assigneeFilterSchema>
export type DueFilter = z.infer<typeof dueFilterSchema>
/** The filters as text, in queries and in saved filters. An empty filter has no key. */
export type FilterParams = { readonly [Key in (typeof TASK_FILTER_KEYS)[number]]?: string }

/**
 * Spreading `false` or null adds no property, which is how an empty filter leaves its key out.
 */
export function filtersToParams({ status, assignee, due, folder }: NarrowingFilters): FilterParams {
  return {
    ...(status.length > 0 && { status: status.join(',') }),
    ...(assignee.length > 0 && { assignee: assignee.map(assigneeValue).join(',') }),
    ...(due && { due: due.kind === 'preset' ? due.preset : `${CUSTOM_DUE}${due.from}..${due.to}` }),
    ...(folder.length > 0 && { folder: folder.join(',') }),
  }
}

/** Drops what it can't read: the web app saves filters that this app doesn't have. */
export function filtersFromParams({ status, assignee, due, folder }: FilterParams): NarrowingFilters {
  // `flatMap` with `?? []` removes the entries that `readAssignee` answers with null.
  return {
    status: items(status).filter((key) => SLUG.test(key)),
    assignee: items(assignee).flatMap((value) => readAssignee(value) ?? []),
    due: readDue(due),
    folder: items(folder)
      .filter(isUuid)
      .map((id) => id.toLowerCase()),
  }
}

function assigneeValue(assignee: AssigneeFilter): string {
  return assignee.kind === 'user' ? `${USER}${assignee.id}` : 'unassigned'
}

function readAssignee(value: string): AssigneeFilter | null {
  if (value === 'unassigned') return { kind: 'unassigned' }
  // The bare prefix is refused, since it would give an empty id. "user:ab" gives the id "ab".
  return value.startsWith(USER) && value !== USER ? { kind: 'user', id: value.slice(USER.length) } : null
}

function readDue(text = ''): DueFilter | null {
  const preset = TASK_DATE_PRESETS.find((known) => known === text)
  if (preset) return { kind: 'preset', preset }
  if (!text.startsWith(CUSTOM_DUE)) return null
  // "custom:A..B" gives A and B. Without the two dots `to` falls back to empty text, which fails
  // the pattern below.
  const [from = '', to = ''] = text.slice(CUSTOM_DUE.length).split('..')
  // The parts are zero-padded from year to day, so text order is day order: "-09-30" sorts before
  // "-10-01". A range of one day passes, a reversed one gives null.
  return YMD.test(from) && YMD.test(to) && from <= to ? { kind: 'custom', from, to } : null
}

/**
 * Absent or empty text gives one empty item, not an empty array, so callers must filter: `SLUG`
 * wants at least one character, and `readAssignee` answers null.
 */
function items(text = ''): string[] {
  return text.split(',').map((item) => item.trim())
}
