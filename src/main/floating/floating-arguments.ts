/*
 * Limits the two fit calls to one positive number, and setNotchInteractive to one boolean.
 */
import { z } from 'zod'
import type { ArgumentSchemas } from '../backend/argument-schemas'

const pixels = z.tuple([z.number().positive()])

export const FLOATING_ARGUMENTS = {
  fitPill: pixels,
  fitOffer: pixels,
  setNotchInteractive: z.tuple([z.boolean()]),
} satisfies ArgumentSchemas<'floating'>
