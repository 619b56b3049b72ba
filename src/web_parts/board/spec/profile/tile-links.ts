/*
 * Ties figure cards to the charts that their tick boxes show, and keeps each group of such cards
 * starting with one or two charts on screen. Grouping is the shared base: the checks and the
 * repair both work on the groups that `a2uiTileLinkGroups` builds from parents and pages. The
 * checks report bad links and bad counts, while the repair mends a surface after components were
 * taken out.
 */
import { A2UI_ROOT_ID, type A2uiPage, type A2uiSpecIssue, childIdsOf } from '../../contract/surface-spec'
import type { A2uiComponent, A2uiComponentName, A2uiComponentOf, A2uiSurface } from '../catalogue/component-schema'

/** A figure card with `shows` has a tick box that shows and hides the chart that it names. */

/** The most charts of one group that are on screen together. */
export const A2UI_TILE_LINK_MAX_SHOWN = 2

/** The charts that draw a measure over time. */
export const TILE_LINK_CHARTS: readonly A2uiComponentName[] = ['TrendChart', 'AreaChart', 'LineChart']
/**
 * Only worded for messages; it has to be changed together with `TILE_LINK_CHARTS`, which decides
 * what is accepted.
 */
const TILE_LINK_CHART_LIST = 'TrendChart, AreaChart or LineChart'

export type A2uiTileLink = { readonly tileId: string; readonly chartId: string; readonly shown: boolean }

/** The linked cards of one parent. Directly under the root of a board with pages, those of one page. */
export type A2uiTileLinkGroup = {
  /**
   * The parent's id, or for the root of a paged board that id, "@" and the page's id, such as
   * "root@sales".
   */
  readonly key: string
  readonly parentId: string
  readonly pageId: string | null
  readonly links: readonly A2uiTileLink[]
}

export function a2uiTileLinkGroups(
  components: readonly A2uiComponent[],
  pages?: readonly A2uiPage[],
): readonly A2uiTileLinkGroup[] {
  const byId = new Map(components.map((node) => [node.id, node]))
  const groups = new Map<string, A2uiTileLinkGroup>()
  for (const parent of components) {
    for (const id of childIdsOf(parent)) {
      const tile = byId.get(id)
      // Children that don't resolve, other components and cards without `shows` are passed over,
      // so a group has at least one link.
      if (tile?.component !== 'MetricCard' || !tile.shows) continue
      const isPaged = parent.id === A2UI_ROOT_ID && pages !== undefined
      // Null stands for a parent that isn't split by page and also for a root card that no page
      // lists. Such cards still share one group under their own key.
      const pageId = (isPaged && pages.find(({ children }) => children.includes(id))?.id) || null
      const key = isPaged ? `${parent.id}@${pageId}` : parent.id
      const link = { tileId: id, chartId: tile.shows, shown: tile.shown === true }
      const links = [...(groups.get(key)?.links ?? []), link]
      // Setting a key again keeps its place in the map, so groups come out in the order of their
      // first card.
      groups.set(key, { key, parentId: parent.id, pageId, links })
    }
  }
  return [...groups.values()]
}

/** The charts that a figure's tick box shows. */
export function a2uiLinkedChartIds(components: readonly A2uiComponent[]): ReadonlySet<string> {
  return new Set(components.flatMap((node) => (node.component === 'MetricCard' && node.shows) || []))
}

export function a2uiTileLinkIssues({ components, pages }: A2uiSurface): readonly A2uiSpecIssue[] {
  const tiles = components.filter((node) => node.component === 'MetricCard')
  const groups = a2uiTileLinkGroups(components, pages)
  return [...tileIssues(tiles, components), ...groups.flatMap(groupIssues)]
}

function tileIssues(tiles: readonly A2uiComponentOf<'MetricCard'>[], components: readonly A2uiComponent[]) {
  const byId = new Map(components.map((node) => [node.id, node]))
  // Maps each chart to the first card that names it, so that only the later cards are reported.
  const shownBy = new Map<string, string>()
  return tiles.flatMap(({ id, shows, shown }): readonly A2uiSpecIssue[] => {
    if (!shows) {
      // An explicit `shown: false` without `shows` is let through.
      if (!shown) return []
      const message = '"shown" needs "shows" — it says whether the chart this tile shows starts on screen'
      return [{ path: `components.${id}.shown`, message }]
    }
    const path = `components.${id}.shows`
    const chart = byId.get(shows)
    const earlier = shownBy.get(shows)
    // Claimed before the chart is checked, and never overwritten: a third card is told about the
    // first, not the second.
    shownBy.set(shows, earlier ?? id)
    if (!chart) {
      const message = `"${shows}" is not a component on this surface — "shows" names the id of a ${TILE_LINK_CHART_LIST}`
      return [{ path, message }]
    }
    if (!TILE_LINK_CHARTS.includes(chart.component)) {
      const message = `"${shows}" is a ${chart.component} — a tile can only show a ${TILE_LINK_CHART_LIST}, the charts that draw a measure over time`
      return [{ path, message }]
    }
    if (earlier === undefined) return []
    return [{ path, message: `"${shows}" is already shown by "${earlier}" — each chart answers to one tile` }]
  })
}

function groupIssues({ parentId, pageId, links }: A2uiTileLinkGroup): readonly A2uiSpecIssue[] {
  const where = pageId === null ? `"${parentId}"` : `"${parentId}" on page "${pageId}"`
  const count = links.filter(({ shown }) => shown).length
  // The count is a matter of the whole group, so the issue points at the parent's children and not
  // at one card.
  const path = `components.${parentId}.children`
  if (count > A2UI_TILE_LINK_MAX_SHOWN) {
    const message = `${count} linked tiles in ${where} start "shown" — at most ${A2UI_TILE_LINK_MAX_SHOWN} may`
    return [{ path, message }]
  }
  // Zero is refused as well, since a group exists only where there are linked cards.
  if (count > 0) return []
  const message = `no linked tile in ${where} starts "shown" — set "shown":true on one or ${A2UI_TILE_LINK_MAX_SHOWN} of them`
  return [{ path, message }]
}

/** The components after some were removed: no card names a chart that is gone, and every group still starts with one. */
export function a2uiWithTileLinksRepaired(
  components: readonly A2uiComponent[],
  removed: ReadonlySet<string>,
  pages?: readonly A2uiPage[],
): readonly A2uiComponent[] {
  const unlinked = components.map((node) => {
    if (node.component !== 'MetricCard' || !node.shows || !removed.has(node.shows)) return node
    // `shown` has to go along with `shows`, because `tileIssues` refuses it alone.
    const { shows: _shows, shown: _shown, ...rest } = node
    return rest
  })
  // Groups are built after the unlinking, so a card that lost its chart can't be the one promoted.
  // The pages are needed too: without them the root's cards form one group, and a page left with
  // no chart could hide behind another. Each group without a starting chart gets its first linked
  // card.
  const promoted = new Set(
    a2uiTileLinkGroups(unlinked, pages)
      .filter(({ links }) => !links.some(({ shown }) => shown))
      .map(({ links }) => links[0]?.tileId),
  )
  // Changed cards are copies, and the components passed in stay as they were.
  return unlinked.map((node) =>
    node.component === 'MetricCard' && promoted.has(node.id) ? { ...node, shown: true } : node,
  )
}
