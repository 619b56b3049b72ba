/*
 * Draws a board's tree of components by recursion. The context tells a node what it is and where
 * it stands, and each container hands its children a copy with their own placement and a greater
 * depth. A node's content is worked out first and wrapped in a cell afterwards, so that null
 * content leaves no empty cell behind. Root, rows, columns and sections arrange their children;
 * other components are drawn as cards by the view registered for them.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { ErrorBoundary } from '../../../../renderer/shared/layout/error-boundary'
import { A2uiLinkedTile } from '../../blocks/tile-links/a2ui-linked-tile'
import { A2uiCardEntrance } from '../../charts/entrance/card-mount'
import { CARD_ANCHOR_ATTRIBUTE } from '../../charts/entrance/use-card-deep-link'
import { CardTitleHiddenProvider, ChatCardFlatProvider, TileRowCellProvider } from '../../contract/card-surroundings'
import { A2UI_ROOT_ID, dataPointerOf } from '../../contract/surface-spec'
import type { A2uiNodeContext } from '../../spec/board-view'
import { resolveA2uiSpan } from '../../spec/catalogue/column-spans'
import type { A2uiComponent, A2uiComponentOf } from '../../spec/catalogue/component-schema'
import { A2UI_MAX_DEPTH } from '../../spec/parsing/surface-schema'
import { boardViewOf } from '../board-views'
import { A2uiOpenCard } from '../layout/a2ui-open-card'
import { A2uiSection } from '../layout/a2ui-section'
import {
  a2uiCellLayout,
  a2uiColumnClass,
  a2uiRowIsSideBySide,
  a2uiRowWithHiddenLayout,
  a2uiTileRowLayout,
  BOARD_BODY_CLASS,
  BOARD_GRID_CLASS,
} from '../layout/grid-classes'
import { a2uiFigureSpans, a2uiIsTileRow, a2uiRootSegments } from '../layout/root-segments'
import {
  a2uiIsSectionFiguresRow,
  a2uiSectionHeaderChartId,
  a2uiSectionHeadingDrawsChartMark,
  a2uiSectionOwnsChartTitle,
  a2uiSectionSourceMark,
  childrenIn,
} from '../layout/sections'
import { CardBone } from './card-bone'
import { FailedPart } from './failed-part'
import { LateCard } from './late-card'
import { drawsAnything } from './node-draws'
import { renderBound } from './render-bound'

type NodeProps = { readonly context: A2uiNodeContext }

/** A component in its place. One that shows nothing takes none. */
export function A2uiNode({ context }: NodeProps) {
  // `inGrid`, `inTileRow` and `rootSpan` describe the place that the parent gives this node, not
  // how the node lays out its own children.
  const { node, arrival, containerArrival, inGrid, inTileRow, rootSpan, highlightedId } = context
  // Called as a function, not rendered as a component: an element is never null, so the check
  // below couldn't tell that there is nothing to show.
  const content = renderContent(context)
  if (content === null) return null
  const isInCell = inTileRow || inGrid
  // Nothing of theirs is seen but their cards, which enter by themselves.
  const isFrameless = node.component === 'Column' || node.component === 'Row'
  // Inside a grid or tile row even a frameless container needs the wrapper, which is the cell that
  // its parent lays out.
  if (isFrameless && !isInCell) return content

  // A span from the parent wins over the node's own. In a tile row the cell gets no layout of its
  // own, as the row sets it.
  const cell = isInCell && !inTileRow ? a2uiCellLayout(rootSpan ?? resolveA2uiSpan(node)) : null
  // The position among cards comes first, then the one among containers. A node in neither map
  // enters with the first.
  const position = arrival.get(node.id) ?? containerArrival.get(node.id) ?? 0
  return (
    <div
      {...{ [CARD_ANCHOR_ATTRIBUTE]: node.id }}
      tabIndex={-1}
      data-tile-cell={inTileRow || undefined}
      data-card-highlight={highlightedId === node.id ? '' : undefined}
      style={cell?.style}
      className={cx(
        'min-w-0 rounded-card outline-none data-card-highlight:ring-2 data-card-highlight:ring-accent',
        cell?.className,
      )}
    >
      <TileRowCellProvider value={inTileRow}>
        {isFrameless ? (
          content
        ) : (
          <A2uiCardEntrance position={position} stretch={isInCell}>
            {content}
          </A2uiCardEntrance>
        )}
      </TileRowCellProvider>
    </div>
  )
}

/** A section that shows the title of a chart leaves the chart itself without one. */
function renderContent(context: A2uiNodeContext): ReactNode {
  const { node, byId } = context
  // Asked before anything is rendered, so a node that is left out does no further work.
  const content = drawsAnything(node, context) ? renderNodeContent(context) : null
  if (content === null || !a2uiSectionOwnsChartTitle(node, byId)) return content
  const hasMark = a2uiSectionHeadingDrawsChartMark(node, context)
  return (
    <CardTitleHiddenProvider value={hasMark ? 'heading-marks' : true}>
      <ChatCardFlatProvider value={hasMark}>{content}</ChatCardFlatProvider>
    </CardTitleHiddenProvider>
  )
}

function renderNodeContent(context: A2uiNodeContext): ReactNode {
  const { node, byId, wide } = context
  switch (node.component) {
    case 'Column':
    case 'Row':
      // Tested before the row case, so a root of either kind is split into segments and is never
      // laid out as an ordinary row.
      if (node.id === A2UI_ROOT_ID) return renderRootSegments(context, node.children)
      if (node.component === 'Row') return renderRow(context, node)
      return <div className={a2uiColumnClass(wide)}>{renderChildren(context, node.children, false, false)}</div>
    case 'Section':
      return (
        <A2uiSection
          title={node.title}
          caption={node.caption}
          writtenAt={node.writtenAt}
          wide={wide}
          headerChartId={a2uiSectionHeaderChartId(node, byId)}
          sourceMark={a2uiSectionSourceMark(node, context)}
        >
          {renderChildren(context, node.children, false, false)}
        </A2uiSection>
      )
    default:
      return renderCard(context)
  }
}

/**
 * A row is a tile row, a layout that takes hidden children into account, or the plain board grid,
 * in that order. With four children of which one is hidden, a tile row is sized for three, while
 * the second layout gets all four and the id of the hidden one. All child ids are still passed on,
 * as `A2uiNode` returns null for a hidden one.
 */
function renderRow(context: A2uiNodeContext, row: A2uiComponentOf<'Row'>): ReactNode {
  const { byId, wide } = context
  const children = childrenIn(row, byId)
  const drawn = children.filter((child) => drawsAnything(child, context))
  const hidden = new Set(children.filter((child) => !drawn.includes(child)).map(({ id }) => id))
  // The combined figures of stores and e-mails are more than other rows may hold.
  const isTileRow = a2uiIsTileRow(drawn) || a2uiIsSectionFiguresRow(row, byId)
  const shared = isTileRow ? null : a2uiRowWithHiddenLayout(children, wide, hidden)
  // Tells the children whether they are grid cells. Tiles aren't, and neither are children that
  // are stacked.
  const isGrid = a2uiRowIsSideBySide(wide) && !isTileRow
  const layout = isTileRow ? a2uiTileRowLayout(drawn.length) : (shared ?? { className: BOARD_GRID_CLASS })
  return (
    <div className={BOARD_BODY_CLASS}>
      <div {...layout}>{renderChildren(context, row.children, isGrid, isTileRow, a2uiFigureSpans(drawn))}</div>
    </div>
  )
}

/**
 * The root's children are grouped into blocks, which stand alone with a span, and runs of tiles,
 * which share one row.
 */
function renderRootSegments(context: A2uiNodeContext, childIds: readonly string[]): ReactNode {
  const { byId, wide, depth } = context
  // The core starts the root at depth 1 and each level adds one. What lies beyond the limit is
  // left out.
  if (depth >= A2UI_MAX_DEPTH) return null
  // An id without a component is dropped here, so the segments hold only real nodes.
  const children = childIds.flatMap((id) => byId.get(id) ?? [])
  const sideBySide = a2uiRowIsSideBySide(wide)
  const segments = a2uiRootSegments(children, (child) => drawsAnything(child, context), sideBySide)
  // Common to all children. Each segment adds its node and span, and a tile run also turns
  // `inTileRow` on.
  const below = { ...context, depth: depth + 1, inGrid: sideBySide, inTileRow: false }
  return (
    <div className={sideBySide ? BOARD_GRID_CLASS : 'grid gap-2'}>
      {segments.map((segment) => {
        if (segment.kind === 'block') {
          const { node, span } = segment
          return <A2uiNode key={node.id} context={{ ...below, node, rootSpan: span }} />
        }
        // A run takes the full width of the grid, and its tiles drop any span, as the row inside
        // decides their widths.
        const { nodes } = segment
        return (
          <div key={nodes[0]?.id} className={cx(BOARD_BODY_CLASS, 'col-span-full')}>
            <div {...a2uiTileRowLayout(nodes.length)}>
              {nodes.map((node) => (
                <A2uiNode key={node.id} context={{ ...below, node, inTileRow: true, rootSpan: undefined }} />
              ))}
            </div>
          </div>
        )
      })}
    </div>
  )
}

/**
 * Only rows pass `spans`. Without them `rootSpan` is reset to undefined, so that a child doesn't
 * inherit the span of its container and falls back to its own.
 */
function renderChildren(
  context: A2uiNodeContext,
  childIds: readonly string[],
  inGrid: boolean,
  inTileRow: boolean,
  spans?: ReadonlyMap<string, number>,
): ReactNode {
  const { byId, depth } = context
  if (depth >= A2UI_MAX_DEPTH) return null
  return childIds.map((id) => {
    const node = byId.get(id)
    const below = { ...context, depth: depth + 1, inGrid, inTileRow, rootSpan: spans?.get(id) }
    // An id that isn't in the map gives undefined, which React draws as nothing.
    return node && <A2uiNode key={id} context={{ ...below, node }} />
  })
}

/** A card that fails costs itself alone. */
function renderCard(context: A2uiNodeContext): ReactNode {
  const { node, bound, late } = context
  const title = titleOf(node)
  const view = boardViewOf(node)
  const pointer = dataPointerOf(node)
  if (!view) return null
  // A view that draws from the node needs no data. Any other needs a pointer to its bound data,
  // and without one the card is null.
  const drawn =
    view.draws === 'node' ? (
      <view.View node={node} context={context} fallback={<CardBone />} />
    ) : pointer === undefined ? null : (
      renderBound(context, pointer, title, (entry) => (
        <view.View node={node} context={context} title={title} {...entry} fallback={<CardBone />} />
      ))
    )
  // Has to come before the wrappers: once inside `LateCard` the content is an element, and
  // `A2uiNode` would make a cell for it.
  if (drawn === null) return null
  const card = <LateCard isLate={late.has(node.id)}>{drawn}</LateCard>
  // An open card wins over a linked one, so a node that is both gets no tile link.
  const opens = 'open' in node && node.open === true
  const linked = node.component === 'MetricCard' && node.shows !== undefined
  return (
    <ErrorBoundary fallback={(retry) => <FailedPart title={title} data={bound} onRetry={retry} />}>
      {opens ? (
        <A2uiOpenCard title={title} editable={false}>
          {card}
        </A2uiOpenCard>
      ) : linked ? (
        <A2uiLinkedTile tileId={node.id} title={title}>
          {card}
        </A2uiLinkedTile>
      ) : (
        card
      )}
    </ErrorBoundary>
  )
}

/**
 * Also names the card in the message that replaces it when it fails. An empty title is skipped in
 * favour of the label, while a label is taken as it is, even when empty.
 */
function titleOf(node: A2uiComponent): string {
  if ('title' in node && node.title) return node.title
  if ('label' in node) return node.label
  return node.component === 'FindingsList' ? 'Findings' : node.component === 'Insights' ? 'Insights' : 'Text'
}
