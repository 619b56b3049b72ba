import { type ZodType, z } from 'zod'

/** A list without the items that don't fit, so that a bad one costs itself alone. */
export function readableItems<Item>(item: ZodType<Item>) {
  return z
    .unknown()
    .array()
    .transform((items): readonly Item[] =>
      items.flatMap((given) => {
        const read = item.safeParse(given)
        return read.success ? [read.data] : []
      }),
    )
}

/** A record as the server sent it. The page that shows it reads what it needs. */
export const sentRecord = z.record(z.string(), z.unknown())
export type SentRecord = Readonly<z.infer<typeof sentRecord>>

/** The statuses of a list, in order. */
export const statusColumns = readableItems(
  z.object({
    key: z.string(),
    label: z.string(),
    color: z.string().catch(''),
    /** Whether it ends a task. Without it, the key says so. */
    category: z.string().nullable().catch(null),
  }),
).catch([])
