/*
 * Drives the opened tasks page with clicks and keys, to check which change Ctrl+Z takes back and
 * when the Workload is read again. Sending a change and answering it are separate helpers, so a
 * test can act while a change is still open. The requests that reach the bridge show the outcome.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage } from '../../../../tests/open-tasks-page'
import { HALL, listDataFixture, taskFixture } from '../common/task-fixtures'

type Bridge = Awaited<ReturnType<typeof openTasksPage>>

async function sendName(from: string, to: string) {
  await click(`Rename ${from}`)
  const box = screen.getByDisplayValue(from)
  fireEvent.change(box, { target: { value: to } })
  await act(async () => void fireEvent.keyDown(box, { key: 'Enter' }))
}

/**
 * The title doubles as the change's id, so an undo request shows which rename it takes back.
 */
const answerName = (bridge: Bridge, title: string) =>
  bridge.answer('tasks.update', { status: 'ok', task: taskFixture('a', { title }), changeId: title })

async function rename(bridge: Bridge, from: string, to: string) {
  await sendName(from, to)
  await answerName(bridge, to)
}

const undoKey = () => act(async () => void fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true }))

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

  await rename(bridge, 'a', 'early')
  const answerFollow = await follow(bridge)
  await undoKey()
  // The follow is newest but unanswered, so the key does nothing rather than reach back to
  // `early`.
  expect(bridge.requests('tasks.undo')).toEqual([])

  await rename(bridge, 'early', 'late')
  // Its answer comes after the rename's, yet it was sent before, so `late` stays the newest
  // change.
  await answerFollow()
  await undoKey()
  expect(bridge.requests('tasks.undo')).toEqual([['a', 'late']])
})

test('the Workload is read again when an earlier change is answered, and when that is taken back', async () => {
  const bridge = await openTasksPage(listDataFixture({ tasks: [taskFixture('a')] }))
  const reads = () => bridge.requests('tasks.webRequest').filter(([{ path }]) => path.includes('/workload')).length
  await sendName('a', 'late')
  await click('Workload')
  // This read starts before the rename is answered and may miss it, hence the second one.
  expect(reads()).toBe(1)
  await answerName(bridge, 'late')
  expect(reads()).toBe(2)
  await undoKey()
  await bridge.answer('tasks.undo', { status: 'ok', task: taskFixture('a') })
  expect(reads()).toBe(3)
})
