/*
 * Holds the wording of the creative board and its weekly report, apart from the components that
 * show it. Most of it is constant; two functions build the sentences that depend on what is
 * missing or on a range of days. The option lists pair a stored value with its label, so a label
 * can be reworded freely while a value is part of a type that other code relies on.
 */
import type { Audience, MakerChoice } from './records'

/** The texts of the creative board's page. */

export const VIEW_OPTIONS: readonly { readonly value: Audience; readonly label: string }[] = [
  { value: 'exec', label: 'Leadership' },
  { value: 'client', label: 'Client' },
  { value: 'internal', label: 'Internal' },
]

/**
 * The values are typed as `MakerChoice`, so a value outside that type fails to compile; a choice
 * left out of the list does not.
 */
export const MAKER_OPTIONS: readonly { readonly value: MakerChoice; readonly label: string }[] = [
  { value: 'zarn', label: 'Zarn ads' },
  { value: 'overall', label: 'All ads' },
]

/**
 * The source mark in the card headings uses this as its name.
 */
export const TALVRENN_BOARD_SOURCE_LABEL = 'Talvrenn · Meta Ads'

export const TALVRENN_BOARD_COPY = {
  viewLabel: 'View',
  makersLabel: 'Ads',
  makersUnknown: 'Who made these ads isn’t known yet.',
  internalHeading: 'All clients',
  unsavedReason: 'Other views and weeks show in Vemra on the web.',
  busy: 'Loading…',
  failed: 'Couldn’t load what you chose.',
  retry: 'Try again',
} as const

/**
 * Titles and descriptions for a board with nothing to draw. `as const` makes them read-only and
 * keeps each text as its own literal type.
 */
export const TALVRENN_BOARD_EMPTY = {
  unreadableTitle: 'This board can’t be read',
  unreadable: 'Open the dashboard on the web to see it.',
  warmingTitle: 'The board is being prepared',
  warming: 'Its figures show here as soon as they are read.',
  warmingStopped: 'That takes longer than usual. Try again in a few minutes.',
  warmingNoRead: 'Open the dashboard again in a few minutes.',
  unavailableTitle: 'The figures aren’t available right now',
  rateLimited: 'Meta answers no more requests for now. Try again in a few minutes.',
  unavailable: 'They couldn’t be read from Meta. Try again in a few minutes.',
  noWeeksTitle: 'No weekly results yet',
  noWeeks: 'The report begins once ads have run for a whole week.',
  noClientsTitle: 'No clients to compare',
  noClients: 'Clients show here once their ads have results.',
} as const

/**
 * The words are looked up by an arbitrary string, so a reason without an entry gives undefined at
 * run time, and whoever reads the record needs words of its own for that case.
 */
type EmptyWords = { readonly title: string; readonly description: string }

/** By the reason that the server gives. */
export const NOT_CONNECTED_WORDS: Readonly<Record<string, EmptyWords>> = {
  no_connection: {
    title: 'Meta Ads isn’t connected',
    description: 'Connect it in Vemra on the web to see this brand’s ads.',
  },
  needs_reconnect: {
    title: 'Meta Ads has to be connected again',
    description: 'Its access has ended. Connect it again in Vemra on the web.',
  },
  no_ad_account: {
    title: 'This brand has no ad account',
    description: 'Choose one in Vemra on the web to see its ads.',
  },
}

/** What is still missing from a board, as its sentence names it. */
const PARTIAL_PARTS: Readonly<Record<string, string>> = {
  clients_pending: 'other clients',
  weeks_pending: 'earlier weeks',
  pictures_pending: 'pictures',
}

/** `isFilling` is off once nobody asks for the rest any more. */
export function talvrennBoardPartialLine(reasons: readonly string[], isFilling: boolean): string {
  // Walks the known parts and not the given reasons. That fixes the order of the sentence, names a
  // repeated reason once and drops an unknown one.
  const parts = Object.keys(PARTIAL_PARTS).filter((reason) => reasons.includes(reason))
  // `pictures_pending` and `clients_pending`, in either order, read "other clients and pictures".
  // If no reason is known, the join is empty and "some figures" stands in, so the sentence still
  // has a subject.
  const missing = parts.map((reason) => PARTIAL_PARTS[reason]).join(' and ') || 'some figures'
  return isFilling ? `Still loading ${missing}.` : `Not everything is here: ${missing} are missing.`
}

/**
 * `as const` keeps the values as literals, from which `AdList` is derived as `'launches' | 'top'`.
 * An entry added here widens that type by itself.
 */
export const LIST_OPTIONS = [
  { value: 'launches', label: 'Launches' },
  { value: 'top', label: 'Top ads' },
] as const
export type AdList = (typeof LIST_OPTIONS)[number]['value']

export const TALVRENN_REPORT_COPY = {
  title: 'Weekly report',
  weeksLabel: 'Weeks',
  weeksGroupLabel: 'Week of the report',
  spendTile: 'Spend',
  zarnSpendTile: 'Spend on Zarn ads',
  roasTile: 'ROAS',
  launchesTile: 'Launches with traction',
  launchesTileTooltip: 'New ads that already take a real share of the week’s spend.',
  topThreeTile: 'Top three ads',
  topThreeTileTooltip: 'Their share of the week’s spend.',
  winnersTile: 'New winners',
  whatsWorking: 'What’s working',
  next: 'Next:',
  listLabel: 'Creatives',
  launchesTitle: 'New launches',
  topTitle: 'Top ads by spend',
  zarnLastWeek: 'Launched by Zarn Creative',
  zarnLastWeekEmpty: 'Zarn Creative launched nothing in this week.',
  allNew: 'New ads with traction',
  allNewEmpty: 'No new ad has traction yet.',
  topEmpty: 'No ad ran in this week.',
  details: 'Details',
} as const

/**
 * The range is set in as it comes, ready worded, such as "Mar 2 to 8".
 */
export function launchesOnLatestWeekOnly(range: string): string {
  return `Launches show for the latest week alone, ${range}.`
}
