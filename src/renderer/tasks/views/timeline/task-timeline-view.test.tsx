// The timeline on the tasks screen, with a bridge that the test answers.
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage } from '../../../../../tests/open-tasks-page'
import type { TimelineViewData } from '../../../../bridge/tasks/task-view'
import { todayYmd } from '../../../shared/dates/day-text'
import { daysDataFixture, taskFixture } from '../../common/task-fixtures'

/**
 * Read once for the whole module, so that the fixtures, the window and the expected requests agree
 * on the day.
 */
const TODAY = todayYmd(new Date())
/**
 * Start and end on the same day give a one-day bar inside the window that is read.
 */
const dated = (id: string) => taskFixture(id, { startDay: TODAY, dueDay: TODAY })

/**
 * With `totalBars` null the view leaves out its line about how many tasks are shown.
 */
function timeline(tasks = [dated('Tune')], dependencies: TimelineViewData['dependencies'] = []): TimelineViewData {
  return { ...daysDataFixture(TODAY, tasks), view: 'timeline', dependencies, totalBars: null }
}

/** Newest first. */
function versions(...lastSeqs: number[]) {
  // The number feeds the id, the name and `lastSeq`, so 2 gives `v2` and "Plan 2", and an
  // assertion shows which version was meant.
  const version = (lastSeq: number) => ({
    id: `v${lastSeq}`,
    name: `Plan ${lastSeq}`,
    lastSeq,
    at: '2026-03-07T10:00Z',
    people: [],
    restoredFromAt: null,
  })
  return { status: 'ok' as const, versions: lastSeqs.map(version), changes: [] }
}

// The second list has version 3 on top, so the same choice, Plan 1, must now be sent with 3
// instead of 2. Sending 2 again would repeat the conflict.
test('a restore is based on the newest version that the person saw, and is offered again after a conflict', async () => {
  const bridge = await openTasksPage(timeline())
  await click('Versions')
  await bridge.answer('tasks.timelineVersions', versions(2, 1))
  await click(/^Plan 1/)
  await click('Restore')
  await bridge.answer('tasks.restoreTimelineVersion', { status: 'changed-since' })
  screen.getByText(/^The timeline changed meanwhile/)
  await bridge.answer('tasks.timelineVersions', versions(3, 2, 1))
  await click('Restore')
  // The first element of each recorded request is dropped, which leaves the version's id and the
  // newest `lastSeq` seen.
  expect(bridge.requests('tasks.restoreTimelineVersion').map(([, ...rest]) => rest)).toEqual([
    ['v1', 2],
    ['v1', 3],
  ])
})

test('the open list of versions takes in a change that the person makes', async () => {
  const bridge = await openTasksPage(timeline())
  await click('Versions')
  await bridge.answer('tasks.timelineVersions', versions(1))
  fireEvent.mouseDown(screen.getByRole('button', { name: /^Tune, / }), { clientX: 0 })
  // The release goes to the window, not the bar, since a drag may end anywhere. The 80 pixels must
  // be enough to move the date, or there would be no update to answer.
  await act(async () => void fireEvent.mouseUp(window, { clientX: 80 }))
  await bridge.answer('tasks.update', { status: 'ok', task: dated('Tune'), changeId: null })
  // A second read of the versions is expected here without another click: the saved edit alone has
  // to cause it.
  await bridge.answer('tasks.timelineVersions', versions(2, 1))
  screen.getByRole('button', { name: /^Plan 2/ })
})

test('a press on a bar while the mouse still moves a little changes no date', async () => {
  const bridge = await openTasksPage(timeline())
  await click('Quarter', 'radio')
  fireEvent.mouseDown(screen.getByRole('button', { name: /^Tune, / }), { clientX: 0 })
  // At the quarter zoom a day is narrow, so this checks that 7 pixels still count as a press and
  // not as a move.
  await act(async () => void fireEvent.mouseUp(window, { clientX: 7 }))
  expect(bridge.requests('tasks.update')).toEqual([])
})

test('a refused milestone keeps its name', async () => {
  const bridge = await openTasksPage(timeline())
  await click('Add milestone to Hall')
  const name = screen.getByRole<HTMLInputElement>('textbox', { name: 'Milestone name' })
  expect(document.activeElement).toBe(name)
  // The spaces tell two things apart: the request carries the trimmed title, while the field must
  // still hold the text exactly as typed after the refusal.
  fireEvent.change(name, { target: { value: ' Opening ' } })
  await click('Add milestone')
  expect(bridge.requests('tasks.create')).toEqual([
    [{ listId: 'Hall', title: 'Opening', dueDay: TODAY, isMilestone: true }],
  ])
  await bridge.answer('tasks.create', { status: 'refused' })
  screen.getByText('You can view this list but not add tasks to it.')
  expect(name.value).toBe(' Opening ')
})

test('a line reaches a task whose row is too far away to be rendered', async () => {
  // With 200 rows the last one lies far outside the rendered part, which the missing text `t199`
  // confirms. The line can then be drawn only if the section still marks that bar's place.
  const tasks = Array.from({ length: 200 }, (_, index) => dated(`t${index}`))
  await openTasksPage(timeline(tasks, [{ fromId: 't0', toId: 't199' }]))
  expect(screen.queryByText('t199')).toBeNull()
  expect(document.querySelectorAll('[data-timeline-scroll] svg g circle')).toHaveLength(1)
})
