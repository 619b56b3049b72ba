import { z } from 'zod'

/** For a reply: the name of somebody whose account may have none. */
export const personName = z
  .string()
  .nullish()
  .transform((name) => name || 'Unnamed member')
