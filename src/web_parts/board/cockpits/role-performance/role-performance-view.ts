import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { servedNumber, servedText, servedWord } from '../shared/served-values'

const UNREAD_CELL = { kind: 'unscored', label: 'Can’t be read' } as const

/** Of targets and results. */
const UNITS = ['percent', 'count'] as const
export type RolePerformanceUnit = (typeof UNITS)[number]

const kpiSchema = z.object({ key: z.string(), name: z.string(), target: servedNumber, unit: servedWord(UNITS) })
export type RolePerformanceKpi = z.infer<typeof kpiSchema>

const cellSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('no_activity') }),
  z.object({ kind: z.literal('unscored'), label: z.string() }),
  /** What is done of what is due by the end of the month. */
  z.object({ kind: z.literal('pace'), done: z.number(), due: z.number() }),
  z.object({ kind: z.literal('rate'), value: z.number(), unit: z.enum(UNITS), onTarget: z.boolean().optional() }),
])
export type RolePerformanceCell = z.infer<typeof cellSchema>

const personSchema = z.object({
  /** Names the same person as the value table, or nobody there. */
  person: servedText,
  name: servedText,
  departed: z.boolean().catch(false),
  labor: z.number().nullish().catch(null),
  /** In the order of the role's KPIs. */
  cells: z.array(cellSchema.catch(UNREAD_CELL)),
})
export type RolePerformancePerson = z.infer<typeof personSchema>

const summarySchema = z.object({
  people: servedNumber,
  /** Results of this month. */
  onTarget: servedNumber,
  belowTarget: servedNumber,
  unscored: servedNumber,
})
export type RolePerformanceSummary = z.infer<typeof summarySchema>

/** A KPI that can't be read goes with everybody's result for it. */
const roleSchema = z
  .object({
    name: z.string(),
    summary: summarySchema,
    kpis: z.array(kpiSchema.nullable().catch(null)),
    labor: z.number().nullish().catch(null),
    people: readableList(personSchema),
  })
  .transform(({ kpis, people, ...role }) => ({
    ...role,
    kpis: kpis.filter((kpi) => kpi !== null),
    people: people.map((person) => ({ ...person, cells: person.cells.filter((_, place) => kpis[place] !== null) })),
  }))
export type RolePerformanceRole = z.infer<typeof roleSchema>

const viewSchema = z.object({
  /** "2026-03". */
  month: z.string(),
  salaries: z.string(),
  /** The day whose list of people this is, "2026-03-31". */
  peopleDay: servedText,
  counts: z.object({ notYetTrackable: servedNumber, sourceNotRunning: servedNumber, openDataGaps: servedNumber }),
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
