import { currentA2uiWeekStart } from '../../../src/web_parts/board/contract/board-days'
import { A2UI_ACCESS_DENIED, type A2uiBoundSource } from '../../../src/web_parts/board/contract/bound-answer'
import type { A2uiControlValues } from '../../../src/web_parts/board/contract/control-values'
import type { A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'
import type { DashboardBlock } from '../../../src/web_parts/board/spec/legacy/dashboard-spec'
import type { BoardDraw } from '../../../src/web_parts/board/surface/read-board-draw'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { bindPage } from './bind-page'
import type { PageContent } from './board'

type DrawOptions = {
  readonly controlValues?: A2uiControlValues
  readonly theme?: string
  /** The saved notes, by the id of their panel. */
  readonly notes?: Readonly<Record<string, string>>
  /** What agents wrote about the figures, by the id of its component. */
  readonly insights?: Readonly<Record<string, readonly string[]>>
  /** Entries that aren't read: their sentence, "withheld", or "missing". */
  readonly unread?: Readonly<Record<string, string>>
  /** Changes what was read, for a state that the ledger never has. */
  readonly change?: (key: string, data: unknown) => unknown
}

/** A page whose specification the server has read the data for. */
export async function drawPage(
  state: PlatformState,
  caller: Caller,
  spec: A2uiSurface,
  { controlValues = {}, theme, notes = {}, insights = {}, unread = {}, change }: DrawOptions = {},
): Promise<PageContent> {
  const bound = await bindPage(state, caller, spec, controlValues)
  const sources: Record<string, A2uiBoundSource> = { ...bound.sources }
  for (const [key, reason] of Object.entries(unread)) {
    if (reason === 'missing') delete sources[key]
    else sources[key] = { ok: false, error: reason === 'withheld' ? A2UI_ACCESS_DENIED : reason }
  }
  for (const [key, entry] of Object.entries(sources)) {
    if (change && entry.ok) sources[key] = { ...entry, data: change(key, entry.data) }
  }
  const writtenAt = new Date(state.now()).toISOString()
  const written = Object.entries(insights).map(([id, lines]) => [id, { lines: [...lines], writtenAt }] as const)
  const page = { format: 'a2ui', spec, bound: { ...bound, sources, insights: Object.fromEntries(written) } }
  const weekStart = currentA2uiWeekStart(new Date(state.now()))
  const draw: BoardDraw = { weekStart, page, controlValues, theme: theme ?? null, brand: null, notes }
  return { draw }
}

type BoundBlock = { readonly block: DashboardBlock; readonly bound: A2uiBoundSource | null }

/** A page of the older form, with what was read for each block. */
export function drawBlocksPage(state: PlatformState, blocks: readonly BoundBlock[]): PageContent {
  const spec = { blocks: blocks.map(({ block }) => block) }
  const page = { format: 'blocks', spec, bound: blocks.map(({ bound }) => bound ?? { ok: true, data: null }) }
  const weekStart = currentA2uiWeekStart(new Date(state.now()))
  const draw: BoardDraw = { weekStart, page, controlValues: null, theme: null, brand: null }
  return { draw }
}
