/*
 * Tests the workload routes from request to parsed answer, against a platform started anew for
 * each test, so hours chosen in one test can't reach another. The `workload` helper asks for a
 * single list and flattens the result for the assertions.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import { readWorkload } from '../../../../src/web_parts/tasks/workload/workload-read'
import { PEOPLE, type Person } from '../../company/people'
import { requestAs } from '../../request-as'
import { type Platform, startPlatform } from '../../start-platform'
import { placeNamed } from '../tasks-for'

const { maren, idris, priya } = PEOPLE

let platform: Platform
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

async function workload(person: Person, query = '') {
  const { spaceId, listId } = placeNamed(platform, 'Main hall').scope
  const place = `spaceId=${spaceId}&listId=${listId}`
  const read = readWorkload(
    await requestAs(platform, person, 'GET', `/api/desktop/tasks/views/workload?${place}${query}`),
  )
  // The route answers null for a place without visible lists, so a wrong place fails here and not
  // in a later assertion.
  if (!read?.workload) throw new Error('No workload')
  return { ...read, ...read.workload, titles: read.workload.tasks.map(({ title }) => title) }
}

test('whole weeks come from the day that was asked for, and late work with the current one alone', async () => {
  const late = 'Send Sunniva the revised cost estimate' // Two days.
  const now = await workload(priya)
  // A day without a time is parsed as UTC, so `getUTCDay` gives 1 for a Monday in any time zone.
  expect(new Date(now.window.weekStart).getUTCDay()).toBe(1)
  expect(now.titles).toContain(late)

  // Counting from Monday as 0, day 13 is the Sunday of the next week. It must lead back to day 7,
  // which checks the longest step to a Monday.
  const sunday = addDays(now.window.weekStart, 13)
  const next = await workload(priya, `&weekStart=${sunday}`)
  expect(next.window).toEqual({
    weekStart: addDays(now.window.weekStart, 7),
    weekEnd: addDays(now.window.weekEnd, 7),
    today: now.window.today,
  })
  // Today lies before this window, so late tasks stay out.
  expect(next.titles).not.toContain(late)
  expect([now.undatedCount, now.undatedTasks?.map(({ title }) => title)]).toEqual([
    1,
    ['Ask whether the organ stays where it is'],
  ])
})

test('leads of the space choose weekly hours, which last', async () => {
  const { spaceId } = placeNamed(platform, 'Main hall').scope
  const choose = (person: Person, weeklyHours: number) => {
    const path = `/api/desktop/tasks/spaces/${spaceId}/workload/capacity`
    return requestAs(platform, person, 'PUT', path, { userId: idris.id, weeklyHours })
  }
  expect(await choose(priya, 8)).toEqual({ error: 'not_allowed' })
  // The same lead succeeds with 8 below, so it is the number 9 that is refused here.
  expect(await choose(maren, 9)).toMatchObject({ error: 'invalid_body' })
  expect(await choose(maren, 8)).toEqual({ ok: true })
  // Read by somebody other than the one who wrote, which shows that the hours belong to the space
  // and not to the caller.
  const { storedCapacityHoursByUserId, canEditCapacity } = await workload(priya)
  expect([storedCapacityHoursByUserId?.[idris.id], canEditCapacity]).toEqual([8, false])
})
