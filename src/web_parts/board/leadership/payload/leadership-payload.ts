import { z } from 'zod'
import { monthLabel } from '../../contract/board-days'
import { isRecord } from '../../contract/bound-answer'
import { textOrNull, textsOf } from '../../contract/payload-readers'
import {
  type BoardHeadlineFigures,
  headlineFiguresSchema,
  type LeadershipBoardView,
  parseLeadershipBoardView,
} from '../view/leadership-board-view'
import { type LeadershipBoardEditing, leadershipBoardEditingSchema } from './leadership-source'

/** Reads the payload of the leadership board: `{board, viewerMayEdit?, editing?, baselines?, throttled?}`. */

export function leadershipBoardViewOf(payload: unknown): LeadershipBoardView | null {
  return isRecord(payload) ? parseLeadershipBoardView(payload.board) : null
}

/** `null` when the board can't be changed. */
export function leadershipBoardEditingOf(payload: unknown): LeadershipBoardEditing | null {
  return isRecord(payload) ? (leadershipBoardEditingSchema.safeParse(payload.editing).data ?? null) : null
}

export function viewerMayEditOf(payload: unknown): boolean {
  return isRecord(payload) && payload.viewerMayEdit === true
}

/** What the page shows of a month: the payload of its board, or why there is none. */
export type DrawnMonth =
  | { readonly kind: 'board'; readonly data: unknown }
  | { readonly kind: 'problem'; readonly month: string; readonly error: string; readonly title?: string }

export function drawnOfPayload(payload: unknown, month: string): DrawnMonth {
  if (!parseLeadershipBoardThrottled(payload)) return { kind: 'board', data: payload }
  return { kind: 'problem', month, error: `Harvest would not read ${month ? monthLabel(month) : 'it'} right now.` }
}

/** The month that the payload's board shows. */
export function boardMonthOf(payload: unknown): string | null {
  return textOrNull(headerOf(payload)?.month)
}

/** The months that the board offers, or else its own. */
export function boardMonthsOf(payload: unknown): readonly string[] {
  const months = textsOf(headerOf(payload)?.months)
  const month = boardMonthOf(payload)
  return months.length > 0 || month === null ? months : [month]
}

function headerOf(payload: unknown): Readonly<Record<string, unknown>> | null {
  const board = isRecord(payload) ? payload.board : null
  const header = isRecord(board) ? board.header : null
  return isRecord(header) ? header : null
}

/** `figures` come with the status "ok" alone. */
export type LeadershipBaseline = { readonly status: string; readonly figures?: BoardHeadlineFigures }
export type LeadershipBoardBaselines = { readonly baselines: Readonly<Record<string, LeadershipBaseline>> }

const baselineSchema = z.union([
  z.object({ status: z.literal('ok'), figures: headlineFiguresSchema }),
  z
    .object({ status: z.string() })
    .transform(({ status }): LeadershipBaseline => ({ status: status === 'ok' ? 'unreadable' : status })),
])

/** The figures of the months that a board is compared with. */
export function parseLeadershipBoardBaselines(payload: unknown): LeadershipBoardBaselines | null {
  if (!isRecord(payload) || !isRecord(payload.baselines)) return null
  const months = Object.entries(payload.baselines).map(([month, entry]) => {
    const baseline: LeadershipBaseline = baselineSchema.safeParse(entry).data ?? { status: 'unreadable' }
    return [month, baseline] as const
  })
  return { baselines: Object.fromEntries(months) }
}

export type LeadershipBoardThrottled = { readonly throttled: true }

/** The month wasn't read, because Harvest takes no more requests for now. */
export function parseLeadershipBoardThrottled(payload: unknown): LeadershipBoardThrottled | null {
  return isRecord(payload) && payload.throttled === true ? { throttled: true } : null
}
