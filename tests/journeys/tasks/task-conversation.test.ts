/*
 * Works through the panel of one task: first its conversation, then its files, links, followers,
 * repeat, history and sharing. Both tests begin with openEcho, which hands back the running app
 * together with the task and its extras from the platform's store, so a step on the page can be
 * checked against what was stored. Faults, file dialogs and the system theme are set through the
 * platform or the app, ahead of the step that meets them.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { drawSharedScreen } from '../../../stand_in/platform/storage/draw-shared-screen'
import { extrasStore } from '../../../stand_in/platform/tasks/conversation/task-extras'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button } from '../controls'
import type { RunningApp } from '../launch-app'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openTasks } from './spaces-tree'
import { findTask } from './task-panel'

const ECHO = 'Find the late echo under the balcony'
const ORGAN = 'Ask whether the organ stays where it is'

/**
 * The task and its extras are the store's own objects, not copies: the tests read them again after
 * a change and expect to see it.
 */
async function openEcho() {
  const running = await signedInApp()
  await openTasks(running.page, 'Harbour Hall', 'Main hall')
  const task = taskTitled(running.platform, ECHO)
  return { ...running, task, extras: extrasStore(running.platform).of(task) }
}

/**
 * The second check has to wait until the page itself reports the dark scheme, or it would look at
 * the light one twice. The app stays dark afterwards.
 */
async function expectAccessibleInBothThemes(page: Page, app: RunningApp) {
  await expectTasksAccessible(page)
  await app.press('systemTheme', 'dark')
  await expect.poll(() => page.evaluate("matchMedia('(prefers-color-scheme: dark)').matches")).toBe(true)
  await expectTasksAccessible(page)
}

/**
 * Gives source text to run in the page, where the clipboard event has to be made. The picture
 * travels as base64, which has no quotes that could end the string early; atob turns it into one
 * character per byte. The event goes to the focused element, so the comment box must have the
 * focus, and the outer braces keep the names out of the page's global scope.
 */
const pastePicture = (base64: string) => `{
  const clipboardData = new DataTransfer()
  const bytes = Uint8Array.from(atob('${base64}'), (character) => character.charCodeAt(0))
  clipboardData.items.add(new File([bytes], 'curve.png', { type: 'image/png' }))
  document.activeElement.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}`

test('a comment with a mention and a picture is sent, answered, reacted to, pinned, edited and deleted', async () => {
  const { page, app, extras } = await openEcho()
  const panel = await findTask(page, ECHO)
  await panel.getByRole('tab', { name: 'Conversation' }).click()
  await panel.getByText('Agent update').waitFor()
  const box = panel.getByRole('textbox', { name: 'Comment', exact: true })
  await box.pressSequentially('Look, @idr')
  await page.getByRole('option', { name: PEOPLE.idris.name }).waitFor()
  await expectTasksAccessible(page)
  // While the suggestions are open, Enter picks the person. Sending takes Control+Enter.
  await box.press('Enter')
  await page.evaluate(pastePicture(drawSharedScreen([], 2).toString('base64')))
  // The comment may be sent only once the picture's link is in the text, or it would go without
  // the picture.
  await expect.poll(() => box.inputValue()).toContain('![image](')

  // Neither Escape nor a look at the details loses it.
  await box.press('Escape')
  for (const name of ['Details', 'Conversation']) await panel.getByRole('tab', { name }).click()
  await box.press('Control+Enter')
  // A locator is looked up anew at each use, so this one still finds the comment after it has been
  // pinned or edited. The exact match is on the mention alone, not on the whole text.
  const sent = panel.getByRole('article').filter({ has: page.getByText(`@${PEOPLE.idris.name}`, { exact: true }) })
  await sent.locator('img[alt=image]').waitFor()
  const stored = extras.comments.at(-1)
  expect(stored?.body).toContain(`Look, [@${PEOPLE.idris.name}](mention:${PEOPLE.idris.id}) ![image](`)

  // Without an item the tool's button is the whole step, as with Pin. With one, the button opens a
  // menu and the item is chosen there.
  async function use(tool: string, item?: string) {
    await sent.hover()
    await button(sent, tool).click()
    if (item) await page.getByRole('menuitem', { name: item }).click()
  }
  await use('More actions', 'Reply')
  await panel.getByRole('textbox', { name: 'Reply' }).fill('Seen from row 15')
  await page.keyboard.press('Control+Enter')
  await panel.getByRole('article').getByText('Seen from row 15').waitFor()
  await use('Add reaction')
  await button(page, 'React with party popper').click()
  await use('Pin')
  await sent.getByText('Pinned').waitFor()
  await button(sent, 'party popper, 1 reaction, including yours').waitFor()

  // A string taken before the edit. “stored” itself changes with the edit, so its own body
  // couldn't serve as the old value.
  const before = stored?.body
  await use('More actions', 'Edit')
  // Types after the text that is there, where fill would replace it, mention and picture included.
  await panel.getByRole('textbox', { name: 'Edit comment' }).pressSequentially(' Thanks')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => stored?.body).toBe(`${before} Thanks`)
  await sent.waitFor()
  await button(panel, /^Show \d+ updates$/)
    .first()
    .click()
  await panel.getByText(`assigned this to ${PEOPLE.idris.name}`).waitFor()
  await expectAccessibleInBothThemes(page, app)
  await use('More actions', 'Delete')
  await sent.waitFor({ state: 'detached' })
})

test('a task gets a file, a link to another, a list, a follower, a repeat and a share, and a change is undone', async () => {
  const { page, app, platform, task, extras } = await openEcho()
  const folder = await mkdtemp(join(tmpdir(), 'vemra-attachment-'))
  // Registered as soon as the folder exists, so it is removed even when a later step fails.
  onTestFinished(() => rm(folder, { recursive: true }))
  await writeFile(join(folder, 'Notes.txt'), 'Row 15')
  // Set before the panel opens, so that the followers fail on their first load. It has no limit on
  // its uses and lasts until it is cleared, which must come before “Try again” is pressed.
  platform.faults.add({ kind: 'drop', path: `/api/desktop/tasks/${task.id}/followers` })
  const panel = await findTask(page, ECHO)
  const section = (name: string) => panel.getByRole('region', { name, exact: true })

  await button(panel, 'Open the picture').click()
  // Going left from the first picture comes round to the last, which is 2 of 2.
  await page.keyboard.press('ArrowLeft')
  await page.getByRole('dialog').getByText('Picture 2 of 2').waitFor()
  await page.keyboard.press('Escape')

  // The system's file dialog is outside the page, so its answer has to be laid ready before the
  // button opens it.
  await app.press('answerNextDialog', { canceled: false, filePaths: [join(folder, 'Notes.txt')] })
  await button(panel, 'Attach file').click()
  await button(panel, 'Notes.txt').click()
  await expect.poll(async () => String(await app.takeRecorded('shell.openExternal'))).toContain(platform.backendUrl)
  await button(panel, 'Remove Notes.txt').click()
  await button(panel, 'Remove').click()
  await button(panel, 'Notes.txt').waitFor({ state: 'detached' })
  await button(panel, 'Add link').click()
  await page.keyboard.type('https://a.example/plan\n')
  await button(panel, 'https://a.example/plan').waitFor()

  await button(section('Followers'), 'Try again').waitFor()
  platform.faults.clear()
  await button(section('Followers'), 'Try again').click()
  await button(panel, 'Follow').click()
  await button(panel, 'Unfollow').waitFor()
  await button(panel, 'Add to list').click()
  await page.getByRole('option', { name: 'Tenders' }).click()
  await button(panel, 'Remove from Tenders').waitFor()
  await button(panel, 'Link task').click()
  await page.keyboard.type('organ')
  await page.getByRole('radio', { name: 'Blocks' }).click()
  await button(page.getByRole('dialog'), new RegExp(ORGAN)).click()
  await button(panel, `Remove the link to ${ORGAN}`).waitFor()

  await button(panel, 'Doesn’t repeat').click()
  await page.getByRole('radio', { name: 'Monthly' }).click()
  const monthday = page.getByRole('spinbutton', { name: 'On day' })
  // No month has a day 45, so the number is brought down to 31, as the saved repeat shows.
  await monthday.fill('45')
  await monthday.hover()
  await page.mouse.wheel(0, 40) // Scrolling changes no number.
  await button(page, 'Save').click()
  await button(panel, 'Every month on day 31').waitFor()

  await button(panel, 'History').click()
  await button(panel, 'Show earlier changes').click()
  await section('History').getByText('set Created').waitFor()
  await expectAccessibleInBothThemes(page, app)
  await button(section('History'), 'Undo').first().click()
  await button(page, 'Undo change').click()
  await button(panel, 'Priority: High').waitFor()
  // An undo doesn't wipe the change from the history: the entry remains and names who undid it.
  await button(panel, /Undone by Maren/).waitFor()

  await button(panel, 'Share').click()
  const sheet = page.getByRole('dialog', { name: 'Share this task' })
  await sheet.getByRole('textbox').fill('odd@example.com')
  await page.keyboard.press('Enter')
  await sheet.getByText('The public link is on').waitFor()
  await button(sheet, 'Share with Main hall').click()
  await button(sheet, 'Stop sharing with Everybody in Main hall').waitFor()
  await expectTasksAccessible(page)
  await button(sheet, 'Stop sharing with odd@example.com').click()
  await sheet.getByText('The public link is off').waitFor()
  // The array must match in length too, so the share with the address is gone and the one with the
  // list remains.
  expect(extras.shares).toMatchObject([{ sharedWithListId: task.list.id }])
  await button(sheet, 'Done').click()
  await button(panel, 'Close').click()

  // The link was made from ECHO with “Blocks”, so the other task has to show the reverse, “Blocked
  // by”.
  const other = await findTask(page, ORGAN)
  await other.getByText(`Blocked by ${task.key} ${ECHO}`).waitFor()
})
