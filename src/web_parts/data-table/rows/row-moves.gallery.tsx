/*
 * Shows row moves as gallery specimens: two tables that trade rows, a locked table and the chip
 * that follows the pointer. Both tables of the first specimen draw from one map of steps by zone
 * key and share one provider and one selection. A drop goes through afterDrop, which builds a new
 * map, and both tables are drawn again from it.
 */
import { useMemo, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../kit/web-part-root'
import { Table } from '../table'
import type { TableColumn } from '../table-model'
import { RowDndProvider, type RowDrop } from './row-dnd-provider'
import { RowDragChip } from './row-drag-chip'

/**
 * Milliseconds for which a pretended save keeps the promise of onDrop pending.
 */
const SAVE_MS = 600

type Step = { readonly id: string; readonly title: string; readonly owner: string }
/** By the keys of the zones. */
type Steps = Readonly<Record<string, readonly Step[]>>

const COLUMNS: readonly TableColumn<Step>[] = [
  { key: 'title', header: 'Step', width: '280px' },
  { key: 'owner', header: 'Owner', width: '160px' },
]
/**
 * The title serves as the id too, so titles must differ across all zones: afterDrop looks for the
 * moved ids in every one.
 */
const step = (title: string, owner: string): Step => ({ id: title, title, owner })
const STEPS: Steps = {
  'This week': [step('Book the venue', 'Maren'), step('Invite the press', 'Theo'), step('Order flowers', 'Ada')],
  Later: [step('Send the thank-you notes', 'Maren')],
  Someday: [],
  Backlog: [step('Rework the logo', 'Theo'), step('Archive old photos', 'Ada')],
}
/**
 * The groups of the first table, in the order drawn. Backlog is left out because the second table
 * shows it.
 */
const PLAN = ['This week', 'Later', 'Someday']

export const TITLE = 'Row moves'

export function Section() {
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <Specimen title="Two tables, an empty group, a row that stays">
        <Boards />
      </Specimen>
      <Specimen title="Locked">
        <LockedTable />
      </Specimen>
      <Specimen title="What follows the pointer">
        <div className="h-16 w-80">
          <RowDragChip title="Book the venue" blocked={false} count={3} />
        </div>
        <div className="h-24 w-md">
          <RowDragChip
            title="Book the venue"
            blocked
            blockedText="The archive takes no steps."
            tip="Drop it on a list to move it there."
          />
        </div>
      </Specimen>
    </WebPartRoot>
  )
}

function Boards() {
  const [steps, setSteps] = useState(STEPS)
  const [selected, setSelected] = useState<readonly string[]>([])
  const sections = useMemo(
    () =>
      PLAN.map((key) => ({
        key,
        rows: steps[key] ?? [],
        header: <GroupName name={key} />,
        footer: null,
        footerHeight: 36,
      })),
    [steps],
  )
  async function onDrop(drop: RowDrop) {
    // The rows change place at once, and the promise settles 600 ms later, as with a save that
    // runs behind an updated view.
    setSteps((all) => afterDrop(all, drop))
    await new Promise((resolve) => setTimeout(resolve, SAVE_MS))
  }
  // Both tables take the same selection, so one drag can carry selected rows from either.
  const table = {
    columns: COLUMNS,
    getRowId: ({ id }: Step) => id,
    className: 'w-full',
    selectable: true,
    rowReorderable: true,
    selectedRowIds: selected,
    onSelectionChange: setSelected,
  }
  return (
    <RowDndProvider onDrop={onDrop} selectedRowIds={new Set(selected)}>
      <Table {...table} ariaLabel="Plan" sections={sections} />
      <Table
        {...table}
        ariaLabel="Backlog"
        data={steps.Backlog}
        rowScopeKey="Backlog"
        canReorderRow={({ title }) => title !== 'Archive old photos'}
        rowReorderDisabledReason={() => 'This step belongs to a rule.'}
      />
    </RowDndProvider>
  )
}

function GroupName({ name }: { readonly name: string }) {
  return <div className="px-4 type-strong">{name}</div>
}

function afterDrop(all: Steps, { rowIds, to, place }: RowDrop): Steps {
  // Moved rows are gathered in the order of the zones and of the rows in them, not in the order of
  // rowIds.
  const moved = Object.values(all).flatMap((rows) => rows.filter(({ id }) => rowIds.includes(id)))
  const rest = Object.fromEntries(
    Object.entries(all).map(([zone, rows]) => [zone, rows.filter(({ id }) => !rowIds.includes(id))]),
  )
  // The target is read after the moved rows were taken out, so the index found below fits the list
  // that is spliced.
  const zone = rest[to.zoneKey] ?? []
  const anchorId = place && ('beforeId' in place ? place.beforeId : place.afterId)
  // Dropping 'Order flowers' after 'Book the venue' leaves venue and press in the zone: index 0
  // plus 1 puts it between them. In an empty zone findIndex gives -1, which the clamp below turns
  // into 0.
  const at = zone.findIndex(({ id }) => id === anchorId) + (place && 'afterId' in place ? 1 : 0)
  return { ...rest, [to.zoneKey]: zone.toSpliced(Math.max(at, 0), 0, ...moved) }
}

function LockedTable() {
  // The locked reason stands in for every grip here, so onDrop has nothing to do.
  return (
    <RowDndProvider onDrop={async () => {}}>
      <Table
        ariaLabel="Sorted plan"
        columns={COLUMNS}
        data={STEPS['This week']}
        getRowId={({ id }) => id}
        className="w-full"
        selectable
        rowReorderable
        rowReorderLockedReason="The table is sorted."
      />
    </RowDndProvider>
  )
}
