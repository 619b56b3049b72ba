import { expect, test } from 'vitest'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { chatBar, chatEntry, goToArea, messageBox } from '../chat/chat-screen'
import { button, press } from '../controls'
import { openCortex } from '../cortex/open-cortex'
import { editorOf } from '../editor/edit-document'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle } from '../tasks/list-rows'

const FABRIC = 'Order fabric samples for the seats'
const SLOW = { kind: 'slow', ms: 500, path: '/api' } as const

test('what is typed while a document opens stands in it, also if the newest version can’t be read', async () => {
  const { page, platform } = await signedInApp()
  await openCortex(page, 'Company')
  await button(page, 'Add').click()
  await button(page, 'New document').click()
  platform.faults.add(SLOW)
  await button(page, 'Continue').click()
  await page.keyboard.type('# Plan\nTwo hallss')
  await press(page, 'Backspace')
  await editorOf(page).getByRole('heading', { name: 'Plan' }).waitFor()
  await editorOf(page).getByText('Two halls', { exact: true }).waitFor()
  await page.waitForTimeout(1_000) // Until then, a press there is taken for one on "Edit".
  await button(page, 'Done').click()

  await button(page, 'Edit').waitFor()
  platform.faults.add({ kind: 'refuse', status: 503, code: 'down', method: 'GET' })
  await button(page, 'Edit').press('Enter')
  await page.keyboard.type('Now: ')
  await editorOf(page).getByRole('heading', { name: 'Now: Plan' }).waitFor()
})

test('two lines typed while a new chat opens stand in its box, and aren’t sent', async () => {
  const { page, platform } = await signedInApp()
  await button(chatBar(page), 'New chat').click()
  await page.getByRole('checkbox', { name: 'Survey' }).check()
  platform.faults.add({ ...SLOW, ms: 3_000 }) // In the box, Enter would send.
  await button(page, 'Start chat').click()
  await page.keyboard.type('Which hall\nis next?')
  await expect.poll(() => messageBox(page.locator('body')).inputValue()).toBe('Which hall\nis next?')
})

test('a message typed right after a press on an agent’s tile waits for the list and the new chat', async () => {
  const { page, platform } = await signedInApp()
  platform.faults.add({ ...SLOW, ms: 1_500, path: '/api/desktop/chat/threads' })
  await goToArea(page, 'Chat')
  await chatEntry(page, 'Minutes').click()
  await page.keyboard.type('Can you send the plan?')
  await expect.poll(() => messageBox(page.locator('body')).inputValue()).toBe('Can you send the plan?')
})

test('a description that is opened with a double click can be gone on with at once', async () => {
  const { page } = await signedInApp({
    prepare: (platform) => void Object.assign(taskTitled(platform, FABRIC), { description: 'Ask Ada' }),
  })
  await openList(page, 'Harbour Hall', 'Main hall')
  await rowTitle(page, FABRIC).click()
  const description = page.getByRole('region', { name: 'Description' })
  const text = description.getByRole('textbox')
  await button(description, 'Description, open to edit').dblclick()
  await page.keyboard.type(' for samples')
  await text.getByText('Ask Ada for samples').waitFor()
  await button(description, 'Collapse').click()
  await button(description, 'Description, open to edit').dblclick({ delay: 60 }) // The editor is there at once by now.
  await page.keyboard.type(' soon')
  await text.getByText('Ask Ada for samples soon').waitFor()
})
