import { isRecord } from '../../contract/bound-answer'

const AND = new Intl.ListFormat('en-GB')
const OR = new Intl.ListFormat('en-GB', { type: 'disjunction' })
/** What has no name is one category, so that a total leaves nothing out. */
export const UNNAMED_CATEGORY = 'Unknown'
const NAME_FIELDS = ['name', 'title', 'displayName', 'label', 'email', 'key']

/** The category that a payload's value names. A number names none: such categories arrive as texts. */
export function labelValue(value: unknown): string | null {
  if (typeof value === 'string') return value.trim() || null
  if (!isRecord(value)) return null
  const names = NAME_FIELDS.map((field) => value[field])
  return (
    names
      .find((name) => typeof name === 'string' && name.trim())
      ?.toString()
      .trim() ?? null
  )
}

/** "Sales, Orders and Refunds". */
export function joinNamesForReader(names: readonly string[]): string {
  return AND.format(names)
}

/** "Sales, Orders or Refunds". */
export function joinNamesWithOr(names: readonly string[]): string {
  return OR.format(names)
}

/** A measure's name as the refusals quote it. */
export function quotedMeasure(name: string): string {
  return `"${name.trim()}"`
}
