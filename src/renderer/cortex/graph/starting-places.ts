import { childrenOf, type GraphData, type GraphNode, indexGraph } from './graph-data'

export type Point = { readonly x: number; readonly y: number }

/** The radius at each depth, in layout units. */
export const RINGS = [0, 110, 200, 270, 320]
const RING_STEP_BEYOND = 45
const FULL_TURN = 2 * Math.PI

/** Rings around the workspace, each subtree on a wedge as wide as its share of the leaves. No links cross. */
export function startingPlaces(graph: GraphData): Map<string, Point> {
  const index = indexGraph(graph)
  const weights = new Map<string, number>()
  const weightOf = (id: string | undefined) => weights.get(id ?? '') ?? 0
  // Backwards, so that children are weighed before their parent.
  for (const { id, children } of graph.nodes.toReversed()) {
    weights.set(id, children.reduce((sum, child) => sum + weightOf(child), 0) || 1)
  }

  const places = new Map<string, Point>()
  function place(node: GraphNode, from: number, width: number, depth: number) {
    const angle = from + width / 2
    const radius = radiusOfRing(depth)
    places.set(node.id, { x: round(Math.cos(angle) * radius), y: round(Math.sin(angle) * radius) })
    let childFrom = from
    for (const child of childrenOf(index, node)) {
      const childWidth = (width * weightOf(child.id)) / weightOf(node.id)
      place(child, childFrom, childWidth, depth + 1)
      childFrom += childWidth
    }
  }

  const [workspace] = graph.nodes
  if (!workspace) return places
  const firstWidth = (FULL_TURN * weightOf(workspace.children[0])) / weightOf(workspace.id)
  place(workspace, -FULL_TURN / 4 - firstWidth / 2, FULL_TURN, 0) // The first space stands straight above.
  return places
}

function radiusOfRing(depth: number): number {
  return RINGS[depth] ?? Math.max(...RINGS) + (depth - RINGS.length + 1) * RING_STEP_BEYOND
}

/** To one decimal place, and never minus zero. */
const round = (value: number) => Math.round(value * 10) / 10 + 0
