import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { servedNumber, servedRange } from '../shared/served-values'

const figures = { revenue: servedNumber, labor: servedNumber, profit: servedNumber, margin: servedNumber }

const UNREAD_PERSON = { label: 'A row that can’t be read', labor: null, role: '' }

const viewSchema = z.object({
  range: servedRange,
  /** Without them there is no labour, profit or margin either. */
  salaries: z.enum(['shown', 'hidden']).catch('hidden'),
  /** In dollars; the margin in points. */
  tiles: z.object(figures),
  clients: readableList(z.object({ name: z.string(), ...figures })),
  roles: readableList(
    z.object({ label: z.string(), labor: servedNumber, role: z.string().optional().catch(undefined) }),
  ),
  /** A person is known by the place in this list, so nobody may be left out. */
  persons: z.array(
    z.object({ label: z.string(), labor: servedNumber, role: z.string().catch('') }).catch(UNREAD_PERSON),
  ),
})
export type CapacityCockpitView = z.infer<typeof viewSchema>

const stateSchema = z.discriminatedUnion('status', [
  z.object({ status: z.literal('ready'), view: viewSchema }),
  z.object({ status: z.literal('unavailable'), title: z.string(), message: z.string() }),
])
export type CapacityCockpitState = z.infer<typeof stateSchema>

const payloadSchema = z.object({ capacityCockpit: stateSchema })

/** Null when a leadership board's data is no capacity cockpit. */
export function parseCapacityCockpitPayload(data: unknown): CapacityCockpitState | null {
  return payloadSchema.safeParse(data).data?.capacityCockpit ?? null
}
