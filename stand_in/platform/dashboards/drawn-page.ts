/*
 * Makes a board page from a fixed specification, reading its sources again on each `read`. The
 * entries from `bindPage` pass through `change` one by one and are put back beside the rest of the
 * bound answer, and the result is wrapped as a draw. The specification itself is never altered.
 */
import type { A2uiBoundSource } from '../../../src/web_parts/board/contract/bound-answer'
import type { A2uiControlValues } from '../../../src/web_parts/board/contract/control-values'
import type { A2uiSurfaceSpec } from '../../../src/web_parts/board/contract/surface-spec'
import { weekStartOf } from '../../../src/web_parts/board/series/weeks/iso-weeks'
import { bindPage } from './bind-page'
import type { BoardPage } from './board'

/** A page that draws a specification with the data of the moment. `change` replaces what was read for an entry. */
export function drawnPage(
  name: string,
  spec: A2uiSurfaceSpec,
  {
    controlValues = {},
    change = (_key, entry) => entry,
  }: {
    readonly controlValues?: A2uiControlValues
    /**
     * Gets failed entries as well as good ones, so it can turn either into the other.
     */
    readonly change?: (key: string, entry: A2uiBoundSource) => A2uiBoundSource
  } = {},
): BoardPage {
  return {
    name,
    async read(state, caller) {
      const { sources, ...answer } = await bindPage(state, caller, spec, controlValues)
      const changed = Object.entries(sources).map(([key, entry]) => [key, change(key, entry)])
      const bound = { ...answer, sources: Object.fromEntries(changed) }
      // The day is taken in UTC: 10:00 UTC on 2026-03-11 gives the week of Monday 2026-03-09.
      const weekStart = weekStartOf(new Date(state.now()).toISOString().slice(0, 10))
      const page = { format: 'a2ui', spec, bound }
      return { draw: { weekStart, page, controlValues, theme: null, brand: null } }
    },
  }
}
