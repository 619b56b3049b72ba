import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { conversation, messageBox, openChat, openChatArea } from '../chat/chat-screen'
import { editDocument, editorOf } from '../editor/edit-document'
import { areaEntry, openInbox } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { openTasks } from '../tasks/spaces-tree'

const AREAS = ['Calls', 'Tasks', 'Inbox', 'Cortex', 'Chat']
const HALF_TYPED = 'Not for other eyes'
/** Something of Tidewell's from each area. */
const TIDEWELL_DATA = /Harbour Hall|Main hall|Galway tender|How we work|Studio day/
/** Holds every answer back, so that whatever shows can only have come from a cache. */
const NO_ANSWERS = { kind: 'slow', ms: 60_000, path: '/api' } as const

async function workInEveryArea(page: Page) {
  await page.getByRole('article').first().waitFor()
  await openTasks(page, 'Harbour Hall', 'Main hall')
  await openInbox(page)
  await editDocument(page)
  await editorOf(page).pressSequentially(HALF_TYPED)
  await openChatArea(page)
}

async function expectNowhere(page: Page, text: RegExp) {
  for (const area of AREAS) {
    await areaEntry(page, area).click()
    await areaEntry(page, area).and(page.locator('[aria-current]')).waitFor()
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))))
    const shown = await page.evaluate(() => {
      const typed = [...document.querySelectorAll('input, textarea')].map((field) => Reflect.get(field, 'value'))
      return [document.body.textContent, ...typed].join('\n')
    })
    expect(shown, area).not.toMatch(text)
  }
}

test('no area shows anything of the previous workspace', async () => {
  const { page, platform } = await signedInApp()
  await workInEveryArea(page)

  platform.faults.add(NO_ANSWERS)
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await page.getByRole('button', { name: /Maren/ }).getByText('Quiet Schools').waitFor()

  await expectNowhere(page, TIDEWELL_DATA)
})

test('no area shows anything of the previous person', async () => {
  const { page, platform } = await signedInApp()
  await workInEveryArea(page)
  await openChat(page, 'Studio day')
  await messageBox(conversation(page)).fill(HALF_TYPED)

  await page.evaluate(() => vemra.auth.signOut())
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor()
  platform.faults.add(NO_ANSWERS)
  await signInAs(page, PEOPLE.priya)

  await expectNowhere(page, new RegExp(`${TIDEWELL_DATA.source}|${HALF_TYPED}`))
})
