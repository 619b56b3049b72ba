import { expect, test } from 'vitest'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openTasks } from '../tasks/spaces-tree'
import { findTask } from '../tasks/task-panel'

const ECHO = 'Find the late echo under the balcony'

test('a description survives a failed save and a closed panel, and is then saved', async () => {
  const { page, platform } = await signedInApp()
  const stored = taskTitled(platform, ECHO)
  const before = stored.description
  await openTasks(page, 'Harbour Hall', 'Main hall')
  const panel = await findTask(page, ECHO)
  const editor = panel.getByRole('textbox', { name: 'Description' })
  await panel.getByRole('button', { name: 'Description, open to edit' }).click()
  await editor.and(page.locator(':focus')).waitFor()
  await page.keyboard.type('\nAsk the **organ builder**.')

  platform.faults.add({ kind: 'drop', method: 'PATCH', path: '/api/desktop/tasks' })
  await page.keyboard.press('Control+Enter')
  await panel.getByText('The description couldn’t be saved.').waitFor()
  await expectAccessible(page)
  platform.faults.clear()

  await page.keyboard.press('Escape')
  expect(await editor.isVisible()).toBe(true)
  await page.keyboard.press('Escape')
  await panel.waitFor({ state: 'detached' })

  await findTask(page, ECHO)
  await panel.getByText('Your text from before is back.').waitFor()
  await panel.getByRole('button', { name: 'Save', exact: true }).click()
  await expect.poll(() => stored.description).toBe(`${before}\n\nAsk the **organ builder**.`)
})
