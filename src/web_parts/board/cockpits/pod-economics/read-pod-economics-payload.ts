import { z } from 'zod'
import { isPodEconomicsView } from '../../leadership/payload-guards'
import { brandSchema, type PodEconomicsView, podEconomicsViewSchema } from './pod-economics-view'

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
  if (!isPodEconomicsView(payload.view)) return null
  const view = podEconomicsViewSchema.safeParse(payload.view).data
  return view ? { state: 'ready', view: withoutUnreadBrands(view, payload.view) } : null
}

/** People's figures stand in the order of the brands, so those of a brand that can't be read go with it. */
function withoutUnreadBrands(view: PodEconomicsView, sent: { readonly brands: readonly unknown[] }): PodEconomicsView {
  if (view.brands.length === sent.brands.length) return view
  const isRead = sent.brands.map((brand) => brandSchema.safeParse(brand).success)
  const people = view.people.map((person) => ({
    ...person,
    conceptsByBrand: person.conceptsByBrand.filter((_, place) => isRead[place]),
    costByBrand: person.costByBrand.filter((_, place) => isRead[place]),
  }))
  return { ...view, people }
}
