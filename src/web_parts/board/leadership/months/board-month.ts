import { monthLabel } from '../../contract/board-days'
import { nextMonthOf } from '../../contract/board-months'
import { type A2uiBound, isA2uiSourceDenied } from '../../contract/bound-answer'
import { ownEntry } from '../../contract/surface-spec'
import { LEADERSHIP_BOARD_WIDE_MONTH } from '../editing/save-requests'
import {
  boardMonthOf,
  boardMonthsOf,
  type DrawnMonth,
  drawnOfPayload,
  leadershipBoardViewOf,
  parseLeadershipBoardThrottled,
} from '../payload/leadership-payload'

export const LEADERSHIP_BOARD_MONTH_UNSAVED_TOOLTIP = 'Other months show in Vemra on the web.'

/** The button with which a reader picks the month of the whole board. Months are "2026-03". */
export type MonthPill = {
  readonly label: string
  readonly months: readonly string[]
  readonly selected: string
  readonly busy: boolean
  /** A chosen month is on its way. */
  readonly loading: boolean
  /** Why the pill can't be used, or `null`. */
  readonly disabledReason: string | null
  readonly choose: (month: string) => void
}

/** What the page is handed for its month. */
export type BoardMonth = {
  readonly drawn: DrawnMonth
  readonly pill: MonthPill
  /** What is special about the month. */
  readonly note: string | null
  /** Hears the month for which a change was stored. */
  readonly markStored: (month: string) => void
  /** Reads the sheet again. */
  readonly reread?: { readonly busy: boolean; readonly disabledReason: string | null; readonly run: () => void }
}

/** From what the comparisons of a board start. */
export type CompareHeader = {
  readonly month: string
  readonly months: readonly string[]
  readonly carriedFrom?: string
  readonly carriedMonths?: readonly string[]
}

/** The month that an answer holds. `null` when there is nothing to draw of the board. */
export function drawnFromAnswer(bound: A2uiBound, source: string, month: string): DrawnMonth | null {
  const entry = ownEntry(bound.sources, source)
  if (!entry || isA2uiSourceDenied(entry)) return null
  if (!entry.ok) return { kind: 'problem', month, error: entry.error }
  if (parseLeadershipBoardThrottled(entry.data)) return null
  return drawnOfPayload(entry.data, boardMonthOf(entry.data) ?? month)
}

/**
 * The months whose reads are outdated by a change. The month after compares itself with the changed one, and carried
 * months show the rows of the sheet's latest month. `months` are those that the board offers, newest first.
 */
export function monthsOutdatedBy(
  month: string,
  months: readonly string[],
  carriedMonths: readonly string[] = [],
): string[] {
  if (month === LEADERSHIP_BOARD_WIDE_MONTH) return [...months]
  const oldestCarried = carriedMonths.at(-1)
  const latestOnSheet =
    oldestCarried && months.find((offered) => !carriedMonths.includes(offered) && offered < oldestCarried)
  const carried = month === latestOnSheet ? carriedMonths : []
  return [...new Set([month, nextMonthOf(month), ...carried])]
}

/** Says that a month shows the rows of an earlier one, or nothing. */
export function carriedMonthNoteOf(drawn: DrawnMonth): string | null {
  const view = drawn.kind === 'board' ? leadershipBoardViewOf(drawn.data) : null
  if (!view?.header.carriedFrom) return null
  const { month, carriedFrom } = view.header
  return carriedBoardMonthNotice(monthLabel(month), monthLabel(carriedFrom), view.harvest?.status === 'read')
}

function carriedBoardMonthNotice(picked: string, rows: string, hoursRead: boolean): string {
  const hours = hoursRead ? ` Hours are ${picked}’s, from Harvest.` : ` ${picked}’s Harvest hours could not be read.`
  return `${picked} is not on the sheet yet, so the sheet’s ${rows} rows are shown.${hours}`
}

/** The month of a board that was handed over whole: nothing else can be read. */
export function givenBoardMonth(data: unknown): BoardMonth {
  const month = boardMonthOf(data) ?? ''
  const drawn = drawnOfPayload(data, month)
  return {
    drawn,
    pill: {
      label: monthLabel(month),
      months: boardMonthsOf(data),
      selected: month,
      busy: false,
      loading: false,
      disabledReason: LEADERSHIP_BOARD_MONTH_UNSAVED_TOOLTIP,
      choose() {},
    },
    note: carriedMonthNoteOf(drawn),
    markStored() {},
  }
}

export function compareHeaderOfPayload(data: unknown): CompareHeader | null {
  const header = leadershipBoardViewOf(data)?.header
  if (!header) return null
  const { month, months = [month], carriedFrom, carriedMonths } = header
  return { month, months, ...(carriedFrom && { carriedFrom }), ...(carriedMonths && { carriedMonths }) }
}
