import { MONTH_ABBREVIATIONS, MONTH_NAMES } from '../../../renderer/shared/dates/day-text'
import { allMetricIdentities, metricIdentity } from '../registry/metric-registry'
import { metricPriorPeriodOf } from '../registry/prior-period-siblings'
import { holdsWordRun, normalizeLabelPhrase, stripWordRun, wordsOf } from './label-words'
import { type EarlierPeriod, spellingsOf } from './registry-index'

interface PeriodPhrase {
  readonly phrase: string
  readonly kind: EarlierPeriod | 'current-period' | 'unheld-window'
}

export interface PeriodMatch extends PeriodPhrase {
  /** The label's other words. */
  readonly remainder: string
}

const CURRENT_PERIOD_PHRASES = ['this month', 'this period', 'current month', 'current period', 'in the period']

const NUMBER_WORDS = ['two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve']

/** Windows that no metric is kept for. Lower-case words and single spaces only. */
const UNHELD_WINDOW_PHRASES: readonly string[] = [
  'year to date',
  'quarter to date',
  'month to date',
  'week to date',
  'ytd',
  'qtd',
  'mtd',
  'wtd',
  'this quarter',
  'last quarter',
  'previous quarter',
  'prior quarter',
  'this week',
  'last week',
  'previous week',
  'this year',
  'trailing twelve months',
  'trailing 12 months',
  'ttm',
  'all time',
  'lifetime',
  'since launch',
  'today',
  'yesterday',
  'last 24 hours',
  ...[7, 14, 28, 30, 60, 90, 180, 365].flatMap((days) => [`last ${days} days`, `past ${days} days`]),
  ...NUMBER_WORDS.flatMap((word, index) =>
    [word, String(index + 2)].flatMap((count) => [
      `last ${count} months`,
      `past ${count} months`,
      `${count} years ago`,
    ]),
  ),
]

const AGO_WORDS = ['back', 'ago', 'earlier']
const AGO_PHRASES: readonly PeriodPhrase[] = [
  { phrase: 'month before last', kind: '2-months-back' },
  { phrase: 'the month before last', kind: '2-months-back' },
  ...['a', 'one', '1'].flatMap((count) =>
    AGO_WORDS.flatMap((ago): readonly PeriodPhrase[] => [
      { phrase: `${count} month ${ago}`, kind: 'prior-period' },
      { phrase: `${count} year ${ago}`, kind: 'prior-year' },
    ]),
  ),
  ...NUMBER_WORDS.flatMap((word, index) =>
    [word, String(index + 2)].flatMap((count) =>
      AGO_WORDS.map((ago): PeriodPhrase => {
        return { phrase: `${count} months ${ago}`, kind: `${index + 2}-months-back` }
      }),
    ),
  ),
]

/** By its name, its first three letters, and "sept". January is 0. */
const MONTHS: ReadonlyMap<string, number> = new Map([
  ...MONTH_NAMES.map((name, month) => [name.toLowerCase(), month] as const),
  ...MONTH_ABBREVIATIONS.map((name, month) => [name.toLowerCase(), month] as const),
  ['sept', 8],
])
const YEAR = /^20\d\d$/
/** After these words stands what a figure is compared with, or an end of its window. */
const BEFORE_ANOTHER_PERIOD = 'vs|versus|against|than|from|since|to|with|until|through'
/** "february 2026", "2026 q1" or "2025", with the word before it that makes it another period than the figure's own. */
const NAMED_PERIOD = new RegExp(
  `(?<= |^)(?<other>(?:${BEFORE_ANOTHER_PERIOD}) )?(?<phrase>(?:(?<yearBefore>20\\d\\d) )?` +
    `(?<name>${[...MONTHS.keys()].join('|')}|q[1-4]|h[12])(?: (?<yearAfter>20\\d\\d))?|(?<yearAlone>20\\d\\d))(?= |$)`,
  'g',
)

let phrases: readonly PeriodPhrase[] | undefined

/** Every phrase that names a period, the longest first. */
export function periodPhrases(): readonly PeriodPhrase[] {
  phrases ??= readPeriodPhrases()
  return phrases
}

export function isEarlierPeriod(kind: PeriodPhrase['kind']): kind is EarlierPeriod {
  return kind !== 'current-period' && kind !== 'unheld-window'
}

/** The longest period phrase in a normalised label, wherever it stands. */
export function findPeriodPhrase(label: string): PeriodMatch | undefined {
  for (const { phrase, kind } of periodPhrases()) {
    if (!holdsWordRun(label, phrase)) continue
    return { phrase, kind, remainder: stripWordRun(label, phrase) ?? '' }
  }
  return undefined
}

/**
 * A month, quarter or year that a label calls by its name, seen from the month of the report: on a slide about March,
 * "February" is the period before. Nothing when it is the report's own, or when the report isn't about one month.
 */
export function findNamedPeriod(label: string, reportPeriod: string | undefined): PeriodMatch | undefined {
  const report = monthOf(reportPeriod)
  if (!report) return undefined
  for (const { groups = {} } of label.matchAll(NAMED_PERIOD)) {
    const { other, phrase = '', name, yearBefore, yearAfter, yearAlone } = groups
    const year = Number(yearBefore ?? yearAfter ?? yearAlone ?? report.year)
    if (other || (yearAlone && year === report.year)) continue
    const month = MONTHS.get(name ?? '')
    const monthsBack = month === undefined ? undefined : report.month - month + 12 * (report.year - year)
    if (monthsBack === 0) continue
    // In January, "December" is last year's.
    const isPeriodBefore = monthsBack === 1 || (phrase === name && monthsBack === -11)
    const kind = isPeriodBefore ? 'prior-period' : monthsBack === 12 ? 'prior-year' : 'unheld-window'
    return { phrase, kind, remainder: stripWordRun(label, phrase) ?? '' }
  }
  return undefined
}

/** Of a text such as "March 2026". */
function monthOf(period: string | undefined): { readonly month: number; readonly year: number } | undefined {
  const words = wordsOf(normalizeLabelPhrase(period ?? ''))
  const [month, ...others] = words.flatMap((word) => MONTHS.get(word) ?? [])
  const year = words.find((word) => YEAR.test(word))
  return month === undefined || others.length > 0 || !year ? undefined : { month, year: Number(year) }
}

export function unheldWindowPhraseIn(label: string | undefined): string | undefined {
  const words = normalizeLabelPhrase(label ?? '')
  return UNHELD_WINDOW_PHRASES.find((phrase) => holdsWordRun(words, phrase))
}

function readPeriodPhrases(): readonly PeriodPhrase[] {
  const kinds = new Map<string, PeriodPhrase['kind']>()
  const add = (phrase: string, kind: PeriodPhrase['kind']) => {
    if (phrase !== '' && !kinds.has(phrase)) kinds.set(phrase, kind)
  }
  for (const sibling of allMetricIdentities()) {
    const earlier = metricPriorPeriodOf(sibling.key)
    const base = earlier && metricIdentity(earlier.baseKey)
    if (!base) continue
    const baseSynonyms = new Set(spellingsOf(base).synonyms)
    for (const phrase of spellingsOf(sibling).synonyms) {
      if (!baseSynonyms.has(phrase)) add(phrase, earlier.variant === 'prior_year' ? 'prior-year' : 'prior-period')
    }
  }
  for (const phrase of CURRENT_PERIOD_PHRASES) add(phrase, 'current-period')
  for (const phrase of UNHELD_WINDOW_PHRASES) add(phrase, 'unheld-window')
  for (const { phrase, kind } of AGO_PHRASES) add(phrase, kind)
  return [...kinds]
    .map(([phrase, kind]) => ({ phrase, kind }))
    .sort((one, other) => other.phrase.length - one.phrase.length)
}
