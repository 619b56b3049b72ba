import { monthLabel } from '../../../contract/board-days'
import { compareHeaderOfPayload, monthsOutdatedBy } from '../../months/board-month'
import { BoardMonthReadError } from '../../months/read-board-month'
import { boardMonthOf, boardMonthsOf, type DrawnMonth, drawnOfPayload } from '../../payload/leadership-payload'

/**
 * The months of a saved board. It starts with the one that came with the page. Another one is read when it is chosen, and
 * kept for a while. Only the newest choice lands; until then, and for a re-read of the sheet, the old figures stay.
 */
export type BoardMonthsState = {
  readonly drawn: DrawnMonth
  /** Newest first, as the last board offered them. */
  readonly offered: readonly string[]
  readonly reading: 'month' | 'sheet' | null
}

/** Somebody else may have changed a month by then. */
const KEPT_MS = 5 * 60_000

type Host = {
  readonly read: (month: string, refresh: boolean, signal: AbortSignal) => Promise<DrawnMonth | null>
  readonly now: () => number
  /** The figures stay, so the page has no place for it. */
  readonly onSheetNotRead: (message: string) => void
}

export function createBoardMonths(served: unknown, { read, now, onSheetNotRead }: Host) {
  const listeners = new Set<() => void>()
  const kept = new Map<string, { readonly drawn: DrawnMonth; readonly readAt: number }>()
  let latestServed = served
  let state: BoardMonthsState = { ...stateOf(served), reading: null }
  let running: AbortController | undefined
  /** The chosen month while it is read, or the one on screen. Empty while the payload names none. */
  let wanted = shownMonthOf(state.drawn)
  /** Rises with every change that is stored. What was read before may lack it. */
  let storedCount = 0
  keep(state.drawn)

  function set(next: Partial<BoardMonthsState>) {
    state = { ...state, ...next }
    for (const listener of listeners) listener()
  }
  function keep(drawn: DrawnMonth) {
    const month = drawn.kind === 'board' ? boardMonthOf(drawn.data) : null
    if (month) kept.set(month, { drawn, readAt: now() })
  }
  function stop() {
    running?.abort()
    running = undefined
    wanted = shownMonthOf(state.drawn)
    if (state.reading) set({ reading: null })
  }

  async function start(month: string, reading: 'month' | 'sheet') {
    stop()
    const own = new AbortController()
    running = own
    wanted = month
    set({ reading })
    const storedBefore = storedCount
    const drawn = await read(month, reading === 'sheet', own.signal)
      .then((answer) => answer ?? problemOf(month, 'The answer has no board for this month.'))
      .catch((failure: unknown) => problemOf(month, reasonOf(failure)))
    if (running !== own) return
    running = undefined
    if (reading === 'sheet' && drawn.kind === 'problem') {
      set({ reading: null })
      return onSheetNotRead(`Couldn’t read the sheet again. ${drawn.error}`)
    }
    if (reading === 'sheet') kept.clear() // The other months have rows of the old sheet.
    if (storedCount === storedBefore) keep(drawn)
    const offered = drawn.kind === 'board' ? boardMonthsOf(drawn.data) : state.offered
    set({ drawn, offered, reading: null })
  }

  return {
    state: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },

    choose(month: string) {
      const known = kept.get(month)
      if (!known || now() - known.readAt > KEPT_MS) return void start(month, 'month')
      stop()
      wanted = month
      if (known.drawn !== state.drawn) set({ drawn: known.drawn })
    },

    rereadSheet: () => void start(shownMonthOf(state.drawn), 'sheet'),

    /** Forgets the months that a stored change makes outdated. The one on screen has the change already. */
    markStored(month: string) {
      storedCount += 1
      const { drawn, offered } = state
      const header = drawn.kind === 'board' ? compareHeaderOfPayload(drawn.data) : null
      for (const outdated of monthsOutdatedBy(month, offered, header?.carriedMonths)) kept.delete(outdated)
    },

    /** The page was read again. */
    receive(next: unknown) {
      if (next === latestServed) return
      latestServed = next
      kept.clear()
      const { drawn, offered } = stateOf(next)
      keep(drawn)
      const shown = shownMonthOf(state.drawn)
      if (shown && shown !== shownMonthOf(drawn)) return set({ offered })
      if (state.reading === 'sheet') stop()
      set({ drawn, offered })
    },

    /** The board has other controls, and nothing that was read before holds any more. `next` may have come with them. */
    readWithOtherControls(next: unknown) {
      const isServedAnew = next !== latestServed
      latestServed = next
      kept.clear()
      const { drawn, offered } = stateOf(next)
      if (isServedAnew) keep(drawn)
      if (wanted && (!isServedAnew || shownMonthOf(drawn) !== wanted)) return void start(wanted, 'month')
      stop()
      set({ drawn, offered })
    },

    stop,
  }
}

function stateOf(payload: unknown): Pick<BoardMonthsState, 'drawn' | 'offered'> {
  return { drawn: drawnOfPayload(payload, boardMonthOf(payload) ?? ''), offered: boardMonthsOf(payload) }
}

export function shownMonthOf(drawn: DrawnMonth): string {
  return drawn.kind === 'board' ? (boardMonthOf(drawn.data) ?? '') : drawn.month
}

function problemOf(month: string, error: string): DrawnMonth {
  return { kind: 'problem', month, error, title: `Couldn’t read ${monthLabel(month)}` }
}

function reasonOf(failure: unknown): string {
  const status = failure instanceof BoardMonthReadError ? failure.status : null
  if (failure instanceof BoardMonthReadError && failure.isHarvestBusy)
    return 'Harvest takes no more requests for now. Try again in a minute.'
  if (status === 429) return 'Too much is being read right now. Try again in a minute.'
  if (status === 403 || status === 404) return 'The server doesn’t give it to you.'
  return status === null
    ? 'No answer came that could be read. Choose the month to try again.'
    : 'The server has a problem. Try again later.'
}
