import { type A2uiBound, parseA2uiBind } from '../../contract/bound-answer'
import { ownEntry } from '../../contract/surface-spec'
import { parseLeadershipBoardThrottled } from '../payload/leadership-payload'
import { askRenderBlocks, LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS, type SavedBoardRead } from './ask-render-blocks'

export class BoardMonthReadError extends Error {
  override readonly name = 'BoardMonthReadError'
  /** Of the answer, or `null` when there was none that could be used. */
  readonly status: number | null
  /** Harvest takes no more requests for now. */
  readonly isHarvestBusy: boolean

  constructor(message: string, status: number | null = null, isHarvestBusy = false) {
    super(message)
    this.status = status
    this.isHarvestBusy = isHarvestBusy
  }
}

type BoardMonthRequest = SavedBoardRead & {
  readonly month: string
  /** Reads the sheet again. */
  readonly refresh?: boolean
}

/** Another month of a saved board, as the server binds it. Fails with a `BoardMonthReadError`. */
export function readBoardMonth({ month, refresh = false, ...read }: BoardMonthRequest): Promise<A2uiBound> {
  return askRenderBlocks(
    read,
    { month, isFresh: refresh },
    {
      notSent: (message) => new BoardMonthReadError(message),
      timedOut: () =>
        new BoardMonthReadError(`month ${month} was not read within ${LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS} ms`),
      async answer(response) {
        const { ok, status } = response
        if (!ok) throw new BoardMonthReadError(`render-blocks ${status}`, status)
        const bound = parseA2uiBind(await response.json())
        if (!bound) throw new BoardMonthReadError('render-blocks answered with something other than a board')
        const entry = ownEntry(bound.sources, read.source)
        if (entry?.ok && parseLeadershipBoardThrottled(entry.data)) {
          throw new BoardMonthReadError(`Harvest would not read ${month} right now`, status, true)
        }
        return bound
      },
    },
  )
}
