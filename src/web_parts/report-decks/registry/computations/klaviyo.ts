/*
 * Computes the Klaviyo figures of a report from readings that were fetched beforehand. Revenue is
 * summed from the rows of two legs, campaigns and flows, while rates and delivery counts come from
 * an engagement slice chosen by source. Both paths answer with a metric result in place of an
 * exception when a reading is missing, failed or empty, or when the divisor can't be used. Error
 * texts pass through one table of reasons, so the same failure reads the same in the revenue and
 * engagement figures.
 */
import { roundCents, roundRatio } from '../../../kit/rounding'
import {
  CONNECTOR_MISSING,
  computed,
  EMPTY_RESULT,
  type MetricProvenance,
  type MetricResult,
  mixedCurrency,
  unavailable,
  ZERO_DENOMINATOR,
} from '../metric-result'
import type { EngagementSlice, KlaviyoLeg, KlaviyoReading } from '../oracle-inputs'

type Klaviyo = KlaviyoReading | undefined
/**
 * Only a slice that was read successfully reaches the callbacks, so they can use its figures
 * without checking ok again.
 */
type Delivery = Extract<EngagementSlice, { ok: true }>
export type RevenueSelection = 'email' | 'sms' | 'owned'
export type EngagementSource = 'combined' | 'campaign' | 'flow'
export type EngagementKind = 'open' | 'click' | 'unsubscribe'

const KLAVIYO_REPORTING_QUERY = 'reporting'
const KLAVIYO_CAMPAIGNS_SENT_QUERY = 'campaigns_sent'
const REPORTING: readonly MetricProvenance[] = [{ connector: 'klaviyo', query: KLAVIYO_REPORTING_QUERY }]
const CAMPAIGNS_SENT: readonly MetricProvenance[] = [{ connector: 'klaviyo', query: KLAVIYO_CAMPAIGNS_SENT_QUERY }]
const CURRENCY = 'USD'

/**
 * The names are in lower case because rows are lowercased before they are compared with them.
 */
const CHANNELS: Readonly<Record<RevenueSelection, readonly string[]>> = {
  email: ['email'],
  sms: ['sms'],
  owned: ['email', 'sms'],
}

/** What a failed read means for its figures. Any other failure is a rejected query. */
const REASONS = new Map([
  ['not_connected', 'connector_missing'],
  ['no_data', 'empty_result'],
  ['unreadable', 'empty_result'],
])

/** Stands in for the leg that a metric of campaigns or flows alone leaves out. */
const EMPTY_OK_LEG: KlaviyoLeg = { ok: true, rows: [] }

export function computeKlaviyoEmailRevenue(klaviyo: Klaviyo): MetricResult {
  return currentRevenue(klaviyo, 'email')
}

export function computeKlaviyoOwnedRevenue(klaviyo: Klaviyo): MetricResult {
  return currentRevenue(klaviyo, 'owned')
}

export function computeKlaviyoSmsRevenue(klaviyo: Klaviyo): MetricResult {
  return currentRevenue(klaviyo, 'sms')
}

export function computeKlaviyoCampaignRevenue(klaviyo: Klaviyo): MetricResult {
  // The flow leg isn't passed on, so its failure can't spoil the campaign figure. Only email rows
  // count here, as no text messages are selected.
  return klaviyo ? revenueOf(klaviyo.current.campaignLeg, EMPTY_OK_LEG, 'email') : CONNECTOR_MISSING
}

export function computeKlaviyoFlowRevenue(klaviyo: Klaviyo): MetricResult {
  return klaviyo ? revenueOf(EMPTY_OK_LEG, klaviyo.current.flowLeg, 'email') : CONNECTOR_MISSING
}

export function computeKlaviyoEmailRevenueYoy(klaviyo: Klaviyo): MetricResult {
  if (!klaviyo) return CONNECTOR_MISSING
  const current = sumCampaignAndFlowRevenue(klaviyo.current.campaignLeg, klaviyo.current.flowLeg)
  // The current period is judged first: if both periods failed, its reason is the one reported. A
  // prior period that was never read gives an empty result instead.
  if (!current.complete) return failed(current.errors)
  if (!klaviyo.prior) return EMPTY_RESULT
  const prior = sumCampaignAndFlowRevenue(klaviyo.prior.campaignLeg, klaviyo.prior.flowLeg)
  if (!prior.complete) return failed(prior.errors)
  // Nothing can be a percentage of a loss, either.
  if (prior.total <= 0) return ZERO_DENOMINATOR
  // Revenue of 1,000 after 800 gives 200 / 800 * 100, which is 25: a change in percent, not a
  // ratio.
  return computed(roundRatio(((current.total - prior.total) / prior.total) * 100), 'percent', REPORTING)
}

export function computeEngagementRate(
  klaviyo: Klaviyo,
  kind: EngagementKind,
  source: EngagementSource = 'combined',
): MetricResult {
  return fromSlice(klaviyo, source, (slice) => {
    // A count that wasn't reported is null and ends as an empty result, while a count of 0 is a
    // real rate of 0. With 50 opens of 200 delivered the rate is 0.25.
    const count = engagementCount(slice, kind)
    return count === null ? EMPTY_RESULT : perDelivered(slice, (delivered) => [roundRatio(count / delivered), 'ratio'])
  })
}

export function computeRevenuePerRecipient(klaviyo: Klaviyo, source: EngagementSource): MetricResult {
  // The legs serve only as a check here, since the revenue itself comes from the slice. Without a
  // reading there are no legs, and fromSlice then reports the missing connector.
  const legs = klaviyo ? revenueLegsFor(klaviyo, source) : []
  // Only a rejected query stops the metric at this point. A leg with 'no_data' is let through, and
  // the slice decides what the result is.
  if (legs.some((leg) => !leg.ok && reasonOf(leg.error) === 'query_rejected')) return unavailable('query_rejected')
  return fromSlice(klaviyo, source, (slice) => {
    const revenue = slice.conversionValue
    return revenue === null
      ? EMPTY_RESULT
      : perDelivered(slice, (delivered) => [roundCents(revenue / delivered), CURRENCY])
  })
}

export function computeKlaviyoFlowRecipients(klaviyo: Klaviyo): MetricResult {
  return fromSlice(klaviyo, 'flow', ({ delivered }) => computed(delivered, 'count', REPORTING))
}

export function computeKlaviyoEmailsDelivered(klaviyo: Klaviyo): MetricResult {
  return fromSlice(klaviyo, 'combined', ({ delivered }) => computed(delivered, 'count', REPORTING))
}

export function computeKlaviyoClickToOpenRate(klaviyo: Klaviyo): MetricResult {
  return fromSlice(klaviyo, 'combined', ({ opensUnique, clicksUnique }) => {
    if (opensUnique === null || clicksUnique === null) return EMPTY_RESULT
    // The divisor is the unique opens, not the deliveries, so this can't go through perDelivered
    // and needs its own zero check.
    return opensUnique <= 0 ? ZERO_DENOMINATOR : computed(clicksUnique / opensUnique, 'ratio', REPORTING)
  })
}

export function computeKlaviyoCampaignsSent(klaviyo: Klaviyo): MetricResult {
  if (!klaviyo) return CONNECTOR_MISSING
  const sent = klaviyo.campaignsSent
  // The number of sent campaigns is a read of its own: it may be absent though Klaviyo is
  // connected, which is an empty result and not a missing connector.
  if (!sent) return EMPTY_RESULT
  return sent.ok ? computed(sent.count, 'count', CAMPAIGNS_SENT) : failed([sent.error])
}

export function computeOwnedRevenueShare(ownedRevenue: MetricResult, grossRevenue: MetricResult): MetricResult {
  if (ownedRevenue.source === 'unavailable') return ownedRevenue
  if (grossRevenue.source === 'unavailable') return grossRevenue
  // Units are compared before the zero check, so amounts in two currencies are reported as such
  // even if the gross revenue is 0. With one currency, 30 of 120 gives a share of 0.25.
  if (ownedRevenue.unit !== grossRevenue.unit) return mixedCurrency([ownedRevenue.unit, grossRevenue.unit])
  if (grossRevenue.value === 0) return ZERO_DENOMINATOR
  const share = roundRatio(ownedRevenue.value / grossRevenue.value)
  return computed(share, 'ratio', mergeSources(ownedRevenue.sources, grossRevenue.sources))
}

function currentRevenue(klaviyo: Klaviyo, selection: RevenueSelection): MetricResult {
  return klaviyo ? revenueOf(klaviyo.current.campaignLeg, klaviyo.current.flowLeg, selection) : CONNECTOR_MISSING
}

/**
 * The total is rounded once, after the rows are added up. Rows that don't match the selection
 * leave a computed 0, not an empty result.
 */
function revenueOf(campaignLeg: KlaviyoLeg, flowLeg: KlaviyoLeg, selection: RevenueSelection): MetricResult {
  const revenue = sumCampaignAndFlowRevenue(campaignLeg, flowLeg, selection)
  return revenue.complete ? computed(roundCents(revenue.total), CURRENCY, REPORTING) : failed(revenue.errors)
}

type RevenueSum =
  { readonly complete: true; readonly total: number } | { readonly complete: false; readonly errors: readonly string[] }

/** A value that is no finite number adds nothing. */
function sumCampaignAndFlowRevenue(
  campaignLeg: KlaviyoLeg,
  flowLeg: KlaviyoLeg,
  selection: RevenueSelection = 'email',
): RevenueSum {
  // One failed leg fails the whole sum, because the other leg alone would pass for a complete but
  // smaller total. Campaign errors come first, which matters because only the first is turned into
  // a reason.
  const errors = [campaignLeg, flowLeg].flatMap((leg) => (leg.ok ? [] : [leg.error]))
  if (errors.length > 0) return { complete: false, errors }
  const rows = [campaignLeg, flowLeg].flatMap((leg) => (leg.ok ? leg.rows : []))
  // A row sent through 'SMS' counts for 'sms' and 'owned' but not for 'email'.
  const total = rows
    .filter(({ send_channel }) => CHANNELS[selection].includes(send_channel.toLowerCase()))
    .reduce(
      (sum, { conversion_value: value }) => sum + (typeof value === 'number' && Number.isFinite(value) ? value : 0),
      0,
    )
  return { complete: true, total }
}

function revenueLegsFor({ current }: KlaviyoReading, source: EngagementSource): readonly KlaviyoLeg[] {
  if (source === 'combined') return [current.campaignLeg, current.flowLeg]
  return [source === 'campaign' ? current.campaignLeg : current.flowLeg]
}

function fromSlice(
  klaviyo: Klaviyo,
  source: EngagementSource,
  compute: (slice: Delivery) => MetricResult,
): MetricResult {
  // The order tells three cases apart: no Klaviyo at all, a slice that wasn't read, and a slice
  // that failed with an error.
  if (!klaviyo) return CONNECTOR_MISSING
  const slice = readEngagementSlice(klaviyo, source)
  if (!slice) return EMPTY_RESULT
  return slice.ok ? compute(slice) : failed([slice.error])
}

function readEngagementSlice(klaviyo: KlaviyoReading, source: EngagementSource): EngagementSlice | undefined {
  switch (source) {
    case 'combined':
      return klaviyo.engagement
    case 'campaign':
      return klaviyo.campaignEngagement
    case 'flow':
      return klaviyo.flowEngagement
    default:
      // The satisfies check makes a new source without a case a type error; the throw catches
      // values that get past the types at run time.
      throw new Error(`Unknown engagement slice source: ${String(source satisfies never)}`)
  }
}

function engagementCount(slice: Delivery, kind: EngagementKind): number | null {
  switch (kind) {
    case 'open':
      return slice.opensUnique
    case 'click':
      return slice.clicksUnique
    case 'unsubscribe':
      return slice.unsubscribeUniques
    default:
      throw new Error(`Unknown engagement rate kind: ${String(kind satisfies never)}`)
  }
}

function perDelivered(
  { delivered }: Delivery,
  divide: (delivered: number) => [value: number, unit: string],
): MetricResult {
  if (delivered === null) return EMPTY_RESULT
  // The division runs only after this check, so the callback can count on a divisor above 0.
  return delivered <= 0 ? ZERO_DENOMINATOR : computed(...divide(delivered), REPORTING)
}

function failed([error = '']: readonly string[]): MetricResult {
  // Only the first error decides the reason, even if both legs failed.
  return unavailable(reasonOf(error))
}

function reasonOf(error: string): string {
  // An error that the table doesn't know, such as 'timeout', counts as a rejected query.
  return REASONS.get(error) ?? 'query_rejected'
}

/** The numerator's queries first, each once. */
function mergeSources(
  numerator: readonly MetricProvenance[],
  denominator: readonly MetricProvenance[],
): readonly MetricProvenance[] {
  const byQuery = new Map<string, MetricProvenance>()
  for (const source of [...numerator, ...denominator]) {
    // Connector and query together identify a source, so queries of the same name from two
    // connectors both stay. A Map keeps the order of insertion, which leaves the numerator's
    // sources in front.
    const key = `${source.connector} ${source.query}`
    if (!byQuery.has(key)) byQuery.set(key, source)
  }
  return [...byQuery.values()]
}
