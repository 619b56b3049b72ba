/*
 * Holds the choice, hover, filter, search text and zoom that the canvas, the find box, the filter
 * chips and the details panel share. The tree becomes graph data, and the index and the matches
 * are derived from that. A choice made in the canvas, the search or the panel comes up through
 * `choose` and goes down again as `selected`. The camera works the other way round: its buttons
 * call methods through `cameraRef`, and the resulting zoom comes back through `onZoom`.
 */
import { type RefObject, useId, useMemo, useRef, useState } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import type { GraphCamera } from './create-graph-scene'
import { GraphFind, ShowChips } from './graph-bar'
import { GraphCanvas } from './graph-canvas'
import { cortexGraphData, findInGraph, type GraphFilter, type GraphNode, indexGraph } from './graph-data'
import { GraphDetails } from './graph-details'
import { useGraphLook } from './graph-look'

const SHOW_ALL: GraphFilter = { groups: true, documents: true }
/**
 * A factor, not an amount: zooming in multiplies by it and zooming out divides, so 1 goes to 1.4
 * and back to 1 unless the end of the zoom range cuts a step short.
 */
const ZOOM_STEP = 1.4

type CortexGraphViewProps = {
  nodes: readonly CortexTreeNode[]
  /** The workspace's name. */
  workspace: string
  onOpenLibrary: () => void
  onOpenKey: (key: string) => void
  onOpenNode: (node: CortexTreeNode) => void
}

/** The whole knowledge base as one picture, with a panel that tells about the chosen node. */
export function CortexGraphView({ nodes, workspace, onOpenLibrary, onOpenKey, onOpenNode }: CortexGraphViewProps) {
  // `count` rises with each choice, even of the same node, so the canvas can tell choosing a node
  // again from a mere rerender.
  const [choice, setChoice] = useState<{ readonly id: string | null; readonly count: number }>({ id: null, count: 0 })
  const [hovered, setHovered] = useState<string | null>(null)
  const [zoom, setZoom] = useState(1)
  const [filter, setFilter] = useState(SHOW_ALL)
  const [query, setQuery] = useState('')
  // Null at first, so the buttons use `?.` and a press before the camera exists does nothing.
  const cameraRef = useRef<GraphCamera>(null)
  const hintId = useId()
  const look = useGraphLook()

  // Depends on the nodes and the workspace name alone. A hover or a choice keeps the same `graph`
  // object, and with it the index.
  const graph = useMemo(() => cortexGraphData(nodes, workspace, CORTEX_COPY.clients), [nodes, workspace])
  const index = useMemo(() => indexGraph(graph), [graph])
  // The search has no limit here, so that matches aren't cut off in the picture. The memo matters
  // beyond speed: the scene compares `matches` by identity, and a new `Set` on each render would
  // turn a hover into a full repaint.
  const matches = useMemo(
    () => new Set(findInGraph(graph, query, Number.POSITIVE_INFINITY).map(({ id }) => id)),
    [graph, query],
  )
  // A choice counts only while its node is in the graph. The id stays in state, so a node that
  // disappears and returns is chosen again.
  const selected = index.has(choice.id ?? '') ? choice.id : null

  const choose = (id: string | null) => setChoice(({ count }) => ({ id, count: count + 1 }))

  // Makes a found node visible before choosing it. With both kinds hidden, a document brings back
  // both, while a group gives `groups: true` and leaves `documents: false`. A workspace or a space
  // leaves the filter as it is.
  function reveal({ id, kind }: GraphNode) {
    if (kind === 'document') setFilter(SHOW_ALL)
    if (kind === 'group') setFilter({ ...filter, groups: true })
    choose(id)
  }

  // A space, or a node without a tree row, is opened by its id, which serves as the key. The
  // workspace is tested first, because it would otherwise be opened by key too when it has no row.
  function open({ id, kind, row }: GraphNode) {
    if (kind === 'workspace') onOpenLibrary()
    else if (kind === 'space' || !row) onOpenKey(id)
    else onOpenNode(row)
  }

  return (
    <section aria-label={CORTEX_COPY.graphRegion} className="flex flex-1 flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <ShowChips counts={graph.counts} filter={filter} onFilter={setFilter} />
        <GraphFind graph={graph} index={index} query={query} onQuery={setQuery} onPick={reveal} />
      </div>
      <div className="flex flex-1 flex-col gap-3 @4xl:flex-row">
        <div className="relative min-h-140 flex-1 overflow-hidden rounded-card border border-border bg-surface">
          <GraphCanvas
            {...{ graph, index, look, selected, filter, matches, hovered, hintId, cameraRef }}
            choice={choice.count}
            onHover={setHovered}
            onChoose={choose}
            onZoom={setZoom}
          />
          <CameraControls cameraRef={cameraRef} zoom={zoom} />
          <p
            id={hintId}
            className="pointer-events-none absolute right-3 bottom-5 hidden rounded-tick bg-surface/80 px-1 text-muted type-caption @3xl:block"
          >
            {CORTEX_COPY.graphHint}
            <span className="sr-only">. {CORTEX_COPY.graphKeyboard}</span>
          </p>
        </div>
        <GraphDetails index={index} counts={graph.counts} selected={selected} onChoose={choose} onOpen={open} />
      </div>
    </section>
  )
}

/**
 * The ref is read at the moment of a press, since filling a ref causes no rerender. The zoom has
 * to come in as a prop for the same reason: a change inside the camera wouldn't update the label.
 */
function CameraControls({ cameraRef, zoom }: { cameraRef: RefObject<GraphCamera | null>; zoom: number }) {
  return (
    <fieldset
      aria-label={CORTEX_COPY.graphControls}
      className="absolute bottom-3 left-3 flex items-center rounded-card border border-border bg-elevated p-0.5 shadow-card"
    >
      <IconButton
        size="icon-small"
        label={CORTEX_COPY.zoomOut}
        onClick={() => cameraRef.current?.zoomBy(1 / ZOOM_STEP)}
      >
        <CortexIcon name="minus" />
      </IconButton>
      <span className="w-10 text-center text-secondary tabular-nums type-caption">{CORTEX_COPY.zoomLevel(zoom)}</span>
      <IconButton size="icon-small" label={CORTEX_COPY.zoomIn} onClick={() => cameraRef.current?.zoomBy(ZOOM_STEP)}>
        <CortexIcon name="plus" />
      </IconButton>
      <span aria-hidden className="mx-1 h-4 w-px bg-border" />
      <Button variant="quiet" size="small" onClick={() => cameraRef.current?.fit()}>
        {CORTEX_COPY.fit}
      </Button>
      <Button variant="quiet" size="small" onClick={() => cameraRef.current?.rearrange()}>
        {CORTEX_COPY.rearrange}
      </Button>
    </fieldset>
  )
}
