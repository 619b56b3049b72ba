import type { A2uiBound } from '../../contract/bound-answer'
import { a2uiContainerChildren, a2uiNodeDraws } from '../../contract/drawn-nodes'
import { A2UI_ROOT_ID, type A2uiNode } from '../../contract/surface-spec'
import { A2UI_MAX_DEPTH } from '../../spec/parsing/surface-schema'

/** In which order the cards of a board enter: as they are read. */

type Components = ReadonlyMap<string, A2uiNode>

interface WalkedCard {
  readonly id: string
  /** Whether it shows anything. */
  readonly draws: boolean
}

interface SurfaceWalk {
  readonly cards: readonly WalkedCard[]
  /** The cards below each container. */
  readonly cardsUnder: ReadonlyMap<string, readonly string[]>
}

/** A component that is listed twice counts at its first place. */
function a2uiWalkSurface(components: Components, bound: A2uiBound): SurfaceWalk {
  const cards: WalkedCard[] = []
  const cardsUnder = new Map<string, readonly string[]>()
  const met = new Set<string>()

  function walk(id: string, depth: number): readonly string[] {
    const node = components.get(id)
    if (!node || met.has(id)) return []
    met.add(id)
    const children = a2uiContainerChildren(node)
    if (!children) {
      cards.push({ id, draws: a2uiNodeDraws(node, bound) })
      return [id]
    }
    const below = depth >= A2UI_MAX_DEPTH ? [] : children.flatMap((child) => walk(child, depth + 1))
    cardsUnder.set(id, below)
    return below
  }

  walk(A2UI_ROOT_ID, 1)
  return { cards, cardsUnder }
}

/** The position of each card that shows anything. The others take none. */
export function a2uiCardArrivalOrder(components: Components, bound: A2uiBound): ReadonlyMap<string, number> {
  return a2uiPositionsOf(a2uiWalkSurface(components, bound))
}

/** A container enters with the first of its cards. One whose cards show nothing has no position. */
export function a2uiContainerArrivalOrder(components: Components, bound: A2uiBound): ReadonlyMap<string, number> {
  const surface = a2uiWalkSurface(components, bound)
  const positions = a2uiPositionsOf(surface)
  return new Map(
    [...surface.cardsUnder].flatMap(([id, cards]) => {
      const [position] = cards.flatMap((card) => positions.get(card) ?? [])
      return position === undefined ? [] : [[id, position] as const]
    }),
  )
}

function a2uiPositionsOf({ cards }: SurfaceWalk): ReadonlyMap<string, number> {
  return new Map(cards.filter(({ draws }) => draws).map(({ id }, position) => [id, position]))
}
