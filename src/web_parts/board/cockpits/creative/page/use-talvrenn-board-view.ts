import { useState } from 'react'
import { queryKeys } from '../../../../runtime/query/query-keys'
import { useAppQuery, useAppQueryCache } from '../../../../runtime/query/use-app-query'
import { useBoardFetch } from '../../../contract/board-fetch'
import type { TalvrennBoardPayload } from '../records'
import {
  type BoardChoice,
  fillInterval,
  fillRoundsOf,
  isWarming,
  maxFillRounds,
  noFillRounds,
  payloadDrawsChoice,
  talvrennBoardKeyPart,
  talvrennBoardStillFilling,
  withFillRound,
} from './board-filling'
import { type BoardReads, readChoice } from './read-choice'

/** A board that was being filled is on screen, and the next read brought something else. The board stays. */
class FillRoundUnanswered extends Error {}

type ViewOptions = BoardReads & { readonly served: TalvrennBoardPayload; readonly choice: BoardChoice }

/**
 * What a saved board shows for a choice. The payload that came with the page is used as long as it shows the choice; all
 * others are read, and kept by their choice. A board that the server is still filling is read again from time to time.
 */
export function useTalvrennBoardView({ served, choice, ...board }: ViewOptions) {
  const fetch = useBoardFetch()
  const cache = useAppQueryCache()
  const [isRetried, setRetried] = useState(false)
  const part = talvrennBoardKeyPart(choice)
  const [counts, setCounts] = useState(() => noFillRounds(part))

  const servedDraws = payloadDrawsChoice(served, choice)
  const servedFilling = servedDraws && talvrennBoardStillFilling(served)
  const fromSurface = servedDraws && !servedFilling && !(isRetried && served.state === 'unavailable')

  const isAtCap = (payload: TalvrennBoardPayload | undefined) =>
    payload !== undefined &&
    talvrennBoardStillFilling(payload) &&
    fillRoundsOf(counts, part, payload) >= maxFillRounds(payload)
  const { specBody, controls } = board.reads
  const queryKey = queryKeys.dashboard.boardBound(cache.workspaceId, board.dashboardId, specBody, controls, part)
  const query = useAppQuery<TalvrennBoardPayload>({
    queryKey,
    enabled: !fromSurface,
    retry: false,
    // It is fresh: the next read is the timed one.
    ...(servedFilling && { initialData: served }),
    async queryFn({ signal }) {
      const shown = cache.getQueryData<TalvrennBoardPayload>(queryKey)
      const isFilling = shown !== undefined && talvrennBoardStillFilling(shown)
      if (isFilling) setCounts((latest) => withFillRound(latest, part, shown))
      const answer = await readChoice({ ...board, fetch, choice, signal })
      if (isFilling && !isWarming(shown) && answer.state !== 'board') throw new FillRoundUnanswered()
      return answer
    },
    // Timed reads wait while the window is hidden.
    refetchInterval({ state: { data, status } }) {
      if (!data || status === 'error' || !talvrennBoardStillFilling(data) || isAtCap(data)) return false
      return fillInterval(data, fillRoundsOf(counts, part, data))
    },
    holdOnTabReturn: () => isAtCap(cache.getQueryData(queryKey)),
  })
  const { data, isError, isFetching, refetch } = query

  const [lastDrawn, setLastDrawn] = useState(served)
  const payload = fromSurface ? served : (data ?? lastDrawn)
  if (payload !== lastDrawn) setLastDrawn(payload)

  const isStopped =
    !fromSurface && !isFetching && data !== undefined && talvrennBoardStillFilling(data) && (isError || isAtCap(data))
  // Nothing else would say that somebody's "Try again" is under way.
  const isAskedAgain = isFetching && data?.state === 'unavailable' && !isWarming(data)
  return {
    payload,
    busy: !fromSurface && (data === undefined ? !isError || isFetching : isAskedAgain),
    failed: !fromSurface && isError && !isFetching && !isStopped,
    fillStopped: isStopped,
    retry() {
      if (fromSurface) return setRetried(true)
      if (isStopped) setCounts(noFillRounds(part))
      void refetch()
    },
  }
}
