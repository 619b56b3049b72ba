/*
 * Connects the two comparisons of a saved board to the page's address, the query cache and the
 * server. Choices are written to search parameters and come back from there as the `chosen` value
 * of each section. Both sections get the same reads, so a month that one has fetched serves the
 * other. The owner of the board has to call `markStored` after a change, or kept figures go on
 * being used until they age.
 */
import { useCallback, useEffect, useMemo } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { familyRuleFor } from '../../../runtime/query/query-families'
import { queryKeys, type WorkspaceKey } from '../../../runtime/query/query-keys'
import { useAppQueryCache } from '../../../runtime/query/use-app-query'
import { useBoardFetch } from '../../contract/board-fetch'
import type { LeadershipMonthReads } from '../board-edits-context'
import type { CompareHeader } from './board-month'
import { type CompareChoice, compareChoiceValue } from './compare-choice'
import { createBaselineReads } from './create-baseline-reads'
import { leadershipMonthSpecBody } from './month-spec-body'
import { readBoardBaselines } from './read-board-baselines'
import { type CompareSection, type CompareSectionKey, useCompareSection } from './use-compare-section'

/** Where the page's address holds each choice. */
const LEADERSHIP_COMPARE_PARAMS: Readonly<Record<CompareSectionKey, string>> = {
  tiles: 'compare',
  waterfall: 'compare-waterfall',
}

type SavedBoard = {
  readonly header: CompareHeader | null
  readonly source: string
  readonly dashboardId: string
  readonly reads: LeadershipMonthReads
}

export type BoardCompare = {
  readonly tiles: CompareSection
  readonly waterfall: CompareSection
  /** Hears the month for which a change was stored. */
  readonly markStored: (month: string) => void
}

/** Both comparisons of a saved board. They share what they read. */
export function useSavedBoardCompare({ header, source, dashboardId, reads }: SavedBoard): BoardCompare {
  const cache = useAppQueryCache()
  // Read when a request goes out, so a new send function doesn't rebuild the reads and lose what
  // is under way.
  const latestSend = useLatest(useBoardFetch())
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  const { controls } = reads
  // The reduced text is part of the cache keys, so a change to a card that is cut away leaves the
  // board's kept figures valid.
  const specBody = useMemo(() => leadershipMonthSpecBody(reads.specBody, source), [reads.specBody, source])

  // New reads start with no pending requests and no change counts. Figures already in the query
  // cache stay there and are found again if their key comes back.
  const baselines = useMemo(() => {
    // `part` has to be the last element of the key, since `markStored` recognises months and sets
    // by it.
    const keyOf = (part: string) =>
      queryKeys.dashboard.boardBound(cache.workspaceId, dashboardId, specBody, controls, part)
    const isFresh = (key: WorkspaceKey) => isBoardBoundFresh(cache.getQueryState(key), key, Date.now())
    const read = (months: readonly string[], signal: AbortSignal) =>
      readBoardBaselines({
        ...{ months, source, dashboardId, signal, send: latestSend.current },
        reads: { specBody, controls },
      })
    // This prefix leaves out the specification and the controls, so a stored change also reaches
    // figures that were kept under earlier ones.
    const allKey = queryKeys.dashboard.boardBoundAll(cache.workspaceId, dashboardId)
    return { keyOf, ...createBaselineReads({ cache, keyOf, allKey, isFresh, read }) }
  }, [cache, dashboardId, specBody, controls, source, latestSend])
  // The function that `mount` returns is the effect's cleanup, so reads that are replaced or
  // unmounted get stopped.
  useEffect(() => baselines.mount(), [baselines])

  const choose = useCallback(
    (key: CompareSectionKey, choice: CompareChoice) => {
      const value = compareChoiceValue(choice)
      updateSearchParams(
        (params) => {
          // A choice without a value removes its parameter, which keeps the default out of the
          // address.
          if (value === null) params.delete(LEADERSHIP_COMPARE_PARAMS[key])
          else params.set(LEADERSHIP_COMPARE_PARAMS[key], value)
        },
        { answeredOnScreen: true, addHistoryEntry: true },
      )
    },
    [updateSearchParams],
  )
  const { readSet, keyOf, markStored } = baselines
  const shared = { readSet, keyOf, choose }
  return {
    tiles: useCompareSection('tiles', header, searchParams.get(LEADERSHIP_COMPARE_PARAMS.tiles), shared),
    waterfall: useCompareSection('waterfall', header, searchParams.get(LEADERSHIP_COMPARE_PARAMS.waterfall), shared),
    markStored,
  }
}

type KeptState = { readonly dataUpdatedAt: number; readonly isInvalidated: boolean } | undefined

function isBoardBoundFresh(state: KeptState, key: WorkspaceKey, now: number): boolean {
  // An invalidated entry is outdated whatever its age.
  if (!state || state.isInvalidated) return false
  // The limit itself is too old: with `freshFor` at 60,000 ms, an age of 59,999 is fresh and
  // 60,000 is not.
  return now - state.dataUpdatedAt < familyRuleFor(key, 'isBoardBoundFresh').freshFor
}
