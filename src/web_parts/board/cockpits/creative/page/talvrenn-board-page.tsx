/*
 * Lays out a whole board: the header, a status line, then an empty notice or the sections. The
 * header shows what is chosen, while the sections take view and makers from the payload, so during
 * a read the old board can stay up, dimmed, under the new choice. Which words and buttons appear
 * follows from the payload's state together with `busy`, `failed`, `fillStopped` and whether a
 * retry is possible.
 */
import { cx } from '../../../../../renderer/shared/cx'
import { passFocusOn } from '../../../../../renderer/shared/focus/pass-focus-on'
import { FoundationButton } from '../../../../kit/controls/foundation-button'
import { FoundationSpinner } from '../../../../kit/controls/foundation-spinner'
import { ownEntry } from '../../../contract/surface-spec'
import {
  type AdList,
  NOT_CONNECTED_WORDS,
  TALVRENN_BOARD_COPY,
  TALVRENN_BOARD_EMPTY,
  talvrennBoardPartialLine,
} from '../copy'
import { type Audience, type MakerChoice, readyClientOf, type TalvrennBoardPayload } from '../records'
import { isWarming } from './board-filling'
import { BoardSections, NothingYet } from './board-sections'
import { TalvrennBoardHeader } from './talvrenn-board-header'

export type BoardChoices = {
  readonly view: Audience
  readonly list: AdList
  readonly makers: MakerChoice
  readonly onView: (view: Audience) => void
  readonly onList: (list: AdList) => void
  /** `null` where no other week can be read. */
  readonly onWeek: ((start: string) => void) | null
  readonly onMakers: (makers: MakerChoice) => void
  /** Why only the list can be chosen. */
  readonly lockedReason: string | null
}

type TalvrennBoardPageProps = {
  readonly payload: TalvrennBoardPayload
  readonly choices: BoardChoices
  readonly busy: boolean
  readonly failed: boolean
  /** The board isn't complete, and nobody asks for the rest any more. */
  readonly fillStopped?: boolean
  /** `null` where nothing can be read again. */
  readonly onRetry: (() => void) | null
}

export function TalvrennBoardPage(props: TalvrennBoardPageProps) {
  const { payload, choices, busy, failed, fillStopped = false, onRetry } = props
  // Of a given board, nobody asks for the rest.
  const isFilling = !fillStopped && onRetry !== null
  // `onRetry` doubles as the sign that the board can be read again. A given board passes null, and
  // so gets the words for a warming board that nobody reads again.
  const empty = talvrennBoardEmptyWords(payload, fillStopped, onRetry !== null)
  // A warming board gets its button once the timed reads have stopped; until then the next read
  // comes by itself. After a failure the button already stands in the status line, and while busy
  // a read is under way. A board that is 'not_connected' gets none.
  const mayRetryEmpty = payload.state === 'unavailable' && (!isWarming(payload) || fillStopped) && !busy && !failed
  // One element for three places: after a failure, beside the line of a partial board whose
  // filling has stopped, and in the empty notice. The saved board's view hook doesn't report
  // `failed` and `fillStopped` together, so the button shows in one place at a time.
  const retry = onRetry && (
    <span ref={passFocusOn}>
      <FoundationButton size="sm" onClick={onRetry}>
        {TALVRENN_BOARD_COPY.retry}
      </FoundationButton>
    </span>
  )
  return (
    <section aria-label={payload.clientName} aria-busy={busy} className="@container min-w-0">
      <TalvrennBoardHeader
        clientName={payload.clientName}
        view={choices.view}
        audiences={payload.audiences}
        onView={choices.onView}
        makers={choices.makers}
        onMakers={choices.onMakers}
        makerKnown={makerKnownOf(payload)}
        lockedReason={choices.lockedReason}
      />
      {/* It has room for its line at all times, so that nothing below moves while somebody clicks there. */}
      <div className="flex min-h-11 flex-wrap items-center gap-x-3 gap-y-1 py-1.5 text-secondary">
        {busy && (
          <span role="status" className="flex items-center gap-2">
            <FoundationSpinner size="xs" tone="muted" />
            {TALVRENN_BOARD_COPY.busy}
          </span>
        )}
        {failed && (
          <>
            <span role="alert" className="text-destructive">
              {TALVRENN_BOARD_COPY.failed}
            </span>
            {retry}
          </>
        )}
        {payload.state === 'board' && payload.partial && (
          <>
            <span className="type-caption">{talvrennBoardPartialLine(payload.partial.reasons, isFilling)}</span>
            {fillStopped && retry}
          </>
        )}
      </div>
      {empty && <NothingYet {...empty}>{mayRetryEmpty && retry}</NothingYet>}
      {payload.state === 'board' && (
        <div className={cx('min-w-0 transition-opacity duration-80', busy && 'opacity-60')}>
          <BoardSections
            view={payload.view}
            list={choices.list}
            onList={choices.onList}
            onWeek={choices.onWeek}
            makers={payload.makers}
          />
        </div>
      )}
    </section>
  )
}

/** `null` where a board is drawn. */
function talvrennBoardEmptyWords(payload: TalvrennBoardPayload, fillStopped = false, readsAgain = true) {
  const copy = TALVRENN_BOARD_EMPTY
  if (payload.state === 'board') return null
  if (payload.state === 'not_connected') {
    // A reason without words of its own falls back to those of `no_connection`. If these are
    // missing too, null leaves the page without a notice.
    return ownEntry(NOT_CONNECTED_WORDS, payload.reason) ?? NOT_CONNECTED_WORDS.no_connection ?? null
  }
  // This has to come before the last return: a warming board is 'unavailable' as well, and would
  // otherwise get the words for one that can't be read.
  if (isWarming(payload)) {
    // `readsAgain` is asked first because a given board leaves `fillStopped` false, and would
    // otherwise get the words for a board that is still being filled.
    const description = !readsAgain ? copy.warmingNoRead : fillStopped ? copy.warmingStopped : copy.warming
    return { title: copy.warmingTitle, description }
  }
  const isLimited = payload.reason === 'rate_limited'
  return { title: copy.unavailableTitle, description: isLimited ? copy.rateLimited : copy.unavailable }
}

function makerKnownOf(payload: TalvrennBoardPayload): boolean {
  // Without a ready client this is false as well, and the header then disables the makers switch
  // and shows 'overall'.
  return readyClientOf(payload)?.makerKnown ?? false
}
