/*
 * Checks the body of a workload read and reshapes it for the page. A bad value in a field with a
 * catch falls back to null or to something empty, while a bad redesign, window or workload makes
 * the whole read null. The transform then renames fields and derives the targets for new tasks and
 * the status columns by list.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { sentRecord, statusColumns } from '../sent-records'

/**
 * A date without a time, which lets the page append its own times to the window's days.
 */
const day = z.iso.date()
const text = z.string()
const records = readableList(sentRecord)
const hoursByUserId = z.record(text, z.number())

const workloadSchema = z.object({
  /** Due in the window. */
  tasks: records,
  undatedTasks: records.nullable().catch(null),
  /** May exceed the list. */
  undatedCount: z.number().nullable().catch(null),
  weeklyCapacityHoursByUserId: hoursByUserId.catch({}),
  storedCapacityHoursByUserId: hoursByUserId.nullable().catch(null),
  capacityOrigin: text.nullable().catch(null),
  lateEstimateMsByAssignee: hoursByUserId.nullable().catch(null),
})

const listSchema = z.object({
  id: text,
  name: text,
  statuses: statusColumns,
  folderName: text.nullable().catch(null),
  canAdd: z.unknown().optional(),
})

/**
 * The two permissions lean opposite ways: a list takes new tasks unless canAdd is exactly false,
 * but hours can be edited only if canEditCapacity is exactly true. Lists that take no tasks still
 * give their status columns.
 */
const readSchema = z
  .object({
    redesign: z.boolean(),
    window: z.object({ weekStart: day, weekEnd: day, today: day }),
    workload: workloadSchema.nullable(),
    canEditCapacity: z.unknown().optional(),
    editableTaskIds: readableList(text).catch([]),
    agents: readableList(z.object({ id: text, label: text })).catch([]),
    lists: readableList(listSchema).catch([]),
    members: readableList(z.object({ userId: text, name: text })).catch([]),
  })
  .transform(({ lists, members, ...read }) => ({
    ...read,
    addTo: lists
      .filter(({ canAdd }) => canAdd !== false)
      .map(({ id, name, statuses, folderName }) => ({ id, name, statusColumns: statuses, clientName: folderName })),
    statusColumnsByListId: new Map(lists.map(({ id, statuses }) => [id, statuses])),
    canEditCapacity: read.canEditCapacity === true,
    members: members.map(({ userId, name }) => ({ userId, displayName: name })),
  }))

/** `workload` is null for a place without lists. */
export type WorkloadRead = Readonly<z.infer<typeof readSchema>>

/** Null for a body that can't be read. */
export function readWorkload(body: unknown): WorkloadRead | null {
  return readSchema.safeParse(body).data ?? null
}
