import { z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import {
  A2UI_DATE_RANGE_PRESETS,
  A2UI_SOURCES,
  A2UI_VIEWS,
  benchmarkSchema,
  GA4_FILTER_DIMENSIONS,
  TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS,
} from './control-values'

const named = z.object({ id: z.string(), name: z.string() })

/** A control as the board was drawn with it. The server sends these with the board's data. */
export const resolvedControlSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('weekRange'), start: z.string(), end: z.string(), selectedWeekStart: z.string() }),
  z.object({
    kind: z.literal('dateRange'),
    /** `null` for days that somebody picked. */
    preset: orNull(z.enum(A2UI_DATE_RANGE_PRESETS)),
    start: z.string(),
    end: z.string(),
  }),
  /** One that is on and names no benchmark compares with the previous period. */
  z.object({ kind: z.literal('compare'), on: z.boolean(), benchmark: benchmarkSchema.optional() }),
  z.object({ kind: z.literal('filter'), dimension: z.enum(GA4_FILTER_DIMENSIONS), value: orNull(z.string()) }),
  z.object({
    kind: z.literal('store'),
    store: orNull(z.string()),
    choices: orNull(z.array(z.string())),
    names: z.record(z.string(), z.string()).optional(),
  }),
  z.object({
    kind: z.literal('client'),
    client: orNull(z.string()),
    name: orNull(z.string()),
    choices: orNull(z.array(named)),
  }),
  z.object({
    kind: z.literal('view'),
    view: z.enum(A2UI_VIEWS),
    /** `null` when the list of clients couldn't be read. */
    clients: orNull(z.array(named)),
    withheld: z.literal(true).optional(),
  }),
  z.object({
    kind: z.literal('source'),
    source: z.enum(A2UI_SOURCES),
    choices: z.array(z.enum(A2UI_SOURCES)),
    withheld: z.literal(true).optional(),
  }),
  z.object({
    kind: z.literal('attributionModel'),
    model: z.enum(TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS),
    choices: z.array(z.enum(TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS)),
  }),
  z.object({
    kind: z.literal('account'),
    connectorType: z.string(),
    account: orNull(z.string()),
    choices: z.array(z.object({ value: z.string(), label: z.string(), client: z.string().optional() })),
  }),
])
export type ResolvedControl = z.infer<typeof resolvedControlSchema>
export type ResolvedControlOf<Kind extends ResolvedControl['kind']> = Extract<ResolvedControl, { kind: Kind }>
export type ResolvedControls = Readonly<Record<string, ResolvedControl>>

export type A2uiDrawnView = {
  readonly view: ResolvedControlOf<'view'>['view']
  readonly clients: ResolvedControlOf<'view'>['clients']
  readonly withheld: boolean
}

/** The view switch that a board was drawn with, if it has one. */
export function a2uiDrawnView(controls: ResolvedControls | undefined): A2uiDrawnView | null {
  const drawn = Object.values(controls ?? {}).find((control) => control.kind === 'view')
  return drawn ? { view: drawn.view, clients: drawn.clients, withheld: drawn.withheld === true } : null
}
