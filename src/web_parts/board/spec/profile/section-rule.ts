/*
 * Refuses a Section as the root and a Section within another, at any depth. Each outer Section is
 * paired only with the nearest ones below it.
 */
import { A2UI_ROOT_ID, type A2uiNode, type A2uiSpecIssue, childIdsOf } from '../../contract/surface-spec'

export function a2uiSectionIssues(components: readonly A2uiNode[]): readonly A2uiSpecIssue[] {
  const byId = new Map(components.map((node) => [node.id, node]))
  const sections = components.filter(isSection)
  const root = sections
    .filter(({ id }) => id === A2UI_ROOT_ID)
    .map(() => ({
      path: `components.${A2UI_ROOT_ID}`,
      message: 'the root cannot be a Section — make the root a Column and put the Section inside it',
    }))
  // With A holding B and B holding C, this reports B in A and C in B, but not C in A.
  const nested = sections.flatMap((outer) =>
    nearestSectionsIn(outer, byId).map((inner) => ({
      path: `components.${inner.id}`,
      message: `a Section cannot sit inside another Section ("${outer.id}") — put it beside it instead`,
    })),
  )
  return [...root, ...nested]
}

function isSection({ component }: A2uiNode): boolean {
  return component === 'Section'
}

/** Doesn't look below a Section that it finds: that one is the nearest for what it holds. */
function nearestSectionsIn(outer: A2uiNode, byId: ReadonlyMap<string, A2uiNode>): readonly A2uiNode[] {
  const found: A2uiNode[] = []
  // A set visits what is added during the loop and ignores an id it already has, so shared
  // children are checked once and a cycle still ends.
  const seen = new Set(childIdsOf(outer))
  // The set grows while it is read.
  for (const id of seen) {
    const node = byId.get(id)
    if (!node) continue
    if (isSection(node)) found.push(node)
    else for (const child of childIdsOf(node)) seen.add(child)
  }
  return found
}
