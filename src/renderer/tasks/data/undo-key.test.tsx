import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage } from '../../../../tests/open-tasks-page'
import { HALL, listDataFixture, taskFixture } from '../common/task-fixtures'

type Bridge = Awaited<ReturnType<typeof openTasksPage>>

async function rename(bridge: Bridge, from: string, to: string) {
  await click(`Rename ${from}`)
  const box = screen.getByDisplayValue(from)
  fireEvent.change(box, { target: { value: to } })
  await act(async () => void fireEvent.keyDown(box, { key: 'Enter' }))
  await bridge.answer('tasks.update', { status: 'ok', task: taskFixture('a', { title: to }), changeId: to })
}

/** Of another task, which is open in the panel. */
async function follow(bridge: Bridge) {
  await click('Follow')
  return () => bridge.answer('tasks.follow', { status: 'ok' })
}

test('the undo key takes back the newest change or nothing, however late an older one is answered', async () => {
  const bridge = await openTasksPage(listDataFixture({ tasks: [taskFixture('a'), taskFixture('b')] }))
  await click('b')
  const parts = {
    description: '',
    list: HALL,
    pictures: [],
    subtasks: {},
    subtasksComplete: true,
    unread: [],
    fields: [],
  }
  const detail = { ...parts, task: taskFixture('b'), time: { entries: [], totalMs: 0 } }
  await bridge.answer('tasks.detail', { status: 'ok', detail })
  await bridge.answer('tasks.followers', { status: 'ok', data: [] })
  const undoKey = () => act(async () => void fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true }))

  await rename(bridge, 'a', 'early')
  const answerFollow = await follow(bridge)
  await undoKey()
  expect(bridge.requests('tasks.undo')).toEqual([])

  await rename(bridge, 'early', 'late')
  await answerFollow()
  await undoKey()
  expect(bridge.requests('tasks.undo')).toEqual([['a', 'late']])
})
