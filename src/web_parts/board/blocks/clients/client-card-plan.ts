/*
 * Turns the answer of the Klaviyo source into what the client cards show: nothing, a setup state,
 * a reason why rows are withheld, or a list of cards. Each card joins three things by client id:
 * the revenue row, the store addresses from a second answer, and the daily line with its colour
 * slot. The functions are pure and leave the drawing to components. Reading a worded change, such
 * as "(-3%)", is separate and works on the text of a cell.
 */
import { isRecord } from '../../contract/bound-answer'
import { formatFigure, moneyFigure } from '../../contract/figure-format'
import { A2UI_VIEW_KLAVIYO_SOURCE } from '../../controls/view-choices'
import {
  extractKlaviyoRevenueClients,
  extractKlaviyoRevenueSetup,
  type KlaviyoRevenueCell,
  type KlaviyoRevenueClient,
  type KlaviyoRevenueSetup,
  klaviyoRevenueRowAccess,
  klaviyoRevenueRowNote,
  klaviyoRevenueTableCell,
} from '../../data/klaviyo/klaviyo-revenue'
import type { SourceAccessNote } from '../../data/sources/source-access-note'
import type { Direction, Valence } from '../../series/comparison/measure-polarity'
import { type KlaviyoDailyBlock, klaviyoDailyValues, readKlaviyoDaily } from '../../series/lines/klaviyo-daily'
import { readShopifyOrdersByStore } from '../../series/stores/store-split'
import type { TrendSeries } from '../../series/trends/trend-series'

/**
 * `none` means another source or no readable list of clients. A readable list without clients is
 * still `cards`, with an empty array, so the two can be worded differently.
 */
export type KlaviyoClientCards =
  | { readonly kind: 'none' }
  | { readonly kind: 'setup'; readonly setup: KlaviyoRevenueSetup }
  | { readonly kind: 'withheld'; readonly reason: string }
  | { readonly kind: 'cards'; readonly cards: readonly KlaviyoClientCard[] }

export type KlaviyoClientCard = {
  readonly id: string
  readonly name: string
  /** The addresses of the client's stores. */
  readonly domain: string | null
  /** Without cents. */
  readonly compactRevenue: string
  readonly revenue: KlaviyoRevenueCell
  readonly owned: KlaviyoRevenueCell
  readonly note: string | null
  readonly access: SourceAccessNote | null
  readonly trend: TrendSeries | null
  /** The place of its colour. */
  readonly trendSlot: number | null
}

/** Every change of Klaviyo revenue, short. `percent` has no sign for a rise. */
export type CompactChange = {
  readonly direction: Direction
  readonly valence: Valence
  readonly percent: string
}

const A2UI_ALL_CLIENTS_PICK_A_CLIENT = 'Pick one client to see its figures.'
const NO_REVENUE = '—'
/**
 * The percentage has to stand at the start or after a space or an opening parenthesis, and the
 * first such one counts. "▲ 12.5% vs last year" gives "12.5%" and "(-3%)" gives "-3%", while
 * "▲12.5%" gives nothing. Both the hyphen and the real minus sign are accepted.
 */
const PERCENT_CHANGE_MAYBE_PARENTHESIZED_RE = /(?:^|[\s(])([+\-−]?\d[\d,]*(?:\.\d+)?%)/

export function klaviyoClientCards(source: string, data: unknown, storeData?: unknown): KlaviyoClientCards {
  if (source !== A2UI_VIEW_KLAVIYO_SOURCE) return { kind: 'none' }
  const setup = extractKlaviyoRevenueSetup(data)
  if (setup) return { kind: 'setup', setup }
  // Asked before the clients are read, so that withheld rows get their reason and don't end as
  // `none`.
  if (a2uiAllClientsRowsWithheld(data)) return { kind: 'withheld', reason: A2UI_ALL_CLIENTS_PICK_A_CLIENT }
  const clients = extractKlaviyoRevenueClients(data)
  if (!clients) return { kind: 'none' }

  // A client can have several stores, and the set keeps an address that occurs twice from being
  // listed twice. Stores without a client id or an address are left out, and a client without
  // addresses gets `null` for its domain.
  const addresses = new Map<string, Set<string>>()
  for (const { clientId, address } of readShopifyOrdersByStore(storeData)?.stores ?? []) {
    if (clientId && address) addresses.set(clientId, (addresses.get(clientId) ?? new Set()).add(address))
  }
  const block = readKlaviyoDaily(data)
  const slots = klaviyoClientTrendSlots(block)
  const cards = clients.map(
    (client): KlaviyoClientCard => ({
      id: client.clientId,
      name: client.name,
      domain: [...(addresses.get(client.clientId) ?? [])].join(', ') || null,
      compactRevenue: compactKlaviyoRevenue(client) ?? NO_REVENUE,
      revenue: klaviyoRevenueTableCell(client, 'klaviyoRevenue'),
      owned: klaviyoRevenueTableCell(client, 'ownedPct'),
      note: klaviyoRevenueRowNote(client),
      access: klaviyoRevenueRowAccess(client),
      trend: klaviyoClientCardTrend(block, client.clientId),
      trendSlot: slots.get(client.clientId) ?? null,
    }),
  )
  return { kind: 'cards', cards }
}

/** The server sends no rows for clients that only some of its readers may see side by side. */
function a2uiAllClientsRowsWithheld(data: unknown): boolean {
  // Only an explicit `null` counts as withheld. A missing `clients` key is `undefined` and goes on
  // to the normal reading.
  return isRecord(data) && data.clients === null
}

/** In whole units of the client's currency. */
export function compactKlaviyoRevenue({ klaviyoRevenue, currency }: KlaviyoRevenueClient): string | null {
  // Zero revenue is still a figure; only `null` has none. `fractionDigits` comes after the spread
  // so that it wins over what `moneyFigure` may set.
  return klaviyoRevenue === null ? null : formatFigure({ ...moneyFigure(klaviyoRevenue, currency), fractionDigits: 0 })
}

/** Clients without a line take no colour. */
function klaviyoClientTrendSlots(block: KlaviyoDailyBlock | null): ReadonlyMap<string, number> {
  const lines = block?.status === 'ok' ? block.clients : []
  // Slots are counted after the empty lines are removed, so they have no gaps. Of lines A, B and
  // C, where B has only nulls, A gets 0 and C gets 1.
  const drawn = lines.filter((line) => klaviyoDailyValues(line, 'klaviyo_revenue').some((value) => value !== null))
  return new Map(drawn.map(({ clientId }, slot) => [clientId, slot]))
}

function klaviyoClientCardTrend(block: KlaviyoDailyBlock | null, clientId: string): TrendSeries | null {
  const line = block?.status === 'ok' ? block.clients.find((client) => client.clientId === clientId) : undefined
  // The status is tested again because the lookup above doesn't narrow the type of `block`, and
  // `block.days` is read below.
  if (block?.status !== 'ok' || !line) return null
  const values = klaviyoDailyValues(line, 'klaviyo_revenue')
  // Values belong to days by position. Days with `null` or without a value are dropped and not
  // drawn as zero, so the points can skip days.
  const points = block.days.flatMap((label, day) => {
    const value = values[day] ?? null
    return value === null ? [] : [{ label, value }]
  })
  // One point makes no line. Such a client has still taken a colour slot, since that needs just
  // one value.
  if (points.length < 2) return null
  return { points, isMoney: true, currency: line.currency ?? block.currency, unit: null, grain: 'day' }
}

/** Reads "▲ 12.5% vs last year" and "(-3%)". More e-mail revenue is always good. */
export function klaviyoClientCardDelta(change: string | null): CompactChange | null {
  const found = change && PERCENT_CHANGE_MAYBE_PARENTHESIZED_RE.exec(change)?.[1]
  if (!found) return null
  // An arrow stands for the sign.
  const isFall = change.includes('▼') && /^\d/.test(found)
  // A fall marked only by an arrow gets a minus sign: "▼ 3%" becomes "−3%". In "▼ -3%" the number
  // has its own sign, so none is added and the hyphen just becomes a real minus.
  const percent = `${isFall ? '−' : ''}${found}`.replace('-', '−')
  // `Number` can't read the real minus, the percent sign or commas, so "−1,204.5%" is parsed as
  // -1204.5 while `percent` keeps the form for display.
  const value = Number(percent.replace('−', '-').replace(/[%,]/g, ''))
  if (!Number.isFinite(value)) return null
  // A negative zero is flat too, because `-0 === 0`.
  if (value === 0) return { direction: 'flat', valence: 'neutral', percent }
  return value > 0 ? { direction: 'up', valence: 'good', percent } : { direction: 'down', valence: 'bad', percent }
}
