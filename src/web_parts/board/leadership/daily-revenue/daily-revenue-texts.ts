/*
 * Holds the board's fixed wording and turns parsed figures into the text on screen. A chip's state
 * picks a label and a tip, and only `off` goes on to add amounts, from the total or from named
 * differences. Chips, amounts and variances share one money formatter, so a currency reads the
 * same in all of them.
 */
import { MONTH_ABBREVIATIONS } from '../../../../renderer/shared/dates/day-text'
import { formatMetricValue } from '../../contract/figure-format'
import type { CHIP_STATES, DailyRevenueChip } from './daily-revenue-payload'

export const DAILY_REVENUE_BOARD_COPY = {
  refreshed: 'Read',
  refreshedTip: 'When Stripe and the daily report sheet were last read',
  tabsLabel: 'Days of the month',
  today: 'Today',
  startOfMonth: 'Start of the month',
  /** Over the notes of the lines. A variance stands under its amount. */
  variance: 'Note',
  amount: 'Amount',
  noFigure: 'There is no figure for this.',
  addFromInbox: 'Add from inbox',
  inboxNotConnected: 'No inbox is connected to this board.',
  unreadable: 'The daily revenue board couldn’t be read. Open the dashboard again in a moment.',
} as const

type ChipText = { readonly label: string; readonly tip: string }

/**
 * The `Record` type ties this to `CHIP_STATES`: a state added there without wording here doesn't
 * compile.
 */
const DAILY_REVENUE_CHIP_COPY: Readonly<Record<(typeof CHIP_STATES)[number], ChipText>> = {
  matches: { label: 'Sheet agrees', tip: 'The daily report sheet has the same total.' },
  off: { label: 'Sheet is off', tip: 'The daily report sheet has another total.' },
  not_in_sheet: { label: 'Not in the sheet', tip: 'The daily report sheet has no figure for this.' },
  no_sheet: { label: 'No sheet', tip: 'No daily report sheet is linked to this board.' },
}

export function chipText({ state, offBy, currency, differences = [] }: DailyRevenueChip): ChipText {
  const copy = DAILY_REVENUE_CHIP_COPY[state]
  if (state !== 'off') return copy
  // The label gives the size without a direction, so an `offBy` of -120 in USD reads "Sheet is off
  // $120.00". The tip says which way.
  const label = offBy === null ? copy.label : `${copy.label} ${formatDailyRevenueMoney(Math.abs(offBy), currency)}`
  // Named differences replace the total in the tip, each in its own currency, but the label keeps
  // the total.
  if (differences.length > 0) {
    const named = differences.map((of) => `${of.name}: ${sheetIsOff(of.difference, of.currency, 'the sheet')}`)
    return { label, tip: named.join('; ') }
  }
  return offBy === null ? copy : { label, tip: sheetIsOff(offBy, currency, 'The sheet') }
}

function sheetIsOff(difference: number, currency: string | null, sheet: string): string {
  const direction = difference > 0 ? 'lower' : 'higher'
  return `${sheet} is ${formatDailyRevenueMoney(Math.abs(difference), currency)} ${direction}`
}

export function formatDailyRevenueMoney(amount: number, currency: string | null): string {
  return formatMetricValue(amount, 'currency', currency)
}

/** "+$120.00". */
export function formatDailyRevenueDelta(variance: number, currency: string | null): string {
  // Only the plus is added here. A negative goes to the formatter with its sign, and zero gets
  // none.
  return `${variance > 0 ? '+' : ''}${formatDailyRevenueMoney(variance, currency)}`
}

/** "9 Mar 2026, 09:05", in the viewer's own time zone unless another is given. */
export function dailyRevenueRefreshedLabel(readAt: string, timeZone?: string): string {
  const moment = new Date(readAt)
  // This check must come before the formatting, because `formatToParts` throws on an invalid date.
  if (Number.isNaN(moment.getTime())) return readAt
  // A numeric month can be looked up in the list of abbreviations, and `h23` writes midnight as
  // 00, not 24.
  const format = new Intl.DateTimeFormat('en-US', {
    ...{ year: 'numeric', month: 'numeric', day: 'numeric', hour: '2-digit', minute: '2-digit' },
    hourCycle: 'h23',
    timeZone,
  })
  const parts = Object.fromEntries(format.formatToParts(moment).map(({ type, value }) => [type, value]))
  // The formatted month counts from 1 and the list from 0, so March is 3 and takes index 2.
  const month = MONTH_ABBREVIATIONS[Number(parts.month) - 1]
  return `${parts.day} ${month} ${parts.year}, ${parts.hour}:${parts.minute}`
}
