import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import {
  type StatusPickerScope,
  useStatusPickerScope,
} from '../../../web_parts/field-cells/statuses/status-picker-scope'
import { type TableRead, tableOf } from '../../../web_parts/tasks/table/table-read'
import { TableStatuses } from './table-statuses'

const OPEN = { key: 'open', label: 'To do', tone: 'slate', closed: false, done: false, color: null } as const

type PickerProps = {
  readonly lists: TableRead['lists']
  readonly onScope: (scope: StatusPickerScope) => void
}

function Picker({ lists, onScope }: PickerProps) {
  const scope = useStatusPickerScope()
  useEffect(() => {
    onScope(scope)
  })
  return <p>{lists.flatMap((list) => list.statusColumns.map(({ label }) => label)).join()}</p>
}

test('a new status shows at once, and one that has tasks is asked about', async () => {
  const bridge = fakeBridge()
  const edits = {
    refresh: vi.fn(),
    say: vi.fn(),
    sayFailure: vi.fn(),
    offerChange: vi.fn(),
  }
  const read = tableOf({ lists: [{ id: 'l', name: 'Hall', statuses: [OPEN] }], tasks: [], customFields: [] })
  if (!read) throw new Error('The table can’t be read')
  const scopes: StatusPickerScope[] = []
  render(
    <TableStatuses read={read} edits={edits}>
      {({ lists }) => <Picker lists={lists} onScope={(scope) => scopes.push(scope)} />}
    </TableStatuses>,
  )

  const created = act(async () => scopes.at(-1)?.createIn('l')?.('Booked'))
  const columns = [OPEN, { ...OPEN, key: 'booked', label: 'Booked' }]
  await act(() => bridge.answer('tasks.changeStatuses', { status: 'ok', columns }))
  expect(await created).toBe('booked')
  screen.getByText('To do,Booked')

  const inUse = { status: 'in-use' as const, affected: [{ key: 'open', count: 2 }] }
  const late = scopes.at(-1)?.editIn('l')?.remove('open')
  fireEvent.input(document.body) // By now the person types elsewhere.
  await act(() => bridge.answer('tasks.changeStatuses', inUse))
  expect(await late).toBe(false)
  expect(edits.sayFailure).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('To do'))
  expect(screen.queryByRole('dialog')).toBeNull()

  const removed = act(async () => scopes.at(-1)?.editIn('l')?.remove('open'))
  await act(() => bridge.answer('tasks.changeStatuses', inUse))
  expect(await removed).toBe(false)
  within(screen.getByRole('dialog', { name: 'Edit statuses' })).getByRole('combobox', {
    name: /^Move 2 tasks from To do/,
  })
  expect(screen.getAllByRole('textbox', { name: 'Status name' })).toHaveLength(1)
})
