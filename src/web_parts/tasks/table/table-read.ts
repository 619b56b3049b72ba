import { z } from 'zod'
import { readableItems, sentRecord, statusColumns } from '../readable-items'

const text = z.string()
const records = readableItems(sentRecord)
const ids = readableItems(text).catch([])
const namesById = z.record(text, text).catch({})

const readSchema = z
  .object({
    lists: readableItems(z.object({ id: text, name: text, statuses: statusColumns })),
    tasks: records,
    customFields: records,
    relabelledIds: ids,
    truncatedListIds: ids,
    canEditByTaskId: z.record(text, z.boolean()).catch({}),
    userNamesById: namesById,
    agentNamesById: namesById,
    userOptions: records.catch([]),
    agentOptions: records.catch([]),
  })
  .transform(({ lists, relabelledIds, truncatedListIds, ...read }) => ({
    ...read,
    lists: lists.map(({ id, name, statuses }) => ({ id, name, statusColumns: statuses })),
    relabelledTaskIds: relabelledIds,
    /** Only their first tasks were sent. */
    truncatedLists: truncatedListIds.map((id) => ({ id, name: lists.find((list) => list.id === id)?.name ?? '' })),
  }))

export type TableRead = Readonly<z.infer<typeof readSchema>>

/** Null for a body that can't be read. */
export function tableOf(body: unknown): TableRead | null {
  return readSchema.safeParse(body).data ?? null
}
