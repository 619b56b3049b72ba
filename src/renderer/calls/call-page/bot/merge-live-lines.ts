import type { LiveLine } from '../../../../bridge/calls/call-record'

/** Merges new lines into `held`, in meeting order and without duplicates. Returns `held` itself when nothing is new. */
export function mergeLiveLines(held: readonly LiveLine[], incoming: readonly LiveLine[]): readonly LiveLine[] {
  const known = new Set(held.map(({ id }) => id))
  const fresh = incoming.filter(({ id }) => !known.has(id) && known.add(id))
  return fresh.length === 0 ? held : [...held, ...fresh].sort((one, other) => one.order - other.order)
}
