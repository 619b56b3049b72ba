/*
 * Works out how a board's controls bear on a card: what its changes are measured against, whether
 * a file is compared, and which store or attribution model it shows. The spec tells which controls
 * exist and which of them an entry depends on, while the bound answer tells what they were drawn
 * as. The functions join the two by control key and keep nothing between calls.
 */
import type { A2uiBound } from '../contract/bound-answer'
import { A2UI_PREVIOUS_PERIOD, type A2uiBenchmark } from '../contract/control-values'
import type { ResolvedControl, ResolvedControlOf } from '../contract/resolved-controls'
import {
  type A2uiSourceLeaf,
  type A2uiSurfaceSpec,
  a2uiSourceEntryOf,
  isA2uiDerivedDescriptor,
} from '../contract/surface-spec'
import { userFileLeaf } from '../data/datasets/dataset-window'
import { leafBenchmarkUnderControls } from './days/benchmarks'
import { drawnOfKind } from './picker-values'

/** What a board's choices mean for one of its cards. `pointer` names the card's entry. */

export type StoreCardsChoice = {
  readonly controlKey: string
  readonly choices: readonly string[]
  /** `null` for all stores. */
  readonly shown: string | null
  readonly drawn: ResolvedControlOf<'store'>
}

export type AttributionModelChoice = {
  readonly controlKey: string
  readonly choices: readonly string[]
  readonly shown: string
  readonly drawn: ResolvedControlOf<'attributionModel'>
}

/**
 * A derived entry gives `null`, just like a pointer that finds no entry.
 */
function leafOf(spec: A2uiSurfaceSpec, pointer: string): A2uiSourceLeaf | null {
  const entry = a2uiSourceEntryOf(spec, pointer)
  return entry && !isA2uiDerivedDescriptor(entry) ? entry : null
}

/**
 * Keys come in declaration order, which matters to the callers that use only the first.
 */
function keysOfKind(spec: A2uiSurfaceSpec, kind: ResolvedControl['kind']): string[] {
  return Object.entries(spec.controls ?? {}).flatMap(([key, control]) => (control.kind === kind ? [key] : []))
}

/** What the entry's changes are measured against. `null` for nothing. */
export function a2uiLeafBenchmark(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): A2uiBenchmark | null {
  const leaf = leafOf(spec, pointer)
  // Without drawn controls, or for a derived or unknown entry, the previous period applies. `null`
  // can come only from the controls, as when a followed switch is off.
  return bound.controls && leaf ? leafBenchmarkUnderControls(leaf, bound.controls) : A2UI_PREVIOUS_PERIOD
}

/** Whether the board compares a card over the attached file. `null` when that is left to the card. */
export function a2uiFileCompareSwitch(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): 'on' | 'off' | null {
  const declared = keysOfKind(spec, 'compare')
  // A file may also depend on controls of other kinds, and those say nothing about comparing.
  const keys = (userFileLeaf(spec, pointer)?.dependsOnControls ?? []).filter((key) => declared.includes(key))
  if (keys.length === 0) return null
  // One followed switch that is on is enough. A switch that wasn't drawn counts as off.
  return keys.some((key) => drawnOfKind(key, bound.controls, 'compare')?.on) ? 'on' : 'off'
}

/** The board's store control, for cards that each stand for a store. */
export function a2uiStoreCardsChoiceOf(spec: A2uiSurfaceSpec, bound: A2uiBound): StoreCardsChoice | null {
  const [controlKey] = keysOfKind(spec, 'store')
  const drawn = controlKey === undefined ? null : drawnOfKind(controlKey, bound.controls, 'store')
  if (controlKey === undefined || !drawn?.choices?.length) return null
  const { store, choices } = drawn
  // A drawn store outside the choices falls back to all stores: with `['a.example']` to choose
  // from, `b.example` gives `shown: null`.
  return { controlKey, choices, shown: store !== null && choices.includes(store) ? store : null, drawn }
}

export function a2uiAttributionModelChoiceOf(
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  pointer: string,
): AttributionModelChoice | null {
  const [controlKey] = keysOfKind(spec, 'attributionModel')
  // The entry itself must follow the control, so derived entries get no choice of a model. Only
  // the first control of this kind is looked at.
  if (controlKey === undefined || !leafOf(spec, pointer)?.dependsOnControls?.includes(controlKey)) return null
  const drawn = drawnOfKind(controlKey, bound.controls, 'attributionModel')
  return drawn && { controlKey, choices: drawn.choices, shown: drawn.model, drawn }
}
