import { z } from 'zod'
import { sentRecord } from '../readable-items'

const sentCard = z.object({
  id: z.string().nullable().catch(null),
  cardType: z.string(),
  position: z.number(),
  config: sentRecord.catch({}),
})
const part = z
  .unknown()
  .optional()
  .transform((sent) => sent ?? null)

const readSchema = z.object({
  overview: z.union([
    z.object({ redesign: z.literal(false) }),
    z.object({
      redesign: z.literal(true),
      cards: sentCard.array(),
      layoutSaved: z.unknown().optional(),
      canCreateList: z.unknown().optional(),
      data: z
        .object({ glanceStats: part, lists: part, workload: part })
        .catch({ glanceStats: null, lists: null, workload: null }),
    }),
  ]),
})

export type OverviewCard = Readonly<z.infer<typeof sentCard>> & { readonly id: string }
/** Null for what the server couldn't give. The cards read the rest. */
export type OverviewData = { readonly [Part in 'glanceStats' | 'lists' | 'workload']: unknown }

export type OverviewRead =
  /** The earlier Overview, which the app doesn't draw. */
  | { readonly redesign: false }
  | {
      readonly redesign: true
      readonly cards: readonly OverviewCard[]
      readonly data: OverviewData
      readonly canCreateList: boolean
    }

/** `saved`: the server has kept the cards. Before that, some have no id. Null for a body that can't be read. */
export function overviewOf(body: unknown): { readonly read: OverviewRead; readonly saved: boolean } | null {
  const overview = readSchema.safeParse(body).data?.overview
  if (!overview) return null
  if (!overview.redesign) return { read: { redesign: false }, saved: true }
  const cards = overview.cards.flatMap(({ id, ...card }) => (id === null ? [] : [{ ...card, id }]))
  return {
    read: { redesign: true, cards, data: overview.data, canCreateList: overview.canCreateList === true },
    saved: overview.layoutSaved === true && cards.length === overview.cards.length,
  }
}
