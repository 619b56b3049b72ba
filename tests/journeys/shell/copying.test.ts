/*
 * Copies parts of the app's pages with real key presses and checks what arrives as HTML and as
 * plain text. copy selects from one element to another and leaves the rest to copySelected, which
 * pastes into the same page to read the clipboard, then shows the HTML on a new white page, the
 * paper. Looks and checkboxes are judged on the paper, and the order of cells and lines mostly in
 * the text. The tests share one clipboard with the page, so a later paste gets whatever was copied
 * last.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { writeSeatTable } from '../../../stand_in/platform/cortex/files/sample-files'
import { BOARD as LEADERSHIP } from '../../../stand_in/platform/dashboards/boards/leadership'
import { openDashboard, openPage } from '../dashboards/open-dashboard'
import { openDocument, storedDocument } from '../documents/open-document'
import { editorOf, HANDBOOK } from '../editor/edit-document'
import { FILES, openElsewhere } from '../reader/open-file'
import { signedInApp } from '../signed-in-app'
import { openTable } from '../tasks/task-table'

test('a copy from the dark theme is readable on white, and a document’s is pasted as what it was', async () => {
  const { page, platform } = await signedInApp({ app: { theme: 'dark' } })
  await openDashboard(page, 'Clients and team')
  const main = page.getByRole('main')
  const card = await copy(page, main.getByText('Monthly fees').first(), main.getByText('Retainers per month').first())
  const figure = card.paper.getByText('$41,600.00')
  // Dark ink, although the app runs in the dark theme, since a pale colour couldn't be read on the
  // white paper.
  expect(await figure.evaluate((text) => getComputedStyle(text).color)).toBe('rgb(18, 34, 25)')
  expect((await figure.boundingBox())?.width).toBeGreaterThan(20)

  const table = await openTable(page, 'Harbour Hall', 'Main hall')
  const tasks = await copy(page, table.getByRole('row').nth(1), table.getByRole('row').nth(3))
  expect(tasks.text).toMatch(/^Find the late echo/)
  // The labels of a row's controls must not come along. With the `m` flag, `Open$` also finds the
  // word at the end of a line within the text.
  expect(tasks.text).not.toMatch(/Change (status|priority)|overdue|Open$/m)

  // A string as the pattern replaces just the first match, so a single cell is emptied. It is the
  // first cell of the fourth row checked below.
  const bytes = Buffer.from(String(writeSeatTable(30)).replace('Row 1 seat 4', ''))
  const { tidewell } = platform.company.workspaces
  cortexStore(platform).files.set(`${tidewell.id}/seed/Seat by seat.csv`, { token: '', bytes })
  await openDocument(page, FILES, 'Seat by seat')
  // A row that has column headers alone contains no cell and is left out, so `first` is the first
  // row of data.
  const rows = page.getByRole('row').filter({ has: page.getByRole('cell') })
  await rows.getByRole('button').first().waitFor()
  await rows.first().getByRole('rowheader').dragTo(rows.nth(2).getByRole('rowheader'))
  expect(await page.evaluate(() => String(getSelection()))).toContain('Row 1 seat 2')
  const seats = await copy(page, rows.first(), rows.nth(3))
  const [first, , , fourth] = seats.text.split('\n').map((line) => line.split('\t'))
  // An empty cell must keep its place, or those after it would move a column to the left. Here the
  // third cell is empty and '2.10' still comes fourth.
  expect(first?.slice(0, 4)).toEqual(['Row 1 seat 1', 'Stalls', '', '2.10'])
  expect(fourth?.slice(0, 2)).toEqual([' ', 'Stalls'])
  expect(fourth?.[2]).toMatch(/^A late echo .* lowered\.$/) // It is cut short on the screen.

  const source = storedDocument(platform, 'field-guide-to-room-surveys')
  // Added to the stored document before its page is opened, so that the copy, which ends there,
  // includes the mention of a date.
  source.markdown += '\n\nNext on [@October 9, 2026](date:2026-10-09)'
  await openElsewhere(page, ['Company', 'Know-how'], 'Field guide to room surveys')
  const guide = await copy(page, page.getByRole('heading', { name: 'Before you leave' }), page.getByText('October 9'))
  const boxes = guide.paper.getByRole('checkbox')
  // Tasks must arrive as real checkboxes that keep their state, and not as drawn icons.
  expect(await Promise.all([0, 1, 2].map((place) => boxes.nth(place).isChecked()))).toEqual([true, true, false])
  expect(await guide.paper.locator('li svg').count()).toBe(0)

  const { slug, places, title } = HANDBOOK
  await openElsewhere(page, places, title)
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await editorOf(page).press('Control+End')
  // The clipboard still holds the guide from the last copy, which now goes to the end of the
  // handbook.
  await page.keyboard.press('Control+V')
  // Collects the source's list items that begin with a bracket, and its images and mentions up to
  // the end of their line. The count guards the loop below, which would pass with nothing to
  // compare.
  const kept = source.markdown.match(/^- \[.*|!\[.*|\[@.*/gm) ?? []
  expect(kept).toHaveLength(5)
  for (const part of kept) await expect.poll(() => storedDocument(platform, slug).markdown).toContain(part)
})

test('a value of a board is copied alone, and a table has each value once, also where its looks are dropped', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, LEADERSHIP.name)
  await openPage(page, LEADERSHIP, 'Budget sheet')
  const field = page.getByRole('main').locator('input[readonly]:enabled').first()
  // Pressed inside the field, so this selects its value and not the whole page.
  await field.press('Control+A')
  expect((await copySelected(page)).text).toBe(await field.inputValue())

  await openPage(page, LEADERSHIP, 'Cockpit')
  const clients = page.locator('tr[data-client]')
  const both = await copy(page, clients.first(), clients.nth(1))
  expect((await plainCells(both.paper)).slice(0, 4)).toEqual(['Harbour Hall', 'Email, SMS, Ads', '9,800', '180'])
  // Two values give two matches. One that was copied twice would give a third.
  expect(both.text.match(/Harbour Hall|9,800/g)).toHaveLength(2)

  await openDashboard(page, 'Daily revenue')
  const total = page.getByRole('tabpanel').getByRole('table').first().getByRole('row').last()
  const { paper } = await copy(page, total, total)
  // Even without styles, the amount and its change must stay on lines of their own.
  expect((await plainCells(paper)).at(-1)).toMatch(/^€[\d,.]+\n[+-]€[\d,.]+$/)

  await openDashboard(page, 'Week by week')
  const weeks = page.getByRole('main').getByRole('table').first().getByRole('row')
  const { text } = await copy(page, weeks.first(), weeks.last())
  expect(text).toMatch(/^Measure\n/)
  expect(text).toMatch(/^[▲▼] [\d.]+%$/m)
})

/** What a page makes of the copy that takes no styles from it, like a document. */
async function plainCells(paper: Page): Promise<readonly string[]> {
  // innerText reads text as it is laid out, so whatever was hidden or set apart by these styles
  // alone shows up in the cells now. The paper stays changed afterwards.
  await paper.locator('[style]').evaluateAll((all) => {
    for (const element of all) element.removeAttribute('style')
  })
  return paper.locator('td').allInnerTexts()
}

/** Copies all from one element to another, and shows the copy on a white page. */
async function copy(page: Page, from: Locator, to: Locator) {
  await to.evaluate(
    (last, first) => {
      // The end offset is the number of the last element's child nodes, which takes it in whole.
      // When both ends are the same row, just that row is selected.
      if (first) getSelection()?.setBaseAndExtent(first, 0, last, last.childNodes.length)
    },
    await from.elementHandle(),
  )
  return copySelected(page)
}

async function copySelected(page: Page) {
  // The handle points to an array that lives in the page. The listener fills it during the paste,
  // and jsonValue fetches it afterwards, so it must be in place before the keys are pressed.
  // `once` keeps it from catching a later paste.
  const pasted = await page.evaluateHandle(() => {
    const texts: (string | undefined)[] = []
    const onPaste = ({ clipboardData }: ClipboardEvent) =>
      void texts.push(clipboardData?.getData('text/html'), clipboardData?.getData('text'))
    window.addEventListener('paste', onPaste, { once: true, capture: true })
    return texts
  })
  await page.keyboard.press('Control+C')
  await page.keyboard.press('Control+V')
  const [html = '', text = ''] = await pasted.jsonValue()
  const paper = await page.context().newPage()
  // The paper stays open until the test ends, since the caller still looks at it.
  onTestFinished(() => paper.close())
  await paper.setContent(html)
  return { paper, text }
}
