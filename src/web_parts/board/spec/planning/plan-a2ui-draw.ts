import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiSurface } from '../catalogue/component-schema'
import { A2UI_NO_PLAN, type A2uiDrawPlan } from './draw-plan'

type PlanOptions = { readonly asksSoFar: number; readonly interactive: boolean; readonly wide: boolean }

/** Decides for each card whether its data can be drawn as the specification says. */
// Not built yet.
export function planA2uiDraw(_spec: A2uiSurface, _bound: A2uiBound | null, _options: PlanOptions): A2uiDrawPlan {
  return A2UI_NO_PLAN
}
