import { isRecord } from '../../contract/bound-answer'

/**
 * `next`, with every part that says the same as in `last` replaced by the very part of `last`. What is drawn from such a
 * part isn't drawn again. Both hold plain records and lists alone.
 */
export function keepSameParts<Value>(last: unknown, next: Value): Value {
  if (Array.isArray(last) && Array.isArray(next)) {
    const byKey = new Map(last.map((part) => [rowKeyOf(part), part]))
    const parts = next.map((part, at) => {
      const key = rowKeyOf(part)
      return keepSameParts(key === undefined ? last[at] : byKey.get(key), part)
    })
    const isSame = parts.length === last.length && parts.every((part, at) => part === last[at])
    return (isSame ? last : parts) as Value // Its parts are those of `next`, or equal to them.
  }
  if (!isRecord(last) || !isRecord(next)) return next
  const names = Object.keys(next)
  const parts = Object.fromEntries(names.map((name) => [name, keepSameParts(last[name], next[name])]))
  const isSame =
    names.length === Object.keys(last).length &&
    names.every((name) => Object.hasOwn(last, name) && parts[name] === last[name])
  return (isSame ? last : parts) as Value // As above.
}

/** The rows of the board keep their keys when others come and go. */
function rowKeyOf(part: unknown): unknown {
  return isRecord(part) ? (part.clientId ?? part.key) : undefined
}
