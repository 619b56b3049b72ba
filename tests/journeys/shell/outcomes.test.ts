import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { callStore } from '../../../stand_in/platform/calls/call-store'
import { FULL_REVIEW_CALL_ID } from '../../../stand_in/platform/calls/create-call-history'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { mailboxStore } from '../../../stand_in/platform/email/mailbox-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { chooseFromCallMenu, openFullReviewCall } from '../calls/open-call'
import { chatBar } from '../chat/chat-screen'
import { areaEntry, openEmailTo, openerOf, openInbox, openMyWork, viewEntry } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'

const LATE = { afterMs: 4_000, path: '/api/desktop' } as const
const REFUSED = { ...LATE, kind: 'refuse', status: 403, code: 'not_allowed' } as const
const CALL = 'Harbour Hall: the echo from the balcony'

const note = (page: Page, text: string | RegExp) => page.getByRole('status').getByText(text)

async function chooseTag(page: Page, name: string) {
  await page.getByRole('button', { name: /^(Change|Add) tag/ }).click()
  await page.getByRole('menuitemradio', { name }).click()
}

test('late refusals find the person in another area, each naming what it is about', async () => {
  const { page, platform } = await signedInApp({ app: { reducedMotion: true } })
  await openInbox(page)
  platform.faults.add({ ...REFUSED, method: 'POST' })
  await openerOf(page, 'Approve: Order oak panel samples').click()
  await openEmailTo(page, 'Sunniva Lie')
  await openerOf(page, 'Approve & send').click()
  await areaEntry(page, 'Tasks').click()
  await note(page, /^“Order oak panel samples”: Couldn't approve this/).waitFor()
  await note(page, /^“.+”: Couldn't send this reply/).waitFor()
  expect(mailboxStore(platform).outbox).toEqual([])
  platform.faults.clear()

  await openFullReviewCall(page)
  platform.faults.add({ ...REFUSED, method: 'PATCH' })
  platform.faults.add({ ...REFUSED, method: 'DELETE' })
  await chooseTag(page, 'Sales')
  await chooseFromCallMenu(page, 'Delete recording')
  await openerOf(page, 'Delete recording').click()
  await areaEntry(page, 'Inbox').click()
  await note(page, `“${CALL}”: Couldn't delete the recording. Try again.`).waitFor()
  await note(page, `“${CALL}”: Couldn't save the tag. Try again.`).waitFor()
})

test('nothing whose answer is lost is called a failure, and the next read shows it', async () => {
  const { page, platform } = await signedInApp({ app: { reducedMotion: true } })
  await openMyWork(page)
  const circle = page.getByRole('button', { name: /^Mark done: / }).first()
  const name = (await circle.getAttribute('aria-label')) ?? ''
  const task = taskTitled(platform, name.replace('Mark done: ', ''))
  const { status } = task
  for (const method of ['POST', 'PATCH', 'PUT', 'DELETE'] as const) {
    platform.faults.add({ kind: 'lose', path: '/api/desktop', method })
  }
  await openerOf(page, name).click()
  await openerOf(page, name).waitFor({ state: 'detached' })
  expect(task.status).not.toBe(status)
  await expect.poll(() => page.getByText('No answer came').count()).toBe(0)

  await page.getByRole('tab', { name: /^Inbox/ }).click()
  await viewEntry(page, 'Mentions').click()
  const mentions = page.getByRole('button', { name: 'Mark read' })
  await mentions.first().waitFor()
  const before = await mentions.count()
  await mentions.first().click()
  await expect.poll(() => mentions.count()).toBe(before - 1)

  const threads = chatStore(platform)
  const threadsBefore = threads.size
  await chatBar(page).getByRole('button', { name: 'New chat' }).click()
  for (const agent of ['Survey', 'Tender']) await page.getByRole('checkbox', { name: agent }).check()
  await openerOf(page, 'Start chat').click()
  await page.getByRole('region', { name: 'Survey, Tender' }).waitFor()
  expect(threads.size).toBe(threadsBefore + 1)
  expect(await page.getByText("Couldn't").count()).toBe(0)
})

test('a choice that waits its turn is saved where it was made, and never under the next sign-in', async () => {
  const { page, platform } = await signedInApp({ app: { reducedMotion: true } })
  const tag = () => callStore(platform).find(FULL_REVIEW_CALL_ID)?.tag?.name
  const slow = () => platform.faults.add({ kind: 'slow', ms: 1_000, method: 'PATCH', path: '/api/desktop/calls' })
  await openFullReviewCall(page)
  slow()
  await chooseTag(page, 'Sales')
  await chooseTag(page, 'Team')
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await expect.poll(tag).toBe('Team')

  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.tidewell.id)
  await openFullReviewCall(page)
  await chooseTag(page, 'Sales')
  await chooseTag(page, 'Site')
  await page.evaluate(() => vemra.auth.signOut(true))
  await signInAs(page, PEOPLE.priya)
  await page.getByRole('button', { name: /Priya/ }).waitFor()
  await page.waitForTimeout(2_500)
  expect(tag()).not.toBe('Site')
})

test('a double click acts once, although the next row moves up under the pointer', async () => {
  const { page } = await signedInApp({ app: { reducedMotion: true } })
  async function expectOneGone(name: string | RegExp) {
    const buttons = page.getByRole('button', { name })
    await buttons.first().waitFor()
    const before = await buttons.count()
    await buttons.first().hover()
    const box = await buttons.first().boundingBox()
    await page.mouse.dblclick((box?.x ?? 0) + 8, (box?.y ?? 0) + 8, { delay: 30 })
    await expect.poll(() => buttons.count()).toBeLessThan(before)
    await page.waitForTimeout(500) // A second one would go about now.
    expect(await buttons.count(), String(name)).toBe(before - 1)
  }
  await openMyWork(page)
  await expectOneGone(/^Mark done/)
  await page.getByRole('tab', { name: /^Inbox/ }).click()
  await expectOneGone(/^Approve: /)
  await viewEntry(page, 'Mentions').click()
  await expectOneGone('Mark read')
  await areaEntry(page, 'Calls').click()
  await page.getByRole('tab', { name: /^Playlists/ }).click()
  await page.getByRole('button', { name: 'Good first talks', exact: true }).click()
  await page.getByRole('list', { name: 'Calls in this playlist' }).getByRole('listitem').first().hover()
  await expectOneGone(/^Remove from the playlist/)
})
