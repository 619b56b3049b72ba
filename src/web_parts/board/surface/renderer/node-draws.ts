import { a2uiContainerChildren, a2uiNodeDraws } from '../../contract/drawn-nodes'
import type { A2uiNodeContext } from '../../spec/board-view'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'

type Surroundings = Pick<A2uiNodeContext, 'byId' | 'bound' | 'tileLinks'>

/**
 * Whether a component takes any room: not if a control or a tick box leaves it out, or if this viewer may not see it. A
 * container takes room if one of its children does. All this is known before any code of a card is loaded, so that no
 * cell stays empty.
 */
export function drawsAnything(node: A2uiComponent, surroundings: Surroundings): boolean {
  const { byId, bound, tileLinks } = surroundings
  if (tileLinks.hidden.has(node.id)) return false
  const children = a2uiContainerChildren(node)
  if (!children) return a2uiNodeDraws(node, bound)
  return children.some((id) => {
    const child = byId.get(id)
    return child !== undefined && drawsAnything(child, surroundings)
  })
}
