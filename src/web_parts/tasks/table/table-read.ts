import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { issueRowSchema } from '../saves/issue-row'
import { sentRecord, statusColumns } from '../sent-records'

const text = z.string()
const ids = readableList(text).catch([])
const namesById = z.record(text, text.catch('')).catch({})
const people = readableList(z.object({ id: text, label: text, avatarUrl: text.nullable().catch(null) })).catch([])
const tableField = z.object({ id: text, listId: text, name: text, type: text, config: sentRecord.catch({}) })

const readSchema = z
  .object({
    lists: readableList(z.object({ id: text, name: text, statuses: statusColumns })),
    tasks: readableList(issueRowSchema),
    customFields: readableList(tableField),
    relabelledIds: ids,
    truncatedListIds: ids,
    canEditByTaskId: z.record(text, z.boolean()).catch({}),
    userNamesById: namesById,
    agentNamesById: namesById,
    userOptions: people,
    agentOptions: people,
  })
  .transform(({ lists, relabelledIds, truncatedListIds, ...read }) => ({
    ...read,
    lists: lists.map(({ id, name, statuses }) => ({ id, name, statusColumns: statuses })),
    /** They are here through a further list, whose statuses and fields aren't theirs. */
    relabelledTaskIds: relabelledIds,
    /** Only their first tasks were sent. */
    truncatedLists: truncatedListIds.map((id) => ({ id, name: lists.find((list) => list.id === id)?.name ?? '' })),
  }))

export type TableRead = Readonly<z.infer<typeof readSchema>>
/** A custom field, which belongs to one list. */
export type TableField = Readonly<z.infer<typeof tableField>>

/** Null for a body that can't be read. */
export function tableOf(body: unknown): TableRead | null {
  return readSchema.safeParse(body).data ?? null
}
