import type { Audience, MakerChoice, TalvrennBoardPayload } from '../records'
import { readyClientOf } from '../records'

/**
 * The server can answer with a board that it is still filling: first it warms up, then earlier weeks come, then pictures.
 * The app asks again from time to time, and in each of these stages only so often.
 */

/** What one read asks for. */
export type BoardChoice = {
  readonly audience: Audience
  /** `null` for the latest one. */
  readonly week: string | null
  readonly makers: MakerChoice
}

type FillStage = 'warming' | 'weeks' | 'pictures'

/** How often a choice was read again in each stage. */
export type FillCounts = { readonly key: string } & Readonly<Record<FillStage, number>>

const FILL_RULES: Readonly<Record<FillStage, { readonly maxRounds: number; readonly firstWaitMs: number }>> = {
  warming: { maxRounds: 12, firstWaitMs: 5_000 },
  weeks: { maxRounds: 10, firstWaitMs: 5_000 },
  pictures: { maxRounds: 5, firstWaitMs: 10_000 },
}
/** Each wait is longer than the one before, up to this one. */
const LONGEST_WAIT_MS = 30_000
const WAIT_GROWTH = 1.25

const FILLING_REASONS = ['clients_pending', 'weeks_pending', 'pictures_pending']

/** Tells any two choices apart. */
export function talvrennBoardKeyPart({ audience, week, makers }: BoardChoice): string {
  return `creative:${audience}:${week ?? 'latest'}:${makers}`
}

export function noFillRounds(key: string): FillCounts {
  return { key, warming: 0, weeks: 0, pictures: 0 }
}

/** Counts one more read of a board that isn't complete. */
export function withFillRound(counts: FillCounts, key: string, shown: TalvrennBoardPayload): FillCounts {
  const current = counts.key === key ? counts : noFillRounds(key)
  const stage = fillStage(shown)
  return { ...current, [stage]: current[stage] + 1 }
}

export function fillRoundsOf(counts: FillCounts, key: string, payload: TalvrennBoardPayload): number {
  return counts.key === key ? counts[fillStage(payload)] : 0
}

export function maxFillRounds(payload: TalvrennBoardPayload): number {
  return FILL_RULES[fillStage(payload)].maxRounds
}

export function fillInterval(payload: TalvrennBoardPayload, rounds: number): number {
  return Math.min(LONGEST_WAIT_MS, FILL_RULES[fillStage(payload)].firstWaitMs * WAIT_GROWTH ** rounds)
}

export function isWarming(payload: TalvrennBoardPayload): boolean {
  return payload.state === 'unavailable' && payload.reason === 'warming'
}

export function talvrennBoardStillFilling(payload: TalvrennBoardPayload): boolean {
  return isWarming(payload) || reasonsOf(payload).some((reason) => FILLING_REASONS.includes(reason))
}

function fillStage(payload: TalvrennBoardPayload | undefined): FillStage {
  if (!payload) return 'pictures'
  const reasons = reasonsOf(payload)
  if (reasons.includes('weeks_pending')) return 'weeks'
  return isWarming(payload) || reasons.includes('clients_pending') ? 'warming' : 'pictures'
}

function reasonsOf(payload: TalvrennBoardPayload): readonly string[] {
  return payload.state === 'board' ? (payload.partial?.reasons ?? []) : []
}

/** Whether a payload shows a choice already, so that nothing has to be read for it. */
export function payloadDrawsChoice(payload: TalvrennBoardPayload, { audience, week, makers }: BoardChoice): boolean {
  if (payload.state !== 'board') return true
  if (payload.audience !== audience) return false
  if (audience === 'internal') return true
  if (payload.makers !== makers) return false
  const client = readyClientOf(payload)
  if (!client) return true
  return week === null ? client.isLatestWeek : client.selectedWeek.start === week
}
