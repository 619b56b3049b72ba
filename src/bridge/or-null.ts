import type { z } from 'zod'

/** For a reply: what may be null may also be left out. */
export const orNull = <Schema extends z.ZodType>(schema: Schema) => schema.nullable().default(null)
