// The stored values of custom fields: today's shapes, and the older ones that earlier writes left behind.
import { cutText } from '../cut-text'
import { type CellField, isLinearField, resolveMoneyCurrency } from './field-config'
import { isFieldLink, isSafeHttpUrl } from './field-links'

/** The server takes no longer ones. */
export const MAX_FILE_NAME = 255
export const MAX_MIME_TYPE = 127
const UNNAMED_FILE = 'file'

/** The value, or why it can't be read. A field without a value has neither. */
export type FieldRead<Value> =
  { readonly value: Value | null; readonly error: null } | { readonly value: null; readonly error: string }

const EMPTY = { value: null, error: null } as const
export const UNREADABLE = { value: null, error: 'Can’t be read.' } as const

export type MoneyValue = { readonly amount: number; readonly currency: string }
export type UrlValue = { readonly url: string; readonly label?: string }
export type FileValue = {
  readonly url: string
  readonly name: string
  /** In bytes. */
  readonly size?: number
  readonly mimeType?: string
}

type Members = Readonly<Partial<Record<string, unknown>>>
type ReadableField = Pick<CellField, 'type' | 'config'>

/** Writes clear a field with null. */
export const isCleared = (raw: unknown) => raw === null || raw === undefined || raw === ''

export const readStringValue = reader((value) => (isText(value) ? value : undefined))
export const readNumberValue = reader((value) =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined,
)
export const readBooleanValue = reader((value) => (typeof value === 'boolean' ? value : undefined))
/** A user's id. */
export const readPersonValue = reader((value) => (isText(value) ? value : undefined))
export const readStringArrayValue = reader<readonly string[]>((value) =>
  Array.isArray(value) && value.every(isText) ? value : undefined,
)

/** One file without a link makes the whole value unreadable: a write would lose it. */
export const readFilesValue = reader<readonly StoredFile[]>((value) =>
  Array.isArray(value) && value.every(isStoredFile) ? value : undefined,
)

export const readUrlValue = reader<UrlValue>((value, { config }) => {
  const { url, label } = membersOf(value) ?? {}
  if (!isText(url) || !isFieldLink(url, isLinearField(config))) return undefined
  return { url, ...(isText(label) && label !== '' && { label }) }
})

/** The stored currency may be another one than the field's. */
export const readMoneyValue = reader<MoneyValue>((value, { config }) => {
  if (typeof value === 'number' && Number.isFinite(value)) {
    return { amount: value, currency: resolveMoneyCurrency(config) }
  }
  const { amount, currency } = membersOf(value) ?? {}
  return typeof amount === 'number' && isText(currency) ? { amount, currency } : undefined
})

/** `shapeOf` answers undefined for a value of another shape. */
function reader<Value>(shapeOf: (value: unknown, field: ReadableField) => Value | undefined) {
  return (field: ReadableField, raw: unknown): FieldRead<Value> => {
    if (isCleared(raw)) return EMPTY
    const value = shapeOf(unwrapLegacyFieldValue(field.type, raw), field)
    return value === undefined ? UNREADABLE : { value, error: null }
  }
}

/** A value of an older shape in today's. Any other comes back as it is. */
export function unwrapLegacyFieldValue(type: string, raw: unknown): unknown {
  const old = membersOf(raw)
  if (!old) return raw
  switch (type) {
    case 'date':
      return isText(old.iso) ? old.iso : raw
    case 'text':
    case 'long_text':
      return isSafeHttpUrl(old.url) ? old.url : raw
    case 'dropdown':
      return isText(old.optionId) ? old.optionId : raw
    case 'labels':
      return Array.isArray(old.optionIds) ? old.optionIds.filter(isText) : raw
    case 'files':
      return Array.isArray(old.files) ? old.files.flatMap((file) => fileOfOldEntry(file) ?? []) : raw
    default:
      return raw
  }
}

function fileOfOldEntry(entry: unknown): FileValue | null {
  const { url, name, title, size, sizeBytes, mimeType } = membersOf(entry) ?? {}
  return canonicalFileValue({ url, name: name || title, size: size ?? sizeBytes, mimeType })
}

/** Null for a file without an https link. */
export function canonicalFileValue(input: Members): FileValue | null {
  const url = trimmed(input.url)
  if (!url.startsWith('https://')) return null
  const { size } = input
  const name = trimmed(input.name) || fileNameFromUrl(url) || UNNAMED_FILE
  const mimeType = trimmed(input.mimeType).slice(0, MAX_MIME_TYPE)
  return {
    url,
    name: cutText(name, MAX_FILE_NAME),
    ...(typeof size === 'number' && Number.isInteger(size) && size >= 0 && { size }),
    ...(mimeType && { mimeType }),
  }
}

function fileNameFromUrl(url: string): string {
  const name = URL.canParse(url) ? (new URL(url).pathname.split('/').at(-1) ?? '') : ''
  try {
    return decodeURIComponent(name).trim()
  } catch {
    return name
  }
}

/** Its other members are read as they are shown. */
export type StoredFile = { readonly url: string } & Members

function isStoredFile(entry: unknown): entry is StoredFile {
  return isText(membersOf(entry)?.url)
}

/** Null for anything but a record. */
function membersOf(value: unknown): Members | null {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : null
}

function isText(value: unknown): value is string {
  return typeof value === 'string'
}

const trimmed = (value: unknown) => (isText(value) ? value.trim() : '')
