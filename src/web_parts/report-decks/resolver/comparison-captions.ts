/*
 * Splits labels that compare a metric with an earlier period into the metric's name, the figures
 * in brackets and the period that each figure shows. The directed reader tries the brackets in
 * turn and takes the first that reads; the undirected one covers what stays unclear, and gives way
 * when the directed one finds a caption. A third reader works from words alone, without figures.
 * Offsets count in the text after normalizeLineEndings, so slices must come from that same text.
 * The one piece of shared state is the list of connective phrases, built on first use.
 */
import { closedClassExplains } from './channel-vocabulary'
import { type FigureSpan, findFigureSpans, normalizeLineEndings, type TextRange } from './figure-spans'
import {
  holdsWordRun,
  normaliseMetricLabel,
  normalizeLabelPhrase,
  PARENTHESISED,
  splitQualifiers,
  wordsOf,
} from './label-words'
import { findNamedPeriod, findPeriodPhrase, isEarlierPeriod, type PeriodMatch, periodPhrases } from './period-phrases'
import { defaultRegistryIndex, type EarlierPeriod, type RegistryIndex } from './registry-index'

// Figures that stand in brackets beside a comparison: "Revenue (from $10k)", "Sessions (1,200 → 1,400)".

interface Parenthetical {
  readonly content: string
  /**
   * The opening bracket stands at contentStart - 1 and the closing one at contentEnd, which is
   * exclusive. Slices elsewhere rely on both.
   */
  readonly contentStart: number
  readonly contentEnd: number
}

interface InvertConnective {
  readonly phrase: string
  /** The earlier period that it names. */
  readonly kind: EarlierPeriod
  /** The text without it. */
  readonly remainder: string
}

/**
 * Positions count in the label with its line ends normalised, so they are off in a raw label that
 * holds "\r\n".
 */
interface CaptionFigure extends TextRange {
  readonly period: 'current' | EarlierPeriod
}

export interface ComparisonCaption {
  /**
   * Usually the text as written, but normalised words when the name was cut from in front of a
   * trailing "from".
   */
  readonly metricLabel: string
  readonly figures: readonly CaptionFigure[]
  /** What marked the comparison: "from", "vs", "→" or a connective. */
  readonly shiftPhrase: string
}

export interface UndirectedComparison {
  readonly metricLabel: string
  readonly unreadable: string
  readonly kind: 'named-comparison' | 'unreadable'
  /** What the figure is compared with, when the label says so. */
  readonly period?: EarlierPeriod
}

/**
 * Looks up a whole phrase as it stands, so callers pass normalised words joined by single spaces.
 */
type IsClaimed = (phrase: string) => boolean

const BASELINE_FROM: ReadonlySet<string> = new Set(['from'])
const BASELINE_VS: ReadonlySet<string> = new Set(['vs', 'versus', 'against'])
const UNDIRECTED_MARKERS: ReadonlySet<string> = new Set([
  'compared',
  'comparison',
  'change',
  'difference',
  'delta',
  'than',
])
/**
 * The words that may stand before a marker without making it unclear, as in "up from" or "growth
 * vs".
 */
const DIRECTIONS: ReadonlySet<string> = new Set(
  'up down increase increased decrease decreased rise rose risen fall fell fallen drop dropped grew grown growth'.split(
    ' ',
  ),
)
/**
 * A lead-in of nothing but these, as in "(about $10k)", only softens the figure and is no sign of
 * a comparison.
 */
const HEDGES: ReadonlySet<string> = new Set(
  'about approx approximately around roughly circa ca est estimated nearly almost'.split(' '),
)
/**
 * Each is joined to each earlier-period phrase. A plain "from" isn't among them, so "from last
 * month" is no connective while "up from last month" is.
 */
const LEADS = ['vs', 'versus', 'against', 'compared to', 'compared with', 'up from', 'down from']
/**
 * Anchored at both ends: in "1,200 users → 1,400" the extra word keeps the two figures from being
 * a range.
 */
const ARROW_BETWEEN = /^\s*(?:→|⇒|➔|->|=>)\s*$/
const VS_BETWEEN = /^\s*(?:vs\.?|versus)\s*$/i
const ENDS_WITH_FROM = /\bfrom\s*$/i
/** More brackets than a caption has. Each one could hold another label to resolve. */
const MAX_BRACKETS = 4
/** No metric's name is longer. */
const MAX_NAME_WORDS = 12

let connectives: readonly Omit<InvertConnective, 'remainder'>[] | undefined

/** The first bracket whose figures say which period they show. `reportPeriod` dates the months that it names. */
export function readComparisonCaption(
  label: string,
  index = defaultRegistryIndex(),
  reportPeriod?: string,
): ComparisonCaption | undefined {
  const text = normalizeLineEndings(label)
  const spans = findFigureSpans(text)
  if (spans.length === 0) return undefined
  // A bracket that can't be read is passed over, so a note in an earlier bracket doesn't hide a
  // comparison in a later one.
  for (const bracket of parentheticals(text)) {
    const caption = readBracket(text, bracket, figuresInside(spans, bracket), isClaimedIn(index), reportPeriod)
    if (caption) return caption
  }
  return undefined
}

/** A bracket with one figure, beside words that don't say which end of a comparison it is. */
export function readUndirectedComparison(
  label: string,
  index = defaultRegistryIndex(),
): UndirectedComparison | undefined {
  const text = normalizeLineEndings(label)
  const spans = findFigureSpans(text)
  if (spans.length === 0) return undefined
  for (const bracket of parentheticals(text)) {
    const figures = figuresInside(spans, bracket)
    const outside = outsideOf(text, bracket)
    // Words such as "vs last month" outside the bracket already settle which end the figure is, so
    // there is nothing undirected to report.
    if (figures.length !== 1 || outside === '' || findInvertConnective(outside)) continue
    if (findPeriodPhrase(normaliseMetricLabel(outside).normalised)) continue
    const own = periodInside(text, bracket, figures, undefined)
    // A figure that is said to be the current period's is clear. One marked as earlier goes on to
    // the checks below.
    if (own && !isEarlierPeriod(own)) continue
    const leadIn = leadInBeforeFigure(text, bracket, figures)
    // Words inside the bracket come first. Without them, the words after the metric's name are the
    // doubtful ones: if the index holds "revenue" but not "revenue change", then "Revenue change
    // ($10k)" gives the name "revenue" and the tail "change".
    const read = leadIn === '' ? unexplainedTail(outside, isClaimedIn(index)) : { claimed: outside, tail: leadIn }
    if (!read || !isUnreadable(read.tail, index)) continue
    // Needed because isUnreadable also lets a plain "from" through, which the directed reader
    // understands. One readable bracket anywhere in the label ends the search, not just this
    // bracket's turn.
    if (readComparisonCaption(label, index)) return undefined
    const isNamed = normalisedWords(read.tail).some((word) => UNDIRECTED_MARKERS.has(word) || BASELINE_VS.has(word))
    return {
      metricLabel: read.claimed,
      unreadable: read.tail,
      kind: isNamed ? 'named-comparison' : 'unreadable',
    }
  }
  return undefined
}

/** "Revenue vs last month" names what it is compared with, but not whether its figure is this month's. */
export function readNamedComparison(label: string): UndirectedComparison | undefined {
  const { core, qualifiers } = splitQualifiers(label)
  const inCore = findInvertConnective(core)
  // The core is searched before the qualifiers. When the phrase sits in a qualifier, the core is
  // already the metric's name and nothing is cut from it.
  const found = inCore ?? qualifiers.map(findInvertConnective).find((connective) => connective !== undefined)
  const metricLabel = (inCore?.remainder ?? core).trim()
  // A label that is only a comparison, such as "vs last month", leaves no metric to look up.
  if (!found || metricLabel === '') return undefined
  return { metricLabel, unreadable: found.phrase, kind: 'named-comparison', period: found.kind }
}

/** "vs last year": the figure beside it is this year's. */
export function findInvertConnective(text: string): InvertConnective | undefined {
  // Built once and kept for the life of the module, which works because the phrases don't depend
  // on an index or a label. Phrases for the current period are left out.
  connectives ??= periodPhrases().flatMap(({ phrase, kind }) =>
    isEarlierPeriod(kind) ? LEADS.map((lead) => ({ phrase: `${lead} ${phrase}`, kind })) : [],
  )
  const { normalised } = normaliseMetricLabel(text)
  // The first match in list order wins, not the first in the text.
  const found = connectives.find(({ phrase }) => holdsWordRun(normalised, phrase))
  return found && { ...found, remainder: stripPhraseFromRaw(text, found.phrase) }
}

function readBracket(
  text: string,
  bracket: Parenthetical,
  figures: readonly FigureSpan[],
  isClaimed: IsClaimed,
  reportPeriod: string | undefined,
): ComparisonCaption | undefined {
  if (figures.length === 0) return undefined
  const outside = outsideOf(text, bracket)
  const connective = findInvertConnective(outside)
  const own = periodInside(text, bracket, figures, reportPeriod)
  // A bracket such as "(this month $10k)" compares nothing by itself. With "vs last month"
  // outside, it is still the current end of a comparison.
  if (own && !isEarlierPeriod(own) && !connective) return undefined
  const leadIn = leadInBeforeFigure(text, bracket, figures)
  // Covers "Revenue from ($10k)", where the marker stands just before the bracket. If the index
  // holds "revenue", the outside text splits into "revenue" and "from"; no words surround the
  // marker, so the figure is a baseline.
  const tail = ENDS_WITH_FROM.test(text.slice(0, bracket.contentStart - 1))
    ? unexplainedTail(outside, isClaimed)
    : undefined
  const outsideBaseline = tail && !markerGovernanceUnaccounted(normalisedWords(tail.tail), isClaimed) ? tail : undefined
  const isFrom = leadInBaselineMarker(leadIn, BASELINE_FROM, isClaimed) || outsideBaseline !== undefined
  const isVs = leadInBaselineMarker(leadIn, BASELINE_VS, isClaimed)
  const join = rangeJoin(text, figures)
  // Something must mark a comparison: "from", "vs", a range, or a connective that leaves a name
  // behind when it is cut out.
  if (!isFrom && !isVs && !join && !connective?.remainder) return undefined
  const periods = periodsForParenFigures(
    figures,
    join !== undefined,
    isFrom || isVs,
    own && isEarlierPeriod(own) ? own : connective?.kind,
  )
  const metricLabel = connective?.remainder ?? outsideBaseline?.claimed ?? outside
  if (!periods || metricLabel === '') return undefined
  // The order matters when several markers are present: "(from $8k → $10k)" reports "from". The
  // arrow is what remains when no other marker was found.
  const marker = (isFrom && 'from') || (isVs && 'vs') || connective?.phrase || (join === 'vs' && 'vs') || '→'
  return { metricLabel, figures: periods, shiftPhrase: marker }
}

/** "vs $10,000 last year" says itself which period its figure shows. Only an earlier one makes it a caption. */
function periodInside(
  text: string,
  { contentStart, contentEnd }: Parenthetical,
  figures: readonly FigureSpan[],
  reportPeriod: string | undefined,
): PeriodMatch['kind'] | undefined {
  // Phrases such as "last month" are tried before months named outright, which need the report's
  // period to be dated.
  const words = normalizeLabelPhrase(withoutFigures(text, contentStart, contentEnd, figures))
  return (findPeriodPhrase(words) ?? findNamedPeriod(words, reportPeriod))?.kind
}

/** A word takes the place of each figure, so that "$2,025" is no year and "vs $10 March" isn't "vs March". */
function withoutFigures(text: string, start: number, end: number, figures: readonly FigureSpan[]): string {
  // One more piece than there are figures: each runs from the end of one figure to the start of
  // the next, and the last runs to the end. The figures must be in text order and inside the
  // range.
  const ends = [start, ...figures.map((figure) => figure.end)]
  return ends.map((from, place) => text.slice(from, figures[place]?.start ?? end)).join(' figure ')
}

function periodsForParenFigures(
  figures: readonly FigureSpan[],
  isJoined: boolean,
  hasBaseline: boolean,
  kind: EarlierPeriod | undefined,
): readonly CaptionFigure[] | undefined {
  const earlier = kind ?? 'prior-period'
  const print = (periodOf: (place: number) => CaptionFigure['period']) =>
    figures.map(({ start, end }, place) => ({ start, end, period: periodOf(place) }))
  // In a range the first figure is the older one: "(1,200 → 1,400)" gives 1,200 the prior period
  // and 1,400 the current one.
  if (isJoined) return print((place) => (place === 0 ? earlier : 'current'))
  // With "from" or "vs" before several figures that form no range, nothing says which of them are
  // the baseline, so the bracket isn't read.
  if (hasBaseline) return figures.length === 1 ? print(() => earlier) : undefined
  // Here only the connective outside marked the comparison, so the figures in the bracket are the
  // current side.
  return kind ? print(() => 'current') : undefined
}

function parentheticals(text: string): readonly Parenthetical[] {
  const found = [...text.matchAll(PARENTHESISED)].map(({ 1: content = '', index }) => ({
    content,
    contentStart: index + 1,
    contentEnd: index + 1 + content.length,
  }))
  // Over the limit no bracket is read at all, not just the extra ones.
  return found.length > MAX_BRACKETS ? [] : found
}

/** Two figures are a range when only an arrow or "vs" stands between them. */
function rangeJoin(text: string, [first, second, ...others]: readonly FigureSpan[]): 'arrow' | 'vs' | undefined {
  // Exactly two figures: "$8k → $9k → $10k" is a series, and its middle figure has no end to
  // belong to.
  if (!first || !second || others.length > 0) return undefined
  const between = text.slice(first.end, second.start)
  if (ARROW_BETWEEN.test(between)) return 'arrow'
  return VS_BETWEEN.test(between) ? 'vs' : undefined
}

/** A marker such as "from" may follow a direction and stand before a metric's name. Other words make it unclear. */
function markerGovernanceUnaccounted(
  words: readonly string[],
  isClaimed: IsClaimed,
  marker = words.findIndex(isBaselineMarker),
): boolean {
  // Without this return, the -1 would make the slices below cut at the wrong words.
  if (marker === -1) return false
  const governed = words.slice(marker + 1)
  // "up from" passes, since "up" is a direction and nothing follows. "refunds from" fails, and so
  // does "from shops" unless the index knows "shops".
  return (
    !words.slice(0, marker).every((word) => DIRECTIONS.has(word)) ||
    (governed.length > 0 && !isClaimed(governed.join(' ')))
  )
}

function leadInBaselineMarker(leadIn: string, markers: ReadonlySet<string>, isClaimed: IsClaimed): boolean {
  const words = normalisedWords(leadIn)
  // Each marker in the lead-in is tried at its own place, so a badly placed one doesn't rule out
  // another.
  return words.some((word, place) => markers.has(word) && !markerGovernanceUnaccounted(words, isClaimed, place))
}

/** The metric's name that a text begins with, and the words after it. */
function unexplainedTail(text: string, isClaimed: IsClaimed): { claimed: string; tail: string } | undefined {
  const words = normalisedWords(text)
  if (words.length < 2 || isClaimed(words.join(' '))) return undefined
  // The longest name wins: if the index holds both "order" and "order value", then "order value
  // from" gives "order value" and "from". Stopping one word short of the end keeps the tail from
  // being empty.
  for (let length = Math.min(words.length - 1, MAX_NAME_WORDS); length > 0; length -= 1) {
    const claimed = words.slice(0, length).join(' ')
    if (isClaimed(claimed)) return { claimed, tail: words.slice(length).join(' ') }
  }
  return undefined
}

function isUnreadable(text: string, index: RegistryIndex): boolean {
  const words = normalisedWords(text)
  if (words.length === 0 || words.every((word) => HEDGES.has(word))) return false
  // Words that name a period, or that belong to the known vocabulary, already have a meaning and
  // aren't unreadable.
  if (findPeriodPhrase(words.join(' ')) || closedClassExplains(text, index)) return false
  const isClaimed = isClaimedIn(index)
  // A misplaced marker alone isn't enough, because "from" also has ordinary uses. It then takes a
  // further cue.
  return !markerGovernanceUnaccounted(words, isClaimed) || hasUndirectedCue(words, isClaimed, index)
}

function hasUndirectedCue(words: readonly string[], isClaimed: IsClaimed, index: RegistryIndex): boolean {
  // After this line the only marker left to find is "from".
  if (words.some((word) => UNDIRECTED_MARKERS.has(word) || BASELINE_VS.has(word))) return true
  const marker = words.findIndex(isBaselineMarker)
  const governed = marker === -1 ? [] : words.slice(marker + 1)
  // "from" before an unknown phrase more likely names a source than a baseline, so it isn't
  // offered as a comparison.
  if (governed.length > 0 && !isClaimed(governed.join(' '))) return false
  const before = words.slice(0, Math.max(marker, 0))
  return before.length > 0 && !closedClassExplains(before.join(' '), index)
}

function isBaselineMarker(word: string): boolean {
  return BASELINE_FROM.has(word) || BASELINE_VS.has(word)
}

function isClaimedIn(index: RegistryIndex): IsClaimed {
  return (phrase) => index.byPhrase.has(phrase)
}

function figuresInside(
  spans: readonly FigureSpan[],
  { contentStart, contentEnd }: Parenthetical,
): readonly FigureSpan[] {
  // A figure that only partly lies in the bracket doesn't count.
  return spans.filter(({ start, end }) => start >= contentStart && end <= contentEnd)
}

function outsideOf(text: string, { contentStart, contentEnd }: Parenthetical): string {
  // Leaves out both brackets. The space keeps neighbours apart: "Revenue($10k)total" becomes
  // "Revenue total".
  return `${text.slice(0, contentStart - 1)} ${text.slice(contentEnd + 1)}`.trim()
}

function leadInBeforeFigure(text: string, { contentStart }: Parenthetical, [first]: readonly FigureSpan[]): string {
  // Callers make sure that there is a figure. Without one the slice would run past the bracket to
  // the end of the text.
  return text.slice(contentStart, first?.start).trim()
}

function normalisedWords(text: string): readonly string[] {
  return wordsOf(normalizeLabelPhrase(text))
}

/** Keeps the text as it was written, around the phrase. */
function stripPhraseFromRaw(text: string, phrase: string): string {
  // Lets any punctuation stand between the words, so "vs last month" also removes "VS.
  // Last-Month", while the lookarounds keep it from matching inside longer words. The words go in
  // unescaped, so a phrase must hold no regex characters.
  const written = new RegExp(`(?<![\\p{L}\\p{N}])${wordsOf(phrase).join('[^\\p{L}\\p{N}]+')}(?![\\p{L}\\p{N}])`, 'iu')
  return text.replace(written, ' ').replace(/\s+/g, ' ').trim()
}
