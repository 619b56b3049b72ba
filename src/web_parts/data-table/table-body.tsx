/*
 * Draws the body of a table of which only some rows may be in the DOM, along with its placeholder
 * rows and its summary row. Rendered items are grouped by section into row groups, and spacers
 * take the height of whatever is left out between and around them. Each item then becomes a data
 * row or a section's header or footer. The result of useRowDndTable runs through all of it and
 * decides whether groups are drop zones and which grip a row gets.
 */
import type { ReactNode } from 'react'
import { cx } from '../../renderer/shared/cx'
import { EmptyGroupFooter, RowDndZoneBody } from './rows/row-zones'
import type { useRowDndTable } from './rows/use-row-dnd-table'
import type { TableBodyItem, TableColumn, TableRowEntry, TableSection, TableSummary } from './table-model'
import { alignClass, CELL_CLASS, CELL_PADDING_CLASS, FROZEN_CLASS, type RowContext, TableRow } from './table-row'

/**
 * The gap is the height left free above the item, for items skipped since the one drawn before it.
 */
type RenderedItem = { readonly item: TableBodyItem; readonly index: number; readonly gap: number }

type RowDnd<Row> = ReturnType<typeof useRowDndTable<Row>>

type SectionedBodyProps<Row> = {
  readonly sections: readonly TableSection<Row>[] | undefined
  readonly entries: readonly TableRowEntry<Row>[]
  readonly rendered: readonly RenderedItem[]
  /** The heights of what isn't drawn. */
  readonly before: number
  readonly after: number
  /**
   * Headers, footers and spacers span this many columns, so it must count the extra cells beside
   * the data columns too.
   */
  readonly cellCount: number
  readonly context: RowContext<Row>
  readonly selected: ReadonlySet<string>
  readonly rowClassName: ((row: Row) => string | undefined) | undefined
  readonly dnd: RowDnd<Row>
}

/** The drawn rows, one row group for each section. */
export function SectionedBody<Row>(props: SectionedBodyProps<Row>) {
  const { sections, rendered, before, after, cellCount, dnd } = props
  // A Map keeps the order of insertion, so the groups follow the order of the drawn items. Section
  // indexes 0, 0 and 2 give two groups, and section 1 gets no tbody at all.
  const runs = new Map<number, RenderedItem[]>()
  for (const drawn of rendered) {
    const { sectionIndex } = drawn.item
    runs.set(sectionIndex, [...(runs.get(sectionIndex) ?? []), drawn])
  }
  return (
    <>
      <SpacerBody height={before} cellCount={cellCount} />
      {[...runs].map(([sectionIndex, items]) => (
        <SectionBody key={sections?.[sectionIndex]?.key ?? ''} section={sections?.[sectionIndex]} dnd={dnd}>
          {items.flatMap(({ item, index, gap }) => [
            gap > 0 && <SpacerRow key={`gap:${item.key}`} height={gap} cellCount={cellCount} />,
            <BodyItem key={item.key} {...props} item={item} index={index} />,
          ])}
        </SectionBody>
      ))}
      <SpacerBody height={after} cellCount={cellCount} />
    </>
  )
}

type SectionBodyProps<Row> = {
  readonly section: TableSection<Row> | undefined
  readonly dnd: RowDnd<Row>
  readonly children: ReactNode
}

function SectionBody<Row>({ section, dnd: { zoneOf, containerKey }, children }: SectionBodyProps<Row>) {
  // A section without a label is named by its key. A table without sections leaves its group
  // unnamed.
  const label = section && (section.label ?? section.key)
  const zoneKey = zoneOf?.(section)
  // Compare with undefined, not for truth: a table without sections can have the empty string as
  // its zone key and still be a zone.
  if (zoneKey === undefined) return <tbody aria-label={label}>{children}</tbody>
  return (
    <RowDndZoneBody aria-label={label} label={label ?? zoneKey} {...{ zoneKey, containerKey }}>
      {children}
    </RowDndZoneBody>
  )
}

type BodyItemProps<Row> = SectionedBodyProps<Row> & { readonly item: TableBodyItem; readonly index: number }

function BodyItem<Row>(props: BodyItemProps<Row>) {
  const { item, index, sections, entries, cellCount, context, selected, rowClassName, dnd } = props
  const { kind, key, entryIndex, size } = item
  const rowIndex = index + 2 // The header is row 1.
  const section = sections?.[item.sectionIndex]
  // Headers and footers take their content from the section, data rows from entries.
  if (kind !== 'row') {
    // While moves are on, a footer becomes the drop target of an empty group and is marked as the
    // place to append. Headers and the footers of a table without moves are drawn as they are.
    const isFooter = kind === 'section-footer'
    return (
      <ChromeRow itemKey={key} rowIndex={rowIndex} height={size} cellCount={cellCount} appends={isFooter && dnd.isOn}>
        {isFooter && dnd.isOn ? (
          <EmptyGroupFooter empty={section?.rows.length === 0}>{section?.footer}</EmptyGroupFooter>
        ) : (
          section?.[isFooter ? 'footer' : 'header']
        )}
      </ChromeRow>
    )
  }
  const entry = entries[entryIndex]
  // An index without an entry draws nothing, and the other items are not affected.
  if (!entry) return null
  // gripOf brings both grip and gripText. With moves off the zone key falls back to an empty
  // string and the grip is null.
  return (
    <TableRow
      {...{ context, entry, entryIndex, rowIndex }}
      itemKey={key}
      height={size}
      selected={selected.has(entry.id)}
      className={rowClassName?.(entry.row)}
      zoneKey={dnd.zoneOf?.(section) ?? ''}
      {...dnd.gripOf(entry)}
      dragging={dnd.marksOf(entry.id).inDragSet}
    />
  )
}

type ChromeRowProps = {
  readonly itemKey: string
  readonly rowIndex: number
  readonly height: number
  readonly cellCount: number
  /** A row that is dropped here goes to the end of its zone. */
  readonly appends: boolean
  readonly children: ReactNode
}

/** A section's header or footer. */
function ChromeRow({ itemKey, rowIndex, height, cellCount, appends, children }: ChromeRowProps) {
  // React writes an empty string as a present attribute and leaves undefined out, so a selector
  // for the bare attribute finds the appending rows alone.
  return (
    <tr aria-rowindex={rowIndex} data-item-key={itemKey} style={{ height }}>
      <td colSpan={cellCount} data-scope-append={appends ? '' : undefined} className="p-0 align-middle">
        {children}
      </td>
    </tr>
  )
}

type SpacerProps = { readonly height: number; readonly cellCount: number }

function SpacerBody(props: SpacerProps) {
  // With nothing to hold open there is no row group, which avoids an empty tbody at either end.
  if (props.height <= 0) return null
  return (
    <tbody aria-hidden>
      <SpacerRow {...props} />
    </tbody>
  )
}

function SpacerRow({ height, cellCount }: SpacerProps) {
  // The row takes the height of undrawn items, so the scroll height stays as if they were there.
  // It is hidden from screen readers because it has no content.
  return (
    <tr aria-hidden style={{ height }}>
      <td colSpan={cellCount} className="p-0" />
    </tr>
  )
}

type SkeletonRowsProps<Row> = {
  readonly context: RowContext<Row>
  readonly count: number
  readonly rowHeight: number
}

/**
 * Placeholder rows that take the same cells as the columns ask for: a selection cell, one cell per
 * column and the filler. The table therefore keeps its shape when rows replace them.
 */
export function SkeletonRows<Row>({ context, count, rowHeight }: SkeletonRowsProps<Row>) {
  // The frozen classes are repeated here, or the first column would scroll away with the others.
  const { columns, selectable, trailingFiller, stickyLeadColumn } = context
  return (
    <tbody>
      {Array.from({ length: count }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <tr key={row} aria-hidden data-testid="table-placeholder-row" style={{ height: rowHeight }}>
          {selectable && <td className={cx(CELL_CLASS, stickyLeadColumn && cx(FROZEN_CLASS, 'left-0!'))} />}
          {columns.map(({ key, align, decorative }, index) => (
            <td
              key={key}
              aria-hidden={decorative}
              className={cx(CELL_CLASS, CELL_PADDING_CLASS, stickyLeadColumn && index === 0 && FROZEN_CLASS)}
            >
              <div
                className={cx(
                  'h-3 rounded-tick bg-subtle motion-safe:animate-pulse',
                  align === 'right' ? 'ml-auto w-10' : 'w-2/3',
                )}
              />
            </td>
          ))}
          {trailingFiller && <td className={CELL_CLASS} />}
        </tr>
      ))}
    </tbody>
  )
}

type TableSummaryRowProps<Row> = {
  readonly context: RowContext<Row>
  readonly summary: TableSummary
  readonly rowHeight: number
}

/** Its label is the row's header, so that a screen reader names each figure by it. */
export function TableSummaryRow<Row>({ context, summary, rowHeight }: TableSummaryRowProps<Row>) {
  // The first column shows the label, so a figure given in summary.cells for that column's key
  // isn't drawn. A column without a figure gets an empty cell.
  const { columns, selectable, trailingFiller, stickyLeadColumn } = context
  // Shared by the label and the figures, so that both line up with the column above them.
  const cellClass = (column: TableColumn<Row>) =>
    cx('border-border border-t py-0 align-middle', CELL_PADDING_CLASS, alignClass(column.align))
  return (
    <tfoot>
      <tr style={{ height: rowHeight }} className={summary.className}>
        {selectable && (
          <td aria-hidden className={cx('border-border border-t', stickyLeadColumn && cx(FROZEN_CLASS, 'left-0!'))} />
        )}
        {columns.map((column, index) =>
          index === 0 ? (
            <th
              key={column.key}
              scope="row"
              className={cx(cellClass(column), 'font-[inherit]', stickyLeadColumn && FROZEN_CLASS)}
            >
              {summary.label}
            </th>
          ) : (
            <td key={column.key} aria-hidden={column.decorative} className={cx(cellClass(column), 'truncate')}>
              {summary.cells[column.key]}
            </td>
          ),
        )}
        {trailingFiller && <td aria-hidden className="border-border border-t" />}
      </tr>
    </tfoot>
  )
}
