/*
 * Turns what the resolver found out about a label into English sentences. The functions are pure:
 * they take the printed text, the metrics in play and perhaps a period or a cell's shape, and
 * return a string without judging the label themselves. Metric names come from metricName and
 * lists from listNames, so they read alike throughout. Many sentences end with what is left to do,
 * such as picking a metric when none is settled or checking one that is proposed.
 */
import { connectorDisplayName } from '../../board/charts/presentation'
import type { MetricIdentity } from '../registry/metric-entry'
import type { PrintShape } from './cell-numbers'
import type { EarlierPeriod } from './registry-index'

// The sentences of the resolver, for whoever goes through a deck's figures.

type Metric = MetricIdentity

/**
 * One formatter serves all lists. With its default options it joins with "and": two names give "A
 * and B", three give "A, B, and C".
 */
const LIST = new Intl.ListFormat('en')
const LISTED = 5
/**
 * The phrases carry their article because they are put straight after "prints" and "isn’t". The
 * Record type makes a new PrintShape fail to compile until it has a phrase here.
 */
const SHAPES: Readonly<Record<PrintShape, string>> = {
  currency: 'an amount of money',
  percentage: 'a percentage',
  count: 'a whole number',
}

/**
 * A numbered period becomes words by losing its hyphens: "3-months-back" reads "3 months back".
 */
function earlierText(period: EarlierPeriod): string {
  if (period === 'prior-year') return 'the year before'
  return period === 'prior-period' ? 'the period before' : period.replaceAll('-', ' ')
}

export function metricName({ label }: Metric): string {
  return label
}

/** "A, B, and C". A long list ends with how many more there are. */
export function listNames(names: readonly string[]): string {
  // Six names leave one over and are still printed in full, since "1 more" would take the room of
  // the name it hides. Seven names give more = 2, so five are printed, followed by "2 more".
  const more = names.length - LISTED
  return LIST.format(more > 1 ? [...names.slice(0, LISTED), `${more} more`] : names)
}

/**
 * The quotation marks keep each qualifier apart from the commas and the "and" of the list. The
 * limit of listNames holds here, too.
 */
function printedQualifiers(qualifiers: readonly string[]): string {
  return listNames(qualifiers.map((qualifier) => `"${qualifier}"`))
}

export const NO_LABEL_REASON = 'There is no label to read here — pick the metric.'

export const exactNameReason = (text: string, metric: Metric) =>
  `"${text}" is the name of the metric ${metricName(metric)}.`

export const synonymReason = (text: string, metric: Metric) => `"${text}" is another name for ${metricName(metric)}.`

export const saysMoreReason = (text: string, metric: Metric) =>
  `"${text}" says more than ${metricName(metric)} — check that it means the same.`

export const saysLessReason = (text: string, metric: Metric) =>
  `"${text}" may be short for ${metricName(metric)} — check that it is.`

export const fuzzyReason = (text: string, metric: Metric) =>
  `"${text}" only looks like ${metricName(metric)} — check that it is meant.`

/**
 * Quotes no label, as the metric is offered for its similar name alone.
 */
export const nearestReason = (metric: Metric) =>
  `${metricName(metric)} has the most similar name, and may be something else.`

export const tieReason = (label: string, metrics: readonly Metric[]) =>
  `"${label}" fits ${listNames(metrics.map(metricName))} equally well — pick the metric.`

export const nothingMatchesReason = (label: string) =>
  `No metric is called anything like "${label}" — pick one, or keep the figure as fixed text.`

export const periodOnlyReason = (label: string) =>
  `"${label}" names a period, but not what was measured — pick the metric.`

export const compoundReason = (label: string) =>
  `"${label}" names more than one thing — pick the metric that this figure shows.`

export const rateWordReason = (text: string, rateWord: string, metric: Metric) =>
  `"${text}" says "${rateWord}", but ${metricName(metric)} isn’t one — pick the metric.`

export const countOnARateReason = (text: string, metric: Metric) =>
  `"${text}" doesn’t name a rate, but ${metricName(metric)} is one — pick the metric.`

export const unitSigilMismatchReason = (text: string, metric: Metric) =>
  `"${text}" is printed in a unit that ${metricName(metric)} doesn’t have — check that it is meant.`

export const unitSigilSiblingReason = (text: string, metric: Metric) =>
  `"${text}" is printed as a percentage, so it means ${metricName(metric)}.`

/**
 * Adds a second sentence to a finished one, so the reason passed in must already end with its full
 * stop. It explains the step from a metric to its earlier figure: "last year" points to the year
 * before, which is the sibling.
 */
export const siblingReason = (reason: string, sibling: Metric, phrase: string, period: EarlierPeriod) =>
  `${reason} "${phrase}" points to ${earlierText(period)}, which is ${metricName(sibling)}.`

export const noSiblingReason = (label: string, metric: Metric, phrase: string) =>
  `"${label}" asks for "${phrase}", and ${metricName(metric)} has no figure for that — pick another metric, or keep the figure as fixed text.`

export const unheldWindowReason = (label: string, phrase: string) =>
  `"${label}" asks for "${phrase}", and no metric is kept for that — keep the figure as fixed text.`

/**
 * Speaks of all the meanings of a label at once, whereas cellUnitMismatchReason rules out a single
 * metric.
 */
export const cellUnitNoFitReason = (label: string, shape: PrintShape) =>
  `The cell prints ${SHAPES[shape]}, and nothing that "${label}" could mean is one — pick the metric.`

export const cellUnitMismatchReason = (metric: Metric, shape: PrintShape) =>
  `${metricName(metric)} isn’t ${SHAPES[shape]}.`

/**
 * The phrase stands between a comma and a dash, so it has to read as an aside about the client or
 * the period.
 */
export const briefValueReason = (label: string, role: 'client' | 'period', phrase: string) =>
  role === 'client'
    ? `"${label}" is only the client, ${phrase} — pick the metric.`
    : `"${label}" is only the report’s period, ${phrase} — pick the metric.`

/**
 * Wraps a finished reason that was found for the phrase, not for the whole label. Naming what was
 * left out tells the reader why the quoted words differ from those printed in the deck.
 */
export const briefChromeReason = (role: 'client' | 'period', phrase: string, reason: string) =>
  `Without the ${role === 'client' ? 'client' : 'report’s period'}, "${phrase}": ${reason}`

/** "Orders" can be claimed by several metrics, as their name or as a synonym. */
export function ambiguousClaimReason(text: string, claimants: readonly Metric[], areAllSynonyms: boolean): string {
  // The second name is undefined for a single claimant, and others is empty for up to two. "Both"
  // therefore needs exactly two claimants that all hold the text as a synonym; three synonyms, or
  // a name beside a synonym, fall back to "is claimed by" and the list.
  const [first, second, ...others] = claimants.map(metricName)
  const claim =
    areAllSynonyms && second && others.length === 0
      ? `is a synonym of both ${first} and ${second}`
      : `is claimed by ${listNames(claimants.map(metricName))}`
  return `"${text}" ${claim} — pick the one this cell holds.`
}

export function undirectedComparisonReason(
  label: string,
  unreadable: string,
  base: Metric,
  sibling: Metric,
  kind: 'named-comparison' | 'unreadable',
): string {
  // Neither variant ends with a full stop, because the return below carries the sentence on with
  // "so it cannot tell".
  const start =
    kind === 'named-comparison'
      ? `"${label}" compares against something with "${unreadable}", but does not say which end of that comparison it prints`
      : `"${label}" prints a figure beside "${unreadable}", which this resolver cannot read`
  return `${start} — so it cannot tell whether that figure is ${metricName(base)} or ${metricName(sibling)}. Pick the one this cell holds.`
}

/**
 * Tells two suggestions of one comparison apart. Whatever the earlier period is, it is just called
 * "earlier", since what matters is which end of the comparison the cell prints.
 */
export const undirectedComparisonPeriodReason = (
  metric: Metric,
  unreadable: string,
  period: 'current' | EarlierPeriod,
) =>
  `${metricName(metric)}, if the figure beside "${unreadable}" is the ${period === 'current' ? 'newer' : 'earlier'} one.`

export const qualifierNamesReason = (qualifier: string, metric: Metric) =>
  `"${qualifier}" names ${metricName(metric)}, too.`

export const qualifierSpelledReason = (qualifier: string, metric: Metric) =>
  `Read together with "${qualifier}", the label names ${metricName(metric)}.`

export const qualifierSelectsReason = (qualifier: string, metric: Metric) =>
  `"${qualifier}" points to ${metricName(metric)} — check that it is meant.`

export const qualifierDisagreesReason = (label: string, metric: Metric, qualifier: string, selected: Metric) =>
  `"${label}" names ${metricName(metric)}, but "${qualifier}" names ${metricName(selected)} — pick the metric.`

/**
 * The verb is plural, so this is for two or more qualifiers that disagree.
 */
export const qualifierSourceConflictReason = (qualifiers: readonly string[], sources: readonly string[]) =>
  `${printedQualifiers(qualifiers)} name different sources, ${listNames(sources)} — pick the metric.`

export const qualifierAgreesReason = (qualifiers: readonly string[], metric: Metric) =>
  `${metricName(metric)} comes from ${connectorDisplayName(metric.connector)}, as ${printedQualifiers(qualifiers)} says.`

export const qualifierNarrowsReason = (qualifiers: readonly string[], metric: Metric) =>
  `${printedQualifiers(qualifiers)} points to ${metricName(metric)}, from ${connectorDisplayName(metric.connector)} — check that it is meant.`

/**
 * The source stands twice in the first sentence: as what was asked for and as what the registry
 * lacks for this label. A nearby metric adds a second sentence that keeps it from being taken for
 * a match; without one, the first sentence stands alone.
 */
export function qualifierSourceMismatchReason(
  qualifiers: readonly string[],
  label: string,
  source: string,
  nearby: Metric | undefined,
): string {
  const mismatch = `${printedQualifiers(qualifiers)} asks for ${source}, and the registry holds no ${source} metric for "${label}".`
  return nearby ? `${mismatch} ${metricName(nearby)} is offered only as a nearby name.` : mismatch
}

export const qualifierReason = (qualifiers: readonly string[], metric: Metric) =>
  `It isn’t clear what ${printedQualifiers(qualifiers)} says about ${metricName(metric)} — check that it is meant.`

export const qualifierUnknownReason = (qualifiers: readonly string[]) =>
  `It isn’t clear what ${printedQualifiers(qualifiers)} means — pick the metric.`
