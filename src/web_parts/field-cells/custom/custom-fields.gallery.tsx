/*
 * Renders the custom field cells in their different states, without a real server behind them. Two
 * tables cross the examples with the state columns, once as row cells and once as editor cells,
 * and a form shows the first few examples. Each example cell keeps its own value in React state,
 * and its save merely waits before it sets that state. The refused and saving states aren't passed
 * as props: an effect types or clicks in the rendered cell after it mounts. Writes of tag options
 * end in a local function that answers as a server would.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import type { CellField } from '../../../bridge/tasks/field-config'
import { SWATCH_HEX } from '../../../bridge/tasks/task-colors'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { jsonResponse } from '../../../renderer/shared/web/web-response'
import { WebPartRoot } from '../../kit/web-part-root'
import { appendTypedAhead } from '../append-typed-ahead'
import { FieldCell, type FieldCellProps } from '../field-cell'
import { createFieldOption, FieldOptionsFetch } from '../labels/field-option-writes'
import { PersonRosterProvider } from '../person-picker'

/**
 * In milliseconds, for the saves of values and the writes of options alike.
 */
const SAVE_MS = 600
/** A tag that the example's server refuses. */
const REFUSED_NAME = 'Refused'

/**
 * The digit is the last of the id's first eight characters, so it must be from 0 to 9. personId(1)
 * begins with 00000001 and belongs to the second entry of PEOPLE.
 */
const personId = (digit: number) => `0000000${digit}-0000-4000-8000-000000000000`
const PEOPLE = ['Maren Olsen', 'Theo Brandt', 'Ada Lindqvist'].map((label, index) => ({ id: personId(index), label }))
const TAGS = [
  { value: 'stage', label: 'Stage', color: SWATCH_HEX.amber },
  { value: 'stalls', label: 'Stalls', color: SWATCH_HEX.green },
  { value: 'balcony', label: 'Balcony and upper circle', color: SWATCH_HEX.red },
]

type Example = {
  readonly type: string
  readonly name: string
  readonly config?: CellField['config']
  readonly filled: unknown
  /** A stored value that can't be read. */
  readonly unreadable: unknown
  /** What the field doesn't take. */
  readonly refused?: string
}

const FILE = { url: 'https://tidewell.test/survey.pdf', name: 'Survey.pdf', size: 48_200 }
/**
 * The order matters, as the form takes the first three. The names must differ, because they are
 * the React keys and part of the field ids.
 */
const EXAMPLES: readonly Example[] = [
  {
    type: 'text',
    name: 'Drawing',
    config: { maxLength: 12 },
    filled: 'A-102',
    unreadable: 7,
    refused: 'Much too long',
  },
  { type: 'long_text', name: 'Findings', filled: 'An echo.\nIt comes late.', unreadable: 7 },
  {
    type: 'number',
    name: 'Seats',
    config: { max: 900, precision: 0 },
    filled: 640,
    unreadable: 'many',
    refused: '1000',
  },
  {
    type: 'number',
    name: 'Progress',
    config: { min: 0, max: 100, precision: 0, display: 'progress' },
    filled: 60,
    unreadable: 'half',
  },
  {
    type: 'money',
    name: 'Budget',
    config: { currency: 'EUR' },
    filled: { amount: 1250.5, currency: 'EUR' },
    unreadable: {},
  },
  { type: 'dropdown', name: 'Phase', config: { options: TAGS }, filled: 'stage', unreadable: 7 },
  { type: 'labels', name: 'Areas', config: { options: TAGS }, filled: ['balcony', 'stage', 'stalls'], unreadable: 7 },
  { type: 'date', name: 'Site visit', filled: '2026-12-24', unreadable: 7 },
  { type: 'checkbox', name: 'Approved', filled: true, unreadable: 7 },
  { type: 'person', name: 'Reviewer', filled: personId(1), unreadable: 7 },
  {
    type: 'url',
    name: 'Model',
    filled: { url: 'https://www.harbour-hall.example.com/model', label: 'Sound model' },
    unreadable: 'harbour-hall.example.com',
    refused: 'ftp://harbour-hall.example.com',
  },
  { type: 'files', name: 'Reports', filled: [FILE, { ...FILE, name: 'Seats.xlsx' }], unreadable: 7 },
]
/**
 * ExampleCell compares these words, so a renamed column loses its state. "Filled" has no case of
 * its own and shows the filled value, as does the form's "Form".
 */
const COLUMNS = ['Empty', 'Filled', 'Refused', 'Unreadable', 'Disabled', 'Saving']

export const TITLE = 'Custom field cells'

export function Section() {
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <PersonRosterProvider users={PEOPLE}>
        <FieldOptionsFetch value={answerOptionWrite}>
          <Specimen title="In a row of the task table">
            <CellTable label="Row cells" display="row" />
          </Specimen>
          <Specimen title="In an editor of one cell">
            <CellTable label="Editor cells" />
          </Specimen>
          <Specimen title="In a form">
            {EXAMPLES.slice(0, 3).map((example) => (
              <ExampleCell key={example.name} example={example} column="Form" compact={false} />
            ))}
          </Specimen>
        </FieldOptionsFetch>
      </PersonRosterProvider>
    </WebPartRoot>
  )
}

/** A server that is slow, and keeps nothing. */
async function answerOptionWrite(_path: string, { body }: RequestInit): Promise<Response> {
  await new Promise((resolve) => setTimeout(resolve, SAVE_MS))
  // The body has either one option to add or a whole new config, and the answers below differ
  // accordingly.
  const { addOption, config } = JSON.parse(String(body))
  // The search runs over the JSON text, before either kind of write is answered. A tag is thus
  // refused when its label merely contains the word, in this exact case.
  if (JSON.stringify(addOption ?? config).includes(REFUSED_NAME)) return jsonResponse(409, { error: 'conflict' })
  if (!addOption) return jsonResponse(200, { field: { config } })
  // The new option's stored value is its label in lower case: "Choir loft" gets "choir loft".
  return jsonResponse(200, { option: { ...addOption, value: addOption.label.toLowerCase() } })
}

function CellTable({ label, display }: { readonly label: string } & Pick<FieldCellProps, 'display'>) {
  return (
    <div className="w-full">
      <table aria-label={label} className="w-full table-fixed">
        <thead>
          <tr className="h-9 text-left text-secondary type-label">
            <th scope="col">Field</th>
            {COLUMNS.map((column) => (
              <th key={column} scope="col" className="px-2">
                {column}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {EXAMPLES.map((example) => (
            <tr key={example.name} className="group/row h-10 border-divider border-t">
              <th scope="row" className="text-left type-strong">
                {example.name}
              </th>
              {COLUMNS.map((column) => (
                <td key={column} className="px-2">
                  <ExampleCell {...{ example, column, display }} />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

type ExampleCellProps = { readonly example: Example; readonly column: string } & Pick<
  FieldCellProps,
  'display' | 'compact'
>

function ExampleCell({ example, column, display, compact = true }: ExampleCellProps) {
  const { type, name, config = {}, filled, unreadable, refused } = example
  // The column is part of the id, so that the cells of one row are different fields: "Seats" under
  // "Refused" becomes "refused-seats".
  const field = useMemo<CellField>(
    () => ({ id: `${column}-${name}`.toLowerCase(), name, type, config }),
    [name, type, config, column],
  )
  // Only the start value depends on the column. After that, save sets it.
  const [value, setValue] = useState(column === 'Empty' ? null : column === 'Unreadable' ? unreadable : filled)
  const boxRef = useRef<HTMLDivElement>(null)

  useEffect(() => {
    // An example without a refused text just shows its filled value in this column.
    if (column === 'Refused' && refused) typeInto(boxRef.current, refused)
    // This starts a save only in cells that have a button within a group. The others stay as they
    // are.
    if (column === 'Saving') boxRef.current?.querySelector<HTMLElement>('[role="group"] button')?.click()
  }, [column, refused])

  async function save(next: unknown) {
    // In the "Saving" column no timer is set, so the promise never settles and the save stays
    // under way. Elsewhere it resolves after 600 ms.
    await new Promise((resolve) => column !== 'Saving' && setTimeout(resolve, SAVE_MS))
    setValue(next)
    return true
  }
  return (
    <div ref={boxRef} className={compact ? undefined : 'w-60'}>
      <FieldCell
        {...{ field, value, display, compact }}
        disabled={column === 'Disabled'}
        onChange={save}
        onCreateOption={(label) => createFieldOption(field.id, label, undefined, answerOptionWrite)}
      />
    </div>
  )
}

/** Replaces the text of the cell's box, and leaves it. */
function typeInto(cell: HTMLElement | null, text: string) {
  // Some cells show a button until they are edited. It is clicked, and the typing is tried again
  // after React had time to render the box. Looking for the box before the second try prevents an
  // endless round of clicks when the button opens something else. A button with aria-hidden is
  // passed over, such as the click area behind a link card.
  const box = cell?.querySelector('input')
  if (!box) {
    cell?.querySelector<HTMLElement>('button:not([aria-hidden])')?.click()
    return void setTimeout(() => cell?.querySelector('input') && typeInto(cell, text))
  }
  // The order counts: the box is emptied before the text is appended, and it is left last, since
  // leaving it makes the cell check what was typed.
  box.focus()
  box.value = ''
  appendTypedAhead(box, text)
  box.blur()
}
