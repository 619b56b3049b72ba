/*
 * Checks that a flat list of components forms one tree under the root and reports what breaks that
 * shape. The checks run in stages, and the first stage that finds anything ends the run, because
 * each later stage relies on what the earlier ones proved. The walk from the root records the
 * components it has completed in a set that it shares with the last stage, which uses it to find
 * the components that were never reached.
 */
import { A2UI_ROOT_ID, type A2uiNode, type A2uiSpecIssue, childIdsOf } from '../../contract/surface-spec'
import { A2UI_MAX_DEPTH } from './surface-schema'

/** A board is one tree under "root", in which every component has one parent. */
export function validateTree(components: readonly A2uiNode[]): readonly A2uiSpecIssue[] {
  const byId = new Map(components.map((node) => [node.id, node]))
  const walk = { finished: new Set<string>(), issues: [] as A2uiSpecIssue[] }
  // Functions rather than results, so that a stage runs only once those before it found nothing.
  // The map keeps one node per id, so duplicates must be refused before it is relied on, and the
  // last stage reads `walk.finished`, which is empty until the walk has run.
  const steps = [
    () => duplicateIds(components),
    () => (byId.has(A2UI_ROOT_ID) ? [] : [noRoot]),
    () => danglingChildren(components, byId),
    () => walkFromRoot(byId, walk),
    () => [...parentIssues(components), ...unreachable(components, walk.finished)],
  ]
  for (const step of steps) {
    const issues = step()
    if (issues.length > 0) return issues
  }
  return []
}

const noRoot = {
  path: 'components',
  message: `no component with id "${A2UI_ROOT_ID}" — the tree needs exactly one root`,
}

function duplicateIds(components: readonly A2uiNode[]): readonly A2uiSpecIssue[] {
  return repeated(components.map(({ id }) => id)).map(([id]) => ({
    path: `components.${id}`,
    message: 'duplicate component id — every id must be unique',
  }))
}

function danglingChildren(components: readonly A2uiNode[], byId: ReadonlyMap<string, A2uiNode>): A2uiSpecIssue[] {
  return components.flatMap((node) =>
    childIdsOf(node)
      .filter((child) => !byId.has(child))
      .map((child) => ({
        path: `components.${node.id}.children`,
        message: `references undefined component id "${child}"`,
      })),
  )
}

type Walk = { readonly finished: Set<string>; readonly issues: A2uiSpecIssue[] }

/** Ends at the first cycle. A branch that is too deep ends alone. */
function walkFromRoot(byId: ReadonlyMap<string, A2uiNode>, { finished, issues }: Walk): readonly A2uiSpecIssue[] {
  const onPath = new Set<string>()
  let foundCycle = false
  function visit(id: string, level: number) {
    // A finished component that is reached again by a deeper path isn't measured again.
    // `parentIssues` refuses it in the next stage, since two components list it.
    if (foundCycle || finished.has(id)) return
    // Tested before the depth, so that a loop is reported as a cycle and not as deep nesting. With
    // root → a → b → a, the second visit to "a" is reported.
    if (onPath.has(id)) {
      foundCycle = true
      issues.push({ path: `components.${id}`, message: 'cycle detected — a component is its own ancestor' })
      return
    }
    if (level > A2UI_MAX_DEPTH) {
      issues.push({ path: `components.${id}`, message: `nesting deeper than ${A2UI_MAX_DEPTH} levels` })
      return
    }
    onPath.add(id)
    const node = byId.get(id)
    for (const child of node ? childIdsOf(node) : []) visit(child, level + 1)
    onPath.delete(id)
    finished.add(id)
  }
  visit(A2UI_ROOT_ID, 1)
  return issues
}

function parentIssues(components: readonly A2uiNode[]): readonly A2uiSpecIssue[] {
  const children = components.flatMap(childIdsOf)
  const asChild = { path: `components.${A2UI_ROOT_ID}`, message: 'the root component must not be listed as a child' }
  // A component in the tree that lists the root was already reported as a cycle, so what is found
  // here is a root listed by a component outside the tree.
  const isRootChild = children.includes(A2UI_ROOT_ID)
  const shared = repeated(children.filter((id) => id !== A2UI_ROOT_ID)).map(([id, count]) => ({
    path: `components.${id}`,
    message: `listed as a child ${count} times — a component has exactly one parent`,
  }))
  return isRootChild ? [asChild, ...shared] : shared
}

function unreachable(components: readonly A2uiNode[], finished: ReadonlySet<string>): readonly A2uiSpecIssue[] {
  return components
    .filter(({ id }) => !finished.has(id))
    .map(({ id }) => ({
      path: `components.${id}`,
      message: `unreachable from "${A2UI_ROOT_ID}" — every component must be a descendant of the root`,
    }))
}

/** The ids that occur more than once, with how often. */
function repeated(ids: readonly string[]): readonly (readonly [string, number])[] {
  // A map keeps the order of first occurrence, and each repeated id gives one pair: a, b, a
  // becomes [a, 2].
  const counts = new Map<string, number>()
  for (const id of ids) counts.set(id, (counts.get(id) ?? 0) + 1)
  return [...counts].filter(([, count]) => count > 1)
}
