import { numericCell } from '../../contract/payload-readers'
import { ownEntry } from '../../contract/surface-spec'
import { columnAdds } from '../../data/measures/column-facts'
import { resolveShopifyAnalyticsMeasure } from '../../data/measures/shopify-analytics-measures'
import { measureTokens, tokenize } from '../metric-words'
import { type CategoryRow, labelsUnder, rowKeys } from './category-rows'

/** Which field of a payload's rows names the categories, and which one a measure means. */

const PREFERRED_LABEL_FIELDS = [
  'name',
  'dealname',
  'title',
  'label',
  'category',
  'group',
  'channel',
  'campaign',
  'campaignname',
  'adgroup',
  'flow',
  'flowname',
  'plan',
  'planname',
  'product',
  'productname',
  'status',
  'date',
  'day',
  'week',
  'month',
  'period',
]
const COUNT_LABEL_FIELDS = ['status', 'stage', 'state', 'type', 'category', 'group', 'channel', 'plan', 'priority']
/** Numbers that name a thing and measure nothing. */
const IDENTIFIER_WORDS: ReadonlySet<string> = new Set(['id', 'code', 'name', 'phone', 'zip'])

/** Below this score a field shares a word with a measure, and may still be another figure. */
const MEASURES_THE_SAME = 60

export function pickLabelField(rows: readonly CategoryRow[]): string | null {
  const usable = rowKeys(rows).filter((key) => labelsUnder(rows, key).length > 0)
  const preferred = firstPreferred(usable, PREFERRED_LABEL_FIELDS)
  if (preferred !== null || !usable.includes('date_stop')) return preferred ?? usable[0] ?? null
  // Meta alone sends a `date_stop`. It writes figures as texts, and the same currency and dates in every row.
  const isFigure = (key: string) => !isIdentifier(key) && !labelsUnder(rows, key).map(numericValue).includes(null)
  const names = usable.filter((key) => !isFigure(key) && !['account_currency', 'date_start', 'date_stop'].includes(key))
  const isOneDay = rows.every((row) => row.date_start === row.date_stop)
  if (isOneDay || new Set(labelsUnder(rows, 'date_start')).size > 1) names.push('date_start')
  return names.find((key) => new Set(labelsUnder(rows, key)).size > 1) ?? names[0] ?? null
}

/** The field that a name means, by the words that they share. */
export function bestFieldMatch(fields: readonly string[], name: string, leastScore = 1): string | null {
  const wanted = measureTokens(name)
  const scored = fields.map((field) => ({ field, score: matchScore(measureTokens(field), wanted) }))
  const best = Math.max(leastScore, ...scored.map(({ score }) => score))
  return scored.find(({ score }) => score === best)?.field ?? null
}

/** The fields of sources whose names say nothing of what they measure. */
const MEASURE_FIELDS: ReadonlyMap<string, Readonly<Record<string, string>>> = new Map([
  ['klaviyo.performance', { revenue: 'conversion_value' }],
  ['triple_whale.attribution', { revenue: 'this_week' }],
])

/** A measure as the rows of a source name it, as far as it is known. */
export function measureInSource(source: string, metric: string): string {
  if (source === 'shopify.analytics') return resolveShopifyAnalyticsMeasure(metric) ?? metric
  return ownEntry(MEASURE_FIELDS.get(source) ?? {}, measureTokens(metric).join(' ')) ?? metric
}

/**
 * The field with the numbers that a measure means. A rate is only meant by a measure that names one: "revenue" isn't the
 * change of the revenue in percent. Without a measure, the first one.
 */
export function pickMetricField(
  rows: readonly CategoryRow[],
  metric: string | null | undefined,
  labelField: string,
): string | null {
  const fields = numericFields(rows, labelField)
  if (!metric?.trim()) return fields[0] ?? null
  const meant = isRate(metric) ? fields : fields.filter((field) => !isRate(field))
  return bestFieldMatch(meant, metric, MEASURES_THE_SAME)
}

export function numericFields(rows: readonly CategoryRow[], labelField: string | null): string[] {
  return rowKeys(rows).filter(
    (key) => key !== labelField && !isIdentifier(key) && rows.some((row) => numericValue(row[key]) !== null),
  )
}

function isRate(name: string): boolean {
  return columnAdds('', name) === 'rate'
}

export function numericValue(value: unknown): number | null {
  return numericCell(value) ?? null
}

/** A column that holds the counts that a measure asks for, so that rows aren't counted instead. */
export function precountedColumn(rows: readonly CategoryRow[], metric: string): string | null {
  return bestFieldMatch(numericFields(rows, null), metric, MEASURES_THE_SAME)
}

export type CountCandidate = { readonly field: string; readonly labelCount: number }

/** The fields that rows can be counted by: those whose labels repeat. */
export function countLabelCandidates(rows: readonly CategoryRow[]): CountCandidate[] {
  return rowKeys(rows).flatMap((field) => {
    const labels = labelsUnder(rows, field)
    const labelCount = new Set(labels).size
    return labelCount < labels.length ? { field, labelCount } : []
  })
}

export function pickCountLabelField(candidates: readonly CountCandidate[]): string | null {
  const fields = candidates.map(({ field }) => field)
  const fewest = Math.min(...candidates.map(({ labelCount }) => labelCount))
  return (
    firstPreferred(fields, COUNT_LABEL_FIELDS) ??
    candidates.find(({ labelCount }) => labelCount === fewest)?.field ??
    null
  )
}

function firstPreferred(fields: readonly string[], preferred: readonly string[]): string | null {
  for (const form of preferred) {
    const field = fields.find((key) => tokenize(key).join('') === form)
    if (field !== undefined) return field
  }
  return null
}

function matchScore(field: readonly string[], wanted: readonly string[]): number {
  if (wanted.length === 0 || field.length === 0) return 0
  const [fieldJoined, wantedJoined] = [field.join(''), wanted.join('')]
  if (fieldJoined === wantedJoined) return 100
  if (fieldJoined === acronym(wanted) || acronym(field) === wantedJoined) return 90
  if (wanted.every((token) => field.includes(token))) return 70
  if (field.every((token) => wanted.includes(token))) return 60
  return wanted.some((token) => token.length >= 3 && field.includes(token)) ? 40 : 0
}

function acronym(tokens: readonly string[]): string {
  return tokens.map((token) => token.charAt(0)).join('')
}

function isIdentifier(key: string): boolean {
  return IDENTIFIER_WORDS.has(tokenize(key).at(-1) ?? '')
}
