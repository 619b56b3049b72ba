import type { A2uiBound } from '../contract/bound-answer'
import { A2UI_PREVIOUS_PERIOD, type A2uiBenchmark } from '../contract/control-values'
import type { DeclaredControlKind } from '../contract/declared-controls'
import type { ResolvedControlOf, ResolvedControls } from '../contract/resolved-controls'
import {
  type A2uiNode,
  type A2uiSurfaceSpec,
  a2uiSourceEntryOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../contract/surface-spec'

/** How a board's choices reach its cards. */

export type StoreCardsChoice = {
  readonly controlKey: string
  readonly choices: readonly string[]
  readonly shown: string | null
  readonly drawn: ResolvedControlOf<'store'>
}

export type AttributionModelChoice = {
  readonly controlKey: string
  readonly choices: readonly string[]
  readonly shown: string
  readonly drawn: ResolvedControlOf<'attributionModel'>
}

/** For an entry that follows the board's attribution model. */
export function a2uiAttributionModelChoiceOf(
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  pointer: string,
): AttributionModelChoice | null {
  const controlKey = declaredKeyOf(spec, 'attributionModel')
  const entry = a2uiSourceEntryOf(spec, pointer)
  if (controlKey === undefined || !entry || isA2uiDerivedDescriptor(entry)) return null
  const drawn = ownEntry(bound.controls, controlKey)
  if (!entry.dependsOnControls?.includes(controlKey) || drawn?.kind !== 'attributionModel') return null
  return { controlKey, choices: drawn.choices, shown: drawn.model, drawn }
}

// Not built yet.
export function a2uiViewBoardNoticeOf(
  _components: readonly A2uiNode[],
  _controls: ResolvedControls | undefined,
  _answered: boolean,
): string | null {
  return null
}

// Not built yet.
export function a2uiBoardChoiceNoteFor(
  _spec: A2uiSurfaceSpec,
  _bound: A2uiBound,
  _pointer: string,
  _options: { readonly picksStore?: boolean } = {},
): string | null {
  return null
}

// Not built yet.
export function a2uiCompareIsOff(_spec: A2uiSurfaceSpec, _bound: A2uiBound, _pointer: string): boolean {
  return false
}

// Not built yet.
export function a2uiLeafBenchmark(_spec: A2uiSurfaceSpec, _bound: A2uiBound, _pointer: string): A2uiBenchmark | null {
  return A2UI_PREVIOUS_PERIOD
}

// Not built yet.
export function a2uiFileCompareSwitch(
  _spec: A2uiSurfaceSpec,
  _bound: A2uiBound,
  _pointer: string,
): 'on' | 'off' | null {
  return null
}

/** The board's store control, as the cards of its stores use it. */
export function a2uiStoreCardsChoiceOf(spec: A2uiSurfaceSpec, bound: A2uiBound): StoreCardsChoice | null {
  const controlKey = declaredKeyOf(spec, 'store')
  const drawn = controlKey === undefined ? undefined : ownEntry(bound.controls, controlKey)
  if (controlKey === undefined || drawn?.kind !== 'store' || !drawn.choices?.length) return null
  const { store, choices } = drawn
  return { controlKey, choices, shown: store !== null && choices.includes(store) ? store : null, drawn }
}

function declaredKeyOf({ controls = {} }: A2uiSurfaceSpec, kind: DeclaredControlKind): string | undefined {
  return Object.keys(controls).find((key) => controls[key]?.kind === kind)
}

// Not built yet.
export function a2uiSourceHiddenNodeIds(
  _components: readonly A2uiNode[],
  _drawn: ResolvedControlOf<'source'> | null,
): ReadonlySet<string> {
  return new Set()
}
