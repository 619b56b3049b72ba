// The settings of a custom field. Any of them may be missing or unreadable, and then the default holds.
import { DEFAULT_PRECISION, type NumberRules } from './field-numbers'

const CURRENCY = /^[A-Z]{3}$/i
const DEFAULT_CURRENCY = 'USD'
const DEFAULT_MAX_LENGTH = { text: 256, location: 256, long_text: 8000 }
const DEFAULT_MAX_FILES = 20
const MAX_PRECISION = 100

export type FieldConfig = Readonly<Record<string, unknown>>

/** A custom field of a list. `type` may be one that this app doesn't have. */
export type CellField = {
  readonly id: string
  readonly name: string
  readonly type: string
  readonly config: FieldConfig
}

/** What a dropdown or a labels field offers. */
export type FieldOption = {
  readonly value: string
  readonly label: string
  /** Usually "#RRGGBB". */
  readonly color?: string | null
}

export function isFieldOption(entry: unknown): entry is FieldOption {
  const { value, label, color = null }: Partial<Record<string, unknown>> = Object(entry)
  return isText(value) && value !== '' && isText(label) && (color === null || isText(color))
}

/** Without the entries that can't be read, and those that repeat a value. */
export function readStoredFieldOptions(stored: unknown): FieldOption[] {
  const seen = new Set<string>()
  const options: unknown[] = Array.isArray(stored) ? stored : []
  return options.filter(isFieldOption).filter(({ value }) => !seen.has(value) && seen.add(value))
}

export const readFieldOptions = ({ config }: Pick<CellField, 'config'>) => readStoredFieldOptions(config.options)

export function maxLengthOf(type: keyof typeof DEFAULT_MAX_LENGTH, { maxLength }: FieldConfig): number {
  return isWhole(maxLength) && maxLength > 0 ? maxLength : DEFAULT_MAX_LENGTH[type]
}

export const maxFilesOf = ({ maxFiles }: FieldConfig) => (isWhole(maxFiles) ? maxFiles : DEFAULT_MAX_FILES)

export function numberRulesOf(config: FieldConfig): NumberRules {
  const [min, max] = [finiteOf(config.min), finiteOf(config.max)]
  return { min, max, precision: precisionOf(config) ?? DEFAULT_PRECISION }
}

/** Null when the field doesn't say. */
export function precisionOf({ precision }: FieldConfig): number | null {
  return isWhole(precision) && precision <= MAX_PRECISION ? precision : null
}

/** Whether a number shows as progress from the field's minimum to its maximum. */
export function isProgressDisplay(config: FieldConfig): boolean {
  const { min, max } = numberRulesOf(config)
  return config.display === 'progress' && min !== null && max !== null && min < max
}

export function resolveMoneyCurrency({ currency }: FieldConfig): string {
  return isText(currency) && CURRENCY.test(currency) ? currency : DEFAULT_CURRENCY
}

/** Whether the links of a field may be issues of the Linear tracker. */
export const isLinearField = (config: FieldConfig) => config.linear === true

const isText = (value: unknown) => typeof value === 'string'
const isWhole = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 0
const finiteOf = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : null)
