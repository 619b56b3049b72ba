// biome-ignore-all lint/a11y/useSemanticElements: between a table and its rows stand the blocks that the list measures.
import { Fragment, useMemo } from 'react'
import { CallGroupHeading, callGroupHeadingId } from '../items/call-group-heading'
import { CallTableHead, CallTableRow } from '../items/call-table-row'
import { useOpenedCall } from '../use-opened-call'
import type { CallsGridProps } from './calls-grid'
import { type CallsItem, groupSetSize, tableItems } from './calls-items'
import { CallsVirtualFrame, type GroupRun, itemAttributes, VirtualGap } from './calls-virtual-frame'
import { useCallsVirtual } from './use-calls-virtual'

/** In pixels. The column heads share the group heading's row, so they have no height of their own. */
const HEIGHTS: Readonly<Record<CallsItem['kind'], number>> = { heading: 64, head: 0, row: 40, cards: 0, end: 80 }
/**
 * Defined outside the component, so the function keeps its identity from render to render.
 */
const sizeOf = ({ kind }: CallsItem) => HEIGHTS[kind]
const ROWS_AT_A_TIME = 4

/** The calls as a table: one for each group, all with the same columns. */
export function CallsListView({ groups, showRecorder, onOpenCall, loadOn }: CallsGridProps) {
  const { hasMore } = loadOn.more
  // The end item exists only while there are more pages. Without it no load button is drawn and
  // useCallsVirtual never finds the end near.
  const items = useMemo(() => tableItems(groups, { end: hasMore }), [groups, hasMore])
  const { openedId, open } = useOpenedCall(onOpenCall)
  // Has to match the key that tableItems gives a row, or the hold would name no item in the list.
  const heldKey = openedId && `row:${openedId}`
  const virtual = useCallsVirtual({ items, shape: 'table', sizeOf, heldKey, batch: ROWS_AT_A_TIME, loadOn })

  // The frame calls this for each run of a group's entries and has already drawn the gap above the
  // first one, so only the rows draw gaps here.
  function renderTable({ group, groupIndex, entries }: GroupRun) {
    // Relies on the order in tableItems, and on each row's renderWith bringing in its heading and
    // column heads. In a first group of three calls these are items 0 and 1 and the rows are 2 to
    // 4; with only the last row in view, the entries are still 0, 1 and 4.
    const [heading, head, ...rows] = entries
    const headingId = callGroupHeadingId(group.key)
    // The column heads count as a table row, so 20 calls give an aria-rowcount of 21. An unknown
    // size of -1 is passed on as it is, since adding one would announce an empty table.
    const size = groupSetSize(group, groupIndex, groups.length, hasMore)
    return (
      <section aria-labelledby={headingId}>
        <div
          ref={virtual.measure}
          {...itemAttributes(heading)}
          className="sticky top-6 z-10 flex h-16 items-end border-border border-b bg-page px-2"
        >
          <CallGroupHeading groupKey={group.key} label={group.label} count={group.count} className="pb-1.5" />
        </div>
        <div role="table" aria-labelledby={headingId} aria-rowcount={size < 0 ? size : size + 1}>
          <div role="rowgroup" {...itemAttributes(head)} className="sticky top-22 z-10 h-0">
            <CallTableHead showRecorder={showRecorder} />
          </div>
          <div role="rowgroup">
            {rows.map((entry) => {
              const row = entry.item
              // The kind check narrows the type, as an entry may hold any item. ARIA counts rows
              // from 1 and the column heads are the first, so the call at index 0 gets
              // aria-rowindex 2. The index is the place in the group, so it stays right when the
              // rows before it aren't rendered.
              return (
                row.kind === 'row' && (
                  <Fragment key={row.key}>
                    <VirtualGap height={entry.gap} />
                    <CallTableRow
                      ref={virtual.measure}
                      {...itemAttributes(entry)}
                      aria-rowindex={row.index + 2}
                      item={row.item}
                      showRecorder={showRecorder}
                      onOpen={open}
                    />
                  </Fragment>
                )
              )
            })}
          </div>
        </div>
      </section>
    )
  }

  return (
    <div className="@container -mx-2">
      <CallsVirtualFrame virtual={virtual} more={loadOn.more} renderGroup={renderTable} />
    </div>
  )
}
