/*
 * Holds the words of the cockpit together with the small choices tied to them: which facings can
 * be picked, which tabs a facing gets and which sources count as connected. The board, the value
 * tab and the channel card read them from here. Some keys also serve as types or lookups, so the
 * code that uses them must name the same keys. Sentences that depend on a client, a channel or a
 * period are built by functions.
 */
import { datedSpanLabel } from '../../series/weeks/calendar-days'
import { type ChannelLineKind, KIND_LABEL } from '../channel-peaks'
import { type CockpitFacing, INTERNAL_FACING } from '../shared/read-cockpit'

export const COCKPIT_FACING_PARAM = 'facing'
export const COCKPIT_V10_FACING_LABEL = 'Shown for'
export const COCKPIT_V10_FACINGS: readonly { readonly value: CockpitFacing; readonly label: string }[] = [
  { value: INTERNAL_FACING, label: 'Internal' },
  { value: 'client', label: 'Clients' },
]

/** Stands before the month, which isn't that of the value table. */
export const MONTH_PICKER_SCOPE = 'People review'
export const MONTH_PICKER_LABEL = 'Month'
export const MONTH_PICKER_TIP = 'The month of the people review'

export const COCKPIT_V10_TABS_LABEL = 'Cockpit sections'
/**
 * The literal type of each value lets the board look up a panel by it without a cast.
 */
const VALUE_TAB = { value: 'value', label: 'Value' } as const
const PEOPLE_TAB = { value: 'people', label: 'People' } as const
export type CockpitV10Tab = 'value' | 'people'

/** Only the agency itself sees its people. */
export function cockpitV10TabsFor(facing: CockpitFacing) {
  // Any facing but "internal" gets the value tab alone, so an unknown word doesn't bring up the
  // people.
  return facing === INTERNAL_FACING ? [VALUE_TAB, PEOPLE_TAB] : [VALUE_TAB]
}

export const COCKPIT_V10_SOURCES_LABEL = 'Sources'
export const COCKPIT_V10_SOURCES = [
  { name: 'Planning sheet', connected: true },
  { name: 'Tracked hours', connected: true },
  { name: 'HR records', connected: false },
  { name: 'Slack', connected: false },
] as const
export const COCKPIT_V10_NOT_CONNECTED = 'Not connected'

export const COCKPIT_V10_VALUE_HEADING = 'Value by client'
export const COCKPIT_V10_PERIOD_TIP = 'The days that these figures cover'
export const COCKPIT_V10_TILE_LABELS = {
  retainerRevenue: 'Retainer revenue',
  bonusRevenue: 'Bonus revenue',
  labor: 'Labor cost',
  profit: 'Profit',
  margin: 'Margin',
} as const
export const COCKPIT_V10_COLUMNS = {
  client: 'Client',
  strategist: 'Strategist',
  retainerRevenue: 'Retainer',
  bonusRevenue: 'Bonus',
  laborSalary: 'Salaries',
  laborBonus: 'Paid bonuses',
  profit: 'Profit',
  margin: 'Margin',
  decision2027: '2027',
} as const
/**
 * A key added to the table widens this type, but a column appears only once its key is also in the
 * column lists of the value tab, and cockpitV10CellOf treats a key it doesn't test for as the
 * decision.
 */
export type CockpitV10Column = keyof typeof COCKPIT_V10_COLUMNS
export const COCKPIT_V10_TOTAL = 'Total'
export const COCKPIT_V10_LABOR_BONUS_TIP = 'Bonuses of people aren’t connected yet.'
export const COCKPIT_V10_DECISION_TIP = 'What was decided about this client for 2027'

/**
 * Only the day is used: "2026-03-31T08:00:00Z" becomes "2026-03-31" before the label is made.
 */
export const cockpitV10PeriodText = (startDate: string, endDate: string) =>
  datedSpanLabel(startDate.slice(0, 10), endDate.slice(0, 10))

export const COCKPIT_V10_PEAKS_HEADING = 'Channel peaks'
export const COCKPIT_V10_PEAKS_NOTE = 'They show once this client’s channels are connected.'
export const PEAKS_TITLE = 'Channel peaks'
export const PEAKS_CLIENT_LABEL = 'Sample client'
export const PEAKS_LAST_LINE_HINT = 'The last line stays on.'
export const PEAKS_NOT_ACTIVE = 'Not active'
export const LAST_LINE_HINT_ID = 'channel-peaks-last-line'

/** By the id of a channel. */
export const CHANNEL_SOURCE_LABEL: Readonly<Record<string, string>> = {
  email: 'From the email tool',
  ads: 'From the ad accounts',
  search: 'From web analytics',
}

export const notActiveTip = (client: string) => `${client} doesn’t use this channel.`
export const noSeriesReason = (kind: ChannelLineKind, channel: string) =>
  `${channel} has no ${KIND_LABEL[kind]} to show.`
