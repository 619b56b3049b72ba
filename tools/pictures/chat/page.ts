import type { Page } from 'playwright-core'
import { runCommand } from '../../../stand_in/platform/commands'
import {
  chatBar,
  chatEntry,
  chatList,
  conversation,
  floatChat,
  goToArea,
  openChat,
  openChatArea,
  sendMessage,
} from '../../../tests/journeys/chat/chat-screen'
import type { Picture } from '../picture'

async function showChat(page: Page, name: string) {
  await openChatArea(page)
  await openChat(page, name)
}

/**
 * Leaves the new chat unsent with two boxes ticked, ready for further choices. The boxes are
 * ticked one after the other, as each check is awaited.
 */
async function pickForNewChat(page: Page) {
  await chatBar(page).getByRole('button', { name: 'New chat' }).click()
  for (const name of ['Survey', 'Idris Okonjo']) await page.getByRole('checkbox', { name }).check()
}

export const PICTURES: readonly Picture[] = [
  { name: 'chat-empty', show: openChatArea },
  { name: 'chat-page', show: (page) => showChat(page, 'Balcony echo') },
  {
    name: 'chat-steps',
    async show(page) {
      await showChat(page, 'Vemra')
      await conversation(page).getByRole('button', { name: '2 steps' }).click()
    },
  },
  {
    name: 'chat-answering',
    platform: { wordMs: 0 },
    async show(page, _app, platform) {
      await showChat(page, 'Minutes')
      runCommand('answers break', platform)
      await sendMessage(conversation(page), 'Save this as a dashboard')
      // The alert has to be there before the next command changes how answers behave; otherwise
      // the first message might be answered under the new rule and not fail.
      await conversation(page).getByRole('alert').waitFor()
      runCommand('answers silent', platform)
      await sendMessage(conversation(page), 'Research panels for the hall')
      // The second answer is still unfinished in the picture, so the wait is for a piece of its
      // text and not for its end.
      await conversation(page).getByText('Wood wool').waitFor()
    },
  },
  {
    name: 'chat-row-menu',
    async show(page) {
      await showChat(page, 'Studio day')
      // The right button opens the row's own menu; the next click goes to an item in it.
      await chatEntry(page, 'Studio day').click({ button: 'right' })
      await page.getByRole('menuitem', { name: 'Move to section' }).click()
    },
  },
  {
    name: 'chat-agent-menu',
    async show(page) {
      await showChat(page, 'Survey')
      // Without exact, Playwright also accepts names that merely contain these words, so another
      // entry's button could match. The menu belongs to a chat other than the open one.
      await chatList(page).getByRole('button', { name: 'More for Tender', exact: true }).click()
    },
  },
  {
    name: 'chat-strip',
    async show(page) {
      await showChat(page, 'Practice rooms')
      // Each press moves the separator one step to the left; eight of them, with step running from
      // 0 to 7, bring the list down to a narrow strip.
      for (let step = 0; step < 8; step += 1)
        await page.getByRole('separator', { name: 'Resize sidebar' }).press('ArrowLeft')
    },
  },
  {
    name: 'chat-column-hidden',
    async show(page) {
      await showChat(page, 'Follow-up')
      await page.keyboard.press('Control+\\')
    },
  },
  {
    name: 'chat-list-failed',
    // The refusal is in place before show goes to the chat area, so the list's own request meets
    // it. The void drops the command's result, since prepare has nothing to hand back.
    prepare: (platform) => void runCommand('refuse 503 upstream_error /api/desktop/chat', platform),
    async show(page) {
      await goToArea(page, 'Chat')
      await chatList(page).getByRole('alert').waitFor()
    },
  },
  {
    name: 'chat-windows',
    async show(page, app) {
      await app.press('resizeWindow', 960, 600)
      // Opened one at a time, in this order, so the windows are arranged alike in each run.
      for (const title of ['Studio day', 'Balcony echo', 'This week', 'Mail to Pavel']) await floatChat(page, title)
    },
  },
  {
    name: 'chat-history',
    async show(page) {
      await floatChat(page, 'Balcony echo')
      await floatChat(page, 'Hours by client')
      await page.getByRole('button', { name: 'Chat history' }).click()
    },
  },
  {
    name: 'chat-new',
    async show(page) {
      await pickForNewChat(page)
      await page.getByRole('button', { name: 'Add to project' }).click()
      // The menu can be open before its projects have come, so the first option is awaited.
      await page.getByRole('option').first().waitFor()
    },
  },
  {
    name: 'chat-members',
    async show(page) {
      await showChat(page, 'Balcony echo')
      await page.getByRole('button', { name: '4 members' }).click()
    },
  },
  {
    name: 'chat-add-members',
    async show(page) {
      await showChat(page, 'Balcony echo')
      await page.getByRole('button', { name: 'Add agents or people' }).click()
      await page.getByRole('checkbox', { name: 'Priya Raman' }).check()
    },
  },
  {
    name: 'chat-elsewhere',
    async show(page, _, platform) {
      await showChat(page, 'Balcony echo')
      await floatChat(page, 'Studio day')
      // The function runs inside the page and can't see platform, so the workspace's id is handed
      // over as an argument.
      await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
      // A chat of the other workspace in the list shows that the switch is done, while the chats
      // opened before belong to the first one.
      await chatEntry(page, 'School visits').waitFor()
    },
  },
]
