/*
 * Wording for a board's controls: fixed texts, small functions that splice a caption or a name
 * into a phrase, and tables that turn a control's value into a label. Nothing here looks up, trims
 * or checks what is passed in, so callers hand over names that are ready to be shown. The tables
 * are typed over their whole union, so a new preset, benchmark or view doesn't compile until it
 * has a label. The row's tests find buttons and radios by these texts, and a new wording has to be
 * carried over there.
 */
import {
  A2UI_BENCHMARK_NOUN,
  type A2uiBenchmarkKind,
  type A2uiDateRangePreset,
  type A2uiViewName,
} from '../contract/control-values'
import { capitalise } from '../data/labels/field-label'

/** The texts of a board's controls. */
export const BOARD_CONTROLS_COPY = {
  boardGone: 'This board is no longer available.',
  controls: 'Board controls',
  // Stands in for the one control that can't be read, as in "View: couldn’t be shown", while its
  // neighbours keep their pickers.
  unreadable: (label: string) => `${label}: couldn’t be shown`,

  accountNoClient: 'Without a client',
  accountAll: 'All accounts',
  accountButton: (label: string, shown: string) => `${label}: ${shown}`,
  // Only `null` means all accounts together. An empty string would count as a name and leave "Only
  // " without an end.
  accountShowing: (shown: string | null) => (shown === null ? 'Every account together' : `Only ${shown}`),
  accountMenuLabel: (label: string) => label,

  dateRangeLegend: 'Dates',
  dateRangeDialogLabel: 'Choose dates',
  dateRangePresetsLabel: 'Dates',
  dateRangeCustom: 'Custom dates',
  dateRangeFrom: 'From',
  dateRangeTo: 'To',
  dateRangeCancel: 'Cancel',
  dateRangeApply: 'Apply',

  benchmarkLegend: 'Compared with',
  benchmarkDialogLabel: 'Choose what to compare with',
  benchmarkChoicesLabel: 'Compare with',
  benchmarkNone: 'Nothing',
  benchmarkFrom: 'Compare from',
  benchmarkTo: 'Compare to',

  clientPickPrompt: 'Choose a client',
  // "Client" and "Harbour Hall" give "Client: Harbour Hall", the accessible name by which the
  // row's tests find the button.
  clientButton: (label: string, prompt: string) => `${label}: ${prompt}`,
  clientMenuLabel: (label: string) => label,
  clientSearchLabel: (label: string) => `Search: ${label}`,
  clientSearchPlaceholder: 'Search clients',
  clientNone: 'No client matches',

  filterAll: 'All',
  filterButton: (label: string, shown: string) => `${label}: ${shown}`,
  filterMenuLabel: (label: string) => label,
  filterPillName: 'Figures shown',
  filterPillDialogLabel: 'Choose which figures to show',
  filterPillSpanLegend: 'Dates',
  filterPillBenchmarkLegend: 'Compare with',
  filterPillStoreLegend: 'Store',

  storeAll: 'All stores',
  storeButton: (caption: string, shown: string) => `${caption}: ${shown}`,
  storeMenuLabel: (caption: string) => caption,

  sourceButton: (caption: string, shown: string) => `${caption}: ${shown}`,
  sourceMenuLabel: 'Source',

  viewLabel: 'View',
  // Takes one text, so the caller joins the names first.
  viewClients: (names: string) => `Clients in this view: ${names}`,

  weekRangeLegend: 'Weeks',
  weekRangeFrom: 'From the week of',
  weekRangeTo: 'To the week of',

  valueDefault: 'the default',
  historyButton: 'Changes',
  historyDialogLabel: 'Changes of the controls',
  historyHeadingAll: 'All changes',
  historyHeadingTruncated: (limit: number) => `The last ${limit} changes`,
} as const

/**
 * Words the reason but doesn't decide whether there is one: it returns a text for everybody, so
 * ask it only once the viewer is known not to be allowed to change the board.
 */
export function boardViewOnlyReason(viewerIsGuest: boolean): string {
  return viewerIsGuest ? 'Guests can look at this board, but not change it.' : 'You can no longer change this board.'
}

/**
 * A label names the preset and not its days, which depend on today. `dateRangeButtonLabel` can
 * leave the label out: on the first of January `month_to_date` reads "Dec 1–31, 2026", since "This
 * month" would be untrue of those days.
 */
export const DATE_RANGE_PRESET_LABEL: Readonly<Record<A2uiDateRangePreset, string>> = {
  last_7_days: 'Last 7 days',
  last_28_days: 'Last 28 days',
  last_30_days: 'Last 30 days',
  last_90_days: 'Last 90 days',
  last_12_months: 'Last 12 months',
  month_to_date: 'This month',
  this_quarter: 'This quarter',
  last_month: 'Last month',
  last_quarter: 'Last quarter',
  sep_15_21: 'September 15–21',
  sep_8_14: 'September 8–14',
  sep_1_7: 'September 1–7',
}

/**
 * Three labels are made from the shared nouns when the module loads, so a noun reworded in
 * `control-values` changes here too. `custom` has its own text, the same as `dateRangeCustom`.
 */
export const BENCHMARK_LABEL: Readonly<Record<A2uiBenchmarkKind, string>> = {
  previous_period: capitalise(A2UI_BENCHMARK_NOUN.previous_period),
  last_year: capitalise(A2UI_BENCHMARK_NOUN.last_year),
  previous_month: capitalise(A2UI_BENCHMARK_NOUN.previous_month),
  custom: 'Custom dates',
}

/**
 * The keys are the values that a view control carries in `view`. A label can be reworded freely,
 * but a key has to match the schema's enum.
 */
export const A2UI_VIEW_LABELS: Readonly<Record<A2uiViewName, string>> = {
  cro: 'Stores',
  retention: 'Email',
  dual: 'Stores and email',
  all: 'Everything',
}

export const ALL_CLIENTS_LABEL = 'All clients'
export const A2UI_SOURCE_LABEL = 'Source'
export const A2UI_SOURCE_MENU_HEADER = 'Show the figures of'
