import { isRecord } from '../contract/bound-answer'
import {
  A2UI_ALL_CLIENTS,
  A2UI_DATE_RANGE_PRESETS,
  type A2uiBenchmark,
  type A2uiControlValues,
  type A2uiDateRangePreset,
} from '../contract/control-values'
import type { ResolvedControl, ResolvedControlOf, ResolvedControls } from '../contract/resolved-controls'
import { ownEntry } from '../contract/surface-spec'
import { ALL_CLIENTS_LABEL } from './board-controls-copy'
import { a2uiBenchmarkOfValue, a2uiBenchmarkSavedValue, a2uiCompareBenchmark } from './days/benchmarks'
import { type BoardDays, daysIn } from './days/date-ranges'

/** What each picker shows: what somebody picked, or else what the board was drawn with. */

export type DateRangeValue = { readonly preset: A2uiDateRangePreset } | BoardDays
export type ClientChoice = { readonly id: string; readonly name: string; readonly detail?: string }

type Drawn = ResolvedControls | undefined

export function drawnOfKind<Kind extends ResolvedControl['kind']>(
  key: string,
  drawn: Drawn,
  kind: Kind,
): ResolvedControlOf<Kind> | null {
  const control = ownEntry(drawn, key)
  return control?.kind === kind ? (control as ResolvedControlOf<Kind>) : null // Its kind was just compared.
}

export function weekRangeOf(key: string, values: A2uiControlValues, drawn: Drawn): BoardDays | null {
  return daysIn(ownEntry(values, key)) ?? daysIn(drawnOfKind(key, drawn, 'weekRange'))
}

export function dateRangeOf(key: string, values: A2uiControlValues, drawn: Drawn): DateRangeValue | null {
  const value: unknown = ownEntry(values, key)
  const picked = isRecord(value) ? A2UI_DATE_RANGE_PRESETS.find((preset) => preset === value.preset) : undefined
  if (picked) return { preset: picked }
  const control = drawnOfKind(key, drawn, 'dateRange')
  return daysIn(value) ?? (control?.preset ? { preset: control.preset } : daysIn(control))
}

/** The days that the board was drawn for, while they are those of the shown value. */
export function drawnDaysOf(key: string, shown: DateRangeValue, drawn: Drawn): BoardDays | null {
  const control = drawnOfKind(key, drawn, 'dateRange')
  return control && 'preset' in shown && control.preset === shown.preset ? daysIn(control) : null
}

/** `null` for a board that compares with nothing. */
export function benchmarkOf(key: string, values: A2uiControlValues, drawn: Drawn): A2uiBenchmark | null {
  const picked = a2uiBenchmarkOfValue(ownEntry(values, key))
  if (picked !== undefined) return picked
  const control = drawnOfKind(key, drawn, 'compare')
  return control && a2uiCompareBenchmark(control)
}

/** Whether somebody who applied a form changed nothing. The other pickers hand on only what is new. */
export function isShownValue(key: string, value: unknown, values: A2uiControlValues, drawn: Drawn): boolean {
  const isSame = (shown: unknown) => JSON.stringify(shown) === JSON.stringify(value)
  if (drawnOfKind(key, drawn, 'compare')) return isSame(a2uiBenchmarkSavedValue(benchmarkOf(key, values, drawn)))
  return drawnOfKind(key, drawn, 'dateRange') !== null && isSame(dateRangeOf(key, values, drawn))
}

/** An account that isn't offered any more counts as all accounts. */
export function accountControlOf(key: string, drawn: Drawn): ResolvedControlOf<'account'> | null {
  const control = drawnOfKind(key, drawn, 'account')
  const isOffered = control?.choices.some(({ value }) => value === control.account)
  return control && !isOffered ? { ...control, account: null } : control
}

export function clientChoiceOf(
  key: string,
  drawn: Drawn,
  offersAll = true,
): { readonly client: ClientChoice | null; readonly choices: readonly ClientChoice[] } | null {
  const control = drawnOfKind(key, drawn, 'client')
  if (!control?.choices) return null
  const choices = [...(offersAll ? [{ id: A2UI_ALL_CLIENTS, name: ALL_CLIENTS_LABEL }] : []), ...control.choices]
  return { client: choices.find(({ id }) => id === control.client) ?? null, choices }
}
