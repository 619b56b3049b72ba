import { isRecord } from '../../contract/bound-answer'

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
  return joinNames(names, 'and')
}

/** "Sales, Orders or Refunds". */
export function joinNamesWithOr(names: readonly string[]): string {
  return joinNames(names, 'or')
}

/** A measure's name as the refusals quote it. */
export function quotedMeasure(name: string): string {
  return `"${name.trim()}"`
}

function joinNames(names: readonly string[], word: string): string {
  const last = names.at(-1) ?? ''
  return names.length < 2 ? last : `${names.slice(0, -1).join(', ')} ${word} ${last}`
}
