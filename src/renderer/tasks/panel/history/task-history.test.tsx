/*
 * Checks that a slow page of older changes can't join a list that was read anew in the meantime. A
 * refused undo sets off the second read while the older page is still awaited.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { TaskHistory } from './task-history'

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

/**
 * One entry per page, so the row ids alone tell which page is on screen.
 */
function page(id: string, nextBefore: string | null) {
  const entry = { id, fieldName: 'Name', before: 'a', after: 'b', actorName: null, origin: null, at: 'no time' }
  return { status: 'ok' as const, entries: [{ ...entry, isUndo: false, undoneBy: null, canUndo: true }], nextBefore }
}

test('an older page that arrives after the history was read again is dropped', async () => {
  const bridge = fakeBridge()
  const onUndone = vi.fn()
  render(<TaskHistory taskId="t" taskTitle="Task" onUndone={onUndone} />)
  await press('History')
  await bridge.answer('tasks.history', page('second', '1'))
  await press('Show earlier changes')
  await press('Undo')
  await press('Undo change')
  await bridge.answer('tasks.undo', { status: 'not-undone', message: 'Changed since.' })
  // Two reads wait here. The newer one, from the first page, is answered before the older page.
  await bridge.answer('tasks.history', page('third', '2'), -1)
  await bridge.answer('tasks.history', page('first', null))

  expect(screen.getAllByRole('listitem').map(({ id }) => id)).toEqual(['change-third'])
  screen.getByText('Changed since.')
  expect(onUndone).not.toHaveBeenCalled()
  await press('Show earlier changes')
  // The next request must go on from the new list's cursor, '2', not from the dropped one.
  expect(bridge.requests('tasks.history').at(-1)).toEqual(['t', '2'])
})
