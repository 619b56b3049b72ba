import { useLayoutEffect, useMemo, useRef } from 'react'
import { Table } from '../../../data-table/table'
import type { TableColumn, TableSection } from '../../../data-table/table-model'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { A2uiWeeklyGridChangeCell } from '../../charts/changes/change-cells'
import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiNode, A2uiSurfaceSpec } from '../../contract/surface-spec'
import { WEEKLY_GRID_CHANGE_COLUMN_COPY } from './grid-copy'
import { buildA2uiWeeklyGridWebView, type WeeklyGridView, type WeeklyGridViewRow } from './grid-view'
import { CHANGE_COLUMN_WIDTH_PX, LABEL_COLUMN_WIDTH_PX, weeklyGridWeekColumnsWidth } from './grid-widths'
import type { WeeklyGrid } from './read-plan'
import { HeaderText, weeklyGridWeekColumns } from './week-columns'

const ROW_HEIGHT = 44
const NOTE_HEIGHT = 28
/** More than these scroll. */
const VISIBLE_ROWS = 12

type A2uiWeeklyGridProps = {
  readonly node: WeeklyGrid
  readonly byId: ReadonlyMap<string, A2uiNode>
  readonly spec: A2uiSurfaceSpec
  readonly bound: A2uiBound
}

/** Weeks side by side, with a row for each measure. */
export function A2uiWeeklyGrid({ node, byId, spec, bound }: A2uiWeeklyGridProps) {
  const view = useMemo(() => buildA2uiWeeklyGridWebView(node, byId, spec, bound), [node, byId, spec, bound])
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{view.title}</CardTitle>
        <A2uiWeeklyGridTable view={view} />
      </div>
    </ChatCard>
  )
}

function A2uiWeeklyGridTable({ view }: { readonly view: WeeklyGridView }) {
  const columns = useMemo(() => columnsOf(view), [view])
  const sections = useMemo(() => view.rows.map(sectionOf), [view])
  const changeWidth = view.showChange ? CHANGE_COLUMN_WIDTH_PX : 0
  const frame = useRef<HTMLDivElement>(null)
  // The newest weeks stand at the end, and are what people look for.
  useLayoutEffect(() => {
    const scroller = frame.current?.querySelector('[data-table-frame]')
    if (scroller) scroller.scrollLeft = scroller.scrollWidth
  }, [])
  return (
    <div ref={frame}>
      <Table
        ariaLabel={view.title}
        columns={columns}
        sections={sections}
        getRowId={({ id }) => id}
        rowHeight={ROW_HEIGHT}
        maxHeight={ROW_HEIGHT * (VISIBLE_ROWS + 1) + NOTE_HEIGHT * VISIBLE_ROWS}
        minWidth={LABEL_COLUMN_WIDTH_PX + weeklyGridWeekColumnsWidth(view) + changeWidth}
        trailingFiller={false}
        stickyLeadColumn
      />
      {view.lastYear?.notes.map((note) => (
        <ChartCaption key={note}>{note}</ChartCaption>
      ))}
    </div>
  )
}

function columnsOf(view: WeeklyGridView): TableColumn<WeeklyGridViewRow>[] {
  return [LABEL_COLUMN, ...weeklyGridWeekColumns(view), ...(view.showChange ? [CHANGE_COLUMN] : [])]
}

const LABEL_COLUMN: TableColumn<WeeklyGridViewRow> = {
  ...{ key: 'label', label: 'Measure', customHeader: true, width: `${LABEL_COLUMN_WIDTH_PX}px` },
  header: <HeaderText atStart>Measure</HeaderText>,
  cell: ({ label }) => label,
}

const CHANGE_COLUMN: TableColumn<WeeklyGridViewRow> = {
  ...{ key: 'change', label: WEEKLY_GRID_CHANGE_COLUMN_COPY.header, customHeader: true, align: 'right' },
  header: <HeaderText>{WEEKLY_GRID_CHANGE_COLUMN_COPY.header}</HeaderText>,
  width: `${CHANGE_COLUMN_WIDTH_PX}px`,
  cell: ({ change }) => change && <A2uiWeeklyGridChangeCell change={change} />,
}

function sectionOf(row: WeeklyGridViewRow): TableSection<WeeklyGridViewRow> {
  const section = { key: row.id, label: row.label, rows: [row] }
  if (row.note === null) return section
  // It stays in sight while the weeks scroll.
  const footer = <p className="sticky start-0 w-fit px-3 text-muted type-caption">{row.note}</p>
  return { ...section, footer, footerHeight: NOTE_HEIGHT }
}
