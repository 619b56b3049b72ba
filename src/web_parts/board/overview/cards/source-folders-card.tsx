/*
 * Shows the folders of one chosen Space, each as a link to its overview. The Space is looked up by
 * id in the source tree on each render, so the card follows both the tree and the choice. There
 * are two different empty states: no Space found, which offers to choose one, and a Space without
 * folders, which leads to its settings.
 */
import { Folder } from 'lucide-react'
import { FolderChip } from '../../../kit/faces/place-chips'
import { Link } from '../../../runtime/navigation/link'
import type { SourceSpace, SourceTree } from '../fixed-cards-draw'
import { ActionLink, CARD_LINK_ROW, CARD_LIST } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import { type ConfigureSource, chooseSourceAction, SpaceBadge } from './source-parts'

/**
 * Without onConfigureSource the empty card still shows its message, but no button to choose a
 * source.
 */
type SourceFoldersCardProps = {
  readonly sourceTree: SourceTree
  readonly spaceId: string | null
  readonly onConfigureSource?: ConfigureSource
}

export function SourceFoldersCard({ sourceTree, spaceId, onConfigureSource }: SourceFoldersCardProps) {
  // A null id and an id that is no longer in the tree end the same way: nothing is found, the
  // count is 0 and the card asks for a Space.
  const space = sourceTree.find(({ id }) => id === spaceId)
  return (
    <DashboardCardChrome
      title="Folders"
      count={space?.folders.length ?? 0}
      icon={Folder}
      subBadge={space && <SpaceBadge space={space} />}
    >
      {space ? (
        <SpaceFolders space={space} />
      ) : (
        <CardEmptyState
          icon={Folder}
          message="Pick a Space and this card fills with its folders."
          action={chooseSourceAction(onConfigureSource)}
        />
      )}
    </DashboardCardChrome>
  )
}

/**
 * Gets a Space that was found, so it only has to tell an empty one from a filled one. Ids are
 * encoded before they go into a path, which keeps a slash within an id from splitting it into two
 * segments.
 */
function SpaceFolders({ space: { id: spaceId, folders } }: { readonly space: SourceSpace }) {
  if (folders.length === 0) {
    return (
      <CardEmptyState
        icon={Folder}
        message="No folders in this Space yet."
        action={<ActionLink href={`/settings/spaces/${encodeURIComponent(spaceId)}`}>Add folder</ActionLink>}
      />
    )
  }
  return (
    <ul className={CARD_LIST}>
      {folders.map(({ id, name, color, listCount }) => (
        <li key={id}>
          <Link
            href={`/spaces/${encodeURIComponent(spaceId)}/folders/${encodeURIComponent(id)}/overview`}
            className={CARD_LINK_ROW}
          >
            <FolderChip name={name} color={color} />
            <span data-tip-cut className="min-w-0 flex-1 truncate">
              {name}
            </span>
            <span className="shrink-0 text-secondary tabular-nums">
              {listCount} {listCount === 1 ? 'list' : 'lists'}
            </span>
          </Link>
        </li>
      ))}
    </ul>
  )
}
