/*
 * Turns the choice held in the page's address into what one comparison shows: figures, a note in
 * their place, or `null` for the board's own comparison. The choice and the shown month give a
 * plan with the months to read; the header then decides whether those can be read at all. If so, a
 * query keyed by the months calls `readSet`, and its state is translated into the baseline and the
 * two progress flags. Sections with the same months have the same key and thereby share one query.
 */
import { useMemo } from 'react'
import type { WorkspaceKey } from '../../../runtime/query/query-keys'
import { useAppQuery, useAppQueryCache } from '../../../runtime/query/use-app-query'
import { monthShortLabel } from '../../contract/board-days'
import { averageHeadlineFigures, type BoardBaseline } from '../view/board-baselines'
import { NOT_ON_SHEET_COMPARE_NOTE, noFigureToCompareNote } from '../view/compare-notes'
import type { CompareHeader } from './board-month'
import { type BaselinePlan, type CompareChoice, LAST_MONTH, parseCompareChoice, planBaseline } from './compare-choice'
import { baselineSetKeyPart, type FiguresByMonth } from './create-baseline-reads'
import { BoardBaselineReadError } from './read-board-baselines'

export type CompareSectionKey = 'tiles' | 'waterfall'

/** One of the board's two comparisons. */
export type CompareSection = {
  readonly key: CompareSectionKey
  readonly choice: CompareChoice
  readonly caption: string
  readonly noun: string
  /** Those that a range can be made of. */
  readonly months: readonly string[]
  /** Only the month before can be chosen. */
  readonly locked: boolean
  readonly choose: (choice: CompareChoice) => void
  /** Changes with the months that are read. */
  readonly readKey: string
  /** `null` keeps the board's own comparison with the month before. */
  readonly baseline: BoardBaseline | null
  readonly busy: boolean
  /** The page shows that it reads. */
  readonly reading: boolean
}

type ReadState = Pick<CompareSection, 'baseline' | 'busy' | 'reading'>
type Plan = Pick<BaselinePlan, 'priorName' | 'noun'>

const NOT_READING: ReadState = { baseline: null, busy: false, reading: false }
const NO_MONTHS: readonly string[] = []

/** A section of a board that can't read other months. */
export function lockedSection(key: CompareSectionKey, header: CompareHeader | null): CompareSection {
  // Without a header there is no month to plan from, so both texts are empty.
  const { caption = '', noun = '' } = header ? planBaseline(LAST_MONTH, header.month) : {}
  const months = header?.months ?? NO_MONTHS
  return { key, choice: LAST_MONTH, caption, noun, months, locked: true, choose() {}, readKey: '', ...NOT_READING }
}

type Reads = {
  readonly readSet: (months: readonly string[]) => Promise<FiguresByMonth>
  readonly keyOf: (part: string) => WorkspaceKey
  readonly choose: (key: CompareSectionKey, choice: CompareChoice) => void
}

/** `chosen` is the choice as the page's address holds it. */
export function useCompareSection(
  key: CompareSectionKey,
  header: CompareHeader | null,
  chosen: string | null,
  { readSet, keyOf, choose }: Reads,
): CompareSection {
  const cache = useAppQueryCache()
  const choice = useMemo(() => parseCompareChoice(chosen), [chosen])
  const month = header?.month
  const plan = useMemo(() => (month === undefined ? null : planBaseline(choice, month)), [choice, month])
  // The month before is left out here because the board brings that comparison itself and nothing
  // has to be read for it.
  const absentMonth = plan && header && choice.kind !== 'last-month' ? absentMonthOf(plan.months, header) : undefined
  const readsNothing = !plan || choice.kind === 'last-month' || absentMonth !== undefined || header?.carriedFrom
  // `NO_MONTHS` is one shared array, so `wanted` keeps its identity between renders and doesn't
  // set off the memo below.
  const wanted = readsNothing ? NO_MONTHS : plan.months
  const readKey = baselineSetKeyPart(wanted)
  const queryKey = keyOf(readKey)
  // The hook has to run on each render, so a section that reads nothing still has a key, and the
  // empty list keeps its query from running.
  const query = useAppQuery({ queryKey, queryFn: () => readSet(wanted), enabled: wanted.length > 0 })
  // Tells a reread after a stored change from one that happens merely because the figures have
  // aged.
  const isOutdated = cache.getQueryState(queryKey)?.isInvalidated === true
  const { data, error, isFetching } = query

  const { baseline, busy, reading } = useMemo((): ReadState => {
    // The order of these cases matters: reasons known from the header come before the query's
    // state, which says nothing about a query that is disabled.
    if (!plan || !header || choice.kind === 'last-month') return NOT_READING
    if (header.carriedFrom) return { ...NOT_READING, baseline: blankBaseline(plan, NOT_ON_SHEET_COMPARE_NOTE) }
    if (absentMonth) {
      return { ...NOT_READING, baseline: blankBaseline(plan, noFigureToCompareNote(monthShortLabel(absentMonth))) }
    }
    // The error is looked at before the data, so a failed reread replaces older figures with a
    // note and doesn't pass them off as current.
    if (error) {
      const note = isFetching ? comparingNote(plan.noun) : failedNote(error, plan.noun)
      return { baseline: blankBaseline(plan, note), busy: isFetching, reading: isFetching }
    }
    if (!data) return { baseline: blankBaseline(plan, comparingNote(plan.noun)), busy: true, reading: true }
    const { priorName, noun } = plan
    // `readSet` fails unless it has figures for each wanted month, so the average isn't taken over
    // fewer. Monthly values of 90, 100 and 110 give 100.
    const figures = averageHeadlineFigures(wanted.flatMap((each) => data[each] ?? []))
    // Older figures stay on screen during a reread. `busy` is set for any such fetch, `reading`
    // just when a stored change made the figures outdated.
    return { baseline: { figures, priorName, noun }, busy: isFetching, reading: isFetching && isOutdated }
  }, [plan, header, choice, absentMonth, wanted, data, error, isFetching, isOutdated])

  return useMemo(
    () => ({
      ...{ key, choice, readKey, baseline, busy, reading },
      caption: plan?.caption ?? '',
      noun: plan?.noun ?? '',
      months: header?.months ?? NO_MONTHS,
      locked: false,
      choose: (next: CompareChoice) => choose(key, next),
    }),
    [key, choice, readKey, baseline, busy, reading, plan, header, choose],
  )
}

function absentMonthOf(months: readonly string[], { months: offered, carriedMonths }: CompareHeader) {
  // One absent month rules out the whole range. If November is missing from October to December,
  // the note names November and the other two aren't read either.
  return months.find((month) => !offered.includes(month) || carriedMonths?.includes(month))
}

function blankBaseline({ priorName, noun }: Plan, note: string): BoardBaseline {
  return { figures: null, priorName, noun, note }
}

function comparingNote(noun: string): string {
  return `Reading ${noun}…`
}

function failedNote(error: Error, noun: string): string {
  // The status survives because `readSet` passes a `BoardBaselineReadError` on as it is.
  const isBusy = error instanceof BoardBaselineReadError && error.status === 'busy'
  const reason = isBusy ? ' Too much is being read right now.' : ''
  return `${noun} couldn’t be read.${reason} To try again, choose another comparison and then this one.`
}
