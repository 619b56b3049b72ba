import { expect, test } from 'vitest'
import { localDay } from '../../../stand_in/platform/tasks/local-day'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { bar, boxOf, dragSideways, openTimeline } from './timeline-bars'

/**
 * A day's width at the zoom the timeline opens with. Both ends of a bar count, so one from day -2
 * to day 0 is 3 * 40 = 120 px wide.
 */
const DAY_PX = 40

test('a plan is changed with the mouse, and an earlier version brings it back', async () => {
  const { page, platform } = await signedInApp()
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const day = (fromToday: number) => localDay(platform.startedAt, fromToday)
  // Polls, because a drag reaches the platform only after the mouse is up. Days count from today:
  // -2 is the day before yesterday, 1 is tomorrow.
  const expectDays = (title: string, ...days: number[]) =>
    expect.poll(() => [taskTitled(platform, title).startDay, taskTitled(platform, title).dueDay]).toEqual(days.map(day))
  const barOf = (title: string) => bar(page, taskTitled(platform, title).id)
  await openTimeline(page, 'Leadership')
  await expect.poll(() => page.locator('[data-timeline-scroll] g.text-destructive').count()).toBe(1)

  await barOf('Design the pages').click()
  await page.getByRole('dialog', { name: 'Design the pages' }).getByRole('button', { name: 'Close' }).click()

  const photos = await boxOf(barOf('Photograph the finished halls'))
  // Takes the bar 3 px inside its right edge, so the start stays and only the due day moves, from
  // 3 to 1.
  await dragSideways(page, photos.x + photos.width - 3, photos.middleY, -2 * DAY_PX)
  await expectDays('Photograph the finished halls', -2, 1)

  for (const title of ['Photograph the finished halls', 'Design the pages', 'Build the site']) {
    await barOf(title).click({ modifiers: ['Shift'] })
  }
  const design = await boxOf(barOf('Design the pages'))
  // Dragging one selected bar takes the others along: Build the site goes from 1 and 4 to 2 and 5.
  await dragSideways(page, design.middleX, design.middleY, DAY_PX)
  await expectDays('Build the site', 2, 5)
  await button(/^Undo/).first().click()
  await expectDays('Build the site', 1, 4)
  await expectDays('Design the pages', -2, 2)

  const lane = await boxOf(page.locator('[data-draw-lane]').first())
  // After the undo the design bar runs from -2 to 2 again, so the `middleX` read before the drag
  // is the middle of today. Three days further makes a task from 0 to 3.
  await dragSideways(page, design.middleX, lane.middleY, 3 * DAY_PX)
  const name = page.getByRole('dialog', { name: 'Add task' }).getByRole('textbox').first()
  await name.fill('Record a welcome')
  await name.press('Enter')
  await button('Record a welcome').waitFor()
  await expectDays('Record a welcome', 0, 3)

  await button(/^No date/).click()
  const { middleX: todayX } = await boxOf(barOf('Design the pages'))
  const grip = await boxOf(button('Drag Translate the front page onto the timeline'))
  // The distance is the target less the start, so the drag ends one day left of today's middle
  // wherever the grip stands.
  await dragSideways(page, grip.middleX, grip.middleY, todayX - DAY_PX - grip.middleX)
  await expectDays('Translate the front page', -1, -1)

  await button('Versions').click()
  const versions = page.getByRole('complementary', { name: 'Versions' })
  await versions.getByRole('listitem').last().getByRole('button').first().click()
  // Choosing a version already redraws the bars, here to three days. The platform's days are
  // checked only after Restore.
  await expect.poll(async () => (await boxOf(barOf('Design the pages'))).width).toBe(3 * DAY_PX)
  await button('Restore').click()
  await page.getByText('Version restored.').waitFor()
  await expectDays('Design the pages', -2, 0)
  await expectDays('Photograph the finished halls', -2, 3)
})

test('the lanes hold still for the keyboard and under a pinch, and scroll on past their window', async () => {
  const { page, platform } = await signedInApp()
  await openTimeline(page, 'Leadership')
  await expectTasksAccessible(page)
  const box = page.locator('[data-timeline-scroll]')
  const design = bar(page, taskTitled(platform, 'Design the pages').id)
  const before = await boxOf(design)

  await page.getByRole('button', { name: 'Add milestone to Content' }).focus()
  expect(await boxOf(design)).toEqual(before)

  await page.mouse.move(before.middleX, before.middleY)
  // A browser reports a pinch as a wheel turn with Control held, so this zooms instead of
  // scrolling.
  await page.keyboard.down('Control')
  await page.mouse.wheel(0, 50)
  await page.keyboard.up('Control')
  await page.getByRole('radio', { name: 'Month', checked: true }).waitFor()
  // A precision of -1 accepts a difference below 5 px.
  expect((await boxOf(design)).middleX).toBeCloseTo(before.middleX, -1)

  // Only a new window takes the lanes away from their end, and it must leave the same month in the middle.
  const month = page.locator('h2[aria-live]')
  const pxToEnd = () => box.evaluate((lanes) => lanes.scrollWidth - lanes.clientWidth - lanes.scrollLeft)
  for (let round = 0; round < 3; round++) {
    const from = Date.parse(`1 ${await month.textContent()}`)
    await box.evaluate((lanes) => lanes.scrollTo({ left: lanes.scrollWidth }))
    // At the end of the lanes this distance is about 0, so it can pass 1,000 only once a later
    // window has been loaded.
    await expect.poll(pxToEnd).toBeGreaterThan(1_000)
    const daysLater = (Date.parse(`1 ${await month.textContent()}`) - from) / 86_400_000
    // Roughly four to eight months: the view has moved on, but hasn't jumped past what was in
    // sight.
    expect(daysLater).toBeGreaterThan(120)
    expect(daysLater).toBeLessThan(240)
  }
})
