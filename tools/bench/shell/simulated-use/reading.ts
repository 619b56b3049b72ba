/*
 * Holds what a simulated user does with documents, dashboards, clips, search, settings and
 * workspaces. The acts follow one pattern: go to an area, open something picked at random, wait
 * for it and click around. `openDocument` is the way in for both reading and writing.
 * `changeWorkspace` is the one act that alters where later acts take place, so it has to find its
 * way back.
 */
import type { Act, User } from './user'

/**
 * Anchored at both ends, so a longer name that only begins with one of these words is left alone.
 */
const SETTINGS = /^(Profile|Team|Clients|Models|Billing|Usage|Appearance|Notifications|Recording)$/

/** Down through random folders. Some hold nothing. */
async function openDocument({ page, goTo, clickAny }: User) {
  await goTo('Cortex')
  await clickAny(page.getByRole('navigation', { name: 'Knowledge base' }).getByRole('button', { name: /\d$/ }))
  const main = page.getByRole('main')
  const documents = main.getByRole('list', { name: 'Documents' }).getByRole('button')
  // Matches folders by the count at the end of their name, as in "1 document" or "12 documents".
  const folders = main.getByRole('button', { name: /\d documents?$/ })
  // This button is taken as the sign that a document is open, both to end the descent and to
  // confirm its result.
  const document = main.getByRole('button', { name: 'More actions' })
  // Goes down four levels at most. The count is read without waiting, which is why each click is
  // followed by a pause.
  for (let depth = 0; depth < 4 && (await document.count()) === 0; depth += 1) {
    await clickAny(folders.or(documents))
    await page.waitForTimeout(200)
  }
  // When the descent ended in an empty folder this times out, and the act counts as failed.
  await document.waitFor()
}

async function readDocument(user: User) {
  await openDocument(user)
  await user.page.mouse.wheel(0, 1_000)
  await user.clickAround(4)
}

async function writeDocument(user: User) {
  const { page } = user
  await openDocument(user)
  await user.press('Edit')
  const editor = page.getByRole('textbox', { name: 'Document text' })
  // Without this the text would go wherever the caret happens to be and not to the end.
  await editor.press('Control+End')
  await page.keyboard.type(`\n${user.newWords()}`)
  await user.clickAround(2)
  await user.press('Done')
  // Leaving earlier could cut off the editor while it is still closing.
  await editor.waitFor({ state: 'detached' })
}

async function searchDocuments(user: User) {
  await user.goTo('Cortex')
  await user.page.getByRole('searchbox', { name: 'Search the knowledge base' }).fill(user.newWords().slice(0, 4))
  await user.page.waitForTimeout(500)
  await user.clickAround(3)
}

async function openGraph(user: User) {
  await user.goTo('Cortex')
  const home = user.page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button', { name: 'Cortex' })
  // The breadcrumb is there only inside a folder. `isVisible` answers at once, so nothing is lost
  // when it isn't.
  if (await home.isVisible()) await home.click()
  await user.press('Graph')
  // The graph is busy until it is drawn, and clicks before that would meet an unfinished picture.
  await user.page.locator('[role="img"][aria-busy="false"]').waitFor()
  await user.clickAround(3)
}

async function openPane(user: User) {
  await user.goTo('Cortex')
  await user.press(/^Company \d/, user.page.getByRole('navigation', { name: 'Knowledge base' }))
  await user.clickAny(user.page.getByRole('main').getByRole('button', { name: /^(Agent memory|Brand Kit)/ }))
  await user.page.waitForTimeout(300)
  await user.clickAround(4)
}

async function openBoard(user: User) {
  const { page } = user
  await user.goTo('Dashboards')
  await user.clickAny(
    page
      .getByRole('navigation', { name: 'Dashboards' })
      .getByRole('button', { name: /^(?!New dashboard)(?!.*actions$)/ }),
  )
  // A board counts as drawn once no placeholder is left in it. Changing the page brings new ones,
  // so the act waits twice.
  const drawn = () => page.waitForFunction(() => !document.querySelector('main [data-skeleton-bone]'))
  await drawn()
  // Disabled tabs are left out, since Playwright would wait for them to become clickable. With a
  // single tab there is nothing to change to.
  const tabs = page.getByRole('navigation', { name: 'Pages' }).locator('button:not([aria-disabled=true])')
  if ((await tabs.count()) > 1) await user.clickAny(tabs)
  await drawn()
  await user.clickAround(5)
}

async function watchClip(user: User) {
  const { page } = user
  await user.goTo('Clips')
  await user.clickAny(page.getByRole('list', { name: 'Clips' }).getByRole('button'))
  await page.getByLabel('Clip player').focus()
  await page.keyboard.press('Space')
  await user.clickAround(2)
}

async function searchEverything(user: User) {
  await user.page.keyboard.press('Control+k')
  // Types two to four letters when `below(3)` gives 0, 1 or 2, so the searches stay short and find
  // more.
  await user.page.keyboard.type(user.newWords().slice(0, 2 + user.below(3)))
  await user.page.waitForTimeout(400)
  await user.page.keyboard.press('Enter')
  await user.page.waitForTimeout(400)
}

async function openSettings(user: User) {
  await user.app.press('menuItem', 'CommandOrControl+,')
  await user.clickAny(user.page.getByRole('navigation', { name: 'Settings' }).getByRole('button', { name: SETTINGS }))
  await user.page.waitForTimeout(300)
}

/** To the other workspace, and back after a look. */
async function changeWorkspace({ page, platform, goTo, pick }: User) {
  const { tidewell, quietSchools } = platform.company.workspaces
  // The id goes in as an argument because the function runs in the page and can't see the
  // variables here.
  const choose = (id: string) => page.evaluate((chosen) => vemra.workspace.choose(chosen), id)
  await choose(quietSchools.id)
  // A failure here is swallowed so that the way back is still taken. Otherwise the acts that
  // follow would all run in the other workspace.
  await goTo(pick(['Chat', 'Calls', 'Tasks', 'Inbox', 'Cortex'])).catch(() => {})
  await page.waitForTimeout(500)
  await choose(tidewell.id)
  await page.waitForTimeout(300)
}

/**
 * Reading is listed twice, which gives it two of six places.
 */
export const DOCUMENTS: readonly Act[] = [
  readDocument,
  readDocument,
  writeDocument,
  searchDocuments,
  openGraph,
  openPane,
]
export const BOARDS: readonly Act[] = [openBoard]
export const REST: readonly Act[] = [watchClip, searchEverything, openSettings, changeWorkspace]
