import { type A2uiBound, isA2uiSourceDenied, resolveA2uiBoundSource } from '../contract/bound-answer'
import { A2UI_DEFAULT_SOURCE, type A2uiBenchmarkKind, type A2uiViewName } from '../contract/control-values'
import {
  type A2uiDrawnView,
  a2uiDrawnView,
  type ResolvedControlOf,
  type ResolvedControls,
} from '../contract/resolved-controls'
import { type A2uiNode, type A2uiSurfaceSpec, childIdsOf, isA2uiDerivedDescriptor } from '../contract/surface-spec'
import { A2UI_VIEW_EMPTY_SENTENCES, A2UI_VIEW_ROSTER_UNREAD_ERROR } from '../data/sources/view-sentences'
import { a2uiLeafBenchmark } from './card-choices'

/** What a board's view switch and its source picker show and hide. */

/** The source of e-mail revenue that the views are about. */
export const A2UI_VIEW_KLAVIYO_SOURCE = 'klaviyo.revenue'

/** The tags that each view shows. */
const SHOWN_TAGS: Readonly<Record<A2uiViewName, readonly string[]>> = {
  cro: ['cro'],
  retention: ['retention'],
  dual: ['cro', 'retention', 'dual'],
  all: ['cro', 'retention', 'all'],
}

type TaggedNode = A2uiNode & { readonly view?: string | undefined; readonly source?: string | undefined }
type Components = ReadonlyMap<string, TaggedNode>

export function a2uiViewHiddenNodeIds(
  components: readonly TaggedNode[],
  drawn: A2uiDrawnView | null,
): ReadonlySet<string> {
  const hidden = new Set<string>()
  if (!drawn || drawn.withheld) return hidden
  const tagged = components.filter(({ view }) => view !== undefined)
  if (drawn.clients?.length) {
    for (const { id, view = '' } of tagged) if (!SHOWN_TAGS[drawn.view].includes(view)) hidden.add(id)
    return hidden
  }
  // Without clients there is nothing to show but the stores.
  const byId = new Map(components.map((node) => [node.id, node]))
  const holders = storeCardsHolders(byId)
  for (const node of tagged) {
    if (holders.has(node.id)) hideAllButStoreCards(node, byId, holders, hidden)
    else hidden.add(node.id)
  }
  return hidden
}

/** The components of another source than the picked one. */
export function a2uiSourceHiddenNodeIds(
  components: readonly TaggedNode[],
  drawn: ResolvedControlOf<'source'> | null,
): ReadonlySet<string> {
  const shown = drawn && !drawn.withheld ? drawn.source : A2UI_DEFAULT_SOURCE
  const others = components.filter(({ source }) => source !== undefined && source !== shown)
  return new Set(others.map(({ id }) => id))
}

/** Why a view shows no cards. `answered` says that the board's data has begun to arrive. */
export function a2uiViewBoardNoticeOf(
  components: readonly TaggedNode[],
  controls: ResolvedControls | undefined,
  answered: boolean,
): string | null {
  const drawn = a2uiDrawnView(controls)
  if (!drawn || drawn.withheld || drawn.clients?.length) return null
  if (drawn.clients === null && !answered) return null
  if (components.some(({ component }) => component === 'StoreCards')) return null
  if (!components.some(({ view }) => view !== undefined)) return null
  return drawn.clients ? A2UI_VIEW_EMPTY_SENTENCES[drawn.view] : A2UI_VIEW_ROSTER_UNREAD_ERROR
}

/** The components that are or contain the cards of the stores. */
function storeCardsHolders(byId: Components): ReadonlySet<string> {
  const answers = new Map<string, boolean>()
  function holds(node: TaggedNode): boolean {
    const known = answers.get(node.id)
    if (known !== undefined) return known
    answers.set(node.id, false) // Ends a walk that comes by again.
    const answer =
      node.component === 'StoreCards' ||
      childIdsOf(node)
        .flatMap((id) => byId.get(id) ?? [])
        .some(holds)
    answers.set(node.id, answer)
    return answer
  }
  return new Set([...byId.values()].filter(holds).map(({ id }) => id))
}

function hideAllButStoreCards(
  node: TaggedNode,
  byId: Components,
  holders: ReadonlySet<string>,
  hidden: Set<string>,
): void {
  if (node.component === 'StoreCards') return
  for (const child of childIdsOf(node).flatMap((id) => byId.get(id) ?? [])) {
    if (holders.has(child.id)) hideAllButStoreCards(child, byId, holders, hidden)
    else hidden.add(child.id)
  }
}

export type StoreCardsKlaviyo = {
  readonly source: string
  readonly data: unknown
  /** What its changes are measured against. Nothing when the board compares with nothing. */
  readonly benchmark: A2uiBenchmarkKind | undefined
}

/** The e-mail revenue that the cards of the stores show beside their own, in the views that have both. */
export function a2uiStoreCardsKlaviyoOf(spec: A2uiSurfaceSpec, bound: A2uiBound): StoreCardsKlaviyo | null {
  const drawn = a2uiDrawnView(bound.controls)
  if (!drawn || drawn.withheld || (drawn.view !== 'dual' && drawn.view !== 'all')) return null
  const found = Object.entries(spec.dataModel.sources).find(
    ([, entry]) => !isA2uiDerivedDescriptor(entry) && entry.source === A2UI_VIEW_KLAVIYO_SOURCE,
  )
  if (!found) return null
  const pointer = `/sources/${found[0]}`
  const entry = resolveA2uiBoundSource(bound, pointer)
  if (!entry?.ok || isA2uiSourceDenied(entry)) return null
  return {
    source: A2UI_VIEW_KLAVIYO_SOURCE,
    data: entry.data,
    benchmark: a2uiLeafBenchmark(spec, bound, pointer)?.kind,
  }
}
