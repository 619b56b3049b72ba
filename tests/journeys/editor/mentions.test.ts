import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { extrasStore } from '../../../stand_in/platform/tasks/conversation/task-extras'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { openDocument, storedDocument } from '../documents/open-document'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openTasks } from '../tasks/spaces-tree'
import { findTask } from '../tasks/task-panel'
import { editDocument, editorOf, HANDBOOK } from './edit-document'

/**
 * Spread into a fault, this limits the delay to the request that creates a page, so ordinary saves
 * keep their speed.
 */
const NEW_PAGE = { method: 'POST', path: '/api/desktop/doc-page-links/new-page' } as const

const row = (page: Page, name: string | RegExp) => page.getByRole('option', { name })

/** Types a query, and waits until the keys would pick this row. */
async function typeUntilActive(page: Page, text: string, name: string | RegExp) {
  await page.keyboard.type(text)
  // The row must be selected, not merely present, because the next text often starts with a
  // newline, and that Enter picks whichever row is active at that moment.
  await page.getByRole('option', { name, selected: true }).waitFor()
}

test('every kind of chip is written by keyboard, and is back when the document is opened again', async () => {
  const { page, platform } = await signedInApp()
  const stored = storedDocument(platform, HANDBOOK.slug)
  // Reads the stored text anew on every call, which is what lets expect.poll see a later save.
  const lastLine = () => stored.markdown.split('\n').at(-1) ?? ''
  const { keyboard } = page
  await editDocument(page)

  // The newline starts a fresh line for the chips. The query has no accent and no capital, yet has
  // to find "Lucía".
  await typeUntilActive(page, '\n@luci', 'Lucía Ferrer')
  await expectAccessible(page)
  // This newline picks Lucía and adds no line. No space is typed before "reads", so the one in the
  // final text comes from the pick. A query may contain a space itself.
  await typeUntilActive(page, '\nreads @travel pol', 'Travel policy, Company / Handbook')
  await keyboard.press('Tab')

  // Half a second of delay keeps the new page unfinished while the rest of the line is typed, so
  // the link has to land in its own place and not at the caret.
  platform.faults.add({ kind: 'slow', ms: 500, ...NEW_PAGE })
  await keyboard.type('and @Night trains')
  await row(page, 'New page, Night trains').waitFor()
  await keyboard.press('ArrowDown')
  await typeUntilActive(page, '\n by @next friday 3pm', /3:00 PM$/)
  // The newline picks the date, and the bare @ opens the menu again with an empty query. Two steps
  // up from the starting row reach a reminder, as the remind: link below shows.
  await keyboard.type('\n@')
  await row(page, 'Pick a date…').waitFor()
  await keyboard.press('ArrowUp')
  await keyboard.press('ArrowUp')
  await keyboard.press('Enter')
  await editorOf(page).getByRole('link', { name: 'Night trains' }).waitFor()
  await expect.poll(lastLine).toMatch(/\(page:.*\(page:.*9:00 AM\]\(remind:/)
  // The 36 characters after "remind:" identify this chip. They are kept to show later that a new
  // time changes the same chip and doesn't replace it.
  const chipId = /remind:(.{36})/.exec(lastLine())?.[1]

  await keyboard.press('ArrowLeft')
  // The editor hears of the moved caret a moment later.
  await page.waitForFunction(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 0, true))))
  await keyboard.press('ArrowLeft')
  // With the caret moved back by two steps, Enter opens the chip's calendar and doesn't break the
  // line. The focused grid cell is the proof.
  await keyboard.press('Enter')
  await page.locator('[role="gridcell"]:focus').waitFor()
  await expectAccessible(page)
  await keyboard.press('ArrowDown')
  await keyboard.type('\n')
  await keyboard.press('Tab')
  // Four digits without a colon are enough: 1045 becomes 10:45 AM, and the newline confirms it.
  await keyboard.type('1045\n')
  await expect.poll(lastLine).toContain(`10:45 AM](remind:${chipId}?at=`)

  // The title changes in the store, behind the app's back. The reopened chip must show the new
  // one, so a title can't come from the saved Markdown.
  storedDocument(platform, 'travel-policy').title = 'Getting there'
  await page.getByRole('button', { name: 'Calls', exact: true }).click()
  await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: 'Cortex' }).click()
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  const line = editorOf(page).locator('p').last()
  await expect
    .poll(() => line.textContent())
    .toMatch(/^@Lucía Ferrer reads Getting there and Night trains by .+ 3:00 PM Reminder: .+ 10:45 AM ?$/)

  await editorOf(page).press('Control+A')
  // A made-up copy event carries its own DataTransfer, which the editor's copy handler fills.
  // Plain text and HTML are joined so that one check covers both.
  const copied = await editorOf(page).evaluate((editor) => {
    const clipboardData = new DataTransfer()
    editor.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
    return clipboardData.getData('text/plain') + clipboardData.getData('text/html')
  })
  expect(copied).toContain('Linked page')
  // Neither the old title, the new one nor the address form "night-trains" may appear in the copy
  // or in the stored text. The copy says "Linked page" instead.
  expect(copied + stored.markdown).not.toMatch(/Travel policy|Getting there|Night trains|night-trains/)

  await line.getByRole('link', { name: 'Night trains' }).click()
  await page.getByRole('heading', { level: 1, name: 'Night trains' }).waitFor()
})

test('a double click makes one page, and the hash of a mention leaves the main window as it is', async () => {
  const { page, platform } = await signedInApp()
  await editDocument(page, { places: ['Company', 'Know-how'], title: 'Balcony study' })
  await editorOf(page).getByText('Deleted page').waitFor()
  await editorOf(page).getByText("Page you can't open").waitFor()

  await page.keyboard.type('@Seat counts')
  // Both clicks of the double click can reach the row before the page exists. The count is taken
  // from the store, since a second page might not show in the editor.
  await row(page, 'New page, Seat counts').dblclick()
  await editorOf(page).getByRole('link', { name: 'Seat counts' }).waitFor()
  const { documents } = cortexStore(platform).libraryOf(platform.company.workspaces.tidewell)
  expect([...documents.values()].filter(({ title }) => title === 'Seat counts')).toHaveLength(1)

  // Replacing just the hash loads nothing, so the open document has to react by itself and put a
  // ring around the mention. The reload then starts the app with that hash still in its address.
  await page.evaluate((id) => location.replace(`#mention-${id}`), PEOPLE.idris.id)
  await editorOf(page).locator('.ring-2', { hasText: PEOPLE.idris.name }).waitFor()
  await page.reload()
  await page.getByRole('navigation', { name: 'Main' }).waitFor()
})

test('a line that begins with an Arabic name goes on to its right, in a document and in a comment', async () => {
  const { page, platform } = await signedInApp()
  // The first strong letter is Arabic. A direction taken from it would run the whole line from
  // right to left and put Idris on the left.
  const line = `[@نور حدّاد](mention:${PEOPLE.noor.id}) and [@Idris](mention:${PEOPLE.idris.id}) measure.`
  storedDocument(platform, HANDBOOK.slug).markdown = line
  const echo = taskTitled(platform, 'Find the late echo under the balcony')
  Object.assign(extrasStore(platform).of(echo).comments[0] ?? {}, { body: line })
  async function expectOrder(text: Locator) {
    const [arabic, english] = [text.getByText('@نور حدّاد'), text.getByText('@Idris', { exact: true })]
    // A mention without a box gives NaN. Comparisons with NaN are false, so a hidden name fails
    // the check and can't pass by accident.
    const left = async (mention: Locator) => (await mention.boundingBox())?.x ?? Number.NaN
    expect(await left(arabic)).toBeLessThan(await left(english))
  }

  await openDocument(page, HANDBOOK.places, HANDBOOK.title)
  await expectOrder(page.getByRole('main'))
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await expectOrder(editorOf(page))
  await openTasks(page, 'Harbour Hall', 'Main hall')
  const panel = await findTask(page, echo.title)
  await panel.getByRole('tab', { name: 'Conversation' }).click()
  await expectOrder(panel)
})
