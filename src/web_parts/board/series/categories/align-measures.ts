/*
 * Lays several measures over one list of categories, so that a chart can draw them side by side.
 * The measures are first checked against each other for duplicates, kinds and rate scales. Each is
 * then indexed by its places on the axis, and the categories are filtered, ordered and cut once
 * for all of them. Every series that comes out therefore has the same labels in the same order.
 * Anything that can't be combined comes back as a refusal with a sentence for the reader.
 */
import { joinNamesForReader, labelValue, quotedMeasure } from './category-labels'
import {
  type CategoryFormat,
  type CategorySeries,
  type ChartMark,
  type MeasureAxisSeries,
  refusal,
  type SeriesRefusal,
} from './category-series'
import { rankCategories } from './slices'

/** A measure on its way to a shared axis. */
export type ResolvedMeasure = {
  /**
   * Used in refusals and as the `measure` of the finished series.
   */
  readonly name: string
  /** Where in the payload its values stand. Two measures with one field are the same measure. */
  readonly field: string
  readonly series: CategorySeries
  /** The values are a rate, and arrived as fractions of one. */
  readonly ratioScaled: boolean
}

export type SharedAxisOptions = {
  /** Each measure is read against a scale of its own. */
  readonly allowMixedMeasureKinds?: boolean
  /** Two measures may have a left and a right scale. */
  readonly ownScaleForASecondKind?: boolean
  /** Categories without a value, or with zeros only, stay. */
  readonly keepEmptyCategories?: boolean
  /** Otherwise the largest categories come first. */
  readonly preserveSourceOrder?: boolean
  /** For the refusals of whoever builds the measures. */
  readonly mark?: ChartMark
}

/**
 * What decides whether measures can share a scale: the format, and for money also the currency.
 */
export type MeasureKind = {
  readonly name: string
  readonly format: CategoryFormat
  readonly currency: string | null
}

/**
 * Each noun is written to follow "is" in a refusal. The record covers every `CategoryFormat`, so a
 * new format doesn't compile until it has a noun here.
 */
export const MEASURE_KIND_NOUN: Readonly<Record<CategoryFormat, string>> = {
  number: 'a count',
  currency: 'an amount of money',
  percent: 'a rate',
  duration: 'a length of time',
}

/** The refusals of every chart that names several measures. */
export const MULTI_MEASURE_REFUSAL = {
  noneNamed: refusal('no-measure', 'This chart names no measure to draw.'),
  unknownAxis: (asked: string, allowed: readonly string[]) =>
    refusal(
      'unknown-axis',
      allowed.length > 0
        ? `${quotedMeasure(asked)} is no axis of this data. It can be drawn by ${allowed.map(quotedMeasure).join(', ')}.`
        : `${quotedMeasure(asked)} is no axis of this data.`,
    ),
  // A count of 0 reads as "none".
  tooFew: (have: number, asked: number) =>
    refusal('too-few-measures', `This chart names ${asked} measures, and this data has ${have || 'none'}.`),
  unknownMeasure: (name: string) => refusal('unknown-measure', `This data has no measure ${quotedMeasure(name)}.`),
}

/** Puts several measures on one axis of categories, or says why they can't share one. */
export function alignMeasuresOnSharedAxis(
  resolved: readonly ResolvedMeasure[],
  orderedLabels: readonly string[],
  displayLabel: (label: string) => string | null,
  max: number,
  options: SharedAxisOptions = {},
): MeasureAxisSeries | SeriesRefusal {
  // The first refusal wins. One measure named twice is reported as such, even if a third measure
  // of another kind would be refused too.
  const refused = duplicateMeasure(resolved) ?? mixedKinds(resolved, options) ?? mixedRateScales(resolved)
  if (refused) return refused

  // Maps each shown label to its place, counted from 0. Labels that are shown alike share the
  // place of the first, and a label whose display is null gets none. If "a", "b" and "c" are shown
  // as "X", "X" and "Y", then X has place 0 and Y has place 1.
  const axis = new Map<string, number>()
  for (const label of orderedLabels) {
    const shown = displayLabel(label)
    if (shown !== null && !axis.has(shown)) axis.set(shown, axis.size)
  }
  const columns: MeasureColumn[] = []
  for (const { name, series } of resolved) {
    const column = indexSlicesByLabel(series.slices, axis, displayLabel)
    if (!column) {
      return refusal(
        'duplicate-category',
        `${quotedMeasure(name)} has more than one value for the same category and they cannot be combined into one, so it cannot share a category axis.`,
      )
    }
    columns.push(column)
  }

  const all = Array.from(axis, ([label, place]) => ({ label, place }))
  // A category that no measure has a value for goes here, and is in neither count of the result. A
  // 0 is a value and passes.
  const known = options.keepEmptyCategories
    ? all
    : all.filter(({ place }) => columns.some((column) => column[place] !== undefined))
  // A category stays if at least one measure is other than 0 there, so a negative value keeps it.
  const withInk = options.keepEmptyCategories
    ? known
    : known.filter(({ place }) => columns.some((column) => column[place]))
  // If zeros are all there is, they are drawn, since the axis would otherwise be empty.
  const drawn = withInk.length === 0 ? known : withInk

  // Categories are ranked by the sum over all measures, with a missing value as 0: 5 and 1 rank as
  // 6. Values of 5 and -5 rank as 0, though the category itself stays.
  const sumAt = (place: number) => columns.reduce((sum, column) => sum + (column[place] ?? 0), 0)
  // `place` travels with each category, because after ranking its position no longer tells where
  // its values stand in the columns.
  const ordered = options.preserveSourceOrder
    ? drawn
    : rankCategories(drawn.map((category) => ({ ...category, value: sumAt(category.place) })))
  // Without the lower bound, a negative maximum would make `slice` count from the end.
  const shown = ordered.slice(0, Math.max(0, max))

  // A value that one measure lacks becomes null rather than 0, so a gap stays distinct from a real
  // zero. `omitted` counts what the maximum cut off, `zerosOmitted` what was dropped before that
  // for having zeros only.
  return {
    kind: 'series',
    labels: shown.map(({ label }) => label),
    axisCut: options.preserveSourceOrder ? 'first' : 'ranked',
    series: resolved.map(({ name, series: { format, currency, unit, decimals, adds } }, index) => ({
      measure: name,
      slices: shown.map(({ label, place }) => ({ label, value: columns[index]?.[place] ?? null })),
      ...{ format, currency, unit, decimals },
      ...(adds && { adds }),
    })),
    omitted: ordered.length - shown.length,
    zerosOmitted: known.length - drawn.length,
  }
}

/** Why these measures can't share one axis. */
function sharedAxisRefusalReason(kinds: readonly MeasureKind[]): string | null {
  const [first, ...others] = kinds
  if (!first) return null
  // Comparing with the first is enough: if any two formats differ, at least one of them differs
  // from the first. Formats go before currencies, so a count beside dollars is explained as two
  // kinds.
  const otherKind = others.find(({ format }) => format !== first.format)
  if (otherKind) {
    return `${quotedMeasure(first.name)} is ${MEASURE_KIND_NOUN[first.format]} and ${quotedMeasure(otherKind.name)} is ${MEASURE_KIND_NOUN[otherKind.format]}, so they cannot share one axis. A separate chart for each shows both accurately.`
  }
  // Money without a currency differs from money in USD, as nothing shows that the two can be added
  // or compared.
  const otherCurrency = first.format === 'currency' && others.find(({ currency }) => currency !== first.currency)
  if (!otherCurrency) return null
  return `${quotedMeasure(first.name)} and ${quotedMeasure(otherCurrency.name)} are in different currencies, so they cannot share one axis. A separate chart for each shows both accurately.`
}

/** A line chart has two scales at most, so three measures are all of one kind. */
function lineThreeKindsRefusalReason(kinds: readonly MeasureKind[]): string | null {
  // The shared check decides whether there is a conflict at all. Its own sentence isn't used,
  // since it names two measures and this one lists them all.
  if (kinds.length < 3 || !sharedAxisRefusalReason(kinds)) return null
  const money = kinds.filter(({ format }) => format === 'currency')
  // A missing currency counts as one of its own, so USD beside money without a currency makes the
  // sentence name USD. The other is then just "an amount of money".
  const namesCurrencies = new Set(money.map(({ currency }) => currency)).size > 1
  const phrases = kinds.map(({ name, format, currency }) => {
    const inCurrency = namesCurrencies && format === 'currency' && currency ? ` in ${currency}` : ''
    return `${quotedMeasure(name)} is ${MEASURE_KIND_NOUN[format]}${inCurrency}`
  })
  return `A line chart can read two measures of different kinds against a left and a right scale, but three measures must all be the same kind: ${joinNamesForReader(phrases)}. Drop one, or split them into two charts.`
}

/** A measure's values by the places of the axis. */
type MeasureColumn = readonly (number | undefined)[]

/** Nothing when two slices have the same label, since nobody knows which one holds. */
function indexSlicesByLabel(
  slices: CategorySeries['slices'],
  axis: ReadonlyMap<string, number>,
  displayLabel: (label: string) => string | null,
): MeasureColumn | null {
  // The column has an entry for each place on the axis, and undefined marks a place without a
  // value.
  const values = new Array<number | undefined>(axis.size).fill(undefined)
  for (const slice of slices) {
    const label = labelValue(slice.label)
    const shown = label === null ? null : displayLabel(label)
    const place = shown === null ? undefined : axis.get(shown)
    // A slice that isn't on the axis is passed over before the check for duplicates, so a label
    // repeated there refuses nothing.
    if (place === undefined) continue
    // Compared with undefined because an earlier 0 is a value too, and a second slice beside it is
    // still a clash.
    if (values[place] !== undefined) return null
    values[place] = slice.value
  }
  return values
}

function duplicateMeasure(resolved: readonly ResolvedMeasure[]): SeriesRefusal | null {
  for (const [place, measure] of resolved.entries()) {
    // Only later measures are searched, so a measure never matches itself.
    const twin = resolved.slice(place + 1).find(({ field }) => field === measure.field)
    if (twin) {
      return refusal(
        'duplicate-measure',
        `${quotedMeasure(measure.name)} and ${quotedMeasure(twin.name)} both name the same measure, so charting them side by side would draw the same bars twice. Chart one of them.`,
      )
    }
  }
  return null
}

function mixedKinds(resolved: readonly ResolvedMeasure[], options: SharedAxisOptions): SeriesRefusal | null {
  // With two scales and two measures, each can have its own, whatever their kinds. Three or more
  // go on to the check below.
  if (options.allowMixedMeasureKinds || (options.ownScaleForASecondKind && resolved.length === 2)) return null
  const kinds = resolved.map(({ name, series }) => ({ name, format: series.format, currency: series.currency }))
  const reason = options.ownScaleForASecondKind ? lineThreeKindsRefusalReason(kinds) : sharedAxisRefusalReason(kinds)
  return reason === null ? null : refusal('shared-axis', reason)
}

function mixedRateScales(resolved: readonly ResolvedMeasure[]): SeriesRefusal | null {
  // Other formats have no such scale and are left out. With no rate among the measures `first` is
  // undefined, and nothing is refused.
  const [first, ...others] = resolved.filter(({ series }) => series.format === 'percent')
  // A quarter would stand as 0.25 in one measure and as 25 in the other, a hundred times as high
  // on the same axis.
  const other = first && others.find(({ ratioScaled }) => ratioScaled !== first.ratioScaled)
  if (!other) return null
  return refusal(
    'rate-scale-mismatch',
    `${quotedMeasure(first.name)} and ${quotedMeasure(other.name)} are not on the same scale in this data — one reads as a 0-to-1 ratio and the other as a percentage — so they cannot share one axis. A separate chart for each shows both accurately.`,
  )
}
