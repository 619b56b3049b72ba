import { A2UI_GRID_COLUMNS, hasWidth, isBlockSpan, resolveA2uiSpan } from '../../spec/catalogue/column-spans'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'

/** Cuts the children of a board's root into lines of the grid. */

const TILE_ROW_MIN = 2
/** More of them have no room for their titles. */
const TILE_ROW_MAX = 4

export type RootSegment =
  | { readonly kind: 'block'; readonly node: A2uiComponent; readonly span: number }
  /** Figures that share a row of their own. */
  | { readonly kind: 'tiles'; readonly nodes: readonly A2uiComponent[] }

/** A figure that takes its width from the row that it stands in. */
function a2uiIsTileComponent(node: A2uiComponent): boolean {
  return (node.component === 'MetricCard' || node.component === 'DeltaBadge') && !hasWidth(node)
}

export function a2uiIsTileRow(nodes: readonly A2uiComponent[], max = TILE_ROW_MAX): boolean {
  return nodes.length >= TILE_ROW_MIN && nodes.length <= max && nodes.every(a2uiIsTileComponent)
}

/** The columns of each figure in a row that has more than fit on one line. */
export function a2uiFigureSpans(nodes: readonly A2uiComponent[]): ReadonlyMap<string, number> | undefined {
  if (nodes.length <= TILE_ROW_MAX || !nodes.every(a2uiIsTileComponent)) return undefined
  const segments = a2uiRootSegments(nodes, () => true)
  return new Map(segments.flatMap((segment) => (segment.kind === 'block' ? [[segment.node.id, segment.span]] : [])))
}

export function a2uiRootSegments(
  children: readonly A2uiComponent[],
  draws: (node: A2uiComponent) => boolean,
  sideBySide = true,
): readonly RootSegment[] {
  const drawn = children.filter(draws)
  if (!sideBySide) return drawn.map((node) => ({ kind: 'block', node, span: resolveA2uiSpan(node) }))

  const segments: RootSegment[] = []
  let line: readonly A2uiComponent[] = []
  function closeLine() {
    segments.push(...sharedLine(line))
    line = []
  }
  function addToLine(node: A2uiComponent) {
    if (spansOf(line) + resolveA2uiSpan(node) > A2UI_GRID_COLUMNS) closeLine()
    line = [...line, node]
  }
  for (let index = 0; index < drawn.length; ) {
    const run = tileRunAt(drawn, index)
    if (a2uiIsTileRow(run)) {
      closeLine()
      segments.push({ kind: 'tiles', nodes: run })
    } else for (const node of run) addToLine(node)
    index += run.length
  }
  closeLine()
  return segments
}

/** The figures that follow each other from here, or the one component that is no figure. */
function tileRunAt(nodes: readonly A2uiComponent[], start: number): readonly A2uiComponent[] {
  const length = nodes.slice(start).findIndex((node) => !a2uiIsTileComponent(node))
  return length < 0 ? nodes.slice(start) : nodes.slice(start, start + Math.max(length, 1))
}

/** Cards without a width of their own grow to fill the line, if that gives each a whole span. */
function sharedLine(line: readonly A2uiComponent[]): readonly RootSegment[] {
  const free = line.filter((node) => !hasWidth(node))
  const share = (A2UI_GRID_COLUMNS - spansOf(line.filter(hasWidth))) / free.length
  const grows = spansOf(line) < A2UI_GRID_COLUMNS && free.length > 0 && isBlockSpan(share)
  return line.map((node) => ({
    kind: 'block',
    node,
    span: grows && !hasWidth(node) ? share : resolveA2uiSpan(node),
  }))
}

export function spansOf(nodes: readonly A2uiComponent[]): number {
  return nodes.reduce((sum, node) => sum + resolveA2uiSpan(node), 0)
}
