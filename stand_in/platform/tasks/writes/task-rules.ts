// A write's body, its reading into the store's values, and the rules that those must keep.
import { z } from 'zod'
import { resolveMoneyCurrency } from '../../../../src/bridge/tasks/field-config'
import { isFieldLink } from '../../../../src/bridge/tasks/field-links'
import { TASK_PRIORITIES } from '../../../../src/bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../../src/bridge/tasks/task-change'
import { type Caller, refuse } from '../../route'
import type { PlatformState } from '../../state'
import { peopleOf } from '../task-access'
import type { Field, List, StoredTask, TaskValues } from '../task-model'

/**
 * The day is the one written in the text, without a shift to UTC: '2027-03-07T23:30:00-05:00'
 * becomes '2027-03-07'. A bare day without a time is refused, and null passes as it is.
 */
const date = z.iso
  .datetime({ offset: true })
  .transform((moment) => moment.slice(0, 10))
  .nullable()

/**
 * Trimming comes before the length checks, so a title of spaces alone is refused, and spaces at
 * the ends don't count towards the maximum.
 */
export const titleSchema = z.string().trim().min(1).max(TASK_TITLE_MAX)

/**
 * Each key may be absent, which leaves the value alone, while null on a nullable key clears it.
 * Unknown keys are refused instead of dropped.
 */
export const patchSchema = z
  .strictObject({
    title: titleSchema,
    description: z.string(),
    status: z.string(),
    priority: z.enum(TASK_PRIORITIES),
    assigneeUserId: z.string().nullable(),
    assigneeAgentId: z.string().nullable(),
    dueDate: date,
    plannedStartAt: date,
    timeEstimateMs: z.int().positive().nullable(),
    customFieldsPatch: z.record(z.string(), z.unknown()),
    timelineColor: z.string().nullable(),
  })
  .partial()
type Patch = z.infer<typeof patchSchema>

/**
 * The result holds a renamed key only if the patch had it. That matters in refusalOf, which
 * spreads the values over the task: a dueDay of undefined there would hide the stored one.
 */
export function valuesOfPatch(patch: Patch, list: List): TaskValues {
  const { assigneeUserId, assigneeAgentId, dueDate, plannedStartAt, timeEstimateMs, customFieldsPatch, ...same } = patch
  const fields = Object.entries(customFieldsPatch ?? {}).map(([id, value]) => {
    // An unknown field id isn't refused here. It gets an empty config and passes through, and
    // refusalOf then reports it, so callers must run that check before they store the values.
    const field = list.fields.find((candidate) => candidate.id === id)
    return [id, storedValue(value, resolveMoneyCurrency({ ...field?.config }))]
  })
  // The tests are against undefined, not for truthiness, because null has to come through: a
  // dueDate of null gives a dueDay of null, which clears the date.
  return {
    ...same,
    ...((assigneeUserId !== undefined || assigneeAgentId !== undefined) && { assignee: assigneeOf(patch) }),
    ...(dueDate !== undefined && { dueDay: dueDate }),
    ...(plannedStartAt !== undefined && { startDay: plannedStartAt }),
    ...(timeEstimateMs !== undefined && { estimateMs: timeEstimateMs }),
    ...(customFieldsPatch && { fields: Object.fromEntries(fields) }),
  }
}

/** Null when the task may take these values. */
export function refusalOf(
  state: PlatformState,
  { workspace }: Caller,
  task: Pick<StoredTask, 'list' | 'startDay' | 'dueDay'>,
  values: TaskValues,
) {
  const { list } = task
  const { status, assignee, fields = {} } = values
  if (status !== undefined && !list.statuses.some(({ key }) => key === status)) return refuse(400, 'invalid_status')

  if (assignee) {
    // The manager is kept apart from the company's agents, so it has to be added for the search.
    // People must be among those that peopleOf gives for this list. A null assignee skips the
    // check.
    const isKnown =
      assignee.type === 'agent'
        ? [state.company.manager, ...state.company.agents].some(({ id }) => id === assignee.id)
        : peopleOf(state, workspace, list).some(({ userId }) => userId === assignee.id)
    if (!isKnown) return refuse(400, 'invalid_assignee')
  }

  // A patch may hold one date only, so it is laid over the task's own. With a stored start of
  // '2027-03-05', a new due day of '2027-03-01' is refused, though the patch alone looks fine.
  // Days in this form sort as text, and equal days pass.
  const { startDay, dueDay } = { ...task, ...values }
  if (startDay && dueDay && startDay > dueDay) {
    return refuse(400, 'invalid_body', { message: 'The start date must not be after the due date.' })
  }

  // Every field is looked at before answering, so one refusal lists all the issues. Null fits any
  // field that the list has, since it clears the value.
  const issues = Object.entries(fields).flatMap(([id, value]) => {
    const field = list.fields.find((candidate) => candidate.id === id)
    if (!field) return [{ message: 'That field is no longer on this list.' }]
    const fits = value === null || valueSchema(field).safeParse(value).success
    return fits ? [] : [{ message: `${field.name} can’t take that value.` }]
  })
  return issues.length > 0 ? refuse(400, 'invalid_custom_fields', { message: 'Invalid custom fields', issues }) : null
}

/** A task has one assignee: a person replaces an agent, and the other way round. */
function assigneeOf({ assigneeUserId, assigneeAgentId }: Patch): StoredTask['assignee'] {
  // If both ids are given, the agent wins. If neither holds one, the task ends up unassigned.
  if (assigneeAgentId) return { type: 'agent', id: assigneeAgentId }
  return assigneeUserId ? { type: 'user', id: assigneeUserId } : null
}

/** An amount and a link without a label are stored bare, which is the only form that a view's rows carry. */
function storedValue(written: unknown, currency: string): unknown {
  // For a field in EUR, an amount of 5 with currency 'EUR' or with none is stored as 5. With 'USD'
  // it matches neither shape, stays an object and later fails the number check for money. Both
  // shapes are strict, so a link with a label also keeps its object.
  const bare = z.union([
    z.strictObject({ amount: z.number(), currency: z.literal(currency).optional() }).transform(({ amount }) => amount),
    z.strictObject({ url: z.string() }).transform(({ url }) => url),
  ])
  // A failed parse has no data, so the value stays as written for valueSchema to judge. The ??
  // operator keeps an amount of 0, which || would lose.
  return written === '' ? null : (bare.safeParse(written).data ?? written)
}

function valueSchema({ type, config }: Field): z.ZodType {
  const { min = -Infinity, max = Infinity, precision = 6, maxLength } = config
  // A field without options gets an empty enum, so a dropdown then takes no value but null, and
  // labels take just an empty array.
  const option = z.enum(config.options?.map(({ value }) => value) ?? [])
  const url = z.string().refine((text) => isFieldLink(text, config.linear ?? false))
  // The number rule includes both bounds and refuses surplus decimals instead of rounding them: at
  // precision 2, 1.25 passes and 1.234 doesn't.
  const schemas = {
    dropdown: option,
    labels: option.array(),
    text: z.string().max(maxLength ?? 256),
    location: z.string().max(maxLength ?? 256),
    long_text: z.string().max(maxLength ?? 8000),
    date: z.iso.date(),
    number: z.number().refine((value) => value >= min && value <= max && Number(value.toFixed(precision)) === value),
    money: z.number(),
    checkbox: z.boolean(),
    person: z.guid(),
    url: z.union([url, z.object({ url, label: z.string() })]),
    files: z.object({ name: z.string(), url: z.string() }).array(),
  }
  return schemas[type]
}
