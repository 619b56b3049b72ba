import type { A2uiBound } from '../contract/bound-answer'
import { A2UI_PREVIOUS_PERIOD, type A2uiBenchmark } from '../contract/control-values'
import type { ResolvedControlOf, ResolvedControls } from '../contract/resolved-controls'
import type { A2uiNode, A2uiSurfaceSpec } from '../contract/surface-spec'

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

// Not built yet.
export function a2uiAttributionModelChoiceOf(
  _spec: A2uiSurfaceSpec,
  _bound: A2uiBound,
  _pointer: string,
): AttributionModelChoice | null {
  return null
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

// Not built yet.
export function a2uiStoreCardsChoiceOf(_spec: A2uiSurfaceSpec, _bound: A2uiBound): StoreCardsChoice | null {
  return null
}

// Not built yet.
export function a2uiSourceHiddenNodeIds(
  _components: readonly A2uiNode[],
  _drawn: ResolvedControlOf<'source'> | null,
): ReadonlySet<string> {
  return new Set()
}
