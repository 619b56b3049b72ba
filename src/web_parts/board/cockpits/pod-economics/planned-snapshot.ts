import type { PodEconomicsSnapshot } from './pod-economics-view'

export type PodEconomicsMode = 'today' | 'planned'

/** What is picked before anybody picks. */
export const DEFAULT_PLANNED_SNAPSHOT = 'planned'

/** The picked plan, or else the first one. Null for today's figures. */
export function plannedSnapshot(
  snapshots: readonly PodEconomicsSnapshot[],
  mode: PodEconomicsMode,
  pick: string,
): PodEconomicsSnapshot | null {
  if (mode === 'today') return null
  return snapshots.find(({ id }) => id === pick) ?? snapshots.find(({ live }) => !live) ?? null
}
