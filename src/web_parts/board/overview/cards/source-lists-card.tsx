/*
 * Shows the one List that a card is set to, with its task count and where it sits. The three
 * chosen ids are resolved against the source tree on each render, and the result is all or
 * nothing: either Space, folder and List are all found, or the card asks the person to pick a
 * List. The count in the chrome is therefore 1 or 0, and the number of tasks stands in the row.
 */
import { List } from 'lucide-react'
import { ListChip } from '../../../kit/faces/place-chips'
import { Link } from '../../../runtime/navigation/link'
import type { SourceTree } from '../fixed-cards-draw'
import { CARD_LINK_ROW } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import { type ConfigureSource, chooseSourceAction, SpaceBadge } from './source-parts'

/**
 * Each level can be unset on its own, but one missing id is enough to leave the card without a
 * source.
 */
type SourceIds = { readonly spaceId: string | null; readonly folderId: string | null; readonly listId: string | null }
type SourceListsCardProps = SourceIds & {
  readonly sourceTree: SourceTree
  readonly onConfigureSource?: ConfigureSource
}

/**
 * The rest pattern gathers the three ids into one object, which is just what the resolver takes.
 */
export function SourceListsCard({ sourceTree, onConfigureSource, ...ids }: SourceListsCardProps) {
  const source = resolveListSource(sourceTree, ids)
  return (
    <DashboardCardChrome
      title="Lists"
      count={source ? 1 : 0}
      icon={List}
      subBadge={source && <SpaceBadge space={source.space} />}
    >
      {source ? (
        <ListSource {...source} />
      ) : (
        <CardEmptyState
          icon={List}
          message="Pick a List and this card tracks its tasks."
          action={chooseSourceAction(onConfigureSource)}
        />
      )}
    </DashboardCardChrome>
  )
}

/** Step by step: a list isn't looked for under another folder. */
export function resolveListSource(sourceTree: SourceTree, { spaceId, folderId, listId }: SourceIds) {
  // Each step searches only within the result of the one before. If list l1 lies in folder f1 and
  // the ids name folder f2, the last step finds nothing and the result is null.
  const space = sourceTree.find(({ id }) => id === spaceId)
  const folder = space?.folders.find(({ id }) => id === folderId)
  const list = folder?.lists.find(({ id }) => id === listId)
  // Callers get all three objects or null, never a partial result, so one check is enough before
  // using them.
  return space && folder && list ? { space, folder, list } : null
}

/**
 * The props type is derived from the resolver's return type, so a change there reaches this
 * component through the compiler. A List without a colour of its own takes its folder's.
 */
function ListSource({ space, folder, list }: NonNullable<ReturnType<typeof resolveListSource>>) {
  // The address names the Space and the List only; the folder is needed to find the List and to
  // label it, not to open it.
  const path = `/spaces/${encodeURIComponent(space.id)}/lists/${encodeURIComponent(list.id)}`
  return (
    <>
      <div className="-mx-4">
        <Link href={path} className={CARD_LINK_ROW}>
          <ListChip color={list.color ?? folder.color} />
          <span className="grid min-w-0 flex-1 grid-cols-1">
            <span data-tip-cut className="truncate">
              {list.name}
            </span>
            <span data-tip-cut className="truncate text-secondary type-caption">
              {folder.name}
            </span>
          </span>
          <span className="shrink-0 text-secondary tabular-nums">
            {list.taskCount} {list.taskCount === 1 ? 'task' : 'tasks'}
          </span>
        </Link>
      </div>
      <p className="mt-auto text-muted type-caption">
        Source: {space.name} / {folder.name}
      </p>
    </>
  )
}
