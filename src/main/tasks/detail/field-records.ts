import { z } from 'zod'
import {
  type FieldChoice,
  type FieldLink,
  isFieldLink,
  type ListField,
  type PanelField,
} from '../../../bridge/tasks/task-fields'
import { calendarDay } from '../records/task-days'
import { spaceTone } from '../records/task-records'

const ISO_CURRENCY = /^[A-Z]{3}$/
const DEFAULT_CURRENCY = 'USD'
const DEFAULT_PRECISION = 6
const DEFAULT_MAX_LENGTH = { text: 256, location: 256, long_text: 8000 }

export const sentFieldSchema = z.object({
  id: z.string(),
  listId: z.string(),
  name: z.string(),
  type: z.string(),
  config: z.record(z.string(), z.unknown()).catch({}),
})
type SentField = z.infer<typeof sentFieldSchema>
type Config = SentField['config']

const optionSchema = z.object({ value: z.string(), label: z.string(), color: z.string().nullish() })
const numberConfigSchema = z
  .object({
    min: z.number().nullish(),
    max: z.number().nullish(),
    precision: z.int().min(0).nullish(),
    display: z.string().nullish(),
  })
  .catch({})
const textValue = z.string().min(1).nullable().catch(null)
const numberValue = z.number().nullable().catch(null)
const moneyValue = z.union([z.object({ amount: z.number() }).transform(({ amount }) => amount), numberValue])
const personValue = z.guid().nullable().catch(null)
const fileValue = z.object({ name: z.string().min(1), url: z.string().min(1) })
const linkValue = z.object({ url: z.string().trim(), label: z.string().nullish() })

/** The items that pass the schema. One field or option that this app can't read doesn't cost the others. */
export function readableItems<Item>(items: unknown, schema: z.ZodType<Item>): Item[] {
  return Array.isArray(items) ? items.flatMap((item) => schema.safeParse(item).data ?? []) : []
}

export function toField({ config, ...field }: SentField): ListField {
  const hasOptions = field.type === 'dropdown' || field.type === 'labels'
  const currency = textValue.parse(config.currency)?.toUpperCase()
  return {
    ...field,
    options: hasOptions ? readableItems(config.options, optionSchema) : [],
    currency: field.type === 'money' ? currencyOf(currency) : null,
  }
}

/** Null for a type that this app doesn't have. */
export function toPanelField({ id, name, type, config }: SentField, value: unknown): PanelField | null {
  switch (type) {
    case 'dropdown':
      return { id, name, type, options: choicesOf(config), value: textValue.parse(value) }
    case 'labels':
      return { id, name, type, options: choicesOf(config), value: readableItems(value, z.string()) }
    case 'text':
    case 'location':
    case 'long_text':
      return {
        id,
        name,
        type,
        maxLength: maxLengthOf(config) ?? DEFAULT_MAX_LENGTH[type],
        value: textValue.parse(value),
      }
    case 'date': {
      const day = calendarDay(value)
      return { id, name, type, value: day === 'unreadable' ? null : day }
    }
    case 'number':
      return { id, name, type, ...numberRules(config), value: numberValue.parse(value) }
    case 'checkbox':
      return { id, name, type, value: value === true }
    case 'money':
      return { id, name, type, currency: currencyOf(config.currency), value: moneyValue.parse(value) }
    case 'files':
      return { id, name, type, value: readableItems(value, fileValue) }
    case 'url': {
      const linear = config.linear === true
      return { id, name, type, linear, value: linkOf(value, linear) }
    }
    case 'person':
      return { id, name, type, value: personValue.parse(value) }
    default:
      return null
  }
}

function choicesOf(config: Config): FieldChoice[] {
  const options = readableItems(config.options, optionSchema)
  return options.map(({ value, label, color }) => ({ value, label, tone: spaceTone(color ?? null) }))
}

function maxLengthOf(config: Config): number | undefined {
  return z.int().positive().safeParse(config.maxLength).data
}

function numberRules(config: Config) {
  const { min = null, max = null, precision, display } = numberConfigSchema.parse(config)
  const progress = display === 'progress' && min !== null && max !== null && min < max
  return { min, max, precision: precision ?? DEFAULT_PRECISION, progress }
}

function currencyOf(code: unknown): string {
  return typeof code === 'string' && ISO_CURRENCY.test(code) ? code : DEFAULT_CURRENCY
}

function linkOf(value: unknown, linear: boolean): FieldLink | null {
  const link = linkValue.safeParse(typeof value === 'string' ? { url: value } : value).data
  return link && isFieldLink(link.url, linear) ? { url: link.url, label: link.label || null } : null
}
