/*
 * Walks a payload recursively and yields copies with one part damaged, leaving the original
 * unchanged.
 */
import { isRecord } from '../src/web_parts/board/contract/bound-answer'

const DAMAGE = [undefined, null, '', ' ', 'constructor', '2026-02-30', -1, 1e308, true, [], [null], {}]

/** A payload with each of its parts replaced in turn. */
export function* damaged(value: unknown): Generator<unknown> {
  // The whole value is replaced first: `{ a: 1 }` gives 24 payloads, twelve for itself and twelve
  // for `a`.
  yield* DAMAGE
  if (Array.isArray(value)) {
    for (const [index, item] of value.entries()) for (const other of damaged(item)) yield value.with(index, other)
  } else if (isRecord(value)) {
    for (const [key, item] of Object.entries(value)) for (const other of damaged(item)) yield { ...value, [key]: other }
  }
}
