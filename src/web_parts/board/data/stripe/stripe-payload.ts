/*
 * Accepts data that names a known Stripe source, keeping its other fields, and gives null where
 * the check fails.
 */
import { z } from 'zod'
import { STRIPE_SOURCE_IDS } from '../measures/stripe-measures'
import type { StripePayload } from './stripe-source'

const payloadSchema = z.looseObject({
  source: z.enum(STRIPE_SOURCE_IDS),
  currency: z.string().nullable().default(null),
  note: z.string().nullish(),
})

export function extractStripePayload(data: unknown): StripePayload | null {
  return payloadSchema.safeParse(data).data ?? null
}
