/*
 * Connects a store of board months to React and shapes its state into what the page needs: the
 * drawn month, the month pill, a note and the reread button. The store is created once per mounted
 * board and does its reading through the callbacks given here. Served payloads reach it through a
 * layout effect, and its state comes back through useSyncExternalStore.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { useLatest } from '../../../../../renderer/shared/use-latest'
import { useToast } from '../../../../kit/overlays/toasts'
import { monthLabel } from '../../../contract/board-days'
import { useBoardFetch } from '../../../contract/board-fetch'
import type { LeadershipMonthReads } from '../../board-edits-context'
import { type BoardMonth, carriedMonthNoteOf, drawnFromAnswer } from '../../months/board-month'
import { leadershipMonthSpecBody } from '../../months/month-spec-body'
import { readBoardMonth } from '../../months/read-board-month'
import { createBoardMonths, shownMonthOf } from './create-board-months'

const MONTH_ON_ITS_WAY = 'Another month is being read.'

type SavedBoardMonth = {
  /** The payload that came with the page. */
  readonly served: unknown
  readonly source: string
  readonly dashboardId: string
  readonly reads: LeadershipMonthReads
}

/** The month of a board that can read others. It is one board's for good: another one needs a `key` of its own. */
export function useSavedBoardMonth({ served, source, dashboardId, reads }: SavedBoardMonth): BoardMonth {
  const send = useBoardFetch()
  const { showToast } = useToast()
  const { controls } = reads
  // Kept stable because the layout effect compares it by identity; a fresh body on each render
  // would count as other controls.
  const specBody = useMemo(() => leadershipMonthSpecBody(reads.specBody, source), [reads.specBody, source])
  // The store outlives the render that made it, so its callbacks look up the current reads, send
  // and toast here. The source and the dashboard id stay those of the first render.
  const latest = useLatest({ reads: { specBody, controls }, send, showToast })
  const [months] = useState(() =>
    createBoardMonths(served, {
      async read(month, refresh, signal) {
        const { reads, send } = latest.current
        const bound = await readBoardMonth({ month, refresh, source, dashboardId, signal, send, reads })
        return drawnFromAnswer(bound, source, month)
      },
      now: Date.now,
      onSheetNotRead: (message) => latest.current.showToast({ message, tone: 'error' }),
    }),
  )
  const boundWith = useRef({ specBody, controls })
  useLayoutEffect(() => {
    // On the first run both sides are equal, so the served payload is simply received. Later, a
    // changed spec body or control set takes the other branch.
    const last = boundWith.current
    boundWith.current = { specBody, controls }
    if (last.specBody === specBody && last.controls === controls) months.receive(served)
    else months.readWithOtherControls(served)
  }, [months, served, specBody, controls])
  useEffect(() => months.stop, [months])

  const { drawn, offered, reading } = useSyncExternalStore(months.subscribe, months.state)
  return useMemo(() => {
    const selected = shownMonthOf(drawn)
    // While a month is read, the pill is busy and loading and the reread is disabled with a
    // reason. While the sheet is reread, the pill is busy without loading.
    const isLoading = reading === 'month'
    return {
      drawn,
      pill: {
        ...{ label: monthLabel(selected), months: offered, selected, choose: months.choose },
        ...{ busy: reading !== null, loading: isLoading, disabledReason: null },
      },
      note: carriedMonthNoteOf(drawn),
      markStored: months.markStored,
      reread: {
        busy: reading === 'sheet',
        disabledReason: isLoading ? MONTH_ON_ITS_WAY : null,
        run: months.rereadSheet,
      },
    }
  }, [drawn, offered, reading, months])
}
