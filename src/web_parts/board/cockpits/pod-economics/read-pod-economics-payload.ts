/*
 * Checks a payload in two stages: first its state, then, for a ready one, the view itself. A view
 * that fails makes the whole result null, so a caller gets a parsed view or none.
 */
import { z } from 'zod'
import { isPodEconomicsView } from '../../leadership/payload-guards'
import { type PodEconomicsView, podEconomicsViewSchema } from './pod-economics-view'

const payloadSchema = z.discriminatedUnion('state', [
  z.object({ state: z.literal('ready'), view: z.unknown() }),
  /** The server couldn't read the linked sheet. */
  z.object({ state: z.literal('cannot_read'), reason: z.string() }),
  z.object({ state: z.literal('not_available') }),
])

export type PodEconomicsPayload =
  | { readonly state: 'ready'; readonly view: PodEconomicsView }
  | { readonly state: 'cannot_read'; readonly reason: string }
  | { readonly state: 'not_available' }

/** Null for anything that is no payload of the cockpit. */
export function parsePodEconomicsCockpitPayload(data: unknown): PodEconomicsPayload | null {
  const payload = payloadSchema.safeParse(data).data
  if (payload?.state !== 'ready') return payload ?? null
  // `data` is undefined after a failed parse, so a refusal by the guard and one by the schema end
  // alike.
  const view = isPodEconomicsView(payload.view) ? podEconomicsViewSchema.safeParse(payload.view).data : undefined
  return view ? { state: 'ready', view } : null
}
