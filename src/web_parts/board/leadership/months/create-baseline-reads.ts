import { startTimer } from '../../../../bridge/time/start-timer'
import type { AppQueryCache } from '../../../runtime/query/create-app-query-cache'
import type { WorkspaceKey } from '../../../runtime/query/query-keys'
import { ownEntry } from '../../contract/surface-spec'
import { LEADERSHIP_BOARD_WIDE_MONTH } from '../editing/save-requests'
import type { LeadershipBaseline, LeadershipBoardBaselines } from '../payload/leadership-payload'
import type { BoardHeadlineFigures } from '../view/leadership-board-view'
import { BoardBaselineReadError } from './read-board-baselines'

/** How often a set reads a month anew that was changed, or whose read was stopped, while it was read. */
const MAX_ROUNDS = 3

const MONTH_PART = 'baseline '
const SET_PART = 'baselines '

const baselineKeyPart = (month: string) => MONTH_PART + month
export const baselineSetKeyPart = (months: readonly string[]) => SET_PART + months.join(' ')

function baselineSetHolds(part: string, month: string): boolean {
  return part.startsWith(SET_PART) && part.slice(SET_PART.length).split(' ').includes(month)
}

export type FiguresByMonth = Readonly<Record<string, BoardHeadlineFigures>>

/** The board was left before the answer came. */
class BoardBaselineAborted extends Error {}

type Host = {
  readonly cache: AppQueryCache
  /** The key of one read of the board, by its last part. */
  readonly keyOf: (part: string) => WorkspaceKey
  /** The prefix of all such keys. */
  readonly allKey: WorkspaceKey
  readonly isFresh: (key: WorkspaceKey) => boolean
  readonly read: (months: readonly string[], signal: AbortSignal) => Promise<LeadershipBoardBaselines>
}

/**
 * The figures of other months, for both comparisons of one board. Each month is read once, however many sets hold it, and
 * kept by itself.
 */
export function createBaselineReads({ cache, keyOf, allKey, isFresh, read }: Host) {
  const pending = new Map<string, Promise<BoardHeadlineFigures>>()
  /** By month: the changes that were stored since the board was mounted. */
  const stored = new Map<string, number>()
  let controller = new AbortController()
  let stopAbortTimer: (() => void) | null = null

  const changesOf = (month: string) => (stored.get(month) ?? 0) + (stored.get(LEADERSHIP_BOARD_WIDE_MONTH) ?? 0)

  /** Returns the function for the unmount. A remount within the same task keeps the reads. */
  function mount() {
    stopAbortTimer?.()
    stopAbortTimer = null
    if (controller.signal.aborted) controller = new AbortController()
    return () => {
      const leaving = controller
      stopAbortTimer = startTimer(0, () => {
        leaving.abort()
        pending.clear()
      })
    }
  }

  function fetchMonths(months: readonly string[]) {
    const { signal } = controller
    const answer = read(months, signal).catch((error: unknown) => {
      throw signal.aborted ? new BoardBaselineAborted() : error
    })
    for (const month of months) {
      const changesBefore = changesOf(month)
      const reading = answer.then(({ baselines }) => {
        const entry = ownEntry(baselines, month)
        if (!entry?.figures) throw unreadable(month, entry?.status)
        if (changesOf(month) === changesBefore && !cache.isReleased()) {
          cache.setQueryData(keyOf(baselineKeyPart(month)), entry)
        }
        return entry.figures
      })
      pending.set(month, reading)
      const forgetPending = () => {
        if (pending.get(month) === reading) pending.delete(month)
      }
      reading.then(forgetPending, forgetPending)
    }
  }

  function keptFigures(month: string): BoardHeadlineFigures | undefined {
    const key = keyOf(baselineKeyPart(month))
    return isFresh(key) ? cache.getQueryData<LeadershipBaseline>(key)?.figures : undefined
  }

  /** The figures of all the months, or a `BoardBaselineReadError`: an average of some of them would be wrong. */
  async function readSet(months: readonly string[]): Promise<FiguresByMonth> {
    const figures = new Map<string, BoardHeadlineFigures>()
    let wanted = months
    for (let round = 0; round < MAX_ROUNDS && wanted.length > 0; round += 1) {
      const changesBefore = new Map(wanted.map((month) => [month, changesOf(month)]))
      const kept = new Map(wanted.map((month) => [month, keptFigures(month)]))
      const unkept = wanted.filter((month) => !kept.get(month))
      const missing = unkept.filter((month) => !pending.has(month))
      if (missing.length > 0) fetchMonths(missing)
      const reads = unkept.map((month) => pending.get(month) ?? Promise.reject(unreadable(month)))
      const settled = await Promise.allSettled(reads)
      const again = new Set<string>()
      for (const [month, known] of kept) if (known) figures.set(month, known)
      for (const [at, month] of unkept.entries()) {
        const outcome = settled[at]
        if (outcome?.status === 'fulfilled') figures.set(month, outcome.value)
        else if (outcome?.reason instanceof BoardBaselineAborted && !controller.signal.aborted) again.add(month)
        else throw outcome?.reason instanceof BoardBaselineReadError ? outcome.reason : unreadable(month)
      }
      wanted = wanted.filter((month) => again.has(month) || changesOf(month) !== changesBefore.get(month))
    }
    const unread = months.find((month) => !figures.has(month))
    if (unread !== undefined) throw unreadable(unread)
    return Object.fromEntries(figures)
  }

  /** A change was stored: what is kept of its month is outdated, and so is every set with it. */
  function markStored(month: string) {
    stored.set(month, (stored.get(month) ?? 0) + 1)
    const isWide = month === LEADERSHIP_BOARD_WIDE_MONTH
    if (isWide) pending.clear()
    else pending.delete(month)
    if (cache.isReleased()) return
    const keysOf = (holds: (part: string) => boolean) =>
      cache.entriesUnder(allKey).flatMap(({ queryKey }) => {
        const part = queryKey.at(-1)
        // `entriesUnder` lists keys of this workspace alone.
        return typeof part === 'string' && holds(part) ? [queryKey as WorkspaceKey] : []
      })
    // The months first: a set that is on screen reads again at once.
    const isOutdated = (part: string) => part === baselineKeyPart(month) || (isWide && part.startsWith(MONTH_PART))
    for (const key of keysOf(isOutdated)) cache.removeQueries(key)
    const holdsMonth = (part: string) => baselineSetHolds(part, month) || (isWide && part.startsWith(SET_PART))
    for (const key of keysOf(holdsMonth)) void cache.invalidateQueries(key)
  }

  return { mount, readSet, markStored }
}

function unreadable(month: string, status = 'unreadable'): BoardBaselineReadError {
  return new BoardBaselineReadError(month, status, `no figures for ${month}: ${status}`)
}
