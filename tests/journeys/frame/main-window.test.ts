/*
 * Exercises the main window's frame: the strip of areas, the resizable column, settings, search
 * and the offline screen. Each test gets a fresh signed-in app in `app`, and the small locator
 * functions read that variable when they are called, so they still work after `restart` has
 * replaced it. Keyboard steps go to whatever has the focus, which makes their order part of what
 * is tested. Layout and workspace choices are checked again after a reload or restart, or in the
 * stored file.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Locator } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { conversation, floatChat, messageBox, openChat, openChatArea } from '../chat/chat-screen'
import { editDocument, editorOf } from '../editor/edit-document'
import { expectAccessible } from '../expect-accessible'
import type { RunningApp } from '../launch-app'
import type { AppWithPlatform } from '../launch-with-platform'
import { signedInApp } from '../signed-in-app'

let platform: Platform
let app: RunningApp
let relaunch: AppWithPlatform['relaunch']
// Waits for the first article as well as the heading, so no test begins while the calls are still
// loading.
beforeEach(async () => {
  ;({ platform, app, relaunch } = await signedInApp())
  await heading('Calls').waitFor()
  await app.page.getByRole('article').first().waitFor()
})

const strip = () => app.page.getByRole('navigation', { name: 'Main' })
const heading = (name: string) => app.page.getByRole('heading', { level: 1, name })
const button = (name: string | RegExp) => app.page.getByRole('button', { name })
const chatEntry = () => app.page.getByRole('button', { name: 'Chat', exact: true })
const resizer = () => app.page.getByRole('separator', { name: 'Resize sidebar' })
/**
 * The text is used only where there is no label at all. A label that is empty counts as the name.
 */
const focusedName = () =>
  app.page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent)
const entries = () => strip().getByRole('list').first().getByRole('button').allInnerTexts()
const columnWidth = async () => Number(await resizer().getAttribute('aria-valuenow'))

/**
 * One key after another, because a later key may depend on where an earlier one moved the focus.
 */
async function press(...keys: string[]) {
  for (const key of keys) await app.page.keyboard.press(key)
}

/**
 * `app` has to be replaced before `strip()` is called, or it would look in the window that was
 * closed.
 */
async function restart() {
  await app.quit()
  app = await relaunch()
  await strip().waitFor()
}

test('by keyboard alone: reorder the strip, resize the column and switch area; order and width survive a restart', async () => {
  await chatEntry().focus()
  // Chat starts at the top, so the first key changes nothing. The other two move it behind Inbox
  // and then Calls, to the third place.
  await press('Alt+ArrowUp', 'Alt+ArrowDown', 'Alt+ArrowDown')
  expect((await entries()).slice(0, 3)).toEqual(['Inbox', 'Calls', 'Chat'])
  expect(await focusedName()).toBe('Chat')
  await app.page.getByText('Chat moved to 3 of 8').waitFor()

  await app.page.emulateMedia({ forcedColors: 'active' }) // A contrast theme of Windows.
  // In forced colours the resizer shows its outline only with the focus, hence one look before Tab
  // and one after.
  const outline = () => resizer().evaluate((element) => getComputedStyle(element).outlineStyle)
  expect(await outline()).toBe('none')
  await button(/^Maren Solberg/).focus() // The last control in the column.
  await press('Tab')
  expect(await outline()).toBe('solid')
  await app.page.emulateMedia({ forcedColors: 'none' })
  // Two steps of 16 px from the initial 272 make 304.
  await press('ArrowRight', 'ArrowRight')
  expect(await columnWidth()).toBe(304)
  // Home goes to the smallest width, 200. One more step to the left closes the column, and the
  // focus moves to the button that opens it.
  await press('Home', 'ArrowLeft')
  expect(await focusedName()).toBe('Show sidebar')
  await expectAccessible(app.page)
  await app.page.keyboard.down('Enter')
  // A repeat that counted as a second press would close the column again, and the name would be
  // "Show sidebar".
  await press('Enter') // Repeats, since the key is still down.
  expect(await focusedName()).toBe('Hide sidebar')
  expect(await columnWidth()).toBe(200)

  // The same for the search: holding the keys must leave it open, as the text typed next is meant
  // for its field.
  await app.page.keyboard.down('Control')
  await app.page.keyboard.down('k')
  await press('k')
  await app.page.keyboard.up('Control')
  // Capitals and accents are ignored, so this still finds Tasks.
  await app.page.keyboard.type('tÁsk')
  await expectAccessible(app.page)
  await press('Enter')
  await app.page.getByRole('navigation', { name: 'Spaces' }).waitFor()
  await restart()
  expect((await entries()).slice(0, 3)).toEqual(['Inbox', 'Calls', 'Chat'])
  expect(await columnWidth()).toBe(200)
})

test('invalid stored layout values are ignored', async () => {
  // Three kinds of bad value: JSON that breaks off, a number far out of range, and an unknown
  // word. The defaults have to come back, with Chat first and a width of 272.
  await app.page.evaluate(() => {
    localStorage.setItem('vemra.strip.order.v1', '{"calls":')
    localStorage.setItem('vemra.column.width.v1', '-3e9')
    localStorage.setItem('vemra.column.strip.v1', 'maybe')
  })
  await app.page.reload()
  await strip().waitFor()
  expect((await entries())[0]).toBe('Chat')
  expect(await columnWidth()).toBe(272)
})

test('by pointer: dragging reorders an entry, closes the column and opens it again, and only a header moves the window', async () => {
  // Dropping 4 px above the middle of Chat is enough to take the place before it.
  await drag(button('Clips'), { toY: (await centre(chatEntry())).y - 4 })
  expect((await entries()).slice(0, 2)).toEqual(['Clips', 'Chat'])
  expect(await heading('Calls').isVisible()).toBe(true) // A drag is not a click.

  const { mouse } = app.page
  const { x, y } = await centre(resizer())
  const contentEnd = await app.page
    .getByRole('complementary', { name: 'Sidebar' })
    .evaluate(({ children }) => Math.max(...[...children].map((child) => child.getBoundingClientRect().right)))
  expect(contentEnd).toBeLessThanOrEqual(x - 6) // No scroll bar lies under the resizer, which is 12 px wide.
  await mouse.move(x, y)
  await mouse.down()
  // 272 less 190 is 82, far below the smallest width, so the column closes while the button is
  // still held. Moving on to 48 px right of the start opens it at 272 + 48 = 320, within the same
  // drag.
  await mouse.move(x - 190, y, { steps: 5 })
  await button('Show sidebar').waitFor()
  await mouse.move(x + 48, y, { steps: 5 })
  await mouse.up()
  expect(await columnWidth()).toBe(320)

  // A drag that closes the column doesn't count as a new width: the button brings back 320. A
  // double click resets it to 272.
  await drag(resizer(), { toX: 90 })
  await button('Show sidebar').click()
  expect(await columnWidth()).toBe(320)
  await resizer().dblclick()
  expect(await columnWidth()).toBe(272)

  // The system goes by the last box at a point that has a region, also by one that has scrolled behind a header.
  const regionOf = (box: Locator) => box.evaluate((element) => getComputedStyle(element).getPropertyValue('app-region'))
  expect(await regionOf(app.page.getByRole('article').getByRole('button').first())).toBe('none')
  const edgeGuard = app.page.locator('main > :last-child')
  expect(await regionOf(edgeGuard)).toBe('no-drag')
  const devTools = await app.page.context().newCDPSession(app.page)
  await devTools.send('Emulation.setTouchEmulationEnabled', { enabled: true }) // The resizer is twice as wide for fingers.
  const rightOf = (box: Locator) => box.evaluate((element) => element.getBoundingClientRect().right)
  // The guard has to end where the resizer ends, also at the touch width, or part of the resizer
  // would lie in the region that moves the window.
  expect(await rightOf(edgeGuard)).toBe(await rightOf(resizer()))
})

test("the strip leads to the web app's pages and to another theme", async () => {
  await button(/^Company/).click()
  // `String` joins several recorded calls with commas, so opening a second page would fail this
  // too.
  expect(String(await app.takeRecorded('shell.openExternal'))).toBe(`${platform.apiUrl}/company`)
  await button('Theme').click()
  await expectAccessible(app.page)
  await app.page.getByRole('menuitemradio', { name: 'Dark' }).click()
  // Asks the page's media query, which shows that the theme reached the window and not just the
  // menu.
  await expect.poll(() => app.page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches)).toBe(true)
  await expectAccessible(app.page)
})

test('settings open where the person came from, and Escape goes back only when nothing else wants it', async () => {
  await button('Inbox').click()
  await button(/Maren/).click()
  // Enter takes the first entry of the menu, which leads to the profile.
  await press('Enter')
  await heading('Profile').waitFor()
  await button('Team').click()
  await expectAccessible(app.page)
  // This Escape belongs to the search, so Team is still there. The next one finds nothing open and
  // goes back to Inbox.
  await press('Control+k', 'Escape')
  await heading('Team').waitFor()
  await press('Escape')
  await heading('Inbox').waitFor()
  expect(await focusedName()).toMatch(/^Inbox/)
})

test('after a look at the search, selected words are still selected, in a field and in an editor', async () => {
  const search = app.page.getByRole('dialog').getByRole('combobox')
  async function expectToReplaceWord(box: Locator) {
    await app.page.keyboard.type(' On Monday')
    // Selects "Monday" and opens the search over it. With the selection kept, "Friday" replaces
    // the word; if it were lost, the text would end in "MondayFriday" and not match.
    await press('Control+Shift+ArrowLeft', 'Control+k')
    await search.waitFor()
    await press('Escape')
    // Typing before the search is gone could put the letters into its field.
    await search.waitFor({ state: 'detached' })
    await app.page.keyboard.type('Friday')
    // A field has a `value`, while the editor's text is in its content.
    const text = () => box.evaluate((element) => ('value' in element ? element.value : element.textContent))
    await expect.poll(text).toMatch(/ On Friday$/)
  }
  await openChatArea(app.page)
  await openChat(app.page, 'Studio day')
  await messageBox(conversation(app.page)).focus()
  await expectToReplaceWord(messageBox(conversation(app.page)))
  await editDocument(app.page)
  await expectToReplaceWord(editorOf(app.page))
})

test('after a choice in the search, a message is written on over another area, and letters go into the chosen chat', async () => {
  async function choose(name: string) {
    await press('Control+k')
    await app.page.keyboard.type(name)
    await app.page.getByRole('option', { name }).waitFor()
    await press('Enter')
  }
  const message = messageBox(await floatChat(app.page, 'Galway tender'))
  await message.pressSequentially('We are ')
  await choose('Tasks')
  await app.page.getByRole('navigation', { name: 'Spaces' }).waitFor()
  await app.page.keyboard.type('back')
  // Nothing clicked the message again, so the focus must have returned to the floating chat by
  // itself, with the cursor at the end.
  expect(await message.inputValue()).toBe('We are back')

  await editDocument(app.page)
  await app.page.keyboard.type(' On Monday.')
  platform.faults.add({ kind: 'slow', ms: 1_000, method: 'PATCH' }) // The document is saved before the chat opens.
  await choose('Studio day')
  // Typed at once, while the save still holds the chat back, so these letters must be neither lost
  // nor added to the document.
  await app.page.keyboard.type('Hello')
  await expect.poll(() => messageBox(conversation(app.page)).inputValue()).toBe('Hello')
})

test('going offline keeps half-typed text under the offline screen', async () => {
  await press('Control+k')
  await app.page.keyboard.type('half a wo')
  platform.tokens.lifeSeconds = 1 // As if an hour had passed.
  platform.tokens.expireAll()
  // Called while the platform still answers. The connection is cut only by the next line.
  await app.page.evaluate(() => vemra.account.profile())
  platform.faults.add({ kind: 'drop' })
  await expect.poll(() => app.page.evaluate(() => vemra.auth.getState())).toEqual({ status: 'offline' })
  await heading("Can't reach Vemra").waitFor()
  // The search is still open underneath. These keys must not reach it, or Escape would close it
  // and the text would be lost.
  await press('Escape', 'Escape', 'Control+k')
  await expectAccessible(app.page)

  platform.faults.clear()
  await heading("Can't reach Vemra").waitFor({ state: 'hidden' })
  // No click comes before this: the field has its focus back, and "half a wo" becomes "half a
  // word".
  await app.page.keyboard.type('rd')
  expect(await app.page.getByRole('combobox').inputValue()).toBe('half a word')
  await press('Escape')
})

test('a thousand workspaces with names of every kind: found, chosen, and nothing is cut off', async () => {
  // The file is written only after the app has quit, so the running app can't write over it.
  await app.quit()
  const many = Array.from({ length: 1000 }, (_, index) => ({ id: `w${index}`, name: `Workspace ${index}` }))
  const options = [
    { id: 'rtl', name: 'استوديو الصوتيات والهندسة المعمارية في حيفا' },
    { id: 'long', name: 'Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft' },
    ...many,
  ]
  writeFileSync(join(app.userData, 'workspace.json'), JSON.stringify({ chosen: options[0], options }))
  platform.faults.add({ kind: 'refuse', status: 503, code: 'away', path: '/api' }) // Or the platform would replace the options.
  app = await relaunch()
  await app.press('resizeWindow', 960, 600)

  await button(/Maren/).click()
  await expectAccessible(app.page)
  await press('ArrowDown')
  // Part of the long name is enough to find it among 1,002 options. The choice must differ from
  // the stored one, which is the right-to-left name.
  await app.page.keyboard.type('unterbeamten')
  await press('ArrowDown', 'Enter')
  await button(/Maren/).getByText('Donaudampf').waitFor()
  expect(JSON.parse(readFileSync(join(app.userData, 'workspace.json'), 'utf8'))).toMatchObject({
    chosen: { id: 'long' },
  })
  // As wide as the window was made, so the long name doesn't push the page sideways.
  expect(await app.page.evaluate(() => document.documentElement.scrollWidth)).toBe(960)
})

/**
 * Playwright gives no box for an element that isn't visible. The error says so here, before a drag
 * starts from nowhere.
 */
async function centre(target: Locator) {
  const box = await target.boundingBox()
  if (!box) throw new Error('The element is not visible')
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

/**
 * A direction that isn't given keeps its coordinate. The eight steps send moves along the way, as
 * a hand would, instead of one jump to the end.
 */
async function drag(target: Locator, { toX, toY }: { toX?: number; toY?: number }) {
  const { x, y } = await centre(target)
  const { mouse } = app.page
  await mouse.move(x, y)
  await mouse.down()
  await mouse.move(toX ?? x, toY ?? y, { steps: 8 })
  await mouse.up()
}
