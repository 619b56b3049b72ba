/*
 * Checks how a board's cards are spread over its pages, and answers with issues instead of
 * throwing. It first places the top-level cards on pages and checks the page list for repeated ids
 * and names. Only when both are in order does it extend the placement to nested components and
 * look for tiles and citations that point to another page. A surface without a page list has
 * nothing to check.
 */
import {
  A2UI_ROOT_ID,
  type A2uiNode,
  type A2uiPage,
  type A2uiSpecIssue,
  childIdsOf,
  citedIdsOf,
} from '../../contract/surface-spec'
import type { A2uiSurface } from '../catalogue/component-schema'

/** Every card directly under the root stands on one page, with all that belongs to it. */
export function validatePages({ components, pages, page }: A2uiSurface): readonly A2uiSpecIssue[] {
  if (page && pages) {
    const message = 'a surface is either a board with "pages" or one page of a board — not both'
    return [{ path: 'page', message }]
  }
  if (!pages) return []
  const byId = new Map<string, A2uiNode>(components.map((node) => [node.id, node]))
  const { pageOf, issues } = placeCards(pages, childrenOf(byId, A2UI_ROOT_ID))
  const listIssues = dashboardPageListIssues(pages).map(({ index, message }) => ({ path: `pages.${index}`, message }))
  // The link check needs one definite page for each card, so faults in the placement end the work
  // here.
  if (listIssues.length + issues.length > 0) return [...listIssues, ...issues]
  return linksAcrossPages(components, pageOfEach(pageOf, byId))
}

function dashboardPageListIssues(
  pages: readonly Pick<A2uiPage, 'id' | 'name'>[],
): readonly { readonly index: number; readonly message: string }[] {
  const ids = new Set<string>()
  const names = new Set<string>()
  return pages.flatMap(({ id, name }, index) => {
    const issues = [
      ...(ids.has(id) ? [{ index, message: `two pages have the same id "${id}"` }] : []),
      ...(names.has(name.toLowerCase()) ? [{ index, message: `two pages have the same name "${name}"` }] : []),
    ]
    // Ids are compared exactly, names without regard to case: "Sales" and "sales" clash, and the
    // second one is reported.
    ids.add(id)
    names.add(name.toLowerCase())
    return issues
  })
}

function placeCards(pages: readonly A2uiPage[], cards: readonly string[]) {
  const pageOf = new Map<string, string>()
  const issues: A2uiSpecIssue[] = []
  for (const [position, { id, children }] of pages.entries()) {
    const report = (message: string) => issues.push({ path: `pages.${position}.children`, message })
    for (const card of children) {
      // The first page that lists a card keeps it. A second listing is reported, even on the same
      // page.
      const placed = pageOf.get(card)
      if (!cards.includes(card)) {
        report(`"${card}" is not a top-level card — a page lists children of "${A2UI_ROOT_ID}"`)
      } else if (placed !== undefined) {
        report(`"${card}" is already on page "${placed}" — a card sits on exactly one page`)
      } else pageOf.set(card, id)
    }
  }
  // Looks from the other side, for cards that no page has claimed.
  for (const card of cards.filter((id) => !pageOf.has(id))) {
    const message = `"${card}" is on no page — every top-level card sits on exactly one page`
    issues.push({ path: 'pages', message })
  }
  return { pageOf, issues }
}

/**
 * Starts with the top-level cards and hands each one's page down to its children. With "b" on page
 * "p1" and "c" inside "b", "c" gets "p1" too.
 */
function pageOfEach(pageOf: ReadonlyMap<string, string>, byId: ReadonlyMap<string, A2uiNode>) {
  const all = new Map(pageOf)
  // The map grows while it is read, so this reaches every level.
  for (const [id, page] of all) for (const child of childrenOf(byId, id)) all.set(child, page)
  return all
}

function linksAcrossPages(components: A2uiSurface['components'], pageOf: ReadonlyMap<string, string>) {
  // A target that has no page doesn't count as being elsewhere.
  const isElsewhere = (id: string, other: string) => pageOf.has(other) && pageOf.get(other) !== pageOf.get(id)
  const tiles = components.flatMap((node) => {
    if (node.component !== 'MetricCard' || !node.shows || !isElsewhere(node.id, node.shows)) return []
    const message = `"${node.shows}" is on another page — a tile can only show a chart on its own page`
    return [{ path: `components.${node.id}.shows`, message }]
  })
  const insights = components.flatMap((node) =>
    citedIdsOf(node)
      .filter((cited) => isElsewhere(node.id, cited))
      .map((cited) => ({
        path: `components.${node.id}.cites`,
        message: `cites "${cited}", which is on another page — an Insights block can only talk about cards on the same page`,
      })),
  )
  return [...tiles, ...insights]
}

function childrenOf(byId: ReadonlyMap<string, A2uiNode>, id: string): readonly string[] {
  const node = byId.get(id)
  return node ? childIdsOf(node) : []
}
