/*
 * Turns the unknown data of an answer into typed board records, or into null. Small schemas for a
 * week, an advertisement and a table row build up into a client board and an agency record; the
 * view joins these by audience, and the payload wraps the view by state. The types are inferred
 * from the schemas, so a change to a schema changes its type too. A field with a fallback costs
 * itself alone when it can't be read, while one without fails the object around it. Data comes in
 * through parseTalvrennCreativeBoardPayload, and readyClientOf then takes the client's board out
 * of the result.
 */
import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { firstOfEach } from '../../../../renderer/shared/first-of-each'
import { isRecord } from '../../contract/bound-answer'
import { isTalvrennBoardView } from '../../leadership/payload-guards'
import { isCalendarDate } from '../../series/weeks/calendar-days'
import { servedNumber, servedText } from '../shared/served-values'

/**
 * A brand's advertisements week by week, as the server sends them. Lists keep its order. Of a list, an entry that can't
 * be read costs itself alone; a figure that can't be read is missing, and never 0.
 */

export const AUDIENCES = ['exec', 'client', 'internal'] as const
export type Audience = (typeof AUDIENCES)[number]
/** The advertisements that the agency made, or all of them. */
export const MAKER_CHOICES = ['zarn', 'overall'] as const
export type MakerChoice = (typeof MAKER_CHOICES)[number]
export const AD_TAGS = ['new_winner', 'winner', 'traction', 'top_spender'] as const
export type AdTag = (typeof AD_TAGS)[number]
export const MAKERS = ['zarn', 'brand', 'other'] as const
export type Maker = (typeof MAKERS)[number]
const TREND_RISKS = ['high', 'medium', 'low'] as const
export type TrendRisk = (typeof TREND_RISKS)[number]

/**
 * Anything but a real boolean reads as false, a missing field and the text "true" included.
 */
const flag = z.boolean().catch(false)
/**
 * The day stays a string. It has no fallback of its own, so a bad date fails the object it is in,
 * unless the field adds a `catch` as `launchedOn` does.
 */
const day = z.string().refine(isCalendarDate)

/** `keyOf` tells the entries apart: of two with the same key, the first stays. */
function listOf<Item>(item: z.ZodType<Item>, keyOf?: (entry: Item) => unknown) {
  // Keys are compared after the list is read, so an entry that was dropped can't push out a later,
  // readable one with the same key. Without `keyOf`, repeated entries stay.
  return readableList(item).transform((entries): readonly Item[] => (keyOf ? firstOfEach(entries, keyOf) : entries))
}

/** A week is known by its first day. */
const week = z.object({ start: day })
export type Week = z.infer<typeof week>

/**
 * `adId` has no fallback: a missing or empty one fails the advertisement, and its list drops it.
 * An unknown `tag` or `maker` becomes null and leaves the rest as it is.
 */
const adFields = {
  adId: z.string().min(1),
  code: z.string().catch(''),
  headline: servedText,
  thumbnailUrl: servedText,
  format: servedText,
  tag: z.enum(AD_TAGS).nullable().catch(null),
  angle: servedText,
  maker: z.enum(MAKERS).nullable().catch(null),
  description: servedText,
  benefit: servedText,
  /** Why it works. */
  why: servedText,
  /** What to make of it next. */
  iterate: servedText,
  launchedOn: day.nullable().catch(null),
  daysLive: servedNumber,
  rank: servedNumber,
  /** Money is in US dollars, and changes are in percent. */
  spend: servedNumber,
  prevSpend: servedNumber,
  spendWowPct: servedNumber,
  shareOfSpendPct: servedNumber,
  revenue: servedNumber,
  roas: servedNumber,
  prevRoas: servedNumber,
  roasWowPct: servedNumber,
  cpa: servedNumber,
}
const ad = z.object(adFields)
export type Ad = z.infer<typeof ad>
/**
 * The client is required here as well. A missing `clientName` costs the entry, though an empty one
 * passes.
 */
const clientAd = z.object({ ...adFields, clientId: z.string().min(1), clientName: z.string() })
export type ClientAd = z.infer<typeof clientAd>

const adsOf = listOf(ad, ({ adId }) => adId)
/** The same advertisement can run for two clients. */
const clientAdsOf = listOf(clientAd, adKey)

/**
 * Client c1 with advertisement a7 gives c1:a7. `clientAdsOf` uses this above its declaration,
 * which works because function declarations are hoisted; as a `const` it would throw while the
 * module loads.
 */
export function adKey({ clientId, adId }: Pick<ClientAd, 'clientId' | 'adId'>): string {
  return `${clientId}:${adId}`
}

/**
 * The base of the comparison rows and of the tracker rows. Both lists tell their rows apart by
 * `key`, so an empty one isn't accepted.
 */
const metricRow = z.object({
  key: z.string().min(1),
  /** For how many weeks the figure has been getting worse. */
  worseWeeks: servedNumber,
})
export type MetricRow = z.infer<typeof metricRow>

const comparisonRow = metricRow.extend({ lastWeek: servedNumber, thisWeek: servedNumber, wowPct: servedNumber })
export type ComparisonRow = z.infer<typeof comparisonRow>

const seriesPoint = z.object({
  start: day,
  launched: servedNumber,
  newWinners: servedNumber,
  spend: servedNumber,
  revenue: servedNumber,
  roas: servedNumber,
})
export type SeriesPoint = z.infer<typeof seriesPoint>

const sprintRow = z.object({ angle: z.string(), conceptsPerWeek: servedNumber, description: z.string().catch('') })
export type SprintRow = z.infer<typeof sprintRow>

const messagingRow = z.object({
  angle: z.string(),
  adsLive: servedNumber,
  winners: servedNumber,
  shareOfSpendPct: servedNumber,
  roas: servedNumber,
  roasWowPct: servedNumber,
  note: servedText,
})
export type MessagingRow = z.infer<typeof messagingRow>

/**
 * `selectedWeek`, `latestWeek` and `tiles` have no fallback: if one of them is missing or has the
 * wrong shape, the client board fails, and the whole payload with it. The lists inside `launches`
 * become empty instead.
 */
const readyClient = z.object({
  state: z.literal('ready'),
  clientId: z.string(),
  clientName: z.string(),
  weeks: listOf(week, ({ start }) => start),
  weekRail: listOf(z.object({ week, spend: servedNumber }), (entry) => entry.week.start),
  selectedWeek: week,
  latestWeek: week,
  isLatestWeek: flag,
  /** Whether anybody knows who made the advertisements. */
  makerKnown: flag,
  tiles: z.object({
    spend: servedNumber,
    spendWowPct: servedNumber,
    roas: servedNumber,
    roasWowPct: servedNumber,
    launchesWithTraction: servedNumber,
    topThreeSharePct: servedNumber,
    newWinners: servedNumber,
  }),
  whatsWorking: z.object({
    headline: servedText,
    callouts: listOf(z.object({ angle: z.string(), text: z.string() })).catch([]),
    next: servedText,
    weekNote: servedText,
    leadSpender: z
      .object({ code: z.string(), headline: servedText, shareOfSpendPct: servedNumber })
      .nullable()
      .catch(null),
  }),
  launches: z.object({
    available: flag,
    zarnLastWeek: adsOf.catch([]),
    allNewWithTraction: adsOf.catch([]),
  }),
  topAds: adsOf,
  winningAds: adsOf,
  sprint: listOf(sprintRow),
  messaging: listOf(messagingRow, ({ angle }) => angle),
  angleOrder: listOf(z.string()),
  numbers: z.object({
    series: listOf(seriesPoint, ({ start }) => start),
    thisWeekVsLast: listOf(comparisonRow, ({ key }) => key),
  }),
})
export type ReadyClientBoard = z.infer<typeof readyClient>

/**
 * `state` picks the one shape to check against, so the errors of the other can't get in the way. A
 * third value fails the union.
 */
const clientBoard = z.discriminatedUnion('state', [
  z.object({ state: z.literal('no_weeks'), clientName: z.string() }),
  readyClient,
])
export type ClientBoardState = z.infer<typeof clientBoard>

/**
 * Spread into the agency's rows per client, whose lists use `clientId` as the key. A row that
 * lacks either field is dropped.
 */
const clientFields = { clientId: z.string().min(1), clientName: z.string() }

/**
 * `droppingWow` is all or nothing. An empty `metrics`, or one entry in it that isn't text, makes
 * the whole of it null, because `z.array` doesn't skip bad entries as `listOf` does. The row
 * itself stays.
 */
const healthRow = z.object({
  ...clientFields,
  hasWeeks: flag,
  spend: servedNumber,
  spendWowPct: servedNumber,
  roas: servedNumber,
  roasWowPct: servedNumber,
  newWinners: servedNumber,
  launchesWithTraction: servedNumber,
  spend30: servedNumber,
  monthlyFeeUsd: servedNumber,
  feeSharePct: servedNumber,
  trendRisk: z.enum(TREND_RISKS).nullable().catch(null),
  /** The figures that have been getting worse, for at least so many weeks. */
  droppingWow: z
    .object({ metrics: z.array(z.string()).min(1), minStreak: z.number() })
    .nullable()
    .catch(null),
})
export type HealthRow = z.infer<typeof healthRow>

/**
 * The cells get no key, so two for the same week both stay. A cell whose week can't be read is
 * dropped.
 */
const trackerRow = metricRow.extend({
  cells: listOf(z.object({ week, value: servedNumber, wowPct: servedNumber })).catch([]),
})
const trackerClient = z.object({ ...clientFields, rows: listOf(trackerRow, ({ key }) => key).catch([]) })
export type TrackerClient = z.infer<typeof trackerClient>

const clientRank = z.object({
  ...clientFields,
  launchesWithTraction: servedNumber,
  newWinners: servedNumber,
  attributedRevenue: servedNumber,
  bestLaunch: z.object({ code: z.string(), headline: servedText }).nullable().catch(null),
})
export type ClientRank = z.infer<typeof clientRank>

/**
 * Unlike on the client board, a part that isn't even a list becomes empty and leaves its
 * neighbours alone. An `agency` that is no object still fails.
 */
const agency = z.object({
  latestWeek: week.nullable().catch(null),
  clientHealth: listOf(healthRow, ({ clientId }) => clientId).catch([]),
  kpiTracker: listOf(trackerClient, ({ clientId }) => clientId).catch([]),
  launchLeaderboard: clientAdsOf.catch([]),
  /** A message for Slack, with its line breaks. */
  shoutOut: servedText,
  clientLeaderboard: listOf(clientRank, ({ clientId }) => clientId).catch([]),
  alsoGettingTraction: clientAdsOf.catch([]),
})
export type AgencyRecord = z.infer<typeof agency>

/**
 * The exec view needs both halves. If its client board can't be read, the view fails as a whole
 * and doesn't fall back to the agency alone.
 */
const view = z.discriminatedUnion('audience', [
  z.object({ audience: z.literal('client'), client: clientBoard }),
  z.object({ audience: z.literal('exec'), client: clientBoard, agency }),
  z.object({ audience: z.literal('internal'), agency }),
])
export type TalvrennBoardView = z.infer<typeof view>

/**
 * Common to the three states, so even a payload without a board must name the client. In
 * `audiences`, unknown values drop out and repeats count once: exec, exec, guest gives exec.
 */
const anyPayload = { clientName: z.string(), audiences: listOf(z.enum(AUDIENCES), (audience) => audience).catch([]) }

/**
 * An unknown `makers` reads as overall and an unreadable `partial` as absent, while an unknown
 * `audience` fails the payload. `reason` becomes empty if it isn't text.
 */
const payload = z.discriminatedUnion('state', [
  z.object({
    ...anyPayload,
    state: z.literal('board'),
    audience: z.enum(AUDIENCES),
    makers: z.enum(MAKER_CHOICES).catch('overall'),
    view,
    /** There while something is missing that the server still reads. */
    partial: z
      .object({ reasons: listOf(z.string()).catch([]) })
      .optional()
      .catch(undefined),
  }),
  z.object({ ...anyPayload, state: z.literal('unavailable'), reason: z.string().catch('') }),
  z.object({ ...anyPayload, state: z.literal('not_connected'), reason: z.string().catch('') }),
])
export type TalvrennBoardPayload = z.infer<typeof payload>

/** `null` for anything that is no creative board. */
export function parseTalvrennCreativeBoardPayload(data: unknown): TalvrennBoardPayload | null {
  // Data that is no record, or has another state, passes this line and is judged by the schema
  // alone.
  if (isRecord(data) && data.state === 'board' && !isTalvrennBoardView(data.view)) return null
  // `safeParse` doesn't throw. On a failure its `data` is undefined, which becomes null here.
  const parsed = payload.safeParse(data).data ?? null
  // The audience comes twice, on the payload and in its view, and the schema checks each by
  // itself. A payload for exec with a view for client would get through it and is refused here, so
  // callers can go by either field.
  return parsed?.state === 'board' && parsed.audience !== parsed.view.audience ? null : parsed
}

/** The client's board of a view, once it has a week. */
export function readyClientOf(payload: TalvrennBoardPayload): ReadyClientBoard | null {
  // An internal view has no `client`. Ruling it out first also narrows the type, which the next
  // line needs.
  if (payload.state !== 'board' || payload.view.audience === 'internal') return null
  const { client } = payload.view
  // A client without weeks gives null too, so null alone doesn't tell the caller which of the
  // cases it was.
  return client.state === 'ready' ? client : null
}
