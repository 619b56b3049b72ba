/*
 * Decides which board a call belongs to and what score it gets, and turns scores into grades,
 * links, tiles and trends. Nothing is stored: a score is drawn from a random source seeded with
 * the call's id, so lists, averages and links agree on it. Null stands for "no score" all the way
 * through.
 */
import type { AnalyzerTrend } from '../../../../src/bridge/calls/call-analyzer'
import { stableId } from '../../company/stable-id'
import { CALL_TAGS, type RecordedCall, seededRandom } from '../create-call-history'

export const CLIENT_BOARD = { id: stableId('analyzer view', 'clients'), name: 'Client calls' }
export const STANDUP_BOARD = { id: stableId('analyzer view', 'standups'), name: 'Team standups' }

/**
 * Must stay sorted from high to low, as `gradeOf` takes the first entry that the score reaches: 84
 * misses 85 and gets a B.
 */
const GRADES = [
  { from: 85, grade: 'A', label: 'Strong' },
  { from: 70, grade: 'B', label: 'Good' },
  { from: 55, grade: 'C', label: 'Mixed' },
  { from: 0, grade: 'D', label: 'Weak' },
]

/** The board that scores a call: project calls go to one, the studio's own meetings to the other. */
export function boardOf({ notes, tag, client, workspaceId }: RecordedCall) {
  // Calls without finished notes, or with a `workspaceId`, are on no board. After that the project
  // tag decides, even without a client; an untagged call with a client isn't scored.
  if (notes !== 'succeeded' || workspaceId) return null
  if (tag?.id === CALL_TAGS.project.id) return CLIENT_BOARD
  return client ? null : STANDUP_BOARD
}

/** From 48 to 96, and always the same for a call. */
export function scoreOf({ id }: RecordedCall): number {
  const random = seededRandom('score', id)
  return 48 + random(25) + random(25)
}

export function averageScore(calls: readonly RecordedCall[]): number | null {
  return calls.length === 0 ? null : Math.round(calls.reduce((sum, call) => sum + scoreOf(call), 0) / calls.length)
}

/**
 * The null check matters: in JavaScript `null >= 0` is true, so a missing score would get a D.
 */
export const gradeOf = (score: number | null) => GRADES.find(({ from }) => score !== null && score >= from) ?? null

export function scorecardLinkOf(call: RecordedCall) {
  const board = boardOf(call)
  const grade = gradeOf(scoreOf(call))?.grade
  return board && { href: `/dashboards/${board.id}/calls/${call.id}`, boardName: board.name, grade }
}

export function tile(label: string, value: string | number | null, suffix: string | null, detail: string | null) {
  // A value of 0 is shown as 0. Only null becomes a dash, and then loses its suffix.
  return { id: label, label, value: String(value ?? '—'), suffix: value === null ? null : suffix, detail }
}

/** The newest value is the headline, and is compared with the one before it. */
export function trendOf(label: string, points: AnalyzerTrend['points']): AnalyzerTrend {
  // Points without a score are skipped, so the comparison may reach back further than one point.
  const scored = points.flatMap(({ label, value }) => (value === null ? [] : [{ label, value }]))
  const [last, before] = scored.toReversed()
  // With 68 and then 72 the change is 4, which reads "Up 4 since" and the earlier label. With
  // fewer than two scores it is undefined.
  const change = last && before && last.value - before.value
  const changeText =
    change === undefined
      ? 'No earlier scores'
      : `${change === 0 ? 'No change' : `${change > 0 ? 'Up' : 'Down'} ${Math.abs(change)}`} since ${before?.label}`
  const summary = scored.map((point) => `${point.label}: ${point.value}`).join(', ') || null
  return { label, headline: last ? String(last.value) : null, changeText, points, summary }
}
