import { actsOnWholeBoard } from '../../contract/declared-controls'
import {
  A2UI_ROOT_ID,
  type A2uiPage,
  a2uiDescriptorLeaves,
  a2uiPointerKey,
  childIdsOf,
  citedIdsOf,
  dataPointerOf,
  formPointerOf,
} from '../../contract/surface-spec'
import type { A2uiComponent, A2uiSurface } from '../catalogue/component-schema'
import { type ParsedSpec, parseA2uiSpec } from '../parsing/parse-a2ui-spec'
import { MIN_DASHBOARD_PAGES } from '../parsing/surface-schema'
import { a2uiWithTileLinksRepaired } from '../profile/tile-links'

/** The specification without a component and all that belongs to it, or why that can't be. The given one stays as it is. */
export function deleteNode(spec: A2uiSurface, nodeId: string): ParsedSpec {
  if (nodeId === A2UI_ROOT_ID) return refused('the root component cannot be deleted')
  const subtree = subtreeOf(spec, nodeId)
  if (!subtree) return refused(`no component with id "${nodeId}"`)

  const removed = new Set(subtree.map(({ id }) => id))
  for (const node of spec.components) {
    if (node.component === 'Insights' && node.cites.every((id) => removed.has(id))) removed.add(node.id)
  }
  const isPage = spec.page !== undefined
  const emptied = removeEmptied(spec.components, removed, nodeId, isPage)
  if (emptied !== null) return refused(`"${emptied}" would be left with no children — delete it instead`)

  const survivors = spec.components.filter(({ id }) => !removed.has(id)).map((node) => without(node, removed))
  const pages = withoutRemovedFromPages(spec.pages, removed)
  const repaired = a2uiWithTileLinksRepaired(survivors, removed, pages)
  const { pages: _pages, ...rest } = withLiveA2uiDataModel(spec, repaired)
  return parseA2uiSpec(pages ? { ...rest, pages } : rest)
}

/** Adds the containers that the removal empties. Answers the first one that can't go. */
function removeEmptied(
  components: readonly A2uiComponent[],
  removed: Set<string>,
  nodeId: string,
  isPage: boolean,
): string | null {
  for (let size = -1; size !== removed.size; ) {
    size = removed.size
    for (const node of components) {
      const children = childIdsOf(node)
      if (removed.has(node.id) || children.length === 0 || !children.every((id) => removed.has(id))) continue
      const isRoot = node.id === A2UI_ROOT_ID
      // A page may be empty.
      if (isRoot && isPage) continue
      if (isRoot || (node.component !== 'Section' && children.includes(nodeId))) return node.id
      removed.add(node.id)
    }
  }
  return null
}

function without(node: A2uiComponent, removed: ReadonlySet<string>): A2uiComponent {
  const isKept = (id: string) => !removed.has(id)
  const children = childIdsOf(node)
  if (children.some((id) => removed.has(id))) {
    const kept = children.filter(isKept)
    if (node.id === A2UI_ROOT_ID && kept.length === 0) return emptyPageRoot()
    return { ...node, children: kept } as A2uiComponent // Only containers and grids have children.
  }
  const cites = citedIdsOf(node)
  return node.component === 'Insights' && cites.some((id) => removed.has(id))
    ? { ...node, cites: cites.filter(isKept) }
    : node
}

function emptyPageRoot(): A2uiComponent {
  return { id: A2UI_ROOT_ID, component: 'Column', children: [] }
}

/**
 * The specification with these components, and only the data, form keys and controls that they use. Controls of the
 * whole board stay.
 */
function withLiveA2uiDataModel(spec: A2uiSurface, survivors: readonly A2uiComponent[]): A2uiSurface {
  const usedSources = new Set(survivors.map((node) => a2uiPointerKey(dataPointerOf(node) ?? '')))
  const usedFields = new Set(survivors.map((node) => a2uiPointerKey(formPointerOf(node) ?? '')))
  const sources = pick(spec.dataModel.sources, usedSources)
  const form = pick(spec.dataModel.form ?? {}, usedFields)
  const { controls = {}, ...rest } = spec
  const wholeBoard = Object.entries(controls).flatMap(([key, { kind }]) => (actsOnWholeBoard(kind) ? [key] : []))
  const followed = Object.values(sources)
    .flatMap(a2uiDescriptorLeaves)
    .flatMap(({ dependsOnControls = [] }) => dependsOnControls)
  const live = pick(controls, new Set([...wholeBoard, ...followed]))
  return {
    ...rest,
    components: survivors,
    dataModel: { sources, ...(Object.keys(form).length > 0 && { form }) },
    ...(Object.keys(live).length > 0 && { controls: live }),
  }
}

function pick<Value>(record: Readonly<Record<string, Value>>, keys: ReadonlySet<string>): Record<string, Value> {
  return Object.fromEntries(Object.entries(record).filter(([key]) => keys.has(key)))
}

/** Nothing when too few pages are left to be told apart. */
function withoutRemovedFromPages(
  pages: readonly A2uiPage[] | undefined,
  removed: ReadonlySet<string>,
): readonly A2uiPage[] | undefined {
  const left = pages
    ?.map((page) =>
      page.children.some((id) => removed.has(id))
        ? { ...page, children: page.children.filter((id) => !removed.has(id)) }
        : page,
    )
    .filter(({ children }) => children.length > 0)
  return left && left.length >= MIN_DASHBOARD_PAGES ? left : undefined
}

/** A component, then all that it holds, level by level. `null` for an id that names none. */
export function subtreeOf({ components }: A2uiSurface, nodeId: string): readonly A2uiComponent[] | null {
  const byId = new Map(components.map((node) => [node.id, node]))
  const first = byId.get(nodeId)
  if (!first) return null
  const found = new Set([first])
  // The set grows while it is read.
  for (const node of found) {
    for (const id of childIdsOf(node)) {
      const child = byId.get(id)
      if (child) found.add(child)
    }
  }
  return [...found]
}

function refused(error: string): ParsedSpec {
  return { ok: false, error }
}
