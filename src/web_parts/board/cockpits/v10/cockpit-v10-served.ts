/*
 * Checks the served cockpit before it is drawn, and derives the types of the board and the value
 * tab from the same schemas. Some damage is held where it occurs: an unreadable figure becomes
 * null, and peaks that fail their schema become null as a whole. A wrong facing, state or tiles
 * object makes the entire result null.
 */
import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { type ChannelPeaksSample, KINDS, PEAK_MONTHS } from '../channel-peaks'
import { servedNumber, servedRange, servedText } from '../shared/served-values'

const tilesSchema = z.object({
  ...{ retainerRevenue: servedNumber, bonusRevenue: servedNumber },
  ...{ labor: servedNumber, profit: servedNumber, margin: servedNumber },
})

/**
 * The name is the only field without a fallback, so a client without one doesn't parse. For
 * laborSalary, null means a salary with no figure, which shows as a mark, while undefined means
 * that none was sent or could be read, which leaves the cells of all four blank.
 */
const clientSchema = z.object({
  name: z.string(),
  strategist: servedText,
  ...{ retainerRevenue: servedNumber, bonusRevenue: servedNumber },
  /** These four come together, and only with salaries. */
  laborSalary: z.number().nullable().optional().catch(undefined),
  ...{ profit: servedNumber, margin: servedNumber },
  decision2027: z.string().nullish().catch(null),
})
export type CockpitV10Client = z.infer<typeof clientSchema>

const viewSchema = z.object({
  variant: z.string(),
  range: servedRange,
  tiles: tilesSchema,
  clients: readableList(clientSchema),
})
export type CockpitV10ValueView = z.infer<typeof viewSchema>

/**
 * Counted from 0, so the length of PEAK_MONTHS is itself out of range.
 */
const monthIndex = z
  .int()
  .min(0)
  .max(PEAK_MONTHS.length - 1)

/** The place of a channel chooses its colour, so the list is taken whole or not at all. */
const channelPeaksSchema: z.ZodType<ChannelPeaksSample> = z.object({
  channels: z.array(z.object({ id: z.string(), label: z.string(), active: z.boolean() })),
  lines: readableList(z.object({ channel: z.string(), kind: z.enum(KINDS), values: z.array(servedNumber) })),
  peaks: readableList(z.object({ monthIndex, kind: z.enum(['planned', 'natural']) })),
  salePace: z
    .object({
      ...{ label: z.string(), done: z.number() },
      ...{ daysIn: z.number(), daysLeft: z.number(), goal: z.number() },
    })
    .nullable()
    .catch(null),
})

const servedSchema = z.object({
  facing: z.string(),
  state: z.discriminatedUnion('status', [
    z.object({ status: z.literal('ready'), view: viewSchema }),
    z.object({ status: z.literal('unavailable'), title: z.string(), message: z.string() }),
  ]),
  channelPeaks: channelPeaksSchema.nullish().catch(null),
})
export type CockpitV10Served = z.infer<typeof servedSchema>

const payloadSchema = z.object({ cockpitV10: servedSchema })

/** Null when a leadership board's data is no such cockpit. */
export function parseCockpitV10Payload(data: unknown): CockpitV10Served | null {
  // safeParse doesn't throw on bad data: a failed parse has no data, and the chain ends in null.
  return payloadSchema.safeParse(data).data?.cockpitV10 ?? null
}
