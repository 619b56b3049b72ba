/*
 * Checks that `useListFields` shows kept fields at once when a list is opened again, and that a
 * failed read is tried again when the view brings new fields. The fake bridge holds each request
 * until the test answers it, which fixes the order of events.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { ListField } from '../../../bridge/tasks/task-fields'
import type { ListViewData } from '../../../bridge/tasks/task-view'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { useListFields } from './use-list-fields'

const FIELDS: ListField[] = [{ id: 'cost', listId: 'hall', name: 'Cost', type: 'text', options: [], currency: null }]
const names = () => screen.getByRole('status').textContent

function Fields({ viewFields }: { readonly viewFields: ListViewData['fields'] }) {
  const { details } = useListFields('ada', 'hall', viewFields)
  return <output>{details.map(({ name }) => name).join()}</output>
}

test('a list opened again has its fields at once, and reads them again with its next rows after a failure', async () => {
  const bridge = fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: { id: 'w', name: 'Tidewell' }, options: [] }) },
  })
  const { rerender } = render(<Fields viewFields={[]} />, {
    wrapper: ({ children }) => <KeptPagesProvider userId="ada">{children}</KeptPagesProvider>,
  })
  await act(async () => {})
  await bridge.answer('tasks.listFields', { status: 'ok', fields: FIELDS })
  // Unmounts the hook but not the provider around it, so the kept fields outlive the component.
  rerender(<p />)
  rerender(<Fields viewFields={[]} />)
  expect(names()).toBe('Cost')

  await bridge.answer('tasks.listFields', { status: 'unavailable', retryAfterMs: null })
  expect(names()).toBe('Cost')
  // The new empty array is a different object, and that alone sets off the retry. The three
  // requests are the first mount, the second mount and this one.
  rerender(<Fields viewFields={[]} />)
  expect(bridge.requests('tasks.listFields')).toHaveLength(3)
})
