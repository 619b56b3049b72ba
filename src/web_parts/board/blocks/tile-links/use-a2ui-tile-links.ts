import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'
import type { A2uiTileToggles } from './tile-toggles'

const NOTHING_HIDDEN: ReadonlySet<string> = new Set()
const NO_TOGGLES: A2uiTileToggles = { stateOf: () => null, toggle() {}, linkedCharts: new Set() }

/** Which charts the tick boxes of a board's figures hide, and the tick boxes themselves. */
// Not built yet.
export function useA2uiTileLinks(_spec: A2uiSurface, _bound: A2uiBound) {
  return { view: { hidden: NOTHING_HIDDEN }, toggles: NO_TOGGLES }
}
