import { z } from 'zod'

// A value that wasn't sent, or can't be read, is missing. It costs the record around it nothing, and is never 0.

export const servedNumber = z.number().nullable().catch(null)
export const servedText = z.string().nullable().catch(null)
/** Each begins with a day, "2026-03-31". */
export const servedRange = z.object({ startDate: z.string(), endDate: z.string() }).nullable().catch(null)
/** A word that this version doesn't know counts as missing too. */
export const servedWord = <const Word extends string>(words: readonly Word[]) => z.enum(words).nullable().catch(null)
