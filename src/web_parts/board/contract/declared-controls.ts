import { z } from 'zod'
import { A2UI_DATE_RANGE_PRESETS, A2UI_NAMED_BENCHMARKS, GA4_FILTER_DIMENSIONS } from './control-values'

/** The longest week range, in weeks. */
export const A2UI_MAX_DEFAULT_WEEKS = 52

const accountChoiceSchema = z.object({
  value: z.string().min(1),
  label: z.string(),
  client: z.string().optional(),
})

/** A control as a board's specification declares it. */
export const declaredControlSchema = z.discriminatedUnion('kind', [
  z.object({
    kind: z.literal('dateRange'),
    defaultPreset: z.enum(A2UI_DATE_RANGE_PRESETS).optional(),
    presets: z.array(z.enum(A2UI_DATE_RANGE_PRESETS)).min(1).optional(),
    /** Without one, days are those of UTC. */
    timeZone: z.string().refine(isTimeZone, 'no known time zone').optional(),
  }),
  z.object({
    kind: z.literal('weekRange'),
    defaultWeeks: z.int().min(1).max(A2UI_MAX_DEFAULT_WEEKS).optional(),
  }),
  z.object({ kind: z.literal('compare'), defaultBenchmark: z.enum(A2UI_NAMED_BENCHMARKS).optional() }),
  z.object({
    kind: z.literal('filter'),
    dimension: z.enum(GA4_FILTER_DIMENSIONS),
    choices: z.array(z.string().min(1)).min(1),
  }),
  z.object({ kind: z.literal('store') }),
  z.object({ kind: z.literal('client') }),
  z.object({ kind: z.literal('view') }),
  z.object({ kind: z.literal('source') }),
  z.object({ kind: z.literal('attributionModel') }),
  z.object({
    kind: z.literal('account'),
    connectorType: z.string().min(1),
    accounts: z.array(accountChoiceSchema),
  }),
])
export type DeclaredControl = z.infer<typeof declaredControlSchema>
export type DeclaredControls = Readonly<Record<string, DeclaredControl>>
export type DeclaredControlKind = DeclaredControl['kind']

const WHOLE_BOARD_KINDS = ['client', 'view', 'source'] as const satisfies readonly DeclaredControlKind[]

/** Whether a control acts on the whole board. No entry follows such a control. */
export function actsOnWholeBoard(kind: DeclaredControlKind): kind is (typeof WHOLE_BOARD_KINDS)[number] {
  return WHOLE_BOARD_KINDS.some((wholeBoard) => wholeBoard === kind)
}

/** Dates can't be formatted in any other one. */
function isTimeZone(name: string): boolean {
  try {
    return new Intl.DateTimeFormat('en-US', { timeZone: name }) !== null
  } catch {
    return false
  }
}
