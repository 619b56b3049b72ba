import type { OverrideTarget } from '../overrides/leadership-override'
import { targetIdOf } from '../overrides/leadership-override'
import { activeVersion } from './local-operations'
import type { OverrideStore } from './override-store'

/** By cell: the version in force when its edit began. `null` is no change, and a missing cell has no edit. */
export function createBaseVersions(store: () => OverrideStore) {
  const versions = new Map<string, number | null>()
  return {
    begin: (target: OverrideTarget) => void versions.set(targetIdOf(target), activeVersion(store().confirmed, target)),
    cancel: (target: OverrideTarget) => void versions.delete(targetIdOf(target)),
    /** Once. `undefined` when no edit began. */
    takeBase(target: OverrideTarget): number | null | undefined {
      const id = targetIdOf(target)
      const base = versions.get(id)
      versions.delete(id)
      return base
    },
    forgetAll: () => versions.clear(),
  }
}
