import { a2uiContainerChildren, a2uiNodeDraws } from '../../contract/drawn-nodes'
import type { A2uiNodeContext } from '../../spec/board-view'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'

type Surroundings = Pick<A2uiNodeContext, 'bound' | 'tileLinks' | 'containerArrival'>

/** Whether a component takes any room. It is known before its code is loaded, so that no cell stays empty. */
export function drawsAnything(node: A2uiComponent, { bound, tileLinks, containerArrival }: Surroundings): boolean {
  if (tileLinks.hidden.has(node.id)) return false
  return a2uiContainerChildren(node) ? !a2uiContainerDrawsNothing(node, containerArrival) : a2uiNodeDraws(node, bound)
}

/** A container has a place in the order only if one of its cards has. */
function a2uiContainerDrawsNothing({ id }: A2uiComponent, containerArrival: ReadonlyMap<string, number>): boolean {
  return !containerArrival.has(id)
}
