/*
 * Lists what refers to a document, under a heading that carries the count. References hold only a
 * kind, an id and a label, so folder ids are looked up in the tree to get the node that
 * `onOpenFolder` needs. A reference with such a node becomes a button, and the others stay plain
 * text.
 */
import { useMemo } from 'react'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { cx } from '../../shared/cx'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { walkTree } from '../tree/tree-nodes'
import { DOCUMENT_COPY } from './document-copy'

const ROW = 'flex min-h-9 w-full items-center gap-2 rounded-control px-2 text-start text-secondary'

type Props = {
  refs: CortexDocument['referencedBy']
  nodes: readonly CortexTreeNode[]
  onOpenFolder: (node: CortexTreeNode) => void
}

/** The agents and folders that rely on a document. */
export function ReferencedBy({ refs, nodes, onOpenFolder }: Props) {
  // This hook has to stay above the early return below, because React needs the same hooks on
  // every render.
  const folders = useMemo(() => foldersById(nodes), [nodes])
  if (refs.length === 0) return null
  const title = DOCUMENT_COPY.referencedBy(refs.length)
  return (
    <section aria-label={title} className="mt-12 max-w-3xl border-border border-t pt-4">
      <h2 className="mb-2 text-muted type-label">{title}</h2>
      <ul className="-mx-2 grid @2xl:grid-cols-2 grid-cols-1 gap-x-4">
        {refs.map(({ kind, id, label }) => {
          // Agents are never looked up, so an agent whose id equals a folder's doesn't turn into a
          // folder button. A folder that the tree lacks gives undefined and can't be opened.
          const folder = kind === 'folder' ? folders.get(id) : undefined
          const content = (
            <>
              <CortexIcon name={kind === 'agent' ? 'agent' : 'folder'} />
              <span dir="auto" data-tip-cut className="truncate">
                {label}
              </span>
            </>
          )
          // The kind is part of the key, since an agent and a folder may share an id. `ROW` goes
          // on the button when there is one, so that the whole row can be pressed.
          return (
            <li key={`${kind}:${id}`} className={folder ? undefined : ROW}>
              {folder ? (
                <button
                  type="button"
                  onClick={() => onOpenFolder(folder)}
                  className={cx(ROW, 'transition-colors duration-80 hover:bg-hover hover:text-primary')}
                >
                  {content}
                </button>
              ) : (
                content
              )}
            </li>
          )
        })}
      </ul>
    </section>
  )
}

/**
 * When several nodes carry the same folder id, the first one in the walk is kept.
 */
function foldersById(nodes: readonly CortexTreeNode[]) {
  const folders = new Map<string, CortexTreeNode>()
  walkTree(nodes, (node) => {
    if (node.folderId !== null && !folders.has(node.folderId)) folders.set(node.folderId, node)
  })
  return folders
}
