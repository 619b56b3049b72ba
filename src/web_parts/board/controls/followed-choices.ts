import type { A2uiBound } from '../contract/bound-answer'
import {
  type A2uiSourceLeaf,
  type A2uiSurfaceSpec,
  a2uiDescriptorLeaves,
  a2uiSourceEntryOf,
  isA2uiDerivedDescriptor,
} from '../contract/surface-spec'
import { leafHonoursControlKind } from '../data/registry/source-follows'
import { COMPARISON_COPY } from '../series/comparison/comparison-copy'
import type { PeriodComparison } from '../series/comparison/movement'
import { resolveA2uiPeriodComparison } from '../series/comparison/period-comparison'
import { withoutRowChanges } from '../series/comparison/row-changes'
import { drawnOfKind } from './picker-values'

/**
 * Which of a board's choices an entry follows. Cards, headings and notes all ask here. `pointer` names the entry, `key`
 * a control.
 */

/** A calculated figure never follows a filter: its other figures would stay unfiltered. */
export function followsFilter(spec: A2uiSurfaceSpec, pointer: string, key: string): boolean {
  const entry = a2uiSourceEntryOf(spec, pointer)
  if (!entry || isA2uiDerivedDescriptor(entry)) return false
  return follows(entry, key) && leafHonoursControlKind(entry.source, entry.params, 'filter')
}

export function followsStore(spec: A2uiSurfaceSpec, pointer: string, key: string): boolean {
  const leaves = leavesOf(spec, pointer)
  return leaves.length > 0 && leaves.every((leaf) => follows(leaf, key))
}

/** The address of the store that an entry was read for, as the board's readers chose it. `null` for all stores. */
export function a2uiFollowedStore(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): string | null {
  const stores = Object.keys(bound.controls ?? {}).flatMap((key) => {
    const store = drawnOfKind(key, bound.controls, 'store')?.store
    return store && followsStore(spec, pointer, key) ? [store] : []
  })
  return stores[0] ?? null
}

/** How the comparison switch that an entry follows was drawn. `null` for an entry that follows none. */
export function a2uiFollowedCompareSwitch(
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  pointer: string,
): 'on' | 'off' | null {
  const entry = a2uiSourceEntryOf(spec, pointer)
  const keys = entry && !isA2uiDerivedDescriptor(entry) ? (entry.dependsOnControls ?? []) : []
  const switches = keys.flatMap((key) => drawnOfKind(key, bound.controls, 'compare') ?? [])
  if (switches.length === 0) return null
  return switches.every(({ on }) => on) ? 'on' : 'off'
}

/** Whether the board compares the entry with nothing. */
export function a2uiCompareIsOff(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): boolean {
  return a2uiFollowedCompareSwitch(spec, bound, pointer) === 'off'
}

/** What was read for a board, without the changes of rows that it compares with nothing. */
export function a2uiBoundAsCompared(spec: A2uiSurfaceSpec, bound: A2uiBound): A2uiBound {
  const entries = Object.entries(bound.sources)
  if (!entries.some(([key]) => a2uiCompareIsOff(spec, bound, key))) return bound
  const sources = entries.map(([key, entry]) => {
    const isLeftOut = entry.ok && a2uiCompareIsOff(spec, bound, key)
    return [key, isLeftOut ? { ...entry, data: withoutRowChanges(entry.data) } : entry] as const
  })
  return { ...bound, sources: Object.fromEntries(sources) }
}

type ComparedFigure = {
  readonly source: string
  readonly data: unknown
  /** Nothing for the measure that the payload itself compares. */
  readonly measure?: string | null | undefined
  /** States the change of a rate in percent, too. */
  readonly isRelative?: boolean
}

/** How an entry's figure changed, or why no change is shown. */
export function a2uiComparisonUnderControls(
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  pointer: string,
  { source, data, measure, isRelative }: ComparedFigure,
): PeriodComparison {
  if (a2uiCompareIsOff(spec, bound, pointer)) return { kind: 'refused', reason: COMPARISON_COPY.compareOff }
  return resolveA2uiPeriodComparison(data, source, measure, isRelative)
}

export function leavesOf(spec: A2uiSurfaceSpec, pointer: string): readonly A2uiSourceLeaf[] {
  const entry = a2uiSourceEntryOf(spec, pointer)
  return entry ? a2uiDescriptorLeaves(entry) : []
}

export function follows({ dependsOnControls = [] }: A2uiSourceLeaf, key: string): boolean {
  return dependsOnControls.includes(key)
}
