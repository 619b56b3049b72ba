import { isRecord } from '../../contract/bound-answer'

/**
 * Gives `next`, but reuses the objects of `last` wherever their values are equal, so that memoised components skip them.
 * Both hold only plain records and lists.
 */
export function keepSameParts<Value>(last: unknown, next: Value): Value {
  if (last === next) return next
  // What comes back says the same as `next`.
  if (Array.isArray(last) && Array.isArray(next)) return keepInList(last, next) as Value
  if (isRecord(last) && isRecord(next)) return keepInRecord(last, next) as Value
  return next
}

function keepInList(last: readonly unknown[], next: readonly unknown[]): readonly unknown[] {
  const byKey = new Map(last.map((part) => [rowKeyOf(part), part]))
  const parts = next.map((part, at) => {
    const key = rowKeyOf(part)
    return keepSameParts(key === undefined ? last[at] : byKey.get(key), part)
  })
  return parts.length === last.length && parts.every((part, at) => part === last[at]) ? last : parts
}

/** Every step of a slider compares thousands of records, so that a plain loop pays off. */
function keepInRecord(last: Readonly<Record<string, unknown>>, next: Readonly<Record<string, unknown>>) {
  const names = Object.keys(next)
  const parts: Record<string, unknown> = {}
  let isSame = names.length === Object.keys(last).length
  for (const name of names) {
    const part = keepSameParts(last[name], next[name])
    parts[name] = part
    isSame &&= part === last[name] && Object.hasOwn(last, name)
  }
  return isSame ? last : parts
}

/** The rows of the board keep their keys when others come and go. */
function rowKeyOf(part: unknown): unknown {
  return isRecord(part) ? (part.clientId ?? part.key) : undefined
}
