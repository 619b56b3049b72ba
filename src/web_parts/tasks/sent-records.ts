import { z } from 'zod'
import { readableList } from '../../bridge/readable-list'

/** A record as the server sent it. The page that shows it reads what it needs. */
export const sentRecord = z.record(z.string(), z.unknown())
export type SentRecord = Readonly<z.infer<typeof sentRecord>>

/** The statuses of a list, in order. */
export const statusColumns = readableList(
  z.object({
    key: z.string(),
    label: z.string(),
    color: z.string().catch(''),
    /** Whether it ends a task. Without it, the key says so. */
    category: z.string().nullable().catch(null),
  }),
).catch([])
