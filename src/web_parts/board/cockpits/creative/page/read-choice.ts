/*
 * Posts one board choice together with the specification and controls of the month reads, then
 * unwraps the answer in steps: HTTP status, bound sources, the entry under the source key, the
 * parsed payload. A step that fails throws, so the caller gets either a payload that can be drawn
 * or a rejected promise.
 */
import type { BoardFetch } from '../../../contract/board-fetch'
import { parseA2uiBind } from '../../../contract/bound-answer'
import { renderBlocksRequestBody, renderBlocksRequestUrl } from '../../../contract/render-blocks-request'
import { ownEntry } from '../../../contract/surface-spec'
import type { LeadershipMonthReads } from '../../../leadership/board-edits-context'
import { parseTalvrennCreativeBoardPayload, type TalvrennBoardPayload } from '../records'
import type { BoardChoice } from './board-filling'

export type BoardReads = {
  readonly dashboardId: string
  readonly reads: LeadershipMonthReads
  /** The key of the board's entry. */
  readonly source: string
}

type ReadChoiceOptions = BoardReads & {
  readonly fetch: BoardFetch
  readonly choice: BoardChoice
  readonly signal: AbortSignal
}

/** Asks the server for the board of one choice. Nobody sees the texts of these errors. */
export async function readChoice(options: ReadChoiceOptions): Promise<TalvrennBoardPayload> {
  const { fetch, dashboardId, reads, source, choice, signal } = options
  const body = renderBlocksRequestBody({
    specBody: reads.specBody,
    controls: reads.controls,
    dashboardId,
    threadId: null,
    changedControls: null,
    talvrennBoard: choice,
  })
  const response = await fetch(renderBlocksRequestUrl(false), { method: 'POST', body, signal })
  if (!response.ok) throw new Error(`render-blocks ${response.status}`)
  // The answer holds its results by source key, and this board's entry can have failed although
  // the response as a whole was ok. Hence the second check after the status.
  const entry = ownEntry(parseA2uiBind(await response.json())?.sources, source)
  if (!entry?.ok) throw new Error('the board could not be read')
  const payload = parseTalvrennCreativeBoardPayload(entry.data)
  if (!payload) throw new Error('the board answered with something it cannot draw')
  return payload
}
