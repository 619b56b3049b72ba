import { useMemo, useState } from 'react'
import { useMinuteClock } from '../../../kit/use-minute-clock'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { monthsFromTo, nextMonthOf, sameMonthLastYearOf } from '../../contract/board-months'

const COCKPIT_MONTH_PARAM = 'month'

/** The month that a cockpit shows. Months are "2026-03". */
export type CockpitV10MonthState = {
  readonly month: string
  /** The first one is the default. */
  readonly options: readonly string[]
  readonly choose: (month: string) => void
}

/** The agency's books close in New York, wherever the reader is. */
const NEW_YORK_MONTH = new Intl.DateTimeFormat('en-US', {
  ...{ timeZone: 'America/New_York', calendar: 'gregory', numberingSystem: 'latn' },
  ...{ year: 'numeric', month: '2-digit' },
})

export function newYorkMonthKey(instant: number): string {
  const parts = NEW_YORK_MONTH.formatToParts(instant)
  const part = (wanted: string) => parts.find(({ type }) => type === wanted)?.value ?? ''
  return `${part('year')}-${part('month')}`
}

/** Looks again every minute, and on a return to the window. */
export const useNewYorkMonth = () => newYorkMonthKey(useMinuteClock())

/** The year up to this month, newest first. */
function useCurrentMonthOptions(): readonly string[] {
  const current = useNewYorkMonth()
  return useMemo(() => yearUpTo(current).toReversed(), [current])
}

/** Twelve months, the oldest first. */
export function yearUpTo(month: string): readonly string[] {
  return monthsFromTo(nextMonthOf(sameMonthLastYearOf(month)), month)
}

/** The current month unless another one that is offered was picked. */
function pickedCockpitMonth(pick: string | null, options: readonly string[]): string {
  return options.find((month) => month === pick) ?? options[0] ?? ''
}

/** The pick is in the page's address. */
export function useCockpitV10MonthParam(): CockpitV10MonthState {
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  const options = useCurrentMonthOptions()
  function choose(month: string) {
    updateSearchParams((params) => {
      if (month === options[0]) params.delete(COCKPIT_MONTH_PARAM)
      else params.set(COCKPIT_MONTH_PARAM, month)
    })
  }
  return { month: pickedCockpitMonth(searchParams.get(COCKPIT_MONTH_PARAM), options), options, choose }
}

/** The pick lives as long as the board. */
export function useLocalCockpitV10Month(): CockpitV10MonthState {
  const [pick, setPick] = useState<string | null>(null)
  const options = useCurrentMonthOptions()
  const choose = (month: string) => setPick(month === options[0] ? null : month)
  return { month: pickedCockpitMonth(pick, options), options, choose }
}
