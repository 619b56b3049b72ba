// biome-ignore-all lint/a11y/useSemanticElements: between a list and its items stand the blocks that the list measures.
import { useCallback, useMemo } from 'react'
import { CallCard } from '../items/call-card'
import { CallGroupHeading, callGroupHeadingId } from '../items/call-group-heading'
import { useOpenedCall } from '../use-opened-call'
import type { CallGroup } from './call-groups'
import { type CallsItem, gridItems, groupSetSize } from './calls-items'
import { CallsVirtualFrame, type GroupRun, itemAttributes, VirtualGap } from './calls-virtual-frame'
import { type LoadOn, useCallsVirtual } from './use-calls-virtual'
import { useCardFocus } from './use-card-focus'
import { useGridColumns } from './use-grid-columns'

const HEADING_HEIGHT = 41
const END_HEIGHT = 80
/** The height of a card row without its pictures. */
const CARD_TEXT_HEIGHT = 82
const RECORDER_LINE_HEIGHT = 21
const CARD_GAP = 16
const CARD_EDGES = 2

export type CallsGridProps = {
  groups: readonly CallGroup[]
  /** The team's calls also show the recording's owner. */
  showRecorder: boolean
  onOpenCall: (callId: string) => void
  loadOn: LoadOn
}

/** `labelledBy` is the id of the element that names the only group: then it has no heading of its own. */
export function CallsGrid(props: CallsGridProps & { labelledBy?: string }) {
  const { groups, showRecorder, onOpenCall, loadOn, labelledBy } = props
  const { columns, width, containerRef } = useGridColumns()
  const { hasMore } = loadOn.more
  const hasHeadings = labelledBy === undefined
  const items = useMemo(
    () => gridItems(groups, columns, { headings: hasHeadings, end: hasMore }),
    [groups, columns, hasHeadings, hasMore],
  )

  const cardWidth = (width - (columns - 1) * CARD_GAP) / columns
  const sizeOf = useCallback(
    ({ kind }: CallsItem) => estimateCallsItem(kind, cardWidth, showRecorder),
    [cardWidth, showRecorder],
  )

  const cardFocus = useCardFocus()
  const { openedId, open } = useOpenedCall(onOpenCall)
  const held = openedId && items.find((item) => item.kind === 'cards' && item.items.some(({ id }) => id === openedId))
  const virtual = useCallsVirtual({
    items,
    shape: `${columns} columns`,
    sizeOf,
    heldKey: held ? held.key : null,
    loadOn,
  })

  function renderCards({ group, groupIndex, entries }: GroupRun) {
    const setSize = groupSetSize(group, groupIndex, groups.length, hasMore)
    return (
      <div role="list" aria-labelledby={labelledBy ?? callGroupHeadingId(group.key)}>
        {entries.map((entry, place) => {
          const row = entry.item
          if (row.kind !== 'cards') return null
          return (
            <div key={row.key}>
              {place > 0 && <VirtualGap height={entry.gap} />}
              <div
                ref={virtual.measure}
                {...itemAttributes(entry)}
                className="grid gap-4 pt-1 pb-3" // Room for the focus ring.
                style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
              >
                {row.items.map((call, column) => (
                  <div key={call.id} role="listitem" aria-setsize={setSize} aria-posinset={row.firstIndex + column + 1}>
                    <CallCard item={call} showRecorder={showRecorder} onOpen={open} />
                  </div>
                ))}
              </div>
            </div>
          )
        })}
      </div>
    )
  }

  return (
    <div ref={containerRef} {...cardFocus} className={hasHeadings ? 'pt-3' : undefined}>
      <CallsVirtualFrame
        virtual={virtual}
        more={loadOn.more}
        renderGroup={(run) => {
          const [heading, ...rows] = run.entries
          if (heading?.item.kind !== 'heading') return renderCards(run)
          return (
            <section aria-labelledby={callGroupHeadingId(run.group.key)}>
              <div ref={virtual.measure} {...itemAttributes(heading)} className="sticky top-11 z-10 bg-page pt-3 pb-2">
                <CallGroupHeading groupKey={run.group.key} label={run.group.label} />
              </div>
              <VirtualGap height={rows[0]?.gap ?? 0} />
              {renderCards({ ...run, entries: rows })}
            </section>
          )
        }}
      />
    </div>
  )
}

/** As exact as possible: each row that measures differently causes another render. */
function estimateCallsItem(kind: CallsItem['kind'], cardWidth: number, showRecorder: boolean): number {
  if (kind === 'heading') return HEADING_HEIGHT
  if (kind === 'end') return END_HEIGHT
  const pictureHeight = ((cardWidth - CARD_EDGES) * 9) / 16
  return Math.round(pictureHeight + CARD_TEXT_HEIGHT + (showRecorder ? RECORDER_LINE_HEIGHT : 0))
}
