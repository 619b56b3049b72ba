import { expect, test } from 'vitest'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, lookAtSearch, press } from '../controls'
import { signedInApp } from '../signed-in-app'
import { openBoard } from './board-cards'
import { openList, rowTitle, taskRow } from './list-rows'
import { findTask } from './task-panel'
import { openTable } from './task-table'

test('a look at another window interrupts no name that is being typed, and a quit meanwhile saves it', async () => {
  const { page, app, platform } = await signedInApp()
  async function look(atApp: boolean) {
    await app.press('lookAtWindow', atApp)
    await expect.poll(() => page.evaluate(() => document.hasFocus())).toBe(atApp)
  }
  async function typeWithALookAway(half: string, rest: string) {
    await page.keyboard.type(half)
    await look(false)
    await look(true)
    await page.keyboard.type(rest)
  }

  await openList(page, 'Harbour Hall', 'Main hall')
  await button(page, 'Scan the hall').focus()
  await press(page, 'Tab', 'Enter')
  await page.keyboard.type('Scan ')
  await lookAtSearch(page)
  await typeWithALookAway('the ', 'balcony\n')
  await rowTitle(page, 'Scan the balcony').waitFor()

  const panel = await findTask(page, 'Agree on the stage reflector height')
  await panel.getByRole('textbox', { name: 'Task name' }).press('Control+a')
  await page.keyboard.type('Agree on ')
  await lookAtSearch(page)
  await typeWithALookAway('the ', 'canopy\n')
  await press(page, 'Escape')

  await button(page, 'Add task to Main hall').press('Enter')
  await page.keyboard.type('Tune the ')
  await lookAtSearch(page)
  await page.keyboard.type('reflectors')
  await press(page, 'Control+k')
  await page.getByRole('dialog').getByRole('combobox').waitFor()
  await look(false)
  await app.quit()
  const titles = [...taskStore(platform).tasks.values()].map(({ title }) => title)
  expect(titles).toEqual(expect.arrayContaining(['Scan the balcony', 'Agree on the canopy', 'Tune the reflectors']))
})

test('a look at the search leaves the boxes for the next task and subtask open, and saves no half-typed value', async () => {
  const { page, platform } = await signedInApp()
  const task = taskTitled(platform, 'Agree on the stage reflector height')
  await openList(page, 'Harbour Hall', 'Main hall')
  await button(page, 'Add task to Main hall').click()
  platform.faults.add({ kind: 'slow', ms: 2_000, method: 'POST', path: '/api/desktop/tasks', times: 1 })
  await page.keyboard.type('Order the clouds')
  await button(page, 'View').focus() // Which sends the name.
  await page.getByRole('textbox', { name: 'Add task to Main hall' }).click()
  await press(page, 'Control+k')
  await rowTitle(page, 'Order the clouds').waitFor()
  await press(page, 'Escape')
  await page.keyboard.type('Hang the clouds\n')
  await rowTitle(page, 'Hang the clouds').waitFor()

  await button(await findTask(page, task.title), 'Subtask').click()
  await lookAtSearch(page)
  await page.keyboard.type('Hang the reflector\n')
  await expect.poll(() => [...taskStore(platform).tasks.values()].at(-1)?.title).toBe('Hang the reflector')

  const table = await openTable(page, 'Harbour Hall', 'Main hall')
  await button(table, new RegExp(`^Estimate for ${task.title}`)).click()
  await page.keyboard.type('1')
  await lookAtSearch(page)
  await page.keyboard.type('0\n')
  await expect.poll(() => task.estimateMs).toBe(10 * HOUR_MS)

  await button(table, 'Progress: 60').click()
  await page.getByRole('textbox', { name: /Progress/ }).fill('42')
  await lookAtSearch(page) // Saves and closes a floating panel.
  await button(table, 'Progress: 42').waitFor()
})

test('the next task gets its whole name, when a colleague has moved the one that was renamed before it', async () => {
  const { page, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const first = taskTitled(platform, 'Order fabric samples for the seats')
  const next = taskTitled(platform, 'Agree on the stage reflector height')
  async function type(name: string, { title }: typeof first) {
    await taskRow(page, title).hover()
    await button(page, `Rename ${title}`).click({ delay: 80 }) // Long enough for rows to move under the press.
    await page.keyboard.type(name)
  }

  await type('Order the fabric', first)
  Object.assign(first, { status: 'in_progress' })
  await page.evaluate(() => void window.dispatchEvent(new Event('focus'))) // Which has the list read again.
  await button(page.getByRole('group', { name: first.title }), 'Status: In progress').waitFor()
  await type('Measure the reflector\n', next)
  await expect.poll(() => [first.title, next.title]).toEqual(['Order the fabric', 'Measure the reflector'])
})

test('a card that a colleague moves keeps its open name box, also right after another card was renamed', async () => {
  const { page, platform } = await signedInApp()
  await openBoard(page, 'Harbour Hall', 'Main hall')
  const first = taskTitled(platform, 'Order fabric samples for the seats')
  const next = taskTitled(platform, 'Agree on the stage reflector height')
  async function type(name: string, { title }: typeof first) {
    await taskRow(page, title).hover()
    await button(page, `Actions for ${title}`).click({ delay: 60 })
    await page.getByRole('menuitem', { name: 'Rename' }).click({ delay: 60 })
    await page.keyboard.type(name)
  }

  await type('Order the fabric', first)
  await type('Measure the ', next)
  Object.assign(next, { status: 'in_progress' })
  taskTitled(platform, 'Design review with the architects').title = 'Design review'
  await page.evaluate(() => void window.dispatchEvent(new Event('focus'))) // Which has the board read again.
  await rowTitle(page, 'Design review').waitFor()
  await page.keyboard.type('reflector\n')
  await expect.poll(() => [first.title, next.title]).toEqual(['Order the fabric', 'Measure the reflector'])
})
