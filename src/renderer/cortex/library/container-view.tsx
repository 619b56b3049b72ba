/*
 * Shows one place of the tree: crumbs and head first, then its children. The last node of the path
 * is the place, and the whole path is needed only for the crumbs. One test, `isCard`, splits the
 * children into a grid of cards and a virtual list of rows, so a child lands in exactly one of
 * them. Without children, a message takes the place of both.
 */
import { useMemo } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { VirtualList } from '../../shared/layout/virtual-list'
import { CORTEX_COPY } from '../cortex-copy'
import { ContainerActions } from '../folders/container-actions'
import { isClient, isPinnable } from '../tree/tree-nodes'
import { CardSection, entryOf, SectionHead } from './cards'
import { type CortexBrowse, pinOf } from './cortex-browse'
import { DOCUMENT_ROW_HEIGHT, LibraryDocumentRow } from './library-document-row'
import { Message } from './messages'
import { Crumbs, crumbsTo, PageHead } from './page-head'

/**
 * Defined outside the component, so the list gets the same function on every render.
 */
const rowHeight = () => DOCUMENT_ROW_HEIGHT

/** What holds a countable number of things is a card. Documents, links and panes are rows. */
const isCard = ({ opens }: CortexTreeNode) => opens === 'container' || opens === 'calls'
const listedFolders = (place: CortexTreeNode) => place.children.filter(isCard)
/**
 * The exact opposite of `listedFolders`: a new kind of `opens` becomes a row unless `isCard`
 * accepts it.
 */
const listedDocuments = (place: CortexTreeNode) => place.children.filter((child) => !isCard(child))

/** A tree that was cut short still counts what it left out. */
const notListedCount = ({ count, children }: CortexTreeNode) => (children.length === 0 ? (count ?? 0) : 0)

/** A space, a client or a folder: the last node of the path. */
export function ContainerView({ browse, path }: { browse: CortexBrowse; path: readonly CortexTreeNode[] }) {
  const place = path.at(-1)
  // The hook has to run before the early return, since hooks must be called in the same order on
  // every render. The memo keeps the array the same while the place is, so a mere change of `now`
  // hands the list no new items.
  const documents = useMemo(() => (place ? listedDocuments(place) : []), [place])
  if (!place) return null
  const folders = listedFolders(place)
  // A single client is enough to title a space's whole section Clients.
  const holdsClients = place.scopeKind === 'space' && folders.some(isClient)
  // With no children and a count of 12 this is 12, and the message tells of them. With a count of
  // 0 or null it is 0, and the folder is called empty.
  const notListed = notListedCount(place)
  return (
    <>
      <Crumbs items={crumbsTo(browse, path)} />
      <PageHead
        icon={nodeIcon(place)}
        title={place.name}
        pin={isPinnable(place) ? pinOf(browse.pins, place.key) : null}
        actions={<ContainerActions key={place.key} node={place} callbacks={browse.places} />}
      />
      {folders.length > 0 && (
        <CardSection
          label={holdsClients ? CORTEX_COPY.clients : CORTEX_COPY.folders}
          entries={folders.map((folder) => entryOf(browse, folder))}
          now={browse.now}
        />
      )}
      {documents.length > 0 && (
        <section aria-label={CORTEX_COPY.documents}>
          <SectionHead label={CORTEX_COPY.documents} count={documents.length} />
          <div className="-mx-3">
            <VirtualList label={CORTEX_COPY.documents} items={documents} sizeOf={rowHeight}>
              {(node) => <LibraryDocumentRow node={node} now={browse.now} onOpen={browse.openNode} />}
            </VirtualList>
          </div>
        </section>
      )}
      {place.children.length === 0 && (
        <Message icon="folder" title={notListed > 0 ? CORTEX_COPY.notListed(notListed) : CORTEX_COPY.emptyFolder} />
      )}
    </>
  )
}
