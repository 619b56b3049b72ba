/*
 * Corrects an interim answer by what the label says in parentheses. Each qualifier is first
 * classified against the index and the answer so far. Metrics named by qualifiers are applied
 * next, then sources, and unclear qualifiers last. The order matters, because a source is checked
 * against the answer that a named metric may have replaced, and the final step lowers the
 * confidence of whatever the others left. The steps pass on a new interim answer with the
 * sentences gathered so far, which in the end become its reason.
 */
import { connectorDisplayName } from '../../board/charts/presentation'
import type { ConnectorSlug } from '../registry/connector-slug'
import type { MetricIdentity } from '../registry/metric-entry'
import {
  channelWords,
  combinedPhraseMetric,
  connectorAliases,
  singularizeCountNoun,
  vocabularyStems,
} from './channel-vocabulary'
import { capAt, capTier, type InterimResolution, type MetricSuggestion } from './label-records'
import { normalizeLabelPhrase, stripWordRun, wordsOf } from './label-words'
import {
  qualifierAgreesReason,
  qualifierDisagreesReason,
  qualifierNamesReason,
  qualifierNarrowsReason,
  qualifierReason,
  qualifierSelectsReason,
  qualifierSourceConflictReason,
  qualifierSourceMismatchReason,
  qualifierSpelledReason,
  qualifierUnknownReason,
} from './reasons'
import { type RegistryIndex, siblingOf, spellingsOf } from './registry-index'

// What stands in parentheses beside a label's core: a source, a second name of the metric, or something unclear.

interface QualifiedLabel {
  readonly rawLabel: string
  /**
   * Has to be normalised, because it is compared word by word with normalised qualifiers.
   */
  readonly core: string
  readonly qualifiers: readonly string[]
  readonly index: RegistryIndex
}

/** "narrow" names a source, explicitly by its name or only by a word that no other source uses. */
type QualifierNote = { readonly qualifier: string } & (
  | { readonly kind: 'redundant' | 'unknown' }
  | { readonly kind: 'select'; readonly identity: MetricIdentity; readonly combined: boolean }
  | { readonly kind: 'narrow'; readonly connector: ConnectorSlug; readonly explicit: boolean }
)
/**
 * Works for "select" and "narrow", which have union members of their own. "redundant" and
 * "unknown" share one, so asking for either alone gives the type never.
 */
type Note<Kind> = Extract<QualifierNote, { readonly kind: Kind }>

/** An answer on its way through the notes, with the sentences that they add. */
interface Corrected {
  readonly interim: InterimResolution
  readonly sentences: readonly string[]
}

export function applyQualifiers(interim: InterimResolution, label: QualifiedLabel): InterimResolution {
  // A refusal stands whatever the parentheses say.
  if (label.qualifiers.length === 0 || interim.refusal) return interim
  // Taken before any correction, so all qualifiers are classified against the same answer,
  // whatever their order.
  const decided = label.index.identityByKey.get(decidedToken(interim) ?? '')
  const notes = label.qualifiers.map((qualifier) => classify(qualifier, label.core, label.index, decided))
  const selected = applySelections({ interim, sentences: [] }, ofKind(notes, 'select'), label)
  const narrowed = applyNarrowing(selected, ofKind(notes, 'narrow'), label)
  const unclear = notes.filter(({ kind }) => kind === 'unknown').map(({ qualifier }) => qualifier)
  const { interim: corrected, sentences } = unclear.length > 0 ? holdBack(narrowed, unclear, label.index) : narrowed
  // Redundant qualifiers add no sentence, and the answer keeps its own reason and origin.
  if (sentences.length === 0) return interim
  const reason = sentences.join(' ')
  const [first, ...others] = corrected.suggestions
  return corrected.verdict === 'resolved' && first
    ? { ...corrected, reason, suggestions: [{ ...first, via: 'qualifier', reason }, ...others] }
    : { ...corrected, reason }
}

/**
 * The first test that fits decides, from the most specific to the vaguest: a metric's name, core
 * and qualifier read together, a source's name, words that repeat what is known, and last a
 * channel word. What fits none of them is "unknown".
 */
function classify(
  qualifier: string,
  core: string,
  index: RegistryIndex,
  decided: MetricIdentity | undefined,
): QualifierNote {
  const text = normalizeLabelPhrase(qualifier)
  const words = wordsOf(text)
  if (words.length === 0) return { qualifier, kind: 'redundant' }
  // A phrase that several metrics claim selects none of them and goes on to the later tests.
  const [named, ...others] = index.byPhrase.get(text)?.claimants ?? []
  if (named && others.length === 0) return { qualifier, kind: 'select', identity: named, combined: false }
  const combined = combinedPhraseMetric(core, text, index)
  if (combined) return { qualifier, kind: 'select', identity: combined, combined: true }
  const aliases = connectorAliases(index)
  // The whole text is tried first, since an alias may have more than one word; then the single
  // words, if they point to one source.
  const connector = aliases.get(text) ?? onlyConnector(words, aliases)
  if (connector) return { qualifier, kind: 'narrow', connector, explicit: true }
  const coreWords = wordsOf(core)
  if (words.every((word) => coreWords.includes(word))) return { qualifier, kind: 'redundant' }
  if (decided && vocabularySpells(decided, text)) return { qualifier, kind: 'redundant' }
  // Count nouns are made singular for this lookup, but not for the aliases above.
  const channel = onlyConnector(words.map(singularizeCountNoun), channelWords(index))
  // "Unsubscribe rate (flows)" is a part of the answer, though both come from one source.
  if (!channel || channel === decided?.connector) return { qualifier, kind: 'unknown' }
  return { qualifier, kind: 'narrow', connector: channel, explicit: false }
}

function applySelections(corrected: Corrected, notes: readonly Note<'select'>[], label: QualifiedLabel): Corrected {
  // Two qualifiers that name the same metric count once, with the later one's wording.
  const byMetric = new Map(notes.map((note) => [note.identity.key, note]))
  // Each note sees the answer that the one before it left. Without an answer, "(A) (B)" first
  // resolves to A; then B disagrees with it, and both are offered.
  return [...byMetric.values()].reduce((current, note) => applySelection(current, note, label), corrected)
}

function applySelection(
  { interim, sentences }: Corrected,
  { qualifier, identity, combined }: Note<'select'>,
  { rawLabel, index }: QualifiedLabel,
): Corrected {
  const token = decidedToken(interim)
  const answer = index.identityByKey.get(token ?? '')
  // Naming the base metric agrees with an answer that is its sibling for an earlier period, so the
  // answer keeps its window.
  if (token === identity.key || (token && isSiblingOfBase(token, identity.key, index))) {
    const reasonFor = combined ? qualifierSpelledReason : qualifierNamesReason
    return { interim, sentences: [...sentences, reasonFor(qualifier, answer ?? identity)] }
  }
  // A combined phrase was read from the core and the qualifier together, so it replaces an answer
  // that rests on the core alone.
  if (!token || combined) {
    const reason = qualifierSelectsReason(qualifier, identity)
    return { interim: selectMetric(interim, identity, reason), sentences: [...sentences, reason] }
  }
  // The answer's key isn't in the index, so there is no metric to set against the named one.
  if (!answer) return { interim, sentences }
  const reason = qualifierDisagreesReason(rawLabel, answer, qualifier, identity)
  return { interim: offerBoth(interim, answer, identity, reason), sentences: [...sentences, reason] }
}

function selectMetric(interim: InterimResolution, metric: MetricIdentity, reason: string): InterimResolution {
  // The verdict is "resolved", yet withFirst gives the metric "likely" at most, so it still needs
  // a look.
  return { ...interim, verdict: 'resolved', suggestions: withFirst(interim.suggestions, [metric], reason) }
}

function offerBoth(
  interim: InterimResolution,
  answer: MetricIdentity,
  selected: MetricIdentity,
  reason: string,
): InterimResolution {
  return { ...interim, verdict: 'ambiguous', suggestions: withFirst(interim.suggestions, [answer, selected], reason) }
}

function withFirst(
  suggestions: readonly MetricSuggestion[],
  metrics: readonly MetricIdentity[],
  reason: string,
): readonly MetricSuggestion[] {
  const first = metrics.map(({ key }): MetricSuggestion => {
    // A metric that was already suggested keeps its score; one that only the qualifier brought in
    // gets 1.
    const score = suggestions.find(({ token }) => token === key)?.score ?? 1
    return { token: key, confidence: 'likely', score, reason, via: 'qualifier' }
  })
  // The metrics put in front are taken out of the rest, so that none is listed twice.
  const others = suggestions.filter(({ token }) => metrics.every(({ key }) => key !== token))
  return [...first, ...capAt(others, 'weak')]
}

function applyNarrowing(corrected: Corrected, notes: readonly Note<'narrow'>[], label: QualifiedLabel): Corrected {
  const { interim, sentences } = corrected
  const qualifiers = notes.map(({ qualifier }) => qualifier)
  // Several qualifiers for one source count as one, and only different sources are in conflict.
  const connectors = [...new Set(notes.map(({ connector }) => connector))]
  const [connector] = connectors
  if (!connector) return corrected
  if (connectors.length > 1) {
    const reason = qualifierSourceConflictReason(
      qualifiers,
      connectors.map((slug) => connectorDisplayName(slug)),
    )
    // The suggestions stay as they are, because neither source is preferred. A verdict that wasn't
    // "resolved" stays, too.
    const verdict = interim.verdict === 'resolved' ? 'ambiguous' : interim.verdict
    return { interim: { ...interim, verdict }, sentences: [...sentences, reason] }
  }
  // A source can choose among suggestions, but it can't make an answer where nothing fitted.
  if (interim.verdict === 'no-fit') return corrected
  const metricOf = ({ token }: MetricSuggestion) => label.index.identityByKey.get(token)
  const matching = interim.suggestions.filter((suggestion) => metricOf(suggestion)?.connector === connector)
  const others = capAt(
    interim.suggestions.filter((suggestion) => !matching.includes(suggestion)),
    'weak',
  )
  const [match] = matching
  const metric = match && metricOf(match)
  // No suggestion comes from the named source. The former answer is still offered as "weak", and
  // the reason can name the metric that came nearest.
  if (!metric) {
    const nearby = interim.suggestions[0] && metricOf(interim.suggestions[0])
    const source = connectorDisplayName(connector)
    const reason = qualifierSourceMismatchReason(qualifiers, label.rawLabel, source, nearby)
    return { interim: { ...interim, verdict: 'no-fit', suggestions: others }, sentences: [...sentences, reason] }
  }
  if (matching.length > 1) {
    const reason = qualifierNarrowsReason(qualifiers, metric)
    const suggestions = [...matching, ...others]
    return { interim: { ...interim, verdict: 'ambiguous', suggestions }, sentences: [...sentences, reason] }
  }
  const wasAnswer = decidedToken(interim) === match.token
  // An "exact" name together with the source's own name makes "strong". A mere channel word leaves
  // the tier as it was.
  const isStrong = match.confidence === 'exact' && notes.some(({ explicit }) => explicit)
  const reason = (wasAnswer ? qualifierAgreesReason : qualifierNarrowsReason)(qualifiers, metric)
  // With two "likely" suggestions from different sources, the one from the named source becomes
  // the answer, at "likely", and the other drops to "weak".
  const confidence = wasAnswer ? (isStrong ? 'strong' : match.confidence) : 'likely'
  const answer: MetricSuggestion = { ...match, confidence, reason, via: 'qualifier' }
  return {
    interim: { ...interim, verdict: 'resolved', suggestions: [answer, ...others] },
    sentences: [...sentences, reason],
  }
}

/** Something unclear beside the answer: it needs a look. */
function holdBack({ interim, sentences }: Corrected, unclear: readonly string[], index: RegistryIndex): Corrected {
  // The verdict doesn't change. An "exact" answer becomes "likely", and a "weak" one isn't raised.
  // Without suggestions, only the sentence is added.
  const [first, ...others] = interim.suggestions
  const metric = first && index.identityByKey.get(first.token)
  const reason = metric ? qualifierReason(unclear, metric) : qualifierUnknownReason(unclear)
  const held: readonly MetricSuggestion[] = first
    ? [{ ...first, confidence: capTier(first.confidence, 'likely'), via: 'qualifier' }]
    : []
  return { interim: { ...interim, suggestions: [...held, ...others] }, sentences: [...sentences, reason] }
}

function decidedToken({ verdict, suggestions }: InterimResolution): string | undefined {
  // In the other verdicts the first suggestion is merely an offer, not an answer.
  return verdict === 'resolved' ? suggestions[0]?.token : undefined
}

function isSiblingOfBase(key: string, baseKey: string, index: RegistryIndex): boolean {
  return siblingOf(index, baseKey, 'prior-period')?.key === key || siblingOf(index, baseKey, 'prior-year')?.key === key
}

/** A metric's own names, and its source's: "Gross Sales (Shopify)" says nothing new. "Sessions (Google)" may. */
function vocabularySpells(metric: MetricIdentity, text: string): boolean {
  const source = normalizeLabelPhrase(connectorDisplayName(metric.connector))
  // When the text is the source's name alone, no words are left, and the check below passes. When
  // the name isn't in the text, all its words are checked.
  const words = wordsOf(stripWordRun(text, source) ?? text)
  return words.every((word) => vocabularyStems(metric).has(singularizeCountNoun(word))) && !namesOnePart(metric, words)
}

/** "Email" is a part of "email and sms revenue". */
function namesOnePart(metric: MetricIdentity, words: readonly string[]): boolean {
  // For "email and sms revenue", the qualifier "email" names one side and so counts as a part.
  // Naming both sides or neither doesn't.
  return spellingsOf(metric).synonyms.some((synonym) =>
    [...synonym.matchAll(/(\S+) and (\S+)/g)].some(
      ([, one = '', other = '']) => words.includes(one) !== words.includes(other),
    ),
  )
}

function onlyConnector(words: readonly string[], names: ReadonlyMap<string, ConnectorSlug>): ConnectorSlug | undefined {
  // Words that name no source are passed over, and repeated mentions of one source count once. Two
  // sources give no answer.
  const connectors = new Set(words.flatMap((word) => names.get(word) ?? []))
  const [connector] = connectors
  return connectors.size === 1 ? connector : undefined
}

function ofKind<Kind extends QualifierNote['kind']>(
  notes: readonly QualifierNote[],
  kind: Kind,
): readonly Note<Kind>[] {
  return notes.filter((note): note is Note<Kind> => note.kind === kind)
}
