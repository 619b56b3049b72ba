import { connectorDisplayName } from '../../board/charts/presentation'
import type { ConnectorSlug } from '../registry/connector-slug'
import type { MetricIdentity } from '../registry/metric-entry'
import { allMetricIdentities, metricOutputUnit } from '../registry/metric-registry'
import { normalizeLabelPhrase, wordsOf } from './label-words'
import { type RegistryIndex, spellingsOf } from './registry-index'

// What the metrics' own names say about their sources: which counts several sources keep, and which words tell them apart.

type Connectors = Map<string, Set<ConnectorSlug>>

/** The count nouns of the registry's names, and of labels for what it holds as a rate. */
const COUNT_NOUNS: ReadonlyMap<string, string> = new Map(
  [
    'session',
    'order',
    'customer',
    'user',
    'visitor',
    'visit',
    'click',
    'impression',
    'subscriber',
    'sub',
    'recipient',
    'email',
    'campaign',
    'flow',
    'cart',
    'checkout',
    'open',
    'unsubscribe',
    'conversion',
    'reactivation',
    'purchase',
  ].map((noun) => [`${noun}s`, noun]),
)

const RATE_WORDS: ReadonlySet<string> = new Set([
  'rate',
  'rates',
  'percent',
  'percentage',
  'pct',
  'share',
  'ratio',
  'margin',
  'ctr',
  'cvr',
  'ctor',
])

const stems = new WeakMap<MetricIdentity, ReadonlySet<string>>()
const aliases = new WeakMap<RegistryIndex, ReadonlyMap<string, ConnectorSlug>>()
const channels = new WeakMap<RegistryIndex, ReadonlyMap<string, ConnectorSlug>>()
const discriminating = new Map<string, ReadonlySet<string>>()
let ambiguousPhrases: ReadonlyMap<string, ReadonlySet<string>> | undefined

/** "orders" gives "order". A word that counts nothing stays as it is. */
export function singularizeCountNoun(word: string): string {
  return COUNT_NOUNS.get(word) ?? word
}

export function rateWordIn(core: string): string | undefined {
  return wordsOf(core).find((word) => RATE_WORDS.has(word))
}

export function printsARate({ unit }: MetricIdentity): boolean {
  return unit === 'percentage'
}

/** "Opens" counts what Open Rate measures. A percent sign says "rate", too. */
export function labelNamesCountOfRateMetric(label: string | undefined, metricKey: string): boolean {
  if (!label || label.includes('%') || metricOutputUnit(metricKey) !== 'percentage') return false
  const words = wordsOf(normalizeLabelPhrase(label))
  if (words.some((word) => RATE_WORDS.has(word))) return false
  const keyWords = metricKey.split('_')
  return words.some((word) => singularizeCountNoun(word) !== word && keyWords.includes(singularizeCountNoun(word)))
}

/** Every word of a metric's names, in the singular. */
export function vocabularyStems(identity: MetricIdentity): ReadonlySet<string> {
  const known = stems.get(identity)
  if (known) return known
  const read = new Set(namesOf(identity).flatMap((name) => wordsOf(name).map(singularizeCountNoun)))
  stems.set(identity, read)
  return read
}

/** The stem of a word such as "clicks", which several sources count. */
export function channelAmbiguousStemOf(word: string): string | undefined {
  ambiguousPhrases ??= computeChannelAmbiguousCountPhrases(allMetricIdentities())
  const stem = singularizeCountNoun(word)
  return ambiguousPhrases.get(stem)?.has(word) ? stem : undefined
}

function computeChannelAmbiguousCountPhrases(
  identities: readonly MetricIdentity[],
): ReadonlyMap<string, ReadonlySet<string>> {
  const phrases = new Map<string, Set<string>>()
  for (const identity of identities) {
    for (const [phrase, stem] of countConceptPhrases(identity)) {
      phrases.set(stem, (phrases.get(stem) ?? new Set()).add(phrase))
    }
  }
  return new Map(
    [...phrases].filter(([stem]) => {
      const claiming = identities.filter((identity) => vocabularyStems(identity).has(stem))
      return new Set(claiming.map(({ connector }) => connector)).size > 1
    }),
  )
}

/** Whether a label has a count word of several sources, and no word that says which one. */
export function labelIsChannelAmbiguous(label: string | undefined): boolean {
  const words = wordsOf(normalizeLabelPhrase(label ?? ''))
  return words.some((word) => {
    const stem = channelAmbiguousStemOf(word)
    return stem !== undefined && !words.some((other) => tellsChannel(other, stem))
  })
}

/** Whether another word of the label places the count in this metric's source. */
export function labelCarriesChannelQualifierFor(words: readonly string[], { connector }: MetricIdentity, stem: string) {
  const vocabulary = new Set(
    identitiesClaiming(stem)
      .filter((identity) => identity.connector === connector)
      .flatMap((identity) => [...vocabularyStems(identity)]),
  )
  return words.some((word) => tellsChannel(word, stem) && vocabulary.has(singularizeCountNoun(word)))
}

/** A source's slug or name, unless two sources share it: "shopify" may be the orders or the reports. */
export function connectorAliases(index: RegistryIndex): ReadonlyMap<string, ConnectorSlug> {
  const known = aliases.get(index)
  if (known) return known
  const connectors: Connectors = new Map()
  for (const connector of new Set(index.bases.map((base) => base.connector))) {
    for (const name of [connector, connectorDisplayName(connector)])
      file(connectors, normalizeLabelPhrase(name), connector)
  }
  connectors.delete('')
  const read = onlyOne(connectors)
  aliases.set(index, read)
  return read
}

/** Words that stand before a count of several sources, and that only one of them uses at all. */
export function channelWords(index: RegistryIndex): ReadonlyMap<string, ConnectorSlug> {
  const known = channels.get(index)
  if (known) return known
  const concepts = new Set(
    index.bases.flatMap((base) =>
      labelAndSynonyms(base).flatMap((name) => {
        const stem = channelAmbiguousStemOf(name)
        return stem === undefined ? [] : [stem]
      }),
    ),
  )
  const claimants: Connectors = new Map()
  for (const concept of concepts) {
    const premodifiers: Connectors = new Map()
    for (const base of index.bases) {
      for (const word of vocabularyPremodifiersOf(base, concept)) file(premodifiers, word, base.connector)
    }
    premodifiers.delete(concept)
    for (const [word, connector] of onlyOne(premodifiers)) file(claimants, word, connector)
  }
  const uses: Connectors = new Map()
  for (const base of index.bases) for (const stem of vocabularyStems(base)) file(uses, stem, base.connector)
  const read = new Map([...onlyOne(claimants)].filter(([word]) => uses.get(word)?.size === 1))
  channels.set(index, read)
  return read
}

/** Whether the registry's own words account for a phrase. */
export function closedClassExplains(phrase: string, index: RegistryIndex): boolean {
  const text = normalizeLabelPhrase(phrase)
  const explains = (piece: string) =>
    index.byPhrase.has(piece) || connectorAliases(index).has(piece) || channelWords(index).has(piece)
  const words = wordsOf(text)
  return words.length > 0 && (explains(text) || (words.length > 1 && words.every(explains)))
}

/**
 * The one metric whose name holds the words of both: "Revenue (Email)" is Email Revenue, and "Open rate (campaigns)" is
 * Campaign Open Rate. A name without further words wins over longer ones, such as "email campaign revenue".
 */
export function combinedPhraseMetric(
  core: string,
  qualifier: string,
  index: RegistryIndex,
): MetricIdentity | undefined {
  const coreWords = new Set(wordsOf(core).map(singularizeCountNoun))
  const qualifierWords = wordsOf(qualifier).map(singularizeCountNoun)
  if (qualifierWords.every((word) => coreWords.has(word))) return undefined
  const wanted = [...new Set([...coreWords, ...qualifierWords])]
  const found = new Map<string, MetricIdentity>()
  const spelled = new Map<string, MetricIdentity>()
  for (const { phrase, claimants } of index.byPhrase.values()) {
    const words = new Set(wordsOf(phrase).map(singularizeCountNoun))
    if (phrase === core || !wanted.every((word) => words.has(word))) continue
    for (const claimant of claimants) {
      found.set(claimant.key, claimant)
      if (words.size === wanted.length) spelled.set(claimant.key, claimant)
    }
  }
  const [metric, ...others] = (spelled.size > 0 ? spelled : found).values()
  return others.length === 0 ? metric : undefined
}

function countConceptPhrases(identity: MetricIdentity): readonly (readonly [phrase: string, stem: string])[] {
  const keyWords = identity.key.split('_')
  return labelAndSynonyms(identity).flatMap((name) => {
    const stem = singularizeCountNoun(name)
    return stem !== name && (keyWords.includes(name) || keyWords.includes(stem)) ? [[name, stem] as const] : []
  })
}

function identitiesClaiming(stem: string): readonly MetricIdentity[] {
  return allMetricIdentities().filter((identity) => vocabularyStems(identity).has(stem))
}

function tellsChannel(word: string, stem: string): boolean {
  const other = singularizeCountNoun(word)
  return other !== stem && channelDiscriminatingStems(stem).has(other)
}

/** Words that only one source uses, among the metrics that have the stem. */
function channelDiscriminatingStems(stem: string): ReadonlySet<string> {
  const known = discriminating.get(stem)
  if (known) return known
  const connectors: Connectors = new Map()
  for (const identity of identitiesClaiming(stem)) {
    for (const word of vocabularyStems(identity)) file(connectors, word, identity.connector)
  }
  const read = new Set(onlyOne(connectors).keys())
  discriminating.set(stem, read)
  return read
}

function vocabularyPremodifiersOf(identity: MetricIdentity, concept: string): ReadonlySet<string> {
  return new Set(
    namesOf(identity).flatMap((name) => {
      const words = wordsOf(name).map(singularizeCountNoun)
      return words.filter((_, place) => words[place + 1] === concept)
    }),
  )
}

function labelAndSynonyms(identity: MetricIdentity): readonly string[] {
  const { label, synonyms } = spellingsOf(identity)
  return [label, ...synonyms]
}

function namesOf(identity: MetricIdentity): readonly string[] {
  return [spellingsOf(identity).key, ...labelAndSynonyms(identity)]
}

function file(connectors: Connectors, word: string, connector: ConnectorSlug) {
  connectors.set(word, (connectors.get(word) ?? new Set()).add(connector))
}

function onlyOne(connectors: Connectors): ReadonlyMap<string, ConnectorSlug> {
  return new Map(
    [...connectors].flatMap(([word, [connector, ...others]]) =>
      connector && others.length === 0 ? [[word, connector] as const] : [],
    ),
  )
}
