/*
 * Draws the panel that tells about the chosen node and lists what lies directly in it as buttons,
 * so that each press leads a level down. The selection lives with the caller: a press goes out
 * through onChoose, and the panel changes when the new id comes back as a prop. In between, a ref
 * remembers that the choice was made here, which decides whether the heading takes the focus. With
 * nothing chosen, general words are shown above the children of the workspace.
 */
import { useLayoutEffect, useRef } from 'react'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { COLUMN_ROW_CLASS } from '../../shared/layout/column-row-class'
import { CORTEX_COPY } from '../cortex-copy'
import { childrenOf, type GraphCounts, type GraphIndex, type GraphNode, WORKSPACE_ID } from './graph-data'
import { Dot } from './graph-look'
import { childrenTitle, kindWords, openWords, rowCountWords, statsWords, whereWords } from './graph-words'

/**
 * The children beyond this are only counted: of 13, ten are listed and the line below them tells
 * of the other 3.
 */
const DETAILS_ROWS = 10

type GraphDetailsProps = {
  index: GraphIndex
  counts: GraphCounts
  selected: string | null
  onChoose: (id: string | null) => void
  /**
   * Called only for a node that openWords has a text for, as there is no button otherwise.
   */
  onOpen: (node: GraphNode) => void
}

/** Tells about the chosen node, and is the keyboard's way through the graph. */
export function GraphDetails({ index, counts, selected, onChoose, onOpen }: GraphDetailsProps) {
  const headingRef = useRef<HTMLHeadingElement>(null)
  const summaryRef = useRef<HTMLDivElement>(null)
  // A ref and not state, since setting it must not cause another render.
  const wasChosenHere = useRef(false)
  // An id that the index doesn't hold is treated like no choice at all.
  const node = index.get(selected ?? '')
  const listed = node ?? index.get(WORKSPACE_ID)

  // The pressed row is gone with the old node. A choice on the canvas leaves the focus alone.
  useLayoutEffect(() => {
    // The heading has a tabIndex of -1: it can be focused from here, but the Tab key passes it by.
    if (wasChosenHere.current) headingRef.current?.focus()
    // Cleared after each change, or the next choice on the canvas would pull the focus over here.
    wasChosenHere.current = false
    // In a narrow window the panel lies under the canvas, out of sight.
    if (selected !== null) summaryRef.current?.scrollIntoView?.({ block: 'nearest' })
  }, [selected])

  function choose(id: string | null) {
    // Set before the caller is told, so that the effect already finds it when the new selection
    // arrives.
    wasChosenHere.current = true
    onChoose(id)
  }

  // Both are undefined without a node. An empty text or null leaves out its own element only:
  // Memory has no stats, but still has its button.
  const stats = node && statsWords(node, index, counts)
  const openText = node && openWords(node)
  return (
    <aside
      aria-label={CORTEX_COPY.details}
      className="shrink-0 rounded-card border border-border bg-surface p-4 @4xl:w-80"
    >
      <div ref={summaryRef} className="scroll-mt-16 scroll-mb-3">
        <div className="-mt-1 -mr-1 mb-1 flex min-h-7 items-center justify-between gap-2">
          {node ? (
            <>
              <span className="flex items-center gap-1.5 rounded-full bg-subtle px-2 py-0.5 text-secondary type-caption">
                <Dot tone={node.tone} />
                {kindWords(node)}
              </span>
              <IconButton size="icon-small" label={CORTEX_COPY.closeDetails} onClick={() => choose(null)}>
                <CortexIcon name="close" />
              </IconButton>
            </>
          ) : (
            <p className="text-secondary type-label">{CORTEX_COPY.detailsEyebrow}</p>
          )}
        </div>
        <h2 ref={headingRef} tabIndex={-1} dir="auto" className="text-left outline-hidden wrap-anywhere type-title">
          {node?.name ?? CORTEX_COPY.detailsTitle}
        </h2>
        {node ? (
          <p className="mt-1 text-muted wrap-anywhere type-caption">{whereWords(index, node)}</p>
        ) : (
          <p className="mt-1 text-secondary">{CORTEX_COPY.detailsText}</p>
        )}
        {stats && <p className="mt-3 text-secondary wrap-anywhere">{stats}</p>}
        {openText && (
          <Button size="bar" className="mt-4" onClick={() => onOpen(node)}>
            {openText}
          </Button>
        )}
      </div>
      {listed && listed.children.length > 0 && (
        <Rows nodes={childrenOf(index, listed)} label={childrenTitle(listed)} onPick={choose} />
      )}
    </aside>
  )
}

/**
 * Keeps the order of the children in the graph. A press goes through choose, so the focus moves on
 * to the heading of the new node.
 */
function Rows({ nodes, label, onPick }: { nodes: readonly GraphNode[]; label: string; onPick: (id: string) => void }) {
  return (
    <>
      <h3 className="mt-5 mb-1 text-secondary type-label">{label}</h3>
      <ul aria-label={label} className="-mx-2">
        {nodes.slice(0, DETAILS_ROWS).map((node) => (
          <li key={node.id}>
            <button type="button" onClick={() => onPick(node.id)} className={COLUMN_ROW_CLASS}>
              <Dot tone={node.tone} />
              <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
                {node.name}
              </span>
              <span className="text-muted tabular-nums type-caption">{rowCountWords(node)}</span>
            </button>
          </li>
        ))}
      </ul>
      {nodes.length > DETAILS_ROWS && (
        <p className="mt-1 text-muted type-caption">{CORTEX_COPY.graphMore(nodes.length - DETAILS_ROWS)}</p>
      )}
    </>
  )
}
