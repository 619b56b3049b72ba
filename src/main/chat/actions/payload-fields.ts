// A payload is written by a model, so it is read field by field: a field of the wrong type counts as absent.

export type Payload = Readonly<Record<string, unknown>>

export const isRecord = (value: unknown): value is Payload =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const recordOf = (value: unknown): Payload => (isRecord(value) ? value : {})

export const textOf = (value: unknown) => (typeof value === 'string' ? value : null)

export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

export const countOf = (value: unknown) =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 ? value : null
