import { useMemo, useState } from 'react'
import { Pill } from '../../renderer/shared/controls/pill'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../kit/web-part-root'
import { Checkbox } from './checkbox'
import { Table } from './table'
import type { TableColumn } from './table-model'

/** The benchmark asks for more. */
const ROWS = Number(sessionStorage.getItem('gallery-rows')) || 100
const CLIENTS = ['Harbour Hotel', 'Northwind Bikes', 'Olive & Thyme', 'Quiet Schools', 'Sable Audio']

type Budget = { readonly id: string; readonly client: string; readonly hours: number; readonly note: string }

const BUDGETS: readonly Budget[] = Array.from({ length: ROWS }, (_, index) => ({
  id: `budget-${index}`,
  client: `${CLIENTS[index % CLIENTS.length]} ${Math.floor(index / CLIENTS.length) + 1}`,
  hours: (index * 37) % 120,
  note: index % 3 ? '' : 'Asked for a second round',
}))

const COLUMNS: readonly TableColumn<Budget>[] = [
  { key: 'client', header: 'Client', width: '240px', sortable: true, reorderable: false },
  {
    key: 'state',
    header: 'State',
    width: '140px',
    sortable: true,
    sortValue: ({ hours }) => hours,
    cell: ({ hours }) => <Pill tone={hours > 80 ? 'red' : 'green'}>{hours > 80 ? 'Over budget' : 'On track'}</Pill>,
  },
  { key: 'hours', header: 'Hours', width: '110px', align: 'right', sortable: true },
  { key: 'note', header: 'Note', width: '220px', editable: true, hideable: true, removable: true },
]

export const TITLE = 'Data table'

export function Section() {
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <Specimen title="Sort, resize, move and select">
        <EditableTable />
      </Specimen>
      <Specimen title="Sections, a frozen first column">
        <SectionedTable />
      </Specimen>
      <Specimen title="Loading; empty">
        <Table
          ariaLabel="Loading"
          columns={COLUMNS}
          data={[]}
          getRowId={idOf}
          loading
          skeletonRows={3}
          className="w-full"
        />
        <Table
          ariaLabel="Empty"
          columns={COLUMNS}
          data={[]}
          getRowId={idOf}
          emptyState="No budgets yet."
          className="w-full"
        />
      </Specimen>
      <Specimen title="Checkbox">
        <Checkboxes />
      </Specimen>
    </WebPartRoot>
  )
}

const idOf = ({ id }: Budget) => id

function EditableTable() {
  const [budgets, setBudgets] = useState(BUDGETS)
  const [hidden, setHidden] = useState<readonly string[]>([])
  const columns = useMemo(() => COLUMNS.filter(({ key }) => !hidden.includes(key)), [hidden])
  const hours = useMemo(() => budgets.reduce((sum, budget) => sum + budget.hours, 0), [budgets])
  return (
    <Table
      ariaLabel="Budgets"
      columns={columns}
      data={budgets}
      getRowId={idOf}
      maxHeight={360}
      className="w-full"
      selectable
      resizable
      reorderable
      clearSortInMenu
      onCellEdit={(id, _key, note) => setBudgets((all) => all.map((row) => (row.id === id ? { ...row, note } : row)))}
      onHideColumn={(key) => setHidden((all) => [...all, key])}
      onDeleteRow={(id) => setBudgets((all) => all.filter((row) => row.id !== id))}
      addColumnItems={hidden.map((key) => ({
        label: key,
        onSelect: () => setHidden((all) => all.filter((other) => other !== key)),
      }))}
      summaryRow={{ label: 'Total', cells: { hours }, className: 'font-semibold' }}
    />
  )
}

function SectionedTable() {
  const sections = CLIENTS.slice(0, 2).map((client, index) => ({
    key: client,
    rows: BUDGETS.slice(index * 3, index * 3 + 3),
    header: <div className="px-3 type-strong">{client}</div>,
    footer: <div className="px-3 text-muted type-caption">Hours of the whole year</div>,
    footerHeight: 28,
  }))
  return (
    <Table
      ariaLabel="Budgets by client"
      columns={COLUMNS}
      sections={sections}
      getRowId={idOf}
      stickyLeadColumn
      trailingFiller={false}
      minWidth={1200}
      className="w-full"
    />
  )
}

function Checkboxes() {
  const [checked, setChecked] = useState(true)
  return (
    <>
      <Checkbox checked={checked} onCheckedChange={setChecked} label="Weekly report" />
      <Checkbox checked={checked} indeterminate={checked} onCheckedChange={setChecked} label="Some clients" />
      <Checkbox checked={checked} disabled label="Locked" />
    </>
  )
}
