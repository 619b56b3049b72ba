import { forceCollide, forceLink, forceManyBody, forceSimulation } from 'd3-force'
import type { GraphData, GraphNode, GraphNodeKind } from './graph-data'
import { type Point, startingPlaces } from './starting-places'

const CHARGE: Readonly<Record<GraphNodeKind, number>> = { workspace: -300, space: -200, group: -14, document: -5 }
/** The room that each node keeps around itself. The charge alone would press siblings into narrow fans. */
const ELBOW_ROOM: Readonly<Record<GraphNodeKind, number>> = { workspace: 70, space: 42, group: 22, document: 10 }
const CHARGE_REACH = 600
/** How far a rearrange throws a node, at most, from side to side. */
const SHAKE = 120
/** While a node is dragged, the others stay warm enough to follow it. */
const DRAG_ALPHA = 0.2

/** The simulation moves `x` and `y`, and leaves a node with `fx` and `fy` where they say. */
export type PlacedNode = GraphNode & { x: number; y: number; fx?: number | null; fy?: number | null }

/** The forces between the nodes. It has no clock of its own: nothing moves until `tick` is called. */
export function createGraphLayout(graph: GraphData) {
  const places = startingPlaces(graph)
  const nodes = graph.nodes.map(
    (node): PlacedNode => ({ ...node, x: 0, y: 0, ...places.get(node.id), ...(!node.parent && { fx: 0, fy: 0 }) }),
  )
  const byId = new Map(nodes.map((node) => [node.id, node]))
  const links = graph.links.flatMap((link) => {
    const [source, target] = [byId.get(link.source), byId.get(link.target)]
    return source && target ? { source, target } : []
  })
  const linkForce = forceLink<PlacedNode, (typeof links)[number]>(links)
    .distance(({ source, target }) => linkDistance(target, source))
    .strength(1)
  const chargeForce = forceManyBody<PlacedNode>()
    .strength(({ kind }) => CHARGE[kind])
    .distanceMax(CHARGE_REACH)
  const simulation = forceSimulation(nodes)
    .stop()
    .force('link', linkForce)
    .force('charge', chargeForce)
    .force(
      'room',
      forceCollide(({ kind }) => ELBOW_ROOM[kind]),
    )

  return {
    nodes,
    nodeOf: (id: string | null) => byId.get(id ?? ''),
    tick: () => void simulation.tick(),
    isCool: () => simulation.alpha() < simulation.alphaMin(),

    shake() {
      for (const node of nodes) {
        if (typeof node.fx === 'number') continue
        node.x += (Math.random() - 0.5) * SHAKE
        node.y += (Math.random() - 0.5) * SHAKE
      }
      simulation.alpha(1)
    },
    hold(node: PlacedNode, { x, y }: Point) {
      Object.assign(node, { x, y, fx: x, fy: y })
      simulation.alpha(Math.max(simulation.alpha(), DRAG_ALPHA))
    },
    /** The workspace stays where it was dropped. Every other node returns to the pull of the rest. */
    release(node: PlacedNode) {
      if (node.kind !== 'workspace') Object.assign(node, { fx: null, fy: null })
    },
  }
}

/** A node that holds much needs room for it, and so does one with many siblings. Spaces keep clear of the centre. */
function linkDistance(target: GraphNode, source: GraphNode): number {
  if (target.kind === 'space') return 40 + 12 * Math.sqrt(source.documentCount) + 6 * Math.sqrt(target.documentCount)
  const clearance = ELBOW_ROOM[source.kind] + ELBOW_ROOM[target.kind]
  return clearance + 2 * Math.sqrt(source.children.length) + 8 * Math.sqrt(target.documentCount)
}
