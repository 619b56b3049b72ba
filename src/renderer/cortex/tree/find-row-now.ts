import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { walkTree } from './tree-nodes'

/** Reads the tree afresh, and gives its first row that matches. Throws when it can't tell. */
export async function findRowNow(matches: (node: CortexTreeNode) => boolean): Promise<CortexTreeNode | undefined> {
  const answer = await vemra.cortex.tree()
  if (answer.status !== 'ok') throw new Error(`The tree was answered ${answer.status}`)
  let found: CortexTreeNode | undefined
  walkTree(answer.tree.nodes, (node) => {
    if (!found && matches(node)) found = node
  })
  if (!found && answer.tree.truncated) throw new Error('The tree was cut short')
  return found
}
