/*
 * Reads an unknown Klaviyo revenue payload into totals, clients, access notes and a setup state,
 * and words them for a card or a table. The extract functions return null when their part of the
 * payload is missing, and readFigures fills totals and client rows alike. klaviyoRevenueHeadline
 * joins the totals with the chosen measure, while the cell and row functions work on one extracted
 * client. A missing figure stays null on the whole way and never turns into 0, so that a reason
 * can take its place.
 */
import { isRecord } from '../../contract/bound-answer'
import { type Figure, formatMoneyMetric, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, type PayloadRecord, textOrNull } from '../../contract/payload-readers'
import { ownUnavailableReason } from '../../series/comparison/period-pair'
import { payloadCurrencies } from '../measures/column-facts'
import {
  KLAVIYO_REVENUE_MEASURES,
  type KlaviyoRevenueMeasureId,
  resolveKlaviyoRevenueMeasure,
} from '../measures/klaviyo-revenue-measures'
import { shopifyOrdersMoneyFormat } from '../measures/shopify-orders-measures'
import { type SourceAccessNote, sourceExcludedClientsNote, sourceNoAccessNote } from '../sources/source-access-note'
import {
  isKlaviyoRevenueStatus,
  KLAVIYO_REVENUE_NO_ACCESS,
  KLAVIYO_REVENUE_NO_DATA,
  KLAVIYO_SOURCE_LABEL,
  type KlaviyoRevenueStatus,
  klaviyoRevenueStatusMessage,
} from './klaviyo-revenue-copy'

/** How many clients the payload leaves out, since the viewer may not see them. */
export const KLAVIYO_REVENUE_EXCLUDED_CLIENTS_KEY = 'excludedClients'
/** Stands in a payload that has no figures until somebody connects Klaviyo. */
export const KLAVIYO_REVENUE_SETUP_KEY = 'setup'

/** Shares are percentages from 0 to 100. */
export type KlaviyoRevenueTotals = {
  readonly klaviyoRevenue: number | null
  readonly campaignRevenue: number | null
  readonly flowRevenue: number | null
  readonly campaignPct: number | null
  readonly flowPct: number | null
  readonly ownedPct: number | null
  readonly currency: string | null
}

export type KlaviyoRevenueReading = {
  readonly measure: KlaviyoRevenueMeasureId
  readonly label: string
  readonly value: number | null
  /**
   * Decides how klaviyoRevenueHeadline formats the value: a percentage, or money in the currency
   * of the totals.
   */
  readonly unit: 'money' | 'percent'
  readonly subLabel: string | null
}

/**
 * The figures that have a table cell and a change. The type of `changes` demands every one of
 * them, so a new key must also be read in readClientChanges.
 */
const REVENUE_KEYS = ['klaviyoRevenue', 'ownedPct', 'campaignRevenue', 'flowRevenue'] as const
export type KlaviyoRevenueKey = (typeof REVENUE_KEYS)[number]

export type KlaviyoRevenueClient = KlaviyoRevenueTotals & {
  readonly clientId: string
  readonly name: string
  readonly status: KlaviyoRevenueStatus
  readonly storeRevenue: number | null
  readonly ownedPctNote: string | null
  /** As the server words them. */
  readonly changes?: Readonly<Record<KlaviyoRevenueKey, string | null>>
}

export type KlaviyoRevenueSetup = {
  readonly state: string
  readonly line: string
  readonly href: string
  readonly label: string
  /** For somebody who may not connect it. */
  readonly access: SourceAccessNote | null
}

/**
 * The switch has no default on purpose of the types: with a new measure id, a path without a
 * return stops compilation until the id gets its case.
 */
function readKlaviyoRevenueMeasure(
  measure: string | null | undefined,
  totals: KlaviyoRevenueTotals,
): KlaviyoRevenueReading {
  const id = resolveKlaviyoRevenueMeasure(measure)
  const label = KLAVIYO_REVENUE_MEASURES.find((known) => known.id === id)?.label ?? id
  // Shares the resolved id and label. Campaign and flow revenue add a second line with their part
  // of the Klaviyo revenue; the total has none.
  const money = (value: number | null, subLabel: string | null = null): KlaviyoRevenueReading => {
    return { measure: id, label, value, unit: 'money', subLabel }
  }
  switch (id) {
    case 'klaviyo_revenue':
      return money(totals.klaviyoRevenue)
    case 'owned_pct':
      return { measure: id, label, value: totals.ownedPct, unit: 'percent', subLabel: null }
    case 'campaign_revenue':
      return money(totals.campaignRevenue, klaviyoShareSubLabel(totals.campaignPct))
    case 'flow_revenue':
      return money(totals.flowRevenue, klaviyoShareSubLabel(totals.flowPct))
  }
}

export type KlaviyoRevenueHeadline = {
  readonly figure: Figure
  readonly subLabel: string | null
  readonly access: SourceAccessNote | null
}

/**
 * Tries three outcomes in order: no totals, totals without the chosen figure, and a figure. The
 * access note goes along with each, since a sum can be there while some clients are left out of
 * it.
 */
export function klaviyoRevenueHeadline(data: unknown, measure?: string | null): KlaviyoRevenueHeadline {
  const access = klaviyoRevenuePayloadAccess(data)
  const totals = extractKlaviyoRevenueTotals(data)
  // The payload's own reason comes first, then the line of the access note. With neither, the card
  // shows no figure and no explanation.
  if (!totals) return { figure: NO_FIGURE, subLabel: ownUnavailableReason(data) ?? access?.line ?? null, access }
  const { value, unit, subLabel, measure: id } = readKlaviyoRevenueMeasure(measure, totals)
  // Compared with null, not tested for truth, so a revenue of 0 goes on to be shown as a figure.
  if (value === null) {
    // payloadCurrencies lists codes only when there are several. EUR and USD give a note with
    // "(EUR, USD)"; EUR alone gives an empty list and so the no-data sentence.
    const currencies = payloadCurrencies(data)
    const noSum = currencies.length > 0 ? differentCurrenciesNote(currencies) : KLAVIYO_REVENUE_NO_DATA
    // A missing owned share has reasons of its own, so it takes the note from the totals, or none,
    // and not the sentence about currencies.
    const note = id === 'owned_pct' ? ownedPctNoteOf(data) : noSum
    return { figure: NO_FIGURE, subLabel: note, access }
  }
  const format = unit === 'percent' ? ({ format: 'percent' } as const) : shopifyOrdersMoneyFormat(totals.currency)
  return { figure: { value, ...format }, subLabel, access }
}

function differentCurrenciesNote(currencies: readonly string[]): string {
  return `These accounts are in different currencies (${currencies.join(', ')}), so they have no sum.`
}

/**
 * Null means that the payload has no totals record. A record without usable figures still gives an
 * object, with null in each field it lacks, and the headline words those two cases differently.
 */
export function extractKlaviyoRevenueTotals(data: unknown): KlaviyoRevenueTotals | null {
  if (!isRecord(data) || !isRecord(data.totals)) return null
  return readFigures(data.totals, data.currency)
}

export function klaviyoRevenuePayloadAccess(data: unknown): SourceAccessNote | null {
  if (!isRecord(data)) return null
  const excluded = data[KLAVIYO_REVENUE_EXCLUDED_CLIENTS_KEY]
  // Only a positive whole number counts: 0, 1.5 and "2" give no note. When it does count, it wins
  // over a status of "no_access".
  if (typeof excluded === 'number' && Number.isInteger(excluded) && excluded > 0) {
    return sourceExcludedClientsNote(excluded)
  }
  return data.status === 'no_access' ? sourceNoAccessNote(KLAVIYO_SOURCE_LABEL) : null
}

/**
 * Null means that there is no client list, and an empty array that no entry was usable.
 */
export function extractKlaviyoRevenueClients(data: unknown): KlaviyoRevenueClient[] | null {
  if (!isRecord(data) || !Array.isArray(data.clients)) return null
  return data.clients.filter(isRecord).flatMap((client) => {
    const { clientId, name, status, currency } = client
    // Drops the one entry and keeps the others. The status must be checked here, because
    // klaviyoRevenueStatusMessage throws on one that it doesn't know.
    if (typeof clientId !== 'string' || typeof name !== 'string' || !isKlaviyoRevenueStatus(status)) return []
    // Undefined for a client without a record of changes. The spread below then adds no `changes`
    // key at all.
    const changes = readClientChanges(client.changes)
    return [
      {
        ...readFigures(client, currency),
        clientId,
        name,
        status,
        storeRevenue: numberOrNull(client.storeRevenue),
        ownedPctNote: textOrNull(client.ownedPctNote),
        ...(changes && { changes }),
      },
    ]
  })
}

function readClientChanges(value: unknown): KlaviyoRevenueClient['changes'] {
  if (!isRecord(value)) return undefined
  const { klaviyoRevenue, ownedPct, campaignRevenue, flowRevenue } = value
  return {
    klaviyoRevenue: textOrNull(klaviyoRevenue),
    ownedPct: textOrNull(ownedPct),
    campaignRevenue: textOrNull(campaignRevenue),
    flowRevenue: textOrNull(flowRevenue),
  }
}

export type KlaviyoRevenueCell = {
  readonly text: string | null
  readonly change: string | null
  /** Why the cell is blank. */
  readonly tooltip: string | null
}

/**
 * A figure of 0 gets text; only null leaves the cell blank, with a tooltip. An owned share of
 * 45.678 reads "45.7%", and money takes the client's own currency, since rows can differ in it.
 */
export function klaviyoRevenueTableCell(client: KlaviyoRevenueClient, key: KlaviyoRevenueKey): KlaviyoRevenueCell {
  const value = client[key]
  if (value === null) return { text: null, change: null, tooltip: blankCellTooltip(client, key) }
  const text = key === 'ownedPct' ? `${value.toFixed(1)}%` : formatMoneyMetric(value, client.currency)
  return { text, change: client.changes?.[key] ?? null, tooltip: null }
}

/**
 * The status speaks first, because it explains every blank of the row. For a client that is "ok"
 * it gives null: a blank ownedPct then shows the client's note, and a blank campaignRevenue the
 * no-data sentence.
 */
function blankCellTooltip(client: KlaviyoRevenueClient, key: KlaviyoRevenueKey): string {
  const note = key === 'ownedPct' ? client.ownedPctNote : null
  return klaviyoRevenueStatusMessage(client.status) ?? note ?? KLAVIYO_REVENUE_NO_DATA
}

/** What a client's row says beside its figures. */
export function klaviyoRevenueRowNote(client: KlaviyoRevenueClient): string | null {
  return klaviyoRevenueStatusMessage(client.status) ?? client.ownedPctNote
}

export function klaviyoRevenueRowAccess({ status }: KlaviyoRevenueClient): SourceAccessNote | null {
  return status === 'no_access' ? { line: KLAVIYO_REVENUE_NO_ACCESS, hint: null, link: null } : null
}

export function extractKlaviyoRevenueSetup(data: unknown): KlaviyoRevenueSetup | null {
  const setup = isRecord(data) ? data[KLAVIYO_REVENUE_SETUP_KEY] : null
  if (!isRecord(setup)) return null
  // A missing text drops the whole setup, since the line and its link only work together.
  const { state, line, href, label, may_connect: mayConnect } = setup
  if (typeof state !== 'string' || typeof line !== 'string') return null
  if (typeof href !== 'string' || typeof label !== 'string') return null
  // Only an outright false swaps the link for the note. A payload without may_connect keeps the
  // link.
  return { state, line, href, label, access: mayConnect === false ? klaviyoRevenueSetupAccessNote(line) : null }
}

function klaviyoRevenueSetupAccessNote(line: string): SourceAccessNote {
  return { line, hint: 'An owner of the workspace can connect it.', link: null }
}

/**
 * A share of 62.34 gives "62.3% of Klaviyo revenue", and 0 gives "0.0% of Klaviyo revenue". Null
 * gives no line.
 */
function klaviyoShareSubLabel(share: number | null): string | null {
  return share === null ? null : `${share.toFixed(1)}% of Klaviyo revenue`
}

/**
 * Goes back to the raw payload, because KlaviyoRevenueTotals doesn't carry the note.
 */
function ownedPctNoteOf(data: unknown): string | null {
  return isRecord(data) && isRecord(data.totals) ? textOrNull(data.totals.ownedPctNote) : null
}

/**
 * The currency is an argument of its own because it isn't always in the record: for totals it
 * stands beside them at the top of the payload, for a client inside its entry.
 */
function readFigures(record: PayloadRecord, currency: unknown): KlaviyoRevenueTotals {
  return {
    klaviyoRevenue: numberOrNull(record.klaviyoRevenue),
    campaignRevenue: numberOrNull(record.campaignRevenue),
    flowRevenue: numberOrNull(record.flowRevenue),
    campaignPct: numberOrNull(record.campaignPct),
    flowPct: numberOrNull(record.flowPct),
    ownedPct: numberOrNull(record.ownedPct),
    currency: textOrNull(currency),
  }
}
