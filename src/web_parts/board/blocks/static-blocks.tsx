/*
 * Draws a dashboard spec as a list of cards, pairing each block with the bound answer at the same
 * index. Denied blocks are dropped first, and the rest pass through a cell for layout, an entrance
 * wrapper and an error boundary before `BlockView` picks their content. The boundary sits inside
 * each cell, so a block that throws while rendering is replaced by its own failure card and the
 * others stay.
 */
import { type ReactNode, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { ErrorBoundary } from '../../../renderer/shared/layout/error-boundary'
import { A2uiLiveActionCard } from '../charts/card/live-action-card'
import { CardMount } from '../charts/entrance/card-mount'
import { CARD_ANCHOR_ATTRIBUTE, useCardDeepLink } from '../charts/entrance/use-card-deep-link'
import { type A2uiBoundSource, isA2uiSourceDenied } from '../contract/bound-answer'
import { ChatCardWidthProvider } from '../contract/card-surroundings'
import { spanFromWidthHint } from '../spec/catalogue/column-spans'
import type { DashboardBlock, DashboardSpec } from '../spec/legacy/dashboard-spec'
import { a2uiCellLayout, BOARD_BODY_CLASS, BOARD_GRID_CLASS } from '../surface/layout/grid-classes'
import { FailedPart } from '../surface/renderer/failed-part'
import { DataNote } from '../views/data-note'
import { DataView } from '../views/data-view'
import { FindingsView } from '../views/findings/findings-view'
import { SourceCard } from '../views/source-card'
import { TextBlock } from './text-block'

/**
 * Set against the full span of 12, three metrics or two trends fill one row. Kinds that aren't
 * listed take the full span.
 */
const SPANS: Partial<Readonly<Record<DashboardBlock['kind'], number>>> = { metric: 4, pie: 4, trend: 6, bar: 6 }
const FULL_SPAN = 12

type StaticBlocksProps = {
  readonly spec: DashboardSpec
  /** One for each block, in their order. */
  readonly bound: readonly A2uiBoundSource[]
  readonly wide: boolean
  readonly deepLinkedCardId?: string | null
  readonly onDeepLinkConsumed?: () => void
}

/** A page of the older form: a plain list of blocks. One that this viewer may not see leaves no gap. */
export function StaticBlocks({ spec, bound, wide, deepLinkedCardId, onDeepLinkConsumed }: StaticBlocksProps) {
  const grid = useRef<HTMLDivElement>(null)
  const highlightedId = useCardDeepLink(grid, deepLinkedCardId, onDeepLinkConsumed)
  // The anchor id is taken from the index before filtering. If block 1 is denied, the next one is
  // still `block-2` and links to it hold, while its `position` for the entrance becomes 1.
  const drawn = spec.blocks
    .map((block, index) => ({ block, result: bound[index], anchorId: `block-${index}` }))
    .filter(({ result }) => !isA2uiSourceDenied(result))
  return (
    <ChatCardWidthProvider value={wide}>
      <div ref={grid} className={BOARD_BODY_CLASS} data-testid="genui-blocks">
        <div className={wide ? BOARD_GRID_CLASS : 'grid max-w-105 gap-2'}>
          {drawn.map(({ block, result, anchorId }, position) => (
            <BlockCell
              key={anchorId}
              block={block}
              wide={wide}
              anchorId={anchorId}
              highlighted={highlightedId === anchorId}
            >
              <CardMount index={position} className={cx('min-w-0', wide && 'grid h-full grid-cols-[minmax(0,1fr)]')}>
                <ErrorBoundary
                  fallback={(retry) => <FailedPart title={blockLabel(block)} data={result} onRetry={retry} />}
                >
                  <BlockView block={block} bound={result} />
                </ErrorBoundary>
              </CardMount>
            </BlockCell>
          ))}
        </div>
      </div>
    </ChatCardWidthProvider>
  )
}

type BlockCellProps = {
  readonly block: DashboardBlock
  readonly wide: boolean
  readonly anchorId: string
  readonly highlighted?: boolean
  readonly children: ReactNode
}

function BlockCell({ block, wide, anchorId, highlighted = false, children }: BlockCellProps) {
  // In a narrow view the child goes straight into the single column, so the group role, the anchor
  // attribute and the highlight exist on wide cells alone.
  if (!wide) return children
  const { className, style } = a2uiCellLayout(resolveBlockSpan(block))
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for controls.
    <div
      role="group"
      aria-label={blockLabel(block)}
      tabIndex={-1}
      {...{ [CARD_ANCHOR_ATTRIBUTE]: anchorId }}
      data-card-highlight={highlighted ? '' : undefined}
      style={style}
      className={cx(className, 'rounded-card outline-none data-card-highlight:ring-2 data-card-highlight:ring-accent')}
    >
      {children}
    </div>
  )
}

function resolveBlockSpan({ kind, width }: DashboardBlock): number {
  // The block's own width hint wins when it yields a span, then the default of its kind. A metric
  // without a hint gets 4, a findings block 12.
  return (width && spanFromWidthHint(width)) || SPANS[kind] || FULL_SPAN
}

function blockLabel(block: DashboardBlock): string {
  // Not every kind has a title field, hence the `in` test; a missing or empty title gives the
  // kind, so the group is still named.
  return ('title' in block && block.title) || block.kind
}

type BlockViewProps = { readonly block: DashboardBlock; readonly bound: A2uiBoundSource | undefined }

function BlockView({ block, bound }: BlockViewProps) {
  // Text and action blocks come before the check of `bound` because they draw nothing from it;
  // moved below, they would show "No data." when their entry is missing.
  if (block.kind === 'text') return <TextBlock text={block.text} writtenAt={block.writtenAt} heading={false} />
  if (block.kind === 'action') {
    return <A2uiLiveActionCard mode="live" actionId={block.actionId} fallbackTitle={block.title} />
  }
  // Past this line the answer is known to be ok. A missing entry reads "No data.", a failed one
  // shows its own error.
  if (!bound?.ok) return <DataNote title={block.title} message={bound?.error ?? 'No data.'} />
  if (block.kind === 'findings') return <FindingsView title={block.title} data={bound.data} />

  // `width` is taken out so that it doesn't reach `DataView` with the remaining options; the cell
  // has used it already. An untitled trend is titled "trend".
  const { kind, source, params, title = kind, rows, width: _width, ...options } = block
  const card = { source, params, title }
  return (
    <SourceCard {...card} entry={bound} rows={rows}>
      {(data) => <DataView {...options} {...card} kind={kind} data={data} />}
    </SourceCard>
  )
}
