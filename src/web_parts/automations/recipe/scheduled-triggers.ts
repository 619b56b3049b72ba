// The triggers that the server's scheduler runs. It reads structured params, and older rules hold phrases ("every week
// on monday"). Both are read here, into the texts that the builder's fields hold. Only the structured form is written.
import { z } from 'zod'
import { isUuid } from '../../../bridge/is-uuid'
import { WEEKDAY_NAMES } from '../../../bridge/tasks/rule-text'
import type { StepParams, TextParams } from './recipe'

/** Each with the names of its params in every form. They are rewritten as a whole. */
const SCHEDULED: Readonly<Record<string, readonly string[]>> = {
  every: ['cadence', 'weekday', 'monthday', 'at', 'starts', 'hour', 'minute', 'startsOn', 'repeat'],
  date_is_before_after: ['amount', 'relation', 'dateField', 'fieldId', 'field', 'n', 'unit', 'direction', 'anchor'],
  date_custom_field_arrives: ['field', 'fieldName', 'fieldId'],
}
const CADENCE_VALUES = ['daily', 'weekly', 'monthly'] as const
/**
 * Checks the shape alone: 2025-02-30 matches, and isCalendarDay has to refuse it.
 */
const DAY = /^\d{4}-\d{2}-\d{2}$/
/**
 * Takes no sign, fraction or empty text, so '3.5' and '' fail before Number can turn them into
 * something.
 */
const DIGITS = /^\d+$/
/**
 * The minutes need two digits, the hours one or two. Ranges aren't checked here, so 99:99 matches
 * and is refused later by readScheduledClockTime.
 */
const CLOCK = /^(\d{1,2}):(\d{2})(?:\s*(am|pm))?$/i
/** Words that fill a picker, and name no field. */
const FIELD_PLACEHOLDERS: readonly string[] = ['select', 'select a field', 'any', 'none']

type Cadence = (typeof CADENCE_VALUES)[number]
type Repeat =
  | { readonly cadence: 'daily' }
  | { readonly cadence: 'weekly'; readonly weekday: number }
  | { readonly cadence: 'monthly'; readonly monthday: number }

const hour = z.int().min(0).max(23)
/**
 * An index into WEEKDAY_NAMES, with 0 for Sunday.
 */
const weekday = z.int().min(0).max(6)
/**
 * 28 is the last day that every month has.
 */
const monthday = z.int().min(1).max(28)
/**
 * Shared by the three cadences. `startsOn` may be absent, but one that is present and names no
 * real day fails the whole schedule.
 */
const clock = { hour, minute: z.int().min(0).max(59), startsOn: z.string().refine(isCalendarDay).optional() }
const everySchema = z.discriminatedUnion('cadence', [
  z.object({ cadence: z.literal('daily'), ...clock }),
  z.object({ cadence: z.literal('weekly'), weekday, ...clock }),
  z.object({ cadence: z.literal('monthly'), monthday, ...clock }),
])
/**
 * Accepts the anchor `custom_field` without a `fieldId`, so scheduledRuleUnreadableReason has to
 * ask separately whether a field is named.
 */
const beforeAfterSchema = z.object({
  n: z.int().min(0),
  unit: z.literal('day'),
  direction: z.enum(['before', 'after']),
  anchor: z.enum(['start_date', 'due_date', 'custom_field']),
  fieldId: z.string().refine(isUuid).optional(),
})

/** What the fields of the builder hold. Empty where nothing is set. */
type EveryDraft = Readonly<Record<'cadence' | 'weekday' | 'monthday' | 'at' | 'starts', string>>
type BeforeAfterDraft = Readonly<Record<'amount' | 'relation' | 'dateField', string>> & { readonly fieldId?: string }

/**
 * Looks at own keys, so that a key such as 'constructor' isn't found on the prototype.
 */
export const isScheduledTriggerKey = (key: string) => Object.hasOwn(SCHEDULED, key)

export function isCalendarDay(text: string): boolean {
  if (!DAY.test(text)) return false
  const day = new Date(`${text}T00:00:00Z`)
  // For 2025-02-30 an engine may give an invalid date or roll over to March 2, and each check
  // catches one of the two. The NaN check has to come first, because toISOString throws on an
  // invalid date. The Z above keeps both ends in UTC, so the local time zone can't shift the day.
  return !Number.isNaN(day.getTime()) && day.toISOString().startsWith(text)
}

export function readScheduledRepeat(value: unknown): Repeat | null {
  if (typeof value !== 'string') return null
  const phrase = value.trim().toLowerCase().replace(/\s+/g, ' ')
  if (phrase === 'daily' || phrase === 'every day') return { cadence: 'daily' }

  // 'weekly' and 'every week' alone mean Monday. With 'on' a day must follow in full, so 'every
  // week on fri' finds no name and gives null.
  const weekly = /^(?:weekly|every week)(?: on ([a-z]+))?$/.exec(phrase)
  if (weekly) {
    const named = WEEKDAY_NAMES.findIndex((name) => name.toLowerCase() === (weekly[1] ?? 'monday'))
    return named < 0 ? null : { cadence: 'weekly', weekday: named }
  }
  // Takes 'monthly', 'every month on 15', 'monthly on the 3rd' and 'every month on day 3'. Without
  // a day it means the 1st.
  const monthly = /^(?:monthly|every month)(?: on (?:the |day )?(\d{1,4})(?:st|nd|rd|th)?)?$/.exec(phrase)
  // A phrase that isn't monthly also yields 1 here, which is why the return tests `monthly` as
  // well as the day.
  const day = monthday.safeParse(Number(monthly?.[1] ?? 1))
  return monthly && day.success ? { cadence: 'monthly', monthday: day.data } : null
}

/** "09:30", and "9:30 am" in older rules. */
function readScheduledClockTime(value: unknown): { readonly hour: number; readonly minute: number } | null {
  const match = typeof value === 'string' ? CLOCK.exec(value.trim()) : null
  if (!match) return null
  const [, hours = '', minutes = '', half] = match
  const isTwelve = half !== undefined
  const shown = Number(hours)
  // With am or pm the hour must be 1 to 12, so '13:00 pm' and '0:30 am' are refused.
  if (isTwelve && (shown < 1 || shown > 12)) return null
  // The remainder turns 12 into 0 before the afternoon is added: 12 am is 0, 12 pm is 12 and 4 pm
  // is 16.
  const read = isTwelve ? (shown % 12) + (half.toLowerCase() === 'pm' ? 12 : 0) : shown
  return read < 24 && Number(minutes) < 60 ? { hour: read, minute: Number(minutes) } : null
}

/**
 * The structured form wins whenever it is complete. Otherwise the phrase and its clock time are
 * translated and put through the same schema.
 */
function readScheduledEveryParams(params: StepParams) {
  const structured = everySchema.safeParse(params).data
  if (structured) return structured
  const repeat = readScheduledRepeat(params.repeat)
  const at = readScheduledClockTime(params.at)
  if (!repeat || !at) return null
  // A start that is no real day becomes '' and is left out, so 'Every week on Friday' with the
  // start 2025-02-30 still reads, only without a start.
  const startsOn = dayIn(params.starts)
  return everySchema.safeParse({ ...repeat, ...at, ...(startsOn && { startsOn }) }).data ?? null
}

function readScheduledBeforeAfterParams(params: StepParams) {
  const structured = beforeAfterSchema.safeParse(params).data
  if (structured) return structured
  const { amount, relation, dateField, fieldId } = params
  if (typeof amount !== 'string' || !DIGITS.test(amount.trim())) return null
  // An id in `fieldId` goes first, then whatever else the rule names. A name in place of an id
  // fails the schema, and the rule then reads as null.
  const reference = isUuid(fieldId) ? fieldId : readAnyFieldRefs(params)[0]
  const translated = { n: Number(amount), unit: 'day', direction: relation, anchor: dateField }
  return beforeAfterSchema.safeParse({ ...translated, ...(reference && { fieldId: reference }) }).data ?? null
}

/** The ids or names by which a rule refers to a custom field. */
function readAnyFieldRefs({ fieldId, field }: StepParams): readonly string[] {
  const named = [fieldId, field].flatMap((value) => (typeof value === 'string' ? [value.trim()] : []))
  return [...new Set(named)].filter((text) => text !== '' && !FIELD_PLACEHOLDERS.includes(text.toLowerCase()))
}

/** Why the scheduler can't run a stored rule, or null. */
export function scheduledRuleUnreadableReason(key: string, params: StepParams): string | null {
  const namesField = readAnyFieldRefs(params).length > 0
  if (key === 'every') {
    if (readScheduledEveryParams(params)) return null
    if (!readScheduledRepeat(params.repeat)) return 'unreadable `repeat` cadence'
    return readScheduledClockTime(params.at) ? 'unreadable `every` schedule params' : 'no time of day (`at`) was chosen'
  }
  if (key === 'date_is_before_after') {
    const read = readScheduledBeforeAfterParams(params)
    if (!read) return 'unreadable before/after offset params'
    return read.anchor === 'custom_field' && !namesField ? 'custom-field anchor names no field' : null
  }
  return key === 'date_custom_field_arrives' && !namesField ? 'date field names no field' : null
}

function everyDraft(params: StepParams): EveryDraft {
  const starts = dayIn(params.startsOn) || dayIn(params.starts)
  const read = readScheduledEveryParams(params)
  if (read) {
    // A rule that lacks its time is shown without one, not with a time that nobody chose.
    const lacksTime = isCadence(params.cadence) && !hour.safeParse(params.hour).success
    return { ...repeatDraft(read), at: lacksTime ? '' : clockText(read), starts }
  }
  // The rule can't be read as a whole, so each part is shown as far as it goes. A 'daily' phrase
  // without a time keeps its cadence and leaves the time empty.
  const own = readScheduledRepeat(params.repeat)
  const at = readScheduledClockTime(params.at) ?? z.object({ hour, minute: clock.minute }).safeParse(params).data
  return { ...repeatDraft(own ?? params), at: at ? clockText(at) : '', starts }
}

/**
 * Takes either a parsed repeat or raw params, so it checks the values again. A day outside its
 * range becomes '', and so does the day of a cadence that isn't chosen.
 */
function repeatDraft(given: object): Pick<EveryDraft, 'cadence' | 'weekday' | 'monthday'> {
  const { cadence, ...days }: StepParams = { ...given }
  if (!isCadence(cadence)) return { cadence: '', weekday: '', monthday: '' }
  const day = (schema: z.ZodType<number>, value: unknown) => String(schema.safeParse(value).data ?? '')
  return {
    cadence,
    weekday: cadence === 'weekly' ? day(weekday, days.weekday) : '',
    monthday: cadence === 'monthly' ? day(monthday, days.monthday) : '',
  }
}

function beforeAfterDraft(params: StepParams): BeforeAfterDraft {
  const read = readScheduledBeforeAfterParams(params)
  if (read) {
    const { n, direction, anchor, fieldId } = read
    return { amount: String(n), relation: direction, dateField: anchor, ...(fieldId && { fieldId }) }
  }
  // A value outside the known ones becomes '', as if nothing were chosen.
  const oneOf = (value: unknown, known: readonly string[]) => known.find((text) => text === value) ?? ''
  const amount = typeof params.amount === 'string' ? params.amount.trim() : ''
  return {
    amount: DIGITS.test(amount) ? amount : '',
    relation: oneOf(params.relation, ['before', 'after']),
    dateField: oneOf(params.dateField, ['start_date', 'due_date']),
  }
}

/** The draft of a scheduled trigger. Empty for any other. */
export function scheduledTriggerDraftParams(key: string, params: StepParams): TextParams {
  if (key === 'every') return everyDraft(params)
  if (key === 'date_is_before_after') return { ...beforeAfterDraft(params) }
  if (key !== 'date_custom_field_arrives') return {}
  const references = readAnyFieldRefs(params)
  // With an id, `field` holds the id and `fieldName` the name. With a name alone, `field` holds
  // the name. triggerPayloadParams undoes this by testing `field` for an id.
  const id = references.find(isUuid)
  const name = references.find((reference) => !isUuid(reference)) ?? ''
  return id ? { field: id, fieldName: name } : { field: name, fieldName: '' }
}

/**
 * Writes what is set and leaves out the rest, without judging whether the schedule is complete. An
 * unreadable time gives null, which spreads to nothing.
 */
export function everyPayload({ cadence, weekday: week, monthday: month, at, starts }: Partial<EveryDraft>): StepParams {
  // Empty text must give null, since Number('') is 0 and would store Sunday. For the same reason
  // the results are compared with null below: 0 is a real weekday.
  const day = (digits = '') => (DIGITS.test(digits) ? Number(digits) : null)
  const [weekDay, monthDay] = [day(week), day(month)]
  return {
    ...(isCadence(cadence) && { cadence }),
    ...(cadence === 'weekly' && weekDay !== null && { weekday: weekDay }),
    ...(cadence === 'monthly' && monthDay !== null && { monthday: monthDay }),
    ...readScheduledClockTime(at),
    ...(starts?.trim() && { startsOn: starts.trim() }),
  }
}

/**
 * The field's id is stored just for the anchor `custom_field`, so one left from an earlier choice
 * is dropped. An amount of '0' is kept as 0.
 */
function beforeAfterPayload({ amount = '', relation, dateField, fieldId }: Partial<BeforeAfterDraft>): StepParams {
  return {
    ...(DIGITS.test(amount.trim()) && { n: Number(amount) }),
    unit: 'day',
    direction: relation,
    anchor: dateField,
    ...(dateField === 'custom_field' && fieldId?.trim() && { fieldId: fieldId.trim() }),
  }
}

/** The params to store for a trigger's draft. */
export function triggerPayloadParams(key: string, draft: TextParams): StepParams {
  if (!isScheduledTriggerKey(key)) return draft
  // Removes the names of both forms first, so that an old `repeat` phrase can't remain beside the
  // structured params.
  const others = passthrough(key, draft)
  if (key === 'every') return { ...others, ...everyPayload(draft) }
  if (key === 'date_is_before_after') return { ...others, ...beforeAfterPayload(draft) }
  const field = draft.field?.trim()
  if (!field) return others
  if (!isUuid(field)) return { ...others, field }
  const name = draft.fieldName?.trim()
  return { ...others, fieldId: field, ...(name && { field: name }) }
}

/** The params that say nothing of the schedule. */
export function passthrough(key: string, params: StepParams): StepParams {
  return Object.fromEntries(Object.entries(params).filter(([name]) => !SCHEDULED[key]?.includes(name)))
}

const isCadence = (value: unknown): value is Cadence => CADENCE_VALUES.some((cadence) => cadence === value)

/**
 * Gives '' for anything that is no real day, so callers can test the result as true or false.
 */
const dayIn = (value: unknown) => (typeof value === 'string' && isCalendarDay(value.trim()) ? value.trim() : '')

function clockText({ hour: hours, minute }: { readonly hour: number; readonly minute: number }): string {
  return `${String(hours).padStart(2, '0')}:${String(minute).padStart(2, '0')}`
}
