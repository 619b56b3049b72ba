import { expect, test } from 'vitest'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { button, lookAtSearch, press } from '../controls'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle } from './list-rows'
import { findTask } from './task-panel'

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
  await typeWithALookAway('Scan the ', 'balcony\n')
  await rowTitle(page, 'Scan the balcony').waitFor()

  const panel = await findTask(page, 'Agree on the stage reflector height')
  await panel.getByRole('textbox', { name: 'Task name' }).press('Control+a')
  await page.keyboard.type('Agree on ')
  await lookAtSearch(page)
  await typeWithALookAway('the ', 'canopy\n')
  await press(page, 'Escape')

  await button(page, 'Add task to Main hall').press('Enter')
  await page.keyboard.type('Tune the reflectors')
  await look(false)
  await app.quit()
  const titles = [...taskStore(platform).tasks.values()].map(({ title }) => title)
  expect(titles).toEqual(expect.arrayContaining(['Scan the balcony', 'Agree on the canopy', 'Tune the reflectors']))
})
