/*
 * Sends one render-blocks request for a saved board and hands the response to the caller's own
 * reader. The request races against a promise that only the timer or the caller's signal can
 * reject. The caller also supplies the errors, so different kinds of reads can share this path and
 * still fail in their own terms.
 */
import { startTimer } from '../../../../bridge/time/start-timer'
import type { BoardFetch } from '../../contract/board-fetch'
import {
  type RenderBlocksRequestInput,
  renderBlocksRequestBody,
  renderBlocksRequestUrl,
} from '../../contract/render-blocks-request'
import type { LeadershipMonthReads } from '../board-edits-context'

/** A sheet, and a month of tracked hours. */
export const LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS = 60_000

/** A read of other months of a saved board. */
export type SavedBoardRead = {
  readonly dashboardId: string
  readonly reads: LeadershipMonthReads
  /** The key of the board's source in its specification. */
  readonly source: string
  readonly signal: AbortSignal
  readonly send: BoardFetch
}

type Asked = Pick<RenderBlocksRequestInput, 'month' | 'baselineMonths'> & { readonly isFresh: boolean }
type Reading<Answer> = {
  readonly answer: (response: Response) => Promise<Answer>
  readonly notSent: (message: string) => Error
  readonly timedOut: () => Error
}

/** Whatever comes first decides: the answer, the time limit, or the caller's signal. */
export async function askRenderBlocks<Answer>(
  { dashboardId, reads, signal, send }: SavedBoardRead,
  { isFresh, ...asked }: Asked,
  { answer, notSent, timedOut }: Reading<Answer>,
): Promise<Answer> {
  // A controller of its own lets the time limit cancel the request too, which the caller's signal
  // can't be made to do from here.
  const reading = new AbortController()
  let fail = (_error: Error) => {}
  const stopped = new Promise<never>((_, reject) => {
    fail = reject
  })
  const onAbort = () => {
    // Rejects before it aborts. The abort can make `send` fail as well, and that later error must
    // not replace this one.
    fail(notSent('The board stopped waiting.'))
    reading.abort()
  }
  const stopTimer = startTimer(LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS, () => {
    fail(timedOut())
    reading.abort()
  })
  signal.addEventListener('abort', onAbort)
  // A signal that was aborted earlier fires no more events, so it has to be checked by hand.
  if (signal.aborted) onAbort()

  async function ask(): Promise<Answer> {
    const body = renderBlocksRequestBody({
      ...{ specBody: reads.specBody, controls: reads.controls, dashboardId },
      ...{ threadId: null, changedControls: null },
      ...asked,
    })
    const request = { method: 'POST', body, signal: reading.signal }
    const response = await send(renderBlocksRequestUrl(isFresh), request).catch((error: unknown) => {
      throw notSent(error instanceof Error ? error.message : String(error))
    })
    // Reading the body is part of the race, so a response that stalls halfway still meets the time
    // limit.
    return answer(response)
  }

  try {
    return await Promise.race([stopped, ask()])
  } finally {
    // Runs on every outcome, so neither the timer nor the listener outlives the read.
    stopTimer()
    signal.removeEventListener('abort', onAbort)
  }
}
