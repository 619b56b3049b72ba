import {
  type LeadershipOverride,
  type OverrideOperation,
  type OverrideTarget,
  type StoredOverride,
  targetIdOf,
} from '../overrides/leadership-override'

/** Stands as the author of what isn't confirmed yet. */
export const OPTIMISTIC_AUTHOR = 'You'

/** By cell. A list of changes holds at most one for each. */
export function changesByCell(changes: readonly LeadershipOverride[]): Map<string, LeadershipOverride> {
  return new Map(changes.map((change) => [targetIdOf(change), change]))
}

/** The version in force on a cell, or `null`. */
export function activeVersion(changes: readonly LeadershipOverride[], target: OverrideTarget): number | null {
  const { entity, key, field } = target
  const change = changes.find((each) => each.key === key && each.field === field && each.entity === entity)
  return change?.version ?? null
}

/** The changes as they will be once these operations are stored. */
export function applyOperationsLocally(
  changes: readonly LeadershipOverride[],
  operations: readonly OverrideOperation[],
  at: string,
  author: string,
): LeadershipOverride[] {
  const applied = changesByCell(changes)
  for (const operation of operations) {
    const { op, entity, key, field } = operation
    const id = targetIdOf(operation)
    const existing = applied.get(id)
    const stamp = {
      ...{ entity, key, field },
      version: (existing?.version ?? 0) + 1,
      updatedBy: null,
      updatedByName: author,
      updatedAt: at,
    }
    if (op === 'reset') {
      applied.delete(id)
    } else if (op === 'set') {
      const { value, madeAgainst, previousValue } = operation
      applied.set(id, { ...stamp, value, madeAgainst, previousValue })
    } else if (existing) {
      applied.set(id, { ...existing, ...stamp, madeAgainst: operation.madeAgainst })
    }
  }
  return [...applied.values()]
}

/** The change that a stored row puts in force. */
export function activeOf({ cleared: _cleared, ...change }: StoredOverride): LeadershipOverride {
  return change
}
