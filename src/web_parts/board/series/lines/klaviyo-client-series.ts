/*
 * Draws one Klaviyo figure as a line for each client, with a total where one can be given. The
 * series and its notes both read the daily block and ask the same plan which clients are drawn, so
 * the notes explain exactly the gaps of the chart. Null means that the payload has no daily block
 * and belongs to another reader. A block that can't be used gives a refusal instead.
 */
import { isRecord } from '../../contract/bound-answer'
import { MULTI_MEASURE_REFUSAL } from '../categories/align-measures'
import { joinNamesWithOr } from '../categories/category-labels'
import { type MeasureAxisSeries, type MeasureSeries, refusal, type SeriesRefusal } from '../categories/category-series'
import { planClientLines } from './klaviyo-client-plan'
import {
  KLAVIYO_DAILY_HIDDEN_COPY,
  KLAVIYO_DAILY_KEY,
  type KlaviyoClientLine,
  type KlaviyoDailyLine,
  klaviyoDailyValues,
  readKlaviyoDaily,
} from './klaviyo-daily'
import {
  isKlaviyoDailyMeasure,
  KLAVIYO_DAILY_AXIS,
  KLAVIYO_DAILY_MEASURES,
  KLAVIYO_DAILY_PERCENT_DECIMALS,
  type KlaviyoDailyMeasure,
  klaviyoDailyMeasureIsPercent,
} from './klaviyo-daily-measures'

const KLAVIYO_DAILY_TOTAL_LABEL = 'Total'
const KLAVIYO_DAILY_NOT_READ_COPY = 'Klaviyo’s revenue by day couldn’t be read, so the clients’ lines can’t be drawn.'

const MEASURE_WORDS: Readonly<Record<KlaviyoDailyMeasure, string>> = {
  campaign_revenue: 'campaign revenue',
  flow_revenue: 'flow revenue',
  klaviyo_revenue: 'Klaviyo revenue',
  owned_pct: 'owned marketing %',
}

/** Whether a payload has one line for each Klaviyo client, readable or not. */
export function isKlaviyoClientSplit(source: string, data: unknown): boolean {
  return source === 'klaviyo.revenue' && isRecord(data) && Object.hasOwn(data, KLAVIYO_DAILY_KEY)
}

/** One figure as a line for each client, and one for all of them. */
export function klaviyoClientSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string | null,
): MeasureAxisSeries | SeriesRefusal | null {
  if (!isKlaviyoClientSplit(source, data)) return null
  const block = readKlaviyoDaily(data)
  // The key is there but its content can't be read. Null would wrongly say that the payload isn't
  // split by client.
  if (!block) return refusal('shared-axis', KLAVIYO_DAILY_NOT_READ_COPY)
  // The block's own note goes before the general text for its status.
  if (block.status !== 'ok') return refusal('shared-axis', block.note ?? KLAVIYO_DAILY_HIDDEN_COPY[block.status])
  const [name, ...others] = measures.map((measure) => measure.trim()).filter(Boolean)
  if (!name) return MULTI_MEASURE_REFUSAL.noneNamed
  const axis = groupBy?.trim().toLowerCase()
  if (axis && axis !== KLAVIYO_DAILY_AXIS) return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? '', [KLAVIYO_DAILY_AXIS])
  // Checked before the name itself, so a chart with two names is told to pick one even when the
  // first is unknown. The count adds 1 for `name`, which was split off above.
  if (others.length > 0) {
    const known = joinNamesWithOr(KLAVIYO_DAILY_MEASURES)
    const reason = `One line per client draws ONE figure, and this chart names ${others.length + 1}. Pick one of ${known}.`
    return refusal('unknown-measure', reason)
  }
  if (!isKlaviyoDailyMeasure(name)) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)

  const plan = planClientLines(block, name)
  // Amounts in several currencies are refused only from three lines on. Clients in USD and EUR
  // without a total pass; a total or a third client makes the plan refuse.
  if (plan.refusal) return refusal('shared-axis', plan.refusal)
  const { days, currency, total } = block
  const lineOf = (label: string, line: KlaviyoDailyLine, ownCurrency: string | null): MeasureSeries => {
    const values = klaviyoDailyValues(line, name)
    // Takes its length from `days`, not from the values, so every line has a slice for each label.
    // A day without a value is null, not 0.
    return {
      measure: label,
      slices: days.map((day, place) => ({ label: day, value: values[place] ?? null })),
      ...seriesFormat(name, ownCurrency),
    }
  }
  // Falls back to the block's currency just as the plan does when it compares currencies. The two
  // must stay alike, or the plan would judge other currencies than those drawn.
  const lines = plan.drawn.map((client) => lineOf(client.name, client, client.currency ?? currency))
  // The total comes last and in the block's currency. `drawsTotal` already implies a total; the
  // second test is there for the type checker.
  if (plan.drawsTotal && total) lines.push({ ...lineOf(KLAVIYO_DAILY_TOTAL_LABEL, total, currency), role: 'total' })
  return { kind: 'series', labels: days, series: lines, omitted: 0, zerosOmitted: 0, axisCut: 'recent' }
}

/** What the lines of the clients leave out. A chart that refuses has no notes. */
export function klaviyoClientNotes(source: string, data: unknown, measures: readonly string[]): readonly string[] {
  const block = isKlaviyoClientSplit(source, data) ? readKlaviyoDaily(data) : null
  const name = measures.map((measure) => measure.trim()).find(Boolean)
  if (block?.status !== 'ok' || !name || !isKlaviyoDailyMeasure(name)) return []
  const { refusal: isRefused, totalRefused, noStore, blank } = planClientLines(block, name)
  if (isRefused) return []
  // Flow revenue holds no campaigns, so gaps in the campaign data say nothing about its line.
  const countsCampaigns = name !== 'flow_revenue'
  return [
    ...(totalRefused ? [totalRefused] : []),
    ...noStore.map(
      (client) =>
        `${client.name}: its store revenue by day couldn't be read, so its owned marketing % line is left out.`,
    ),
    ...blank.flatMap((client) => {
      // Goes first because it is a reason of its own: "no revenue in this period" would be untrue
      // of a client whose amounts can't be added.
      if (client.mixedCurrency) {
        return `${client.name}: its Klaviyo accounts are in different currencies, so it has no line — amounts in different currencies can't be added together.`
      }
      // The notes below say why.
      if (countsCampaigns && (client.unplacedCampaigns || client.notCheckedCampaigns)) return []
      // Reached only when nothing else explains the empty line.
      return `${client.name}: no ${MEASURE_WORDS[name]} in this period, so its line is left out.`
    }),
    ...(countsCampaigns ? block.clients.flatMap(missingCampaignNotes) : []),
  ]
}

function missingCampaignNotes({ name, unplacedCampaigns, notCheckedCampaigns }: KlaviyoClientLine): string[] {
  const note = (count: number | undefined, [one, many]: readonly [string, string]) => {
    // Neither an absent count nor 0 is worth a note.
    if (!count) return []
    return count === 1
      ? [`${name}: 1 campaign ${one}, so its revenue is left out of the daily line.`]
      : [`${name}: ${count} campaigns ${many}, so their revenue is left out of the daily line.`]
  }
  return [
    ...note(unplacedCampaigns, ['has no send day on file', 'have no send day on file']),
    ...note(notCheckedCampaigns, ['was not checked', 'were not checked']),
  ]
}

function seriesFormat(
  measure: KlaviyoDailyMeasure,
  currency: string | null,
): Omit<MeasureSeries, 'measure' | 'slices'> {
  // A percentage drops the client's currency, which is why shares of clients in different
  // currencies can stand on one scale.
  if (!klaviyoDailyMeasureIsPercent(measure)) return { format: 'currency', currency, unit: null }
  const decimals = KLAVIYO_DAILY_PERCENT_DECIMALS
  return { format: 'percent', currency: null, unit: null, decimals, zeroIsReading: true }
}
