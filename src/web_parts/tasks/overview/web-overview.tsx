/*
 * Puts the card canvas of a space or folder inside the web page frame. The cards go in as the
 * canvas's starting set, and the remaining props pass straight through. A folder scope adds the
 * folder's id, and its name only when that isn't null, so those optional props are otherwise
 * absent.
 */
import { WebPageFrame } from '../web-page-frame'
import { OverviewCanvas } from './overview-canvas'
import type { OverviewCard, OverviewData } from './overview-read'
import type { OverviewPlace } from './use-overview-cards'

type WebOverviewProps = {
  readonly scope: OverviewPlace
  readonly cards: readonly OverviewCard[]
  readonly data: OverviewData
  readonly canCreateList: boolean
  readonly folderName: string | null
  readonly workspaceId: string
  /** A list was created, or may have been. */
  readonly onListsChanged: () => void
}

/** The Overview of a space or a folder. */
export function WebOverview({ scope, cards, folderName, workspaceId, ...canvas }: WebOverviewProps) {
  return (
    <WebPageFrame workspaceId={workspaceId}>
      <OverviewCanvas
        {...canvas}
        scope={scope}
        initialCards={cards}
        {...(scope.kind === 'folder' && {
          createListFolderId: scope.folderId,
          ...(folderName !== null && { createListFolderName: folderName }),
        })}
      />
    </WebPageFrame>
  )
}
