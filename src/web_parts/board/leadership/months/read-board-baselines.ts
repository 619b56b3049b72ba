/*
 * Asks for the headline figures of several months in one request, and gives failures a status by
 * which the comparison can choose its note. The HTTP status is checked first, then the entry for
 * this board's source, then the shape of its data.
 */
import { parseA2uiBind } from '../../contract/bound-answer'
import { ownEntry } from '../../contract/surface-spec'
import { type LeadershipBoardBaselines, parseLeadershipBoardBaselines } from '../payload/leadership-payload'
import { askRenderBlocks, LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS, type SavedBoardRead } from './ask-render-blocks'

export class BoardBaselineReadError extends Error {
  override readonly name = 'BoardBaselineReadError'
  readonly month: string
  /** "busy", "unreadable", or what the server says of the month. */
  readonly status: string

  constructor(month: string, status: string, message: string) {
    super(message)
    this.month = month
    this.status = status
  }
}

/** The headline figures of other months. Fails with a `BoardBaselineReadError`. */
export function readBoardBaselines({
  months,
  ...read
}: SavedBoardRead & { readonly months: readonly string[] }): Promise<LeadershipBoardBaselines> {
  // The request fails as a whole, so the error names the first month asked for, which needn't be
  // the one at fault.
  const failure = (message: string, status = 'unreadable') =>
    new BoardBaselineReadError(months[0] ?? '', status, message)
  return askRenderBlocks(
    read,
    { baselineMonths: months, isFresh: false },
    {
      notSent: failure,
      timedOut: () => failure(`baselines not read within ${LEADERSHIP_BOARD_MONTH_READ_TIMEOUT_MS} ms`),
      async answer(response) {
        const { ok, status } = response
        // A 429 becomes "busy" and gets its own sentence in the note; a 500, for example, becomes
        // "unreadable".
        if (!ok) throw failure(`render-blocks ${status}`, status === 429 ? 'busy' : 'unreadable')
        const entry = ownEntry(parseA2uiBind(await response.json())?.sources, read.source)
        const baselines = entry?.ok ? parseLeadershipBoardBaselines(entry.data) : null
        if (!baselines) throw failure('render-blocks answered with something other than the baselines')
        return baselines
      },
    },
  )
}
