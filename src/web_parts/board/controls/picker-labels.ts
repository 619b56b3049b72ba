import { addDays } from '../../../renderer/shared/dates/day-text'
import { parseYmd } from '../contract/board-days'
import {
  A2UI_ALL_CLIENTS,
  A2UI_BENCHMARK_NOUN,
  type A2uiBenchmark,
  type A2uiSourceName,
} from '../contract/control-values'
import type { ResolvedControlOf, ResolvedControls } from '../contract/resolved-controls'
import { ownEntry } from '../contract/surface-spec'
import { datasetWindowText } from '../data/datasets/dataset-window-copy'
import { shortUtcMonthDay } from '../series/weeks/calendar-days'
import { weekEndOf, weekStartOf } from '../series/weeks/iso-weeks'
import { ALL_CLIENTS_LABEL, BENCHMARK_LABEL, BOARD_CONTROLS_COPY, DATE_RANGE_PRESET_LABEL } from './board-controls-copy'
import { type BoardDays, liesInNamedPeriod, resolveA2uiDateRangePreset } from './days/date-ranges'
import type { DateRangeValue } from './picker-values'
import { A2UI_SOURCE_ROWS } from './source-rows'

/** What the buttons, lists and captions of a board's controls say. */

export function daysOfRange(value: DateRangeValue, today: string): BoardDays {
  return 'preset' in value ? resolveA2uiDateRangePreset(value.preset, today) : value
}

/** "Last 28 days · Feb 11 – Mar 10, 2026". */
export function dateRangeButtonLabel(value: DateRangeValue, today: string, drawnDays: BoardDays | null): string {
  const days = drawnDays ?? daysOfRange(value, today)
  const name = presetNameOf(value, days, today)
  return name === null ? datasetWindowText(days) : `${name} · ${datasetWindowText(days)}`
}

/** `null` where only the days themselves are true. */
function presetNameOf(value: DateRangeValue, days: BoardDays, today: string): string | null {
  const isNamed = 'preset' in value && liesInNamedPeriod(value.preset, days, today)
  return isNamed ? DATE_RANGE_PRESET_LABEL[value.preset] : null
}

export function dateRangeHistoryLabel(value: DateRangeValue): string {
  return 'preset' in value ? DATE_RANGE_PRESET_LABEL[value.preset] : datasetWindowText(value)
}

export function benchmarkButtonLabel(benchmark: A2uiBenchmark | null): string {
  if (!benchmark) return BOARD_CONTROLS_COPY.benchmarkNone
  return benchmark.kind === 'custom' ? datasetWindowText(benchmark) : BENCHMARK_LABEL[benchmark.kind]
}

type PillParts = {
  readonly span: DateRangeValue
  readonly days: BoardDays
  readonly today: string
  readonly benchmark: A2uiBenchmark | null
  /** Nothing where the board's stores aren't named. */
  readonly storeName: string | null
}

/** "Last 28 days vs last year · All stores". */
export function filterPillLabel({ span, days, today, benchmark, storeName }: PillParts): string {
  const against = benchmark?.kind === 'custom' ? datasetWindowText(benchmark) : null
  const versus = benchmark ? ` vs ${against ?? A2UI_BENCHMARK_NOUN[benchmark.kind]}` : ''
  return `${presetNameOf(span, days, today) ?? datasetWindowText(days)}${versus}${storeName === null ? '' : ` · ${storeName}`}`
}

/** "Mar 2–8", "Mar 30 – Apr 5". */
function weekDates(monday: string): string {
  const sunday = weekEndOf(monday)
  const isOneMonth = monday.slice(0, 7) === sunday.slice(0, 7)
  return isOneMonth
    ? `${shortUtcMonthDay(monday)}–${Number(sunday.slice(8))}`
    : `${shortUtcMonthDay(monday)} – ${shortUtcMonthDay(sunday)}`
}

/** The days of a week, with the year unless that is the running one. */
export function weekLabel(monday: string, today: string): string {
  const year = weekEndOf(monday).slice(0, 4)
  return year === today.slice(0, 4) ? weekDates(monday) : `${weekDates(monday)}, ${year}`
}

/** A week range, by its days. */
export function weekRangeLabel(days: BoardDays): string {
  return datasetWindowText(days)
}

/** A shop without a name shows its address. */
export function storeNameOf(store: string | null, names: Readonly<Record<string, string>> | undefined): string {
  return store === null ? BOARD_CONTROLS_COPY.storeAll : ownEntry(names, store) || store
}

/** The source picker that a board was drawn with. */
function a2uiDrawnSource(drawn: ResolvedControls | undefined): ResolvedControlOf<'source'> | null {
  return Object.values(drawn ?? {}).find((control) => control.kind === 'source') ?? null
}

/**
 * "Shopify · Harbour Hall, All stores · Mar 2–8". A board without a range of weeks names its dates, and one without
 * dates the last week that is over.
 */
export function a2uiSourceCaption(drawn: ResolvedControls | undefined, today: string): string | null {
  const source = a2uiDrawnSource(drawn)
  if (!source || source.withheld) return null
  let client: string | null = null
  let store: string | null = null
  let week: string | null = null
  let dates: string | null = null
  for (const control of Object.values(drawn ?? {})) {
    if (control.kind === 'client') client = control.client === A2UI_ALL_CLIENTS ? ALL_CLIENTS_LABEL : control.name
    if (control.kind === 'store') store = storeNameOf(control.store, control.names)
    // A drawn day can be any text, and week labels throw on one that is no day.
    if (control.kind === 'weekRange' && parseYmd(control.selectedWeekStart)) {
      week = weekLabel(control.selectedWeekStart, today)
    }
    if (control.kind === 'dateRange' && parseYmd(control.start) && parseYmd(control.end)) {
      dates ??= datasetWindowText(control)
    }
  }
  const scope = [client, store].filter((name) => name !== null).join(', ')
  const period = week ?? dates ?? weekLabel(addDays(weekStartOf(today), -7), today)
  return [sourceLabel(source.source), scope, period].filter((part) => part !== '').join(' · ')
}

export function sourceLabel(source: A2uiSourceName): string {
  return A2UI_SOURCE_ROWS[source].label
}
