/*
 * Fills the app with open work, changes the workspace, the person or the running process, and
 * checks what is still to be seen or was kept. `leaveWorkInEveryArea` types the same text into the
 * places of `FIELDS`, so one pattern finds all of it again. `expectNowhere` then walks through the
 * areas while the platform holds its answers back. Those answers have to be released with
 * `faults.clear()` before a test opens places that need data.
 */
import type { Page } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import { callStore } from '../../../stand_in/platform/calls/call-store'
import { clipStore } from '../../../stand_in/platform/clips/clip-store'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { openAsk, openFullReviewCall } from '../calls/open-call'
import { chatEntry, conversation, messageBox, openChat, openChatArea, sendMessage } from '../chat/chat-screen'
import { clipList, openClips, withClips } from '../clips/clips-screen'
import { button } from '../controls'
import { openDocument } from '../documents/open-document'
import { editDocument, editorOf, HANDBOOK } from '../editor/edit-document'
import { areaEntry, openEmailTo, openInbox, openMyWork, QUESTION } from '../inbox/open-inbox'
import type { RunningApp } from '../launch-app'
import type { AppWithPlatform } from '../launch-with-platform'
import { addMeeting, inMinutes } from '../meetings/add-meeting'
import { simulatedCalls } from '../recorder/simulated-calls'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle } from '../tasks/list-rows'
import { everythingShown } from './everything-shown'

/**
 * Inbox has to stay last, because `expectNowhere` goes on to the tabs of the area it visited last.
 */
const AREAS = ['Calls', 'Tasks', 'Cortex', 'Clips', 'Chat', 'Dashboards', 'Inbox']
const HALF_TYPED = 'Not for other eyes'
/** Maren and Priya are both in it. */
const SHARED_CHAT = 'Opening concert'
/** Something of Tidewell's from each area. */
const TIDEWELL_DATA = /Harbour Hall|Main hall|Galway tender|How we work|Studio day|Measuring the balcony|Swimming hall/
/** What only Maren may see: her texts, her meeting and her call's transcript. */
const MARENS_OWN = new RegExp(`${HALF_TYPED}|Maren’s appraisal|How was the rehearsal`)
/** Holds every answer back, so that whatever shows can only have come from a cache. */
const NO_ANSWERS = { kind: 'slow', ms: 60_000, path: '/api' } as const

// Each of these visits every area and starts the app twice, which takes long on a busy machine.
vi.setConfig({ testTimeout: 360_000 })

/** Each opens a place where text can be left unfinished, and returns its field. */
const FIELDS = {
  async callQuestion(page: Page) {
    await openFullReviewCall(page)
    await openAsk(page)
    return page.getByRole('textbox', { name: 'Your question' })
  },
  async comment(page: Page) {
    await openList(page, 'Harbour Hall', 'Main hall')
    await rowTitle(page, 'Find the late echo under the balcony').click()
    await page.getByRole('tab', { name: 'Conversation' }).click()
    return page.getByRole('textbox', { name: 'Comment', exact: true })
  },
  async answer(page: Page) {
    await openInbox(page)
    await button(page, QUESTION).click()
    return page.getByRole('textbox', { name: 'Your answer to Tender' })
  },
  async document(page: Page) {
    await editDocument(page)
    return editorOf(page)
  },
  async reply(page: Page) {
    await openEmailTo(page, 'Sunniva Lie')
    await button(page, 'Edit').click()
    return page.getByRole('textbox', { name: 'Draft reply' })
  },
}

/** Clips belong to the computer and show to everybody, so this one has no title of Tidewell's. */
function startApp() {
  const { app, prepare } = withClips([{ from: SAMPLE_FILES.plain }])
  // Both parts bring settings for `app`. Where they share a key, the one from `simulatedCalls`
  // replaces the other.
  return signedInApp({ prepare, app: { ...app, ...simulatedCalls({ UNSCHEDULED: '1' }).app } })
}

/** The document's text can't be saved and the clip's upload can't end, so both wait on this computer. */
async function leaveWorkInEveryArea({ page, platform }: AppWithPlatform) {
  // These come before any work is begun, so neither the document nor the clip can reach the
  // platform in the meantime.
  runCommand('drop PATCH /api/desktop/cortex', platform)
  runCommand('drop PATCH /storage', platform)
  await button(page, 'Record').click()
  // The call has to be running before the page moves on to the clips.
  await button(page, /^Open live call/).waitFor()
  await openClips(page)
  await button(page, 'Copy link').click()
  await page.getByText('Waiting for a connection…').waitFor()
  // Nothing is typed in these two. The visits load their contents, so that there is something
  // which could wrongly show later.
  await openChatArea(page)
  await openMyWork(page)
  for (const open of Object.values(FIELDS)) {
    // The inner `await` opens the place and gives its field, the outer one waits for the focus.
    // `insertText` then writes wherever the focus is, in a plain field and in the document's
    // editor alike.
    await (await open(page)).focus()
    await page.keyboard.insertText(HALF_TYPED)
  }
}

async function expectNowhere(app: RunningApp, text: RegExp) {
  const { page } = app
  async function look(place: string) {
    // The second callback runs a frame after the first, so what the page had pending has been
    // painted before it's searched.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))))
    expect(await everythingShown(app), place).not.toMatch(text)
  }
  // Comes before any click, since a change of area could clear away what was wrongly left on the
  // screen.
  await look('the page that was open')
  for (const area of AREAS) {
    await areaEntry(page, area).click()
    // Waits until the entry is marked as the current one. Otherwise the look could still be at the
    // area before.
    await areaEntry(page, area).and(page.locator('[aria-current]')).waitFor()
    await look(area)
  }
  for (const name of ['Email', 'My work']) {
    await page.getByRole('tab', { name }).click()
    await page.getByRole('tab', { name, selected: true }).waitFor()
    await look(name)
  }
  // The search lists areas and chats by name, so it could give away a name that no area shows any
  // more.
  await page.keyboard.press('Control+k')
  await page.getByRole('dialog', { name: 'Go to an area or chat' }).waitFor()
  await look('the search')
}

test('nothing of the previous workspace shows, and its clip is still uploaded there', async () => {
  const running = await startApp()
  const { page, app, platform } = running
  const { tidewell, quietSchools } = platform.company.workspaces
  await leaveWorkInEveryArea(running)

  platform.faults.add(NO_ANSWERS)
  // Goes through the bridge and not the menu, so the page that was open stays open for the first
  // look.
  await page.evaluate((id) => vemra.workspace.choose(id), quietSchools.id)
  await page.getByRole('button', { name: /Maren/ }).getByText('Quiet Schools').waitFor()
  await expectNowhere(app, new RegExp(`${TIDEWELL_DATA.source}|${HALF_TYPED}`))

  platform.faults.clear()
  await running.relaunch()
  // The new start is in the other workspace, yet the waiting clip has to end up in the one where
  // it was made.
  await expect.poll(() => clipStore(platform).all()).toMatchObject([{ status: 'ready', workspaceId: tidewell.id }])
})

test('nothing of the previous person shows, neither at once nor after a restart', async () => {
  const running = await startApp()
  const { page, app, platform } = running
  await addMeeting(app, platform, { title: 'Maren’s appraisal', startsAt: inMinutes(4), team: [PEOPLE.maren] })
  await leaveWorkInEveryArea(running)
  await openChatArea(page)
  await openChat(page, SHARED_CHAT)
  // The message stays unsent and the section below gets the same text as its name, so `MARENS_OWN`
  // covers both.
  await messageBox(conversation(page)).fill(HALF_TYPED)
  await openSectionMenu(page)
  await page.getByRole('menuitem', { name: 'New section' }).click()
  await page.getByRole('textbox', { name: 'Section name' }).fill(HALF_TYPED)
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: HALF_TYPED }).first().waitFor()
  // The meeting and the transcript must have been on show first. If they had never appeared, their
  // absence after signing out would prove nothing.
  await expect.poll(() => everythingShown(app)).toContain('Maren’s appraisal')
  await expect.poll(() => everythingShown(app)).toContain('How was the rehearsal')

  await page.evaluate(() => vemra.auth.signOut())
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor()
  await expect.poll(() => everythingShown(app)).not.toMatch(MARENS_OWN)
  // Added before Priya signs in, so that her first screens can't be filled with fresh answers.
  platform.faults.add(NO_ANSWERS)
  await signInAs(page, PEOPLE.priya)
  // Tidewell's data is hers to see as well, but with the answers held back it could only be a
  // leftover of Maren's session.
  await expectNowhere(app, new RegExp(`${TIDEWELL_DATA.source}|${MARENS_OWN.source}`))

  // Priya works at Tidewell too, so she can open the very places where Maren was typing.
  platform.faults.clear()
  // Gives Priya the calls with every finding and takes the other ones from her, so that she can
  // open the call that `callQuestion` needs.
  callStore(platform).changeEach((call) => ({ ...call, sharedWith: call.hasEveryFinding ? [PEOPLE.priya.id] : [] }))
  const restarted = await running.relaunch()
  for (const [place, open] of Object.entries(FIELDS)) {
    // Waits for the field itself, since a search of a page that is still loading would find
    // nothing and pass.
    await (await open(restarted.page)).waitFor()
    expect(await everythingShown(restarted), place).not.toMatch(MARENS_OWN)
  }
  await areaEntry(restarted.page, 'Chat').click()
  await openSectionMenu(restarted.page)
  expect(await everythingShown(restarted), 'the chat’s sections').not.toMatch(MARENS_OWN)
  // The clip still waits under Maren's name: with Priya signed in, it's neither sent nor handed
  // over to her, although uploads would work again.
  expect(clipStore(platform).all()).toMatchObject([{ status: 'uploading', creatorId: PEOPLE.maren.id }])
})

/**
 * Expects the chat area to be open. It returns once the inner menu shows, where the names of the
 * sections are listed.
 */
async function openSectionMenu(page: Page) {
  await chatEntry(page, SHARED_CHAT).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Move to' }).click()
  await page.getByRole('menuitem', { name: 'New section' }).waitFor()
}

test('a quit with work under way everywhere ends, and keeps the document’s text, the reply and the upload', async () => {
  const running = await startApp()
  const { page, app, platform } = running
  // Leaves the chat's answer pending, so the quit also meets a question that is still being worked
  // on.
  runCommand('answers silent', platform)
  await openChatArea(page)
  await openChat(page, 'Minutes')
  await sendMessage(conversation(page), 'Write a report')
  await areaEntry(page, 'Calls').click()
  await leaveWorkInEveryArea(running)
  await page.evaluate('vemra.email.heldEdits()') // Main has had the last keystroke once this answers.
  // This is the check that the quit ends: if some unfinished work held the app open, the test
  // would run into its time limit here.
  await app.quit()

  // Lifts the dropped requests too, which lets the upload get through after the restart.
  platform.faults.clear()
  const restarted = (await running.relaunch()).page
  // The reply, the document and the clip are looked up one after another, each where a person
  // would find it. "Shared" tells that the clip's upload has ended.
  await openEmailTo(restarted, 'Sunniva Lie')
  await restarted.getByRole('article').getByText(HALF_TYPED).waitFor()
  await openDocument(restarted, HANDBOOK.places, HANDBOOK.title)
  await editorOf(restarted).getByText(HALF_TYPED).waitFor()
  await openClips(restarted)
  await clipList(restarted).getByText('Shared').waitFor()
})
