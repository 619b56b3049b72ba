import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { mailboxStore } from '../../../stand_in/platform/email/mailbox-store'
import { openInboxes } from '../../../stand_in/platform/inbox/inbox-store'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { conversation, messageBox, openChat, openChatArea } from '../chat/chat-screen'
import { button } from '../controls'
import { openCortex } from '../cortex/open-cortex'
import { openEmailTo, openInbox, QUESTION } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle, taskRow } from '../tasks/list-rows'
import { findTask } from '../tasks/task-panel'

const FILES = ['Nave.md', 'Choir.md', 'Apse.md', 'Crypt.md', 'Porch.md', 'Belfry.md']
const SLOW = { kind: 'slow', ms: 1_000, path: '/api/desktop/cortex/intake' } as const

/** More files than are uploaded at once, to a platform that answers slowly. */
async function startUpload(page: Page, platform: Platform) {
  await openCortex(page, 'Lab')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await page.getByRole('button', { name: 'File or link' }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  platform.faults.add(SLOW)
  await page.getByRole('group', { name: 'Files and links' }).evaluate((zone, names) => {
    const dataTransfer = new DataTransfer()
    for (const name of names) dataTransfer.items.add(new File([`Text of ${name}`], name))
    zone.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  }, FILES)
  await expect.poll(() => cortexStore(platform).files.size).toBeGreaterThan(0)
}

const filedAt = (platform: Platform, workspace: keyof Platform['company']['workspaces']) =>
  [...cortexStore(platform).libraryOf(platform.company.workspaces[workspace]).documents.values()]
    .map(({ title }) => `${title}.md`)
    .filter((name) => FILES.includes(name))

test('files go to the workspace in which they were added, and a quit waits for them', async () => {
  const { page, app, platform } = await signedInApp({ app: { reducedMotion: true } })
  await startUpload(page, platform)
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await app.quit()
  expect([filedAt(platform, 'tidewell').sort(), filedAt(platform, 'quietSchools')]).toEqual([[...FILES].sort(), []])
})

test('a closed window is gone at once, and still sends what it holds', async () => {
  const { page, app, platform } = await signedInApp({ app: { reducedMotion: true } })
  await startUpload(page, platform)
  await app.press('closeWindow')
  await app.press('reportWindow', '')
  expect(await app.takeRecorded('window.state')).toMatchObject([{ visible: false }])
  await expect.poll(() => filedAt(platform, 'tidewell')).toHaveLength(FILES.length)
  await expect.poll(() => page.isClosed()).toBe(true)

  await app.press('menuItem', 'Open Vemra')
  await (await app.window(/^[^#]+$/)).getByRole('navigation', { name: 'Main' }).waitFor()
})

test('a message that was half typed is there when the closed window is opened again, which then stays', async () => {
  const { page, app } = await signedInApp()
  await openChatArea(page)
  await openChat(page, 'Studio day')
  await messageBox(conversation(page)).fill('Lunch at one, and then')
  await app.press('closeWindow')
  await page.waitForTimeout(1_000) // A page without unsaved work is gone by now.
  await app.press('activate')
  expect(await messageBox(conversation(page)).inputValue()).toBe('Lunch at one, and then')

  await app.press('minimizeWindow')
  await messageBox(conversation(page)).fill('')
  await page.waitForTimeout(1_000) // All is saved now.
  expect(page.isClosed()).toBe(false)
})

test('a comment that is refused after the window was closed is there when it is opened again', async () => {
  const { page, app, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const panel = await findTask(page, 'Find the late echo under the balcony')
  await panel.getByRole('tab', { name: 'Conversation' }).click()
  platform.faults.add({ kind: 'refuse', status: 403, code: 'forbidden', afterMs: 1_000, method: 'POST' })
  const box = panel.getByRole('textbox', { name: 'Comment', exact: true })
  await box.fill('I’ll ask')
  await box.press('Control+Enter')
  await app.press('closeWindow')
  await page.waitForTimeout(2_000) // A page without unsaved work is gone by now.
  await app.press('activate')
  expect(await box.inputValue()).toBe('I’ll ask')
})

test('what is typed after a closed window was opened again keeps the focus, also once all is saved', async () => {
  const { page, app } = await signedInApp()
  await openChatArea(page)
  await openChat(page, 'Studio day')
  await messageBox(conversation(page)).fill('Lunch at one, and then')
  await app.press('closeWindow')
  await page.waitForTimeout(1_000) // The page was asked to save by now.
  await app.press('activate')
  const isLeft = page.evaluate(() => {
    const left = new Promise((resolve) => addEventListener('blur', () => resolve(true), true))
    return Promise.race([left, new Promise((resolve) => setTimeout(resolve, 1_500, false))])
  })
  await messageBox(conversation(page)).fill('')
  expect(await isLeft).toBe(false)
})

test("nothing goes on under the next person's sign-in", async () => {
  const { page, platform } = await signedInApp({ app: { reducedMotion: true } })
  await startUpload(page, platform)
  await page.evaluate(() => vemra.auth.signOut(true))
  await signInAs(page, PEOPLE.priya)
  await page.getByRole('button', { name: /Priya/ }).waitFor()
  await page.waitForTimeout(2 * SLOW.ms) // What had left before the sign-out still arrives.
  const filed = filedAt(platform, 'tidewell')
  await page.waitForTimeout(3 * SLOW.ms)
  expect(filedAt(platform, 'tidewell')).toEqual(filed)
  expect(filed.length).toBeLessThan(FILES.length)
})

test('answers, e-mails and tasks that were sent right before a quit all arrive, in their own workspace', async () => {
  const { page, app, platform } = await signedInApp({ app: { reducedMotion: true } })
  await openInbox(page)
  await button(page, QUESTION).click()
  await page.getByRole('textbox', { name: 'Your answer to Tender' }).fill('Both')
  platform.faults.add({ kind: 'slow', ms: 1_500, method: 'POST', path: '/api/desktop' })
  await button(page, 'Send answer').click()
  await openEmailTo(page, 'Sunniva Lie')
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Draft reply' }).fill('Dear Sunniva, Tuesday')
  await button(page, 'Approve & send').click()
  await openList(page, 'Harbour Hall', 'Main hall')
  await button(page, 'Add task to Main hall').click()
  await page.keyboard.type('Alpha\nBravo\nCharlie\n')
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await app.quit()

  const answers = [...openInboxes(platform).values()].flatMap((inbox) => inbox.answers)
  expect(answers).toMatchObject([{ answer: 'Both' }])
  expect(mailboxStore(platform).outbox).toMatchObject([{ body: 'Dear Sunniva, Tuesday' }])
  const added = [...taskStore(platform).tasks.values()].slice(-3)
  expect(added.map(({ title, list }) => `${list.name}: ${title}`)).toEqual(
    ['Alpha', 'Bravo', 'Charlie'].map((title) => `Main hall: ${title}`),
  )
})

test('the end of a Windows session loses nothing that a quit would finish', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const title = (await page.locator('[data-task-title]').first().textContent()) ?? expect.unreachable()
  await taskRow(page, title).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await rowTitle(page, title).waitFor({ state: 'detached' })
  await app.press('endSession')
  await app.hasQuit()
  expect([...taskStore(platform).tasks.values()].map((task) => task.title)).not.toContain(title)

  const { page: next } = await relaunch()
  await openList(next, 'Harbour Hall', 'Main hall')
  expect(await rowTitle(next, title).count()).toBe(0)
})
