import type { A2uiSurfaceSpec } from '../contract/surface-spec'
import { isA2uiDerivedDescriptor, ownEntry } from '../contract/surface-spec'

/** The params that an entry was read with: its own, with the rows that the tables over it ask for. */
// Not built yet.
export function a2uiTableReadParamsOf(
  spec: A2uiSurfaceSpec,
  key: string,
): Readonly<Record<string, unknown>> | undefined {
  const entry = ownEntry(spec.dataModel.sources, key)
  return entry && !isA2uiDerivedDescriptor(entry) ? entry.params : undefined
}
