/*
 * Checks an unknown payload and narrows it to a block of daily revenue, then works out the values
 * of one measure from it. Reading goes from the window to the status, the days, the clients and
 * the total, and the number of days is handed down so that each list of values is held to that
 * length. After that, a position in a list stands for the same position in the days, and the sums
 * and shares rely on this when they pair lists by index. A gap is null and is kept apart from a
 * revenue of 0.
 */
import { isRecord } from '../../contract/bound-answer'
import { isCalendarDate } from '../weeks/calendar-days'
import { KLAVIYO_DAILY_PERCENT_DECIMALS, type KlaviyoDailyMeasure } from './klaviyo-daily-measures'

/**
 * The part of a "klaviyo.revenue" payload with each client's revenue by day. A list of values has one for each day, and
 * nothing where there is none. A fault anywhere in it makes all of it unreadable: days would slip, or a client be missing
 * from a total.
 */
export type KlaviyoDailyBlock = HiddenKlaviyoDailyBlock | ReadKlaviyoDailyBlock

type DayWindow = { readonly startDate: string; readonly endDate: string }

export type HiddenKlaviyoDailyBlock = {
  readonly status: KlaviyoDailyHiddenStatus
  readonly window: DayWindow
  /** The server's own sentence. */
  readonly note: string | null
}

export type ReadKlaviyoDailyBlock = {
  readonly status: 'ok'
  readonly window: DayWindow
  readonly days: readonly string[]
  readonly currency: string | null
  readonly clients: readonly KlaviyoClientLine[]
  /** Nothing when the accounts are in different currencies. */
  readonly total: KlaviyoDailyLine | null
}

type DailyValues = readonly (number | null)[]

export type KlaviyoDailyLine = {
  readonly campaign: DailyValues
  readonly flow: DailyValues
  /** Nothing when the store's revenue by day wasn't read. */
  readonly store: DailyValues | null
}

export type KlaviyoClientLine = KlaviyoDailyLine & {
  readonly clientId: string
  readonly name: string
  readonly currency: string | null
  readonly mixedCurrency?: true
  /** Campaigns whose revenue is in no day: without a send day, and not checked. */
  readonly unplacedCampaigns?: number
  readonly notCheckedCampaigns?: number
}

export const KLAVIYO_DAILY_KEY = 'daily'

export const KLAVIYO_DAILY_HIDDEN_COPY = {
  too_long: 'This date range is too long to read Klaviyo day by day. Choose a shorter one to see the clients’ lines.',
  not_ready: 'Klaviyo’s revenue by day is still being read. Open this board again in a few minutes.',
  unavailable: 'Klaviyo’s revenue by day couldn’t be read just now. Open this board again in a few minutes.',
}
/**
 * Taken from the keys of the copy, so a sentence added there also makes the reader accept its
 * status.
 */
export type KlaviyoDailyHiddenStatus = keyof typeof KLAVIYO_DAILY_HIDDEN_COPY

/**
 * Null stands both for a payload without this block and for one that can't be read, so the result
 * alone doesn't tell the two apart.
 */
export function readKlaviyoDaily(data: unknown): KlaviyoDailyBlock | null {
  const block = isRecord(data) ? data[KLAVIYO_DAILY_KEY] : null
  if (!isRecord(block) || !isRecord(block.window)) return null
  const { startDate, endDate } = block.window
  if (!isDay(startDate) || !isDay(endDate)) return null
  const window = { startDate, endDate }
  const { status, note, currency } = block
  // Decided before the days and clients are looked at, so a hidden block needs no more than a
  // valid window. An empty note becomes null.
  if (isHiddenStatus(status)) return { status, window, note: typeof note === 'string' && note ? note : null }

  const { days, clients } = block
  if (status !== 'ok' || !Array.isArray(days) || days.length === 0 || !days.every(isDay)) return null
  if (!Array.isArray(clients)) return null
  // A client that can't be read drops out here, which leaves the list shorter than the one that
  // was sent. With three clients, one of them a flow value short, two lines are left, and the
  // comparison of lengths below turns the whole block down.
  const lines = clients.flatMap((client) => readClient(client, days.length) ?? [])
  const total = isAbsent(block.total) ? null : readLine(block.total, days.length)
  // A total may be absent, but one that is there and can't be read is a fault like any other.
  if (lines.length < clients.length || (!total && !isAbsent(block.total))) return null
  return { status, window, days, currency: typeof currency === 'string' ? currency : null, clients: lines, total }
}

/** One value for each day. */
export function klaviyoDailyValues(
  { campaign, flow, store }: KlaviyoDailyLine,
  measure: KlaviyoDailyMeasure,
): readonly (number | null)[] {
  if (measure === 'campaign_revenue') return campaign
  if (measure === 'flow_revenue') return flow
  // One missing part counts as 0, but two missing parts stay a gap: 100 and null give 100, null
  // and null give null.
  const revenue = campaign.map((value, day) => {
    const other = flow[day] ?? null
    return value === null && other === null ? null : (value ?? 0) + (other ?? 0)
  })
  return measure === 'klaviyo_revenue' ? revenue : revenue.map((value, day) => ownedShare(value, store?.[day] ?? null))
}

/** In percent. A day without sales has no share. */
function ownedShare(revenue: number | null, storeRevenue: number | null): number | null {
  // Dividing by 0 gives no finite number, and a negative day of sales would turn the sign of the
  // share.
  if (revenue === null || storeRevenue === null || storeRevenue <= 0) return null
  // Scaling before the rounding keeps the decimals: with one decimal, 100 of 150 is 666.67,
  // rounded to 667, then 66.7.
  const scale = 10 ** KLAVIYO_DAILY_PERCENT_DECIMALS
  return Math.round((100 * revenue * scale) / storeRevenue) / scale
}

function readClient(raw: unknown, dayCount: number): KlaviyoClientLine | null {
  const line = readLine(raw, dayCount)
  if (!line || !isRecord(raw)) return null
  const { clientId, name, currency, mixedCurrency, unplacedCampaigns, notCheckedCampaigns } = raw
  if (typeof clientId !== 'string' || typeof name !== 'string') return null
  // Spreading false adds nothing, so the optional keys are left out altogether instead of being
  // set to false or 0.
  return {
    ...line,
    ...{ clientId, name, currency: typeof currency === 'string' ? currency : null },
    ...(mixedCurrency === true && { mixedCurrency }),
    ...(isAboveZero(unplacedCampaigns) && { unplacedCampaigns }),
    ...(isAboveZero(notCheckedCampaigns) && { notCheckedCampaigns }),
  }
}

function readLine(raw: unknown, dayCount: number): KlaviyoDailyLine | null {
  if (!isRecord(raw)) return null
  const [campaign, flow] = [readValues(raw.campaign, dayCount), readValues(raw.flow, dayCount)]
  const store = isAbsent(raw.store) ? null : readValues(raw.store, dayCount)
  // A store that is absent becomes null and the line still counts. A store list that is there but
  // fails the check refuses the line.
  return campaign && flow && (store || isAbsent(raw.store)) ? { campaign, flow, store } : null
}

function readValues(raw: unknown, dayCount: number): DailyValues | null {
  // Number.isFinite converts nothing, so a number sent as text fails, as do NaN and the
  // infinities.
  const isValue = (value: unknown): value is number | null => value === null || Number.isFinite(value)
  return Array.isArray(raw) && raw.length === dayCount && raw.every(isValue) ? raw : null
}

function isAbsent(value: unknown): boolean {
  return value === null || value === undefined
}

function isAboveZero(value: unknown): value is number {
  return typeof value === 'number' && value > 0
}

function isDay(value: unknown): value is string {
  return typeof value === 'string' && isCalendarDate(value)
}

function isHiddenStatus(status: unknown): status is KlaviyoDailyHiddenStatus {
  // Looks at own keys only, so an inherited name such as "toString" doesn't pass for a status.
  return typeof status === 'string' && Object.hasOwn(KLAVIYO_DAILY_HIDDEN_COPY, status)
}
