/*
 * Puts a share button and a menu beside a folder's name. Choosing rename or delete in the menu
 * only records which dialog to show; the dialog then does the work and reports through the
 * callbacks it was given. Nodes that aren't real folders render nothing.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { CallIcon } from '../../shared/icons/call-icon'
import { StripIcon } from '../../shared/icons/strip-icon'
import { ActionsMenu } from '../../shared/overlays/actions-menu'
import { CORTEX_COPY } from '../cortex-copy'
import { CORTEX_WEB_PARTS } from '../cortex-web-parts'
import type { FolderCallbacks } from '../library/cortex-browse'
import { DeleteFolderDialog, FolderNameDialog } from './folder-dialogs'
import { ShareButton } from './share-button'

/** Share, rename and delete. Only real folders have them: scopes and drive folders don't. */
export function ContainerActions({ node, callbacks }: { node: CortexTreeNode; callbacks: FolderCallbacks }) {
  // One value for both dialogs, so they can't be open together.
  const [dialog, setDialog] = useState<'rename' | 'delete' | null>(null)
  const { kind, folderId, name } = node
  // The check also narrows `folderId` to a string for the share target and the dialogs.
  if (kind !== 'folder' || folderId === null) return null
  const { workspaceId, onChanged, onFolderDeleted } = callbacks
  const { WebShareDialog } = CORTEX_WEB_PARTS
  // Shared by both dialogs. Closing sets the state to null, which unmounts the dialog, so its next
  // opening starts with fresh state.
  const dialogProps = { folderId, name, onChanged, onClose: () => setDialog(null) }
  return (
    <>
      <ShareButton
        WebShareDialog={WebShareDialog}
        target={{ kind: 'folder', folderId }}
        name={name}
        workspaceId={workspaceId}
      />
      <ActionsMenu
        label={CORTEX_COPY.folderActions}
        icon={<CallIcon name="more" className="size-4" />}
        items={[
          { label: CORTEX_COPY.rename, icon: <StripIcon icon={Pencil} />, onSelect: () => setDialog('rename') },
          {
            label: CORTEX_COPY.delete,
            icon: <StripIcon icon={Trash2} />,
            tone: 'danger',
            ruleAbove: true,
            // Nothing is deleted yet: this only opens the dialog, which alone receives
            // `onFolderDeleted`.
            onSelect: () => setDialog('delete'),
          },
        ]}
      />
      {dialog === 'rename' && <FolderNameDialog {...dialogProps} />}
      {dialog === 'delete' && <DeleteFolderDialog {...dialogProps} onDeleted={onFolderDeleted} />}
    </>
  )
}
