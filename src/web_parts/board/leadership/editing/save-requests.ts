import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import {
  leadershipOverrideSchema,
  type OverrideOperation,
  type OverrideTarget,
  type StoredOverride,
  storedOverrideSchema,
  targetIdOf,
} from '../overrides/leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../overrides/override-fields'
import type { OverrideConflict } from './conflicts'

/** The requests with which changes of a board are saved, and what the server answers. */

/** Stands in place of a month for what holds for all of them. */
export const LEADERSHIP_BOARD_WIDE_MONTH = 'board'

const targetShape = leadershipOverrideSchema.pick({ entity: true, key: true, field: true }).shape
const conflictSchema = z.object({ ...targetShape, current: storedOverrideSchema.nullable() })
const savedSchema = z.object({ overrides: z.array(storedOverrideSchema) })
const conflictedSchema = z.object({ conflicts: readableList(conflictSchema) })

export function leadershipOverridesUrl(dashboardId: string): string {
  return `/api/dashboards/${encodeURIComponent(dashboardId)}/leadership-overrides`
}

/** The commissions scale is one for the whole board. Everything else belongs to its month. */
export function saveMonthOf(operations: readonly OverrideTarget[], month: string): string {
  return operations.every(({ key }) => key === ZELNOR_COMMISSIONS_SCALE_KEY) ? LEADERSHIP_BOARD_WIDE_MONTH : month
}

/** The answer's JSON, or `null`. */
export async function bodyOf(response: Response): Promise<unknown> {
  return response.json().catch(() => null)
}

/** The stored rows. `null` unless there is one for every cell that was sent. */
export function parseSaveAnswer(body: unknown, sent: readonly OverrideOperation[]): readonly StoredOverride[] | null {
  const read = savedSchema.safeParse(body)
  if (!read.success) return null
  const { overrides } = read.data
  const stored = new Set(overrides.map(targetIdOf))
  return sent.every((operation) => stored.has(targetIdOf(operation))) ? overrides : null
}

/** `null` when the answer tells of no conflict. */
export function parseConflicts(body: unknown): readonly OverrideConflict[] | null {
  const conflicts = conflictedSchema.safeParse(body).data?.conflicts ?? []
  return conflicts.length > 0 ? conflicts : null
}
