import { type ZodType, z } from 'zod'

/** A list from outside. An item that can't be read is left out, and costs the others nothing. */
export function readableList<Item>(item: ZodType<Item>) {
  return z.array(z.unknown()).transform((sent) =>
    sent.flatMap((one) => {
      const read = item.safeParse(one)
      return read.success ? [read.data] : []
    }),
  )
}
