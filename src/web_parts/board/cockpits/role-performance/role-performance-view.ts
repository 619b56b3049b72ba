import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { servedNumber, servedText } from '../shared/served-values'

const UNREAD_CELL = { kind: 'unscored', label: 'Can’t be read' } as const

/** Targets and results in percent, or as plain counts. */
const unitSchema = z.enum(['percent', 'count']).catch('count')

const kpiSchema = z.object({ key: z.string(), name: z.string(), target: servedNumber, unit: unitSchema })
export type RolePerformanceKpi = z.infer<typeof kpiSchema>

const cellSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('no_activity') }),
  z.object({ kind: z.literal('unscored'), label: z.string() }),
  /** What is done of what is due by the end of the month. */
  z.object({ kind: z.literal('pace'), done: z.number(), due: z.number() }),
  z.object({ kind: z.literal('rate'), value: z.number(), unit: unitSchema, onTarget: z.boolean().optional() }),
])
export type RolePerformanceCell = z.infer<typeof cellSchema>

const personSchema = z.object({
  /** Names the same person as the value table, or nobody there. */
  person: z.string().nullable(),
  name: servedText,
  departed: z.boolean().catch(false),
  labor: z.number().nullish().catch(null),
  /** In the order of the role's KPIs. */
  cells: z.array(cellSchema.catch(UNREAD_CELL)),
})
export type RolePerformancePerson = z.infer<typeof personSchema>

const summarySchema = z.object({
  people: z.number(),
  /** Results of this month. */
  onTarget: z.number(),
  belowTarget: z.number(),
  unscored: z.number(),
})
export type RolePerformanceSummary = z.infer<typeof summarySchema>

const roleSchema = z.object({
  name: z.string(),
  summary: summarySchema,
  kpis: z.array(kpiSchema),
  labor: z.number().nullish().catch(null),
  people: readableList(personSchema),
})
export type RolePerformanceRole = z.infer<typeof roleSchema>

const viewSchema = z.object({
  /** "2026-03". */
  month: z.string(),
  salaries: z.string(),
  /** The day whose list of people this is, "2026-03-31". */
  peopleDay: servedText,
  counts: z.object({ notYetTrackable: z.number(), sourceNotRunning: z.number(), openDataGaps: z.number() }),
  peopleNote: z.string().optional().catch(undefined),
  roles: readableList(roleSchema),
})
export type RolePerformanceView = z.infer<typeof viewSchema>

export const rolePerformancePayloadSchema = z.object({
  rolePerformance: z.discriminatedUnion('status', [
    z.object({ status: z.literal('ready'), view: viewSchema }),
    z.object({ status: z.literal('unavailable'), title: z.string(), message: z.string() }),
  ]),
})
export type RolePerformanceAnswer = z.infer<typeof rolePerformancePayloadSchema>['rolePerformance']
