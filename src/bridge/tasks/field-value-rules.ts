// What a task may store in a custom field, and the sentence for what it may not.
import { z } from 'zod'
import { MAX_LINK_LENGTH } from '../is-chat-link'
import {
  type CellField,
  type FieldConfig,
  isLinearField,
  maxFilesOf,
  maxLengthOf,
  numberRulesOf,
  readStoredFieldOptions,
  resolveMoneyCurrency,
} from './field-config'
import { isBareLinearId, isFieldLink } from './field-links'
import { NUMBER_REFUSALS, numberRefusal } from './field-numbers'
import { MAX_FILE_NAME, MAX_MIME_TYPE } from './field-values'

const MAX_URL_LENGTH = MAX_LINK_LENGTH
const MAX_URL_LABEL_LENGTH = 200
const MAX_LABELS = 20

const REFUSALS = {
  option: 'Pick one of this field’s options.',
  labels: 'One of those labels isn’t an option for this field.',
  labelCount: `A task can have at most ${MAX_LABELS} of these.`,
  text: 'Enter some text.',
  length: (max: number) => `Must be at most ${max} characters.`,
  date: 'Enter a valid date.',
  currency: (currency: string) => `Currency must be ${currency}.`,
  link: 'must be an http:// or https:// URL',
  linkLabel: `The link text must be at most ${MAX_URL_LABEL_LENGTH} characters.`,
  fileLink: 'must be an https:// URL',
  /** A type that this app doesn't have. */
  type: 'This field can’t be changed here.',
}

/** Why the field can't take the value, or null. */
export function validateFieldValue(
  { type, config }: Pick<CellField, 'type' | 'config'>,
  value: unknown,
): string | null {
  // Of several issues, the first one's sentence is given. A type without a schema is refused
  // before the value is looked at, so even null gets that sentence.
  const schema = buildValueSchema(type, config)
  return schema ? (schema.safeParse(value).error?.issues[0]?.message ?? null) : REFUSALS.type
}

/** Null passes: it clears the field. Undefined for a type that this app doesn't have. */
export function buildValueSchema(type: string, config: FieldConfig): z.ZodType | undefined {
  return valueSchema(type, config)?.nullable()
}

function valueSchema(type: string, config: FieldConfig): z.ZodType | undefined {
  switch (type) {
    case 'dropdown':
      return optionValue(config, REFUSALS.option)
    case 'labels':
      // Repeats count towards the limit: the same option twenty times passes, twenty-one times is
      // refused.
      return optionValue(config, REFUSALS.labels).array().max(MAX_LABELS, REFUSALS.labelCount)
    case 'text':
    case 'location':
    case 'long_text': {
      const maxLength = maxLengthOf(type, config)
      // The limit goes into the sentence too: with a `maxLength` of 2, "abc" gives "Must be at
      // most 2 characters."
      return textUpTo(maxLength, REFUSALS.length(maxLength))
    }
    case 'date':
      // The union runs inside the check, so a text that fits neither of its forms gets this one
      // sentence, and a text that passes stays as written.
      return z.string().refine((text) => dateSchema.safeParse(text).success, REFUSALS.date)
    case 'number':
      return numberSchema(config)
    case 'checkbox':
      return z.boolean()
    case 'money': {
      // The value must name the field's currency in the same case. A field without a readable one
      // falls back to USD, so EUR is refused there.
      const currency = resolveMoneyCurrency(config)
      return z.strictObject({
        amount: z.number(NUMBER_REFUSALS.notANumber),
        currency: z.literal(currency, REFUSALS.currency(currency)),
      })
    }
    case 'url':
      return linkSchema(isLinearField(config))
    case 'person':
      // Checks the form of the id, not whether such a person exists.
      return z.guid()
    case 'files':
      // A `maxFiles` of 0 counts: then an empty list still passes, but no file does.
      return fileSchema.array().max(maxFilesOf(config))
    default:
      return undefined
  }
}

/** Counts as the server does: an emoji is two or more. zod's own `max` counts it as one. */
function textUpTo(maxLength: number, refusal?: string) {
  return z.string(REFUSALS.text).refine(({ length }) => length <= maxLength, refusal)
}

/**
 * A day alone, or a day with a time that ends in "Z", in an offset or in neither.
 */
const dateSchema = z.union([z.iso.date(), z.iso.datetime({ offset: true, local: true })])

const fileSchema = z.strictObject({
  url: z.string().refine((url) => url.startsWith('https://') && URL.canParse(url), REFUSALS.fileLink),
  name: textUpTo(MAX_FILE_NAME).min(1),
  size: z.int().min(0).optional(),
  mimeType: textUpTo(MAX_MIME_TYPE).min(1).optional(),
})

function optionValue(config: FieldConfig, refusal: string) {
  // Reading drops options without a label, so their values are refused as well.
  const values = new Set(readStoredFieldOptions(config.options).map(({ value }) => value))
  return z.string().refine((value) => values.has(value), refusal)
}

function numberSchema(config: FieldConfig) {
  const rules = numberRulesOf(config)
  // NaN and infinity fail before the rules run. The rules then give one sentence, range first:
  // with a `precision` of 2, 0.125 has three decimal places and is refused.
  return z.number(NUMBER_REFUSALS.notANumber).superRefine((value, context) => {
    const message = numberRefusal(value, rules)
    if (message) context.addIssue({ code: 'custom', message })
  })
}

function linkSchema(linear: boolean) {
  // The link is checked before it is transformed. On a Linear field "abc-42" passes and comes out
  // of the parse as "ABC-42", so the parsed value can differ from the one given.
  return z.strictObject({
    url: textUpTo(MAX_URL_LENGTH, REFUSALS.length(MAX_URL_LENGTH))
      .refine((url) => isFieldLink(url, linear), REFUSALS.link)
      .transform((url) => (isBareLinearId(url) ? url.toUpperCase() : url)),
    label: textUpTo(MAX_URL_LABEL_LENGTH, REFUSALS.linkLabel).min(1).optional(),
  })
}
