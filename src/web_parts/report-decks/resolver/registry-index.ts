import type { MetricIdentity, PriorPeriodDescriptor } from '../registry/metric-entry'
import { allMetricIdentities } from '../registry/metric-registry'
import { isPriorMonthSiblingKey, metricPriorPeriodOf } from '../registry/prior-period-siblings'
import { compareKeys } from './label-records'
import { normaliseMetricLabel } from './label-words'

/** The period before, the year before, or the month that lies some months before that of the report. */
export type EarlierPeriod = 'prior-period' | 'prior-year' | `${number}-months-back`

export interface PhraseClaim {
  readonly phrase: string
  /** In the order of their keys. */
  readonly claimants: readonly MetricIdentity[]
  /** How the first of the registry's claimants claims it. */
  readonly via: 'exact' | 'synonym'
}

/** What the labels of a deck are looked up in. */
export interface RegistryIndex {
  readonly bases: readonly MetricIdentity[]
  readonly baseByKey: ReadonlyMap<string, MetricIdentity>
  /** By the base's key, "|" and the earlier period. */
  readonly siblingsByBase: ReadonlyMap<string, MetricIdentity>
  /** Bases and siblings. */
  readonly identityByKey: ReadonlyMap<string, MetricIdentity>
  readonly byPhrase: ReadonlyMap<string, PhraseClaim>
}

/** A metric's names, normalised. */
interface Spellings {
  readonly label: string
  readonly synonyms: readonly string[]
  readonly key: string
}

const spellings = new WeakMap<MetricIdentity, Spellings>()
let defaultIndex: RegistryIndex | undefined

/** Over every metric of the registry. */
export function defaultRegistryIndex(): RegistryIndex {
  defaultIndex ??= buildRegistryIndex(allMetricIdentities())
  return defaultIndex
}

export function buildRegistryIndex(universe: readonly MetricIdentity[]): RegistryIndex {
  const { bases, siblingsByBase } = partition(universe)
  const claims = new Map<string, { claimants: Map<string, MetricIdentity>; via: 'exact' | 'synonym' }>()
  for (const base of bases) {
    const { label, synonyms, key } = spellingsOf(base)
    for (const phrase of [label, ...synonyms, key]) {
      if (phrase === '') continue
      const via = phrase !== label && synonyms.includes(phrase) ? 'synonym' : 'exact'
      const claim = claims.get(phrase) ?? { claimants: new Map(), via }
      claims.set(phrase, claim)
      claim.claimants.set(base.key, base)
    }
  }
  return {
    bases,
    baseByKey: new Map(bases.map((base) => [base.key, base])),
    siblingsByBase,
    identityByKey: new Map(universe.map((identity) => [identity.key, identity])),
    byPhrase: new Map(
      [...claims].map(([phrase, { claimants, via }]) => [
        phrase,
        { phrase, via, claimants: [...claimants.values()].sort((one, other) => compareKeys(one.key, other.key)) },
      ]),
    ),
  }
}

export function siblingOf(index: RegistryIndex, baseKey: string, period: EarlierPeriod): MetricIdentity | undefined {
  return index.siblingsByBase.get(`${baseKey}|${period}`)
}

/** How one metric claims a phrase. */
export function phraseViaFor(identity: MetricIdentity, phrase: string): 'exact' | 'synonym' | undefined {
  const { label, synonyms, key } = spellingsOf(identity)
  if (phrase === '') return undefined
  if (phrase === label) return 'exact'
  if (synonyms.includes(phrase)) return 'synonym'
  return phrase === key ? 'exact' : undefined
}

export function spellingsOf(identity: MetricIdentity): Spellings {
  const known = spellings.get(identity)
  if (known) return known
  const read = {
    label: normaliseMetricLabel(identity.label).normalised,
    synonyms: identity.synonyms.map((synonym) => normaliseMetricLabel(synonym).normalised),
    key: normaliseMetricLabel(identity.key).normalised,
  }
  spellings.set(identity, read)
  return read
}

function partition(universe: readonly MetricIdentity[]): Pick<RegistryIndex, 'bases' | 'siblingsByBase'> {
  const bases: MetricIdentity[] = []
  const siblingsByBase = new Map<string, MetricIdentity>()
  for (const identity of universe) {
    const earlier = metricPriorPeriodOf(identity.key)
    if (earlier) siblingsByBase.set(`${earlier.baseKey}|${earlierPeriodOf(identity.key, earlier)}`, identity)
    else bases.push(identity)
  }
  return { bases, siblingsByBase }
}

/** The figure of three months ago must not stand in for last month's. */
function earlierPeriodOf(key: string, { variant, monthsBack }: PriorPeriodDescriptor): EarlierPeriod {
  if (isPriorMonthSiblingKey(key)) return `${monthsBack}-months-back`
  return variant === 'prior_year' ? 'prior-year' : 'prior-period'
}
