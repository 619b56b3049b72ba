import { a2uiContainerChildren } from '../../contract/drawn-nodes'
import { A2UI_ROOT_ID, type A2uiNode, childIdsOf } from '../../contract/surface-spec'
import { A2UI_TILE_LINK_MAX_SHOWN, type A2uiTileLinkGroup } from '../../spec/profile/tile-links'

/** Which charts the ticked figures of a board put on screen. A withheld component is one that shows nothing anyway. */

type IsWithheld = (nodeId: string) => boolean
type Ticked = ReadonlySet<string>

/** Why a figure can't be ticked or unticked now. */
export type TileToggleRefusal = 'max' | 'last'

export const A2UI_TILE_TOGGLE_COPY: Readonly<Record<TileToggleRefusal, string>> = {
  max: `${A2UI_TILE_LINK_MAX_SHOWN} charts are shown already. Untick one of them first.`,
  last: 'One chart always stays on screen. Tick another one first.',
}

/** The groups without the links whose figure or chart this viewer doesn't get. One chart of each still starts shown. */
export function a2uiDrawnTileLinkGroups(
  groups: readonly A2uiTileLinkGroup[],
  isWithheld: IsWithheld,
): readonly A2uiTileLinkGroup[] {
  return groups.flatMap((group) => {
    const links = group.links.filter(({ tileId, chartId }) => !isWithheld(tileId) && !isWithheld(chartId))
    if (links.length === group.links.length) return [group]
    if (links.length === 0) return []
    const hasShown = links.some(({ shown }) => shown)
    return [{ ...group, links: hasShown ? links : links.map((link, index) => ({ ...link, shown: index === 0 })) }]
  })
}

/** A tick box on the only figure of a group would do nothing. */
export function a2uiSwitchableGroups(groups: readonly A2uiTileLinkGroup[]): readonly A2uiTileLinkGroup[] {
  return groups.filter(({ links }) => links.length > 1)
}

export function a2uiDefaultTicked(groups: readonly A2uiTileLinkGroup[]): Ticked {
  return new Set(groups.flatMap(({ links }) => links.filter(({ shown }) => shown).map(({ tileId }) => tileId)))
}

/** The ticks after a board was read again. A group with the same figures keeps its own. */
export function a2uiReconcileTicked(
  previous: readonly A2uiTileLinkGroup[],
  ticked: Ticked,
  next: readonly A2uiTileLinkGroup[],
): Ticked {
  const kept = next.flatMap((group) => {
    const before = previous.find(({ key }) => key === group.key)
    const tiles = new Set(before?.links.map(({ tileId }) => tileId))
    const isSame = tiles.size === group.links.length && group.links.every(({ tileId }) => tiles.has(tileId))
    const own = isSame ? group.links.filter(({ tileId }) => ticked.has(tileId)) : []
    return own.length > 0 ? own.map(({ tileId }) => tileId) : [...a2uiDefaultTicked([group])]
  })
  return new Set(kept)
}

export function a2uiTileToggleRefusal(
  { links }: A2uiTileLinkGroup,
  ticked: Ticked,
  tileId: string,
): TileToggleRefusal | null {
  const count = links.filter((link) => ticked.has(link.tileId)).length
  if (ticked.has(tileId)) return count > 1 ? null : 'last'
  return count >= A2UI_TILE_LINK_MAX_SHOWN ? 'max' : null
}

/** The charts that nobody ticked, and the containers that have nothing else to show. */
export function a2uiHiddenNodes(
  components: readonly A2uiNode[],
  groups: readonly A2uiTileLinkGroup[],
  ticked: Ticked,
  isWithheld: IsWithheld = () => false,
): ReadonlySet<string> {
  const links = a2uiSwitchableGroups(groups).flatMap((group) => group.links)
  const hidden = new Set(links.filter(({ tileId }) => !ticked.has(tileId)).map(({ chartId }) => chartId))
  if (hidden.size === 0) return hidden
  const containers = components.filter((node) => node.id !== A2UI_ROOT_ID && a2uiContainerChildren(node) !== null)
  const withheld = new Set(components.map(({ id }) => id).filter(isWithheld))
  addEmptied(containers, withheld, (id) => withheld.has(id))
  addEmptied(containers, hidden, (id) => hidden.has(id) || withheld.has(id), hidden)
  return hidden
}

/** Adds the containers all of whose children are gone, until none is left. With `cause`, one of these must be in it. */
function addEmptied(
  containers: readonly A2uiNode[],
  emptied: Set<string>,
  isGone: (id: string) => boolean,
  cause: ReadonlySet<string> = emptied,
) {
  for (let size = -1; size !== emptied.size; ) {
    size = emptied.size
    for (const container of containers) {
      const children = childIdsOf(container)
      if (children.length > 0 && children.every(isGone) && children.some((id) => cause.has(id))) {
        emptied.add(container.id)
      }
    }
  }
}
