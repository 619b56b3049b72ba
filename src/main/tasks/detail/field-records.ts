/*
 * Turns custom fields, as the server sends them, into the two shapes used elsewhere: a field of a
 * list, and a field of a task's panel together with its value. The type of the field picks how its
 * config and value are read. A value that doesn't fit its type becomes null, false or an empty
 * list, so one bad value doesn't cost the panel its other fields.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import {
  type FieldConfig,
  isLinearField,
  isProgressDisplay,
  maxLengthOf,
  numberRulesOf,
  readStoredFieldOptions,
  resolveMoneyCurrency,
} from '../../../bridge/tasks/field-config'
import { isFieldLink } from '../../../bridge/tasks/field-links'
import type { FieldChoice, FieldLink, ListField, PanelField } from '../../../bridge/tasks/task-fields'
import { calendarDay } from '../records/task-days'
import { spaceTone } from '../records/task-records'

/**
 * An unreadable `config` becomes `{}`, so the field is still kept. `type` stays plain text here
 * because a server may send types that `toPanelField` doesn't handle.
 */
export const sentFieldSchema = z.object({
  id: z.string(),
  listId: z.string(),
  name: z.string(),
  type: z.string(),
  config: z.record(z.string(), z.unknown()).catch({}),
})
type SentField = z.infer<typeof sentFieldSchema>

/**
 * Empty text fails `min(1)` and is caught as null, so '' and a missing value look the same to the
 * panel.
 */
const textValue = z.string().min(1).nullable().catch(null)
const numberValue = z.number().nullable().catch(null)
/**
 * Takes both `{ amount: 12.5 }` and a bare 12.5, and gives 12.5 for each. The object comes first
 * because `numberValue` catches whatever it can't read, and would turn the object into null.
 */
const moneyValue = z.union([z.object({ amount: z.number() }).transform(({ amount }) => amount), numberValue])
const personValue = z.guid().nullable().catch(null)
const labelValues = readableList(z.string()).catch([])
const fileValues = readableList(z.object({ name: z.string().min(1), url: z.string().min(1) })).catch([])
const linkValue = z.object({ url: z.string().trim(), label: z.string().nullish() })

export function toField({ config, ...field }: SentField): ListField {
  const hasOptions = field.type === 'dropdown' || field.type === 'labels'
  return {
    ...field,
    options: hasOptions ? readStoredFieldOptions(config.options) : [],
    currency: field.type === 'money' ? resolveMoneyCurrency(config).toUpperCase() : null,
  }
}

/** Null for a type that this app doesn't have. */
export function toPanelField({ id, name, type, config }: SentField, value: unknown): PanelField | null {
  switch (type) {
    case 'dropdown':
      return { id, name, type, options: choicesOf(config), value: textValue.parse(value) }
    case 'labels':
      return { id, name, type, options: choicesOf(config), value: labelValues.parse(value) }
    case 'text':
    case 'location':
    case 'long_text':
      return {
        id,
        name,
        type,
        maxLength: maxLengthOf(type, config),
        value: textValue.parse(value),
      }
    case 'date': {
      // `calendarDay` tells a missing day from an unreadable one; the panel gets null for both.
      const day = calendarDay(value)
      return { id, name, type, value: day === 'unreadable' ? null : day }
    }
    case 'number':
      return {
        ...{ id, name, type, ...numberRulesOf(config) },
        progress: isProgressDisplay(config),
        value: numberValue.parse(value),
      }
    case 'checkbox':
      // Just the boolean true counts as ticked; 'true' and 1 don't.
      return { id, name, type, value: value === true }
    case 'money':
      return { id, name, type, currency: resolveMoneyCurrency(config), value: moneyValue.parse(value) }
    case 'files':
      return { id, name, type, value: fileValues.parse(value) }
    case 'url': {
      const linear = isLinearField(config)
      return { id, name, type, linear, value: linkOf(value, linear) }
    }
    case 'person':
      return { id, name, type, value: personValue.parse(value) }
    default:
      return null
  }
}

function choicesOf(config: FieldConfig): FieldChoice[] {
  const options = readStoredFieldOptions(config.options)
  return options.map(({ value, label, color }) => ({ value, label, tone: spaceTone(color ?? null) }))
}

/**
 * A bare string is wrapped as `{ url }` so that both stored forms pass the same trimming and the
 * same `isFieldLink` check. A failed parse leaves `link` undefined, which ends as null, and an
 * empty label becomes null too.
 */
function linkOf(value: unknown, linear: boolean): FieldLink | null {
  const link = linkValue.safeParse(typeof value === 'string' ? { url: value } : value).data
  return link && isFieldLink(link.url, linear) ? { url: link.url, label: link.label || null } : null
}
