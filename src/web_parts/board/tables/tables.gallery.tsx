/*
 * Draws four specimens of `DataView`: three over one generated set of rows, and a fourth whose
 * cells can be edited. The first three share the props in `log` and differ in title, options and
 * surroundings. In the fourth, an edit reaches `edit` through the provider and changes the task
 * state, from which `listOf` builds the table's next data. The edits live in that state alone, so
 * a remount brings the first tasks back.
 */
import { useMemo, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { ChatCardWidthProvider } from '../contract/card-surroundings'
import { type A2uiTaskCellEdits, A2uiTaskCellEditsProvider } from '../contract/task-cell-edits'
import { DataView } from '../views/data-view'
import type { DataViewProps } from '../views/data-view-props'

export const TITLE = 'Tables of boards'

/** A benchmark asks for another number of rows. */
const ROWS = Number(sessionStorage.getItem('gallery-rows')) || 60

/**
 * Each value follows from the row's index, so the same number of rows gives the same table. With
 * 60 rows, 7919 leaves a remainder of 59: the rooms run 0, 59, 58 and none repeats. Changes run
 * from -4 to 4.9, so both signs occur.
 */
const LOG = {
  dataset: {
    columns: [
      { key: 'room', label: 'Room', type: 'string' },
      { key: 'night', label: 'Night', type: 'date' },
      { key: 'level', label: 'Level', type: 'number' },
      { key: 'change', label: 'Change', type: 'number' },
      { key: 'verdict', label: 'Verdict', type: 'string' },
    ],
    rows: Array.from({ length: ROWS }, (_, index) => ({
      room: `Rehearsal room ${(index * 7919) % ROWS}`,
      night: `2026-${String((index % 12) + 1).padStart(2, '0')}-${String((index % 28) + 1).padStart(2, '0')}`,
      level: 28 + ((index * 37) % 140) / 10,
      change: ((index * 53) % 90) / 10 - 4,
      verdict: ['Quiet', 'Audible', 'Too loud'][(index * 5) % 3] ?? '',
    })),
  },
}
const log: DataViewProps = { kind: 'table', source: 'dataset.user', data: LOG, changeColumns: ['Change'] }

export function Section() {
  return (
    <ChatCardWidthProvider value>
      <Specimen title="Pages, rates, totals, colors">
        <DataView
          {...log}
          title="Noise at night"
          rowTintBy="Verdict"
          totals={['Level', 'Share']}
          rates={[{ label: 'Share', numerator: 'Change', denominator: 'Level' }]}
        />
      </Specimen>
      <Specimen title="A sheet">
        <DataView {...log} title="All nights" layout="sheet" limit={60} colorScale={['Level']} />
      </Specimen>
      <Specimen title="A part of the page that is printed">
        <div data-print-region="" className="w-full">
          <DataView {...log} title="On paper" limit={3} />
        </div>
      </Specimen>
      <Specimen title="The tasks of a List, changed in their places">
        <EditableList />
      </Specimen>
    </ChatCardWidthProvider>
  )
}

/**
 * The last task has a blank title and nulls, to show empty cells.
 */
const TASKS = [
  { title: 'Hang the baffles', hours: 6, state: 'open', checked: true },
  { title: 'Measure the main hall with the curtains closed', hours: 2.5, state: 'done', checked: false },
  { title: ' ', hours: null, state: null, checked: null },
]
const STATES = [
  { value: 'open', label: 'Open' },
  { value: 'done', label: 'Done' },
]

/** Saves after a moment, except titles that end in a question mark. */
function EditableList() {
  const [tasks, setTasks] = useState<readonly Readonly<Record<string, unknown>>[]>(TASKS)
  // One object for the life of the list. It needs no dependencies, because `edit` gets the current
  // tasks from the updater.
  const edits = useMemo(
    (): A2uiTaskCellEdits => ({
      async edit({ taskId, target, value }) {
        await new Promise((resolve) => setTimeout(resolve, 300))
        // `String` lets numbers and null through this check. A refusal leaves the tasks unchanged.
        if (String(value).endsWith('?')) return false
        // This works because the field ids in `listOf` equal the property names of a task.
        const key = target.kind === 'title' ? 'title' : target.fieldId
        setTasks((all) => all.map((task, index) => (`task-${index}` === taskId ? { ...task, [key]: value } : task)))
        return true
      },
    }),
    [],
  )
  const data = useMemo(() => listOf(tasks), [tasks])
  return (
    <A2uiTaskCellEditsProvider value={edits}>
      <DataView kind="table" source="list.tasks" data={data} title="Main hall" />
    </A2uiTaskCellEditsProvider>
  )
}

/**
 * Gives the same tasks twice: `dataset` holds what is shown, `listTasks` the raw values and the
 * kind of each column. The second task's state is "Done" in one and "done" in the other. Ids come
 * from the place in `tasks`, so `edit` finds the right task only while the order stays the same.
 */
function listOf(tasks: readonly Readonly<Record<string, unknown>>[]) {
  const field = (fieldId: string, name: string, fieldType: string, config = {}) => {
    return { kind: 'field', fieldId, name, fieldType, config }
  }
  return {
    dataset: {
      columns: [
        { key: 'title', label: 'Task', type: 'string' },
        { key: 'hours', label: 'Hours', type: 'number' },
        { key: 'state', label: 'State', type: 'string' },
        { key: 'checked', label: 'Checked', type: 'string' },
        { key: 'age', label: 'Days open', type: 'number' },
      ],
      rows: tasks.map(({ title, hours, state, checked }, index) => ({
        ...{ title, hours, age: index * 3 },
        state: STATES.find(({ value }) => value === state)?.label ?? null,
        checked: checked ? 'Yes' : null,
      })),
    },
    listTasks: {
      canEdit: true,
      columns: {
        title: { kind: 'title' },
        hours: field('hours', 'Hours', 'number'),
        state: field('state', 'State', 'dropdown', { options: STATES }),
        checked: field('checked', 'Checked', 'checkbox'),
        age: { kind: 'derived' },
      },
      rows: tasks.map((values, index) => ({ id: `task-${index}`, values })),
    },
  }
}
