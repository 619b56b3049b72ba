/*
 * Arranges the Table's columns by a layout kept in local storage, and keeps each new arrangement
 * there. The stored text goes through a parser into React state, which is held together with its
 * storage key. The arranged columns are derived from that state, and the two callbacks put a
 * changed layout into state and storage in one go.
 */
import { useMemo, useState } from 'react'
import { parseJson } from '../../../../bridge/parse-json'
import type { PlaceTarget } from '../../../../bridge/tasks/space-tree'
import { writePreference } from '../../../../renderer/shared/page-preference'
import type { TableColumn } from '../../../data-table/table-model'
import { createLogger } from '../../../runtime/failures/create-logger'
import { fullOrder, type ListTabColumnLayout, parseListTabColumnLayout, withReportedOrder } from './column-layout'

const log = createLogger('tasks-table')

type TableLayoutInput<Row> = {
  /** The first one stays first. */
  readonly columns: readonly TableColumn<Row>[]
  readonly scope: PlaceTarget
  readonly userId: string
}

/** The columns as the person has arranged them in this place, and what keeps a new arrangement. */
export function useTableLayout<Row>({ columns, scope, userId }: TableLayoutInput<Row>) {
  const storageKey = `vemra.tasks.table-columns.v1.${userId}.${scope.kind}.${scope.id}`
  const { saved, update } = useStoredColumnLayout(storageKey, parseListTabColumnLayout)
  const keys = useMemo(() => columns.map(({ key }) => key), [columns])
  const arranged = useMemo(() => {
    const [first] = keys
    const order = fullOrder(saved, keys)
    const byKey = new Map(columns.map((column) => [column.key, column]))
    // The first column is put in front, and the Set drops its second mention. With the keys title,
    // status, due_date and a saved order of due_date, title, status, the result is title,
    // due_date, status.
    return [...new Set(first === undefined ? order : [first, ...order])].flatMap((key) => {
      const column = byKey.get(key)
      const width = saved?.widths?.[key]
      // The saved order may hold columns that this place lacks now. They are skipped for display
      // but stay in the stored layout.
      if (!column) return []
      return width === undefined ? [column] : [{ ...column, width: `${width}px` }]
    })
  }, [columns, keys, saved])

  return {
    columns: arranged,
    onColumnOrderChange: (reported: readonly string[]) => update((layout) => withReportedOrder(layout, keys, reported)),
    onColumnResize: (key: string, width: number) =>
      update((layout) => ({ ...layout, widths: { ...layout?.widths, [key]: Math.round(width) } })),
  }
}

type Parse<Layout> = (value: unknown) => Layout | null

/** What local storage has under the key, and a function that changes it there and here at once. */
function useStoredColumnLayout<Layout = ListTabColumnLayout>(storageKey: string, parse: Parse<Layout>) {
  const [held, setHeld] = useState(() => ({ storageKey, saved: readStored(storageKey, parse) }))
  const current = held.storageKey === storageKey ? held : { storageKey, saved: readStored(storageKey, parse) }
  // With a new key, the new place's layout is read in this same render, so the old one is never
  // shown under it. React renders again with the state set here, and then the keys are equal,
  // which ends the loop.
  if (current !== held) setHeld(current)

  // If storage gives nothing, the change builds on the layout in state, so a second change doesn't
  // undo the first.
  function update(change: (layout: Layout | null) => Layout) {
    // Another window may have changed it too.
    const saved = change(readStored(storageKey, parse) ?? current.saved)
    setHeld({ storageKey, saved })
    writePreference(storageKey, JSON.stringify(saved), 'tasks.table_columns_not_kept')
  }
  return { saved: current.saved, update }
}

/** Null when nothing is stored, or nothing that can be read. */
function readStored<Layout>(storageKey: string, parse: Parse<Layout>): Layout | null {
  try {
    const text = localStorage.getItem(storageKey)
    if (text === null) return null
    const value = parseJson(text)
    // JSON has no undefined, so this is text that didn't parse. JSON that isn't a layout gives
    // null from the parser, without a warning.
    if (value === undefined) throw new Error('Not JSON')
    return parse(value)
  } catch (error) {
    log.warn('column layout not read', { storageKey, error: String(error) })
    return null
  }
}
