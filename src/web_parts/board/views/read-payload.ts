import { isRecord } from '../contract/bound-answer'

/** What the readers of the sources here share. They take one field each, and never trust its type. */

export type PayloadRecord = Readonly<Record<string, unknown>>

export function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null
}

export function numberOrZero(value: unknown): number {
  return numberOrNull(value) ?? 0
}

export function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null
}

export function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : []
}

/** The records of a list. Anything else in it costs itself alone. */
export function recordsOf(value: unknown): PayloadRecord[] {
  return Array.isArray(value) ? value.filter(isRecord) : []
}

/** One of the known words, or else the first. */
export function wordOf<Word extends string>(value: unknown, known: readonly [Word, ...Word[]]): Word {
  return known.find((word) => word === value) ?? known[0]
}
