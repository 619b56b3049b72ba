/*
 * Checks the served people review with zod and derives the types that the tables draw from. Damage
 * is kept as local as it can be: a bad role, client list or churn falls back to its own default,
 * and a person who can't be read is dropped and counted in unread. A wrong status or a missing
 * view fails the whole parse.
 */
import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { servedNumber, servedText, servedWord } from '../shared/served-values'

/** In percent, as the results. */
const target = { target: servedNumber }

/**
 * A result finds its KPI by key, not by its place in the list. A missing onTarget isn't a miss:
 * only an explicit false is shown as one.
 */
const resultSchema = z.object({
  /** Of the KPI. */
  key: z.string(),
  percent: servedNumber,
  onTarget: z.boolean().optional(),
  notScored: z.boolean().optional(),
  ...target,
})

/** Months are "2026-03". */
const monthSchema = z.union([
  z.object({ kind: z.literal('no_data'), month: z.string() }),
  z.object({
    ...{ kind: z.literal('data'), month: z.string(), results: readableList(resultSchema) },
    ...{ met: z.number(), scored: z.number() },
  }),
  // Also of a kind that this version doesn't know.
  z.object({ month: z.string() }).transform(({ month }) => ({ kind: 'unread', month }) as const),
])
/**
 * The union takes the first option that fits. A data entry with met as "3" instead of 3 fails the
 * second option and ends as unread, since the last one asks only for a month. That option has to
 * stay last: in front, it would turn each month into unread.
 */
export type PeopleMonth = z.infer<typeof monthSchema>

const churnSchema = z.object({
  clients: readableList(
    z.object({
      name: z.string(),
      startMonth: servedText,
      churnMonth: z.string(),
      months: servedNumber,
      ltv: servedNumber,
    }),
  ),
  averageLtv: servedNumber,
})
export type PeopleChurn = z.infer<typeof churnSchema>

const kpiSchema = z.object({ key: z.string(), name: z.string(), ...target })
export type PeopleKpi = z.infer<typeof kpiSchema>

const personSchema = z.object({
  id: z.string(),
  name: z.string(),
  role: z.string().catch(''),
  department: z.string(),
  kpis: readableList(kpiSchema),
  /** The oldest first. */
  months: readableList(monthSchema),
  /** Null while nobody knows them. */
  clients: readableList(z.object({ name: z.string(), retainer: servedNumber, bonus: servedNumber }))
    .nullable()
    .catch(null),
  /** How the person was found in the capacity sheet. */
  capacityMatch: servedWord(['matched', 'none', 'several']),
  /** Null while lifetime value isn't connected. */
  churn: churnSchema.nullable().catch(null),
  labor: servedNumber.optional(),
})
export type PeopleReviewPerson = z.infer<typeof personSchema>

const viewSchema = z
  .object({
    people: z.array(personSchema.nullable().catch(null)),
    /** How much couldn't be read, by the server or here. */
    unread: servedNumber,
    salaries: servedText,
  })
  .transform(({ people, unread, ...view }) => {
    // A null here was either served as null or left by the catch of a person who didn't parse.
    const readable = people.filter((person) => person !== null)
    // Adds the people dropped here to the server's own count, where null counts as zero: 1 from
    // the server and 10 entries with 8 readable give 1 + 10 - 8 = 3.
    return { ...view, people: readable, unread: (unread ?? 0) + people.length - readable.length }
  })
export type PeopleReviewView = z.infer<typeof viewSchema>

export const peopleReviewPayloadSchema = z.object({
  peopleReview: z.discriminatedUnion('status', [
    z.object({ status: z.literal('ready'), view: viewSchema }),
    z.object({ status: z.literal('unavailable'), reason: z.string(), title: z.string(), message: z.string() }),
  ]),
})
export type PeopleReviewAnswer = z.infer<typeof peopleReviewPayloadSchema>['peopleReview']
