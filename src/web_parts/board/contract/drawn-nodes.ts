import { type A2uiBound, isA2uiSourceDenied, resolveA2uiBoundSource } from './bound-answer'
import { type A2uiNode, childIdsOf, dataPointerOf, ownEntry } from './surface-spec'

const CONTAINERS: readonly string[] = ['Column', 'Row', 'Section']

/** The children that a container lays out. `null` for every other component: a grid draws its rows by itself. */
export function a2uiContainerChildren(node: A2uiNode): readonly string[] | null {
  return CONTAINERS.includes(node.component) ? childIdsOf(node) : null
}

/** Whether a component shows anything. What this viewer may not see leaves no trace. */
export function a2uiNodeDraws(node: A2uiNode, bound: A2uiBound): boolean {
  const pointer = dataPointerOf(node)
  // An agent that found nothing to say.
  if (node.component === 'Insights' && ownEntry(bound.insights, node.id)?.lines.length === 0) return false
  return node.component !== 'WeeklyGridRow' && !(pointer && isA2uiSourceDenied(resolveA2uiBoundSource(bound, pointer)))
}
