/*
 * Builds the top of a document's page: title, actions, department, mirror line and messages, plus
 * the dialogs for its writes. The menu sets `doing`, which picks the title field or the dialog to
 * show, and the write hooks report back through callbacks that refresh the page or leave it. Two
 * values decide what is offered: a null `documentId` rules out renaming, moving, deleting, sharing
 * and the department, and the row's `copyPlace` swaps moving for removal from that place.
 */
import { Copy, Download, FolderInput, FolderMinus, Pencil, Trash2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { CortexDocument } from '../../../../bridge/cortex/cortex-document'
import type { CortexTreeNode } from '../../../../bridge/cortex/cortex-tree'
import { IconButton } from '../../../shared/controls/icon-button'
import { viewerIcon } from '../../../shared/cortex/cortex-icons'
import { FormError } from '../../../shared/fields/form-error'
import { CallIcon } from '../../../shared/icons/call-icon'
import { CortexIcon } from '../../../shared/icons/cortex-icon'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { ActionsMenu, type ActionWithIcon } from '../../../shared/overlays/actions-menu'
import { Toast } from '../../../shared/overlays/toast'
import { CORTEX_COPY } from '../../cortex-copy'
import { CORTEX_WEB_PARTS } from '../../cortex-web-parts'
import { ShareButton } from '../../folders/share-button'
import type { CortexBrowse } from '../../library/cortex-browse'
import { PageHead } from '../../library/page-head'
import type { CortexPins } from '../../tree/use-marks'
import { failureOf } from '../../use-cortex-change'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import { useDeleteDocument, useDocumentCopies, useRenameDocument } from '../use-document-writes'
import { DepartmentChip } from './department-chip'
import { DeleteDocumentDialog, RemoveFromPlaceDialog } from './document-dialogs'
import { DocumentTitle } from './document-title'
import { MirrorLine } from './mirror-line'
import { MoveDialog } from './move-dialog'

type DocumentHeaderProps = {
  browse: CortexBrowse
  document: CortexDocument
  /**
   * May be newer than `document.title` just after a rename, so the header and its dialogs use this
   * one.
   */
  title: string
  /** Its row in the place that it was opened from. Null when the tree doesn't list it. */
  row: CortexTreeNode | null
  stars: CortexPins
  editToggle: ReactNode
  onRenamed: (title: string) => void
  /**
   * Null when the document's source can't be downloaded; the menu then has no such item.
   */
  onDownload: (() => void) | null
  /** Reads the document and the tree again. */
  onRefresh: () => void
  /** The page's own messages, shown beside the header's. */
  children: ReactNode
}

/** Everything above a document's body, with the dialogs that its menu opens. */
export function DocumentHeader(props: DocumentHeaderProps) {
  const { browse, document, title, row, stars, editToggle, onRenamed, onDownload, onRefresh, children } = props
  const { slug, documentId, category, mirror } = document
  // `onFolderDeleted` is used here for its effect of opening the parent, which suits a document
  // that has gone from its place as well.
  const { workspaceId, onChanged, onFolderDeleted: openParent } = browse.places
  const { WebShareDialog } = CORTEX_WEB_PARTS
  // One value for all four, so two can't be open at once. The title's `onDone` clears it only if
  // it is still 'rename': when a rename finishes after Move was chosen, `doing` is 'move' and that
  // dialog stays open.
  const [doing, setDoing] = useState<'rename' | 'move' | 'remove' | 'delete' | null>(null)
  const [shareNote, setShareNote] = useState<string | null>(null)
  // Holds the folder's name for the toast, apart from `doing`, so the toast can outlive the dialog
  // that caused it.
  const [movedTo, setMovedTo] = useState<string | null>(null)

  // For a document that is no longer here, after a deletion or a removal from its place. It
  // doesn't call `onRefresh`, which would read this document again.
  function leave() {
    openParent()
    onChanged()
  }
  /** A write that failed may have landed all the same. */
  function closeDialog() {
    setDoing(null)
    onChanged()
  }
  // Doesn't close the dialog, which has `onClose` for that. A full refresh is needed because the
  // row, and with it the crumbs, now belongs to another folder.
  function onMoved(folderName: string) {
    setMovedTo(folderName)
    onRefresh()
  }

  const rename = useRenameDocument(slug, documentId, onRenamed, title)
  const deletion = useDeleteDocument(slug, documentId, leave, title)
  // A finished duplicate opens as a document of its own, while a finished removal leaves this
  // page. Both writes keep their own state, so a failed removal shows in its dialog and a failed
  // duplicate in the header.
  const copies = useDocumentCopies(slug, documentId, { title, onDuplicated: browse.openDocument, onRemoved: leave })
  // Undefined without a row. When set, it names the place that a removal applies to, and moving is
  // not offered: `canMove` is false and `onRemoveFromHere` is a function. Without a row neither is
  // available.
  const copyPlace = row?.copyPlace
  // One line for two sources, with the note from sharing first. Rename, delete, move and remove
  // failures are left to their own field or dialog.
  const failure = shareNote ?? failureOf(copies.duplicating.state)

  // The star depends on the row and sharing on `documentId`, so either can be missing without the
  // other. Duplicating needs neither; its handler is null while a copy is being made, which stops
  // a second one, and `onChanged` runs once the attempt has settled without throwing.
  const actions = (
    <>
      {row && <StarButton row={row} stars={stars} />}
      {documentId !== null && (
        <ShareButton
          {...{ WebShareDialog, workspaceId }}
          target={{ kind: 'document', slug, documentId }}
          name={title}
          onNote={setShareNote}
        />
      )}
      {editToggle}
      <DocumentMenu
        canChange={documentId !== null}
        canMove={documentId !== null && row !== null && !copyPlace}
        onRename={() => setDoing('rename')}
        onDuplicate={copies.duplicating.state.status === 'busy' ? null : () => void copies.duplicate().then(onChanged)}
        onMove={() => setDoing('move')}
        onRemoveFromHere={copyPlace ? () => setDoing('remove') : null}
        onDownload={onDownload}
        onDelete={() => setDoing('delete')}
      />
    </>
  )
  // The delete dialog stays mounted and is driven by `open`, while the other two mount on demand
  // because they need a row or a place that may be null. If that row vanishes on a refresh, they
  // go with it.
  return (
    <>
      <PageHead
        icon={viewerIcon(document.viewerKind)}
        title={
          <DocumentTitle
            {...{ title, rename }}
            renaming={doing === 'rename'}
            onDone={() => setDoing((now) => (now === 'rename' ? null : now))}
          />
        }
        actions={actions}
      />
      <div className="-mt-4 mb-6 grid shrink-0 grid-cols-1 gap-2">
        <div className="flex flex-wrap items-center gap-x-4 gap-y-1">
          {documentId !== null && <DepartmentChip {...{ slug, documentId, title, category }} onSaved={onChanged} />}
          {mirror && <MirrorLine slug={slug} mirror={mirror} now={browse.now} onSynced={onRefresh} />}
        </div>
        {failure && <FormError>{failure}</FormError>}
        {children}
      </div>
      <DeleteDocumentDialog open={doing === 'delete'} title={title} deletion={deletion} onCancel={closeDialog} />
      {doing === 'remove' && copyPlace && (
        <RemoveFromPlaceDialog
          title={title}
          removing={copies.removing}
          onConfirm={() => copies.remove(copyPlace)}
          onCancel={closeDialog}
        />
      )}
      {doing === 'move' && row && documentId !== null && (
        <MoveDialog {...{ slug, row, documentId, title, onMoved }} nodes={browse.nodes} onClose={closeDialog} />
      )}
      {movedTo !== null && <Toast text={COPY.moved(movedTo)} onClose={() => setMovedTo(null)} />}
    </>
  )
}

/**
 * Also used by the page while the document is still loading, as it needs nothing but the row. The
 * star belongs to the row's key, not to the slug.
 */
export function StarButton({ row, stars }: { row: CortexTreeNode; stars: CortexPins }) {
  // The label stays the same in both states, so `aria-pressed` and the filled icon have to carry
  // the difference.
  const isStarred = stars.has(row.key)
  return (
    <IconButton label={CORTEX_COPY.star} aria-pressed={isStarred} onClick={() => stars.toggle(row.key)}>
      <CortexIcon name="star" filled={isStarred} />
    </IconButton>
  )
}

/**
 * An action that can't be used now stays in the list with a reason, while one that doesn't apply
 * is passed as null and left out. `onDuplicate` is the exception: null there means busy.
 */
type DocumentMenuProps = {
  canChange: boolean
  /**
   * False also for a document that could be changed but has no row, or whose row is one of its
   * copy places.
   */
  canMove: boolean
  onRename: () => void
  /** Null while a duplicate is being made. */
  onDuplicate: (() => void) | null
  onMove: () => void
  /**
   * Null when the row has no `copyPlace`.
   */
  onRemoveFromHere: (() => void) | null
  onDownload: (() => void) | null
  onDelete: () => void
}

function DocumentMenu(props: DocumentMenuProps) {
  const { canChange, canMove, onRename, onDuplicate, onMove, onRemoveFromHere, onDownload, onDelete } = props
  // Shared by both forms of the duplicate item, so only its label and its availability change
  // while the copy is made.
  const copyIcon = <StripIcon icon={Copy} />
  // biome-ignore format: one item per line
  const items: ActionWithIcon[] = [
    { label: CORTEX_COPY.rename, icon: <StripIcon icon={Pencil} />, onSelect: onRename, disabledReason: canChange ? null : COPY.renameOld },
    onDuplicate
      ? { label: COPY.duplicate, icon: copyIcon, onSelect: onDuplicate }
      : { label: COPY.duplicating, icon: copyIcon, onSelect() {}, disabledReason: COPY.duplicating },
    { label: COPY.moveTo, icon: <StripIcon icon={FolderInput} />, onSelect: onMove, disabledReason: canMove ? null : COPY.moveNotOffered },
    ...(onDownload ? [{ label: COPY.downloadOriginal, icon: <StripIcon icon={Download} />, onSelect: onDownload }] : []),
    ...(onRemoveFromHere ? [{ label: COPY.removeFromHere, icon: <StripIcon icon={FolderMinus} />, onSelect: onRemoveFromHere }] : []),
    {
      label: CORTEX_COPY.delete,
      icon: <StripIcon icon={Trash2} />,
      onSelect: onDelete,
      tone: 'danger',
      ruleAbove: true,
      disabledReason: canChange ? null : COPY.deleteOld,
    },
  ]
  return <ActionsMenu label={COPY.more} icon={<CallIcon name="more" className="size-4" />} items={items} />
}
