import { expect, test } from 'vitest'
import { callStore } from '../../../stand_in/platform/calls/call-store'
import { conversation, draftPanel, openChat, openChatArea, sendMessage } from '../chat/chat-screen'
import { button } from '../controls'
import { areaEntry, openInbox, openMyWork, viewEntry } from '../inbox/open-inbox'
import { simulatedCalls } from '../recorder/simulated-calls'
import { signedInApp } from '../signed-in-app'
import { column, openBoard, titlesIn } from '../tasks/board-cards'
import { rowTitle } from '../tasks/list-rows'
import { taskPanel } from '../tasks/task-panel'

const TODO = 'Write up the price of the panels, with the fitting'
const COMMENT = 'The keys are at the stage door'
const TASK_PROPOSAL = 'Order the oak samples'
const MAIL_PROPOSAL = 'Ask Sunniva for an evening in the hall'

test('a recorded call’s to-do and a chat’s proposals are the same things in every area', async () => {
  const { page, platform } = await signedInApp({ ...simulatedCalls({ UNSCHEDULED: '1' }), platform: { wordMs: 0 } })

  await button(page, 'Record').click()
  await button(page, /^Open live call/).click()
  await page.getByRole('log').getByText('How was the rehearsal?').waitFor()
  callStore(platform).changeEach((call) => (call.readyAt ? { ...call, readyAt: platform.now() } : call))
  await button(page, 'Stop recording').press('Enter')
  await button(page, /^Google Meet · /)
    .first()
    .click()
  for (const name of ['Add to a list', 'Rehearsal rooms', 'Add to-dos']) await button(page, name).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await openBoard(page, 'Harbour Hall', 'Rehearsal rooms')
  await rowTitle(page, TODO).click()
  const panel = taskPanel(page, TODO)
  await panel.getByRole('tab', { name: 'Conversation' }).click()
  await panel.getByText('No comments yet').waitFor()
  const commentBox = panel.getByRole('textbox', { name: 'Comment', exact: true })
  await commentBox.fill(COMMENT)
  platform.faults.add({ kind: 'lose', path: '/api/desktop/tasks' })
  await commentBox.press('Control+Enter')
  await panel.getByText('No answer came. The change may have been made.').waitFor()
  platform.faults.clear()
  await commentBox.press('Control+Enter')
  await expect.poll(() => commentBox.inputValue()).toBe('')

  await openMyWork(page)
  await button(page, TODO).click()
  await panel.getByRole('tab', { name: 'Conversation' }).click()
  await expect.poll(() => panel.getByRole('article').getByText(COMMENT).count()).toBe(1)
  await button(page, `Mark done: ${TODO}`).hover() // The panel stays while the pointer is over it.
  await button(page, `Mark done: ${TODO}`).press('Enter')
  await panel.waitFor({ state: 'detached' })
  await areaEntry(page, 'Tasks').click()
  await expect.poll(() => titlesIn(column(page, 'done'))).toContain(TODO)

  await openChatArea(page)
  await openChat(page, 'Minutes')
  await sendMessage(conversation(page), 'Propose a task')
  await draftPanel(page).getByRole('button', { name: 'Approve' }).click()
  await conversation(page).getByText(`Created · ${TASK_PROPOSAL}`).waitFor()
  await sendMessage(conversation(page), 'Propose an email')
  await conversation(page)
    .getByRole('button', { name: `View draft: ${MAIL_PROPOSAL}` })
    .click()
  await draftPanel(page).getByRole('heading', { name: MAIL_PROPOSAL }).waitFor()
  expect(await conversation(page).getByRole('separator', { name: /new/i }).count()).toBe(0)

  await openInbox(page)
  await button(page, `Approve: ${MAIL_PROPOSAL}`).first().click()
  await page.getByText('Approved', { exact: true }).first().waitFor()
  await viewEntry(page, 'Sent').click()
  await page.getByRole('listitem', { name: TASK_PROPOSAL }).getByText('Applied').waitFor()
  await openChatArea(page)
  await conversation(page)
    .getByRole('button', { name: `View draft: ${MAIL_PROPOSAL}` })
    .click()
  await conversation(page).getByText(`Created · ${MAIL_PROPOSAL}`).waitFor()
})
