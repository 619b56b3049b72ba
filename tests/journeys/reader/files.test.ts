/*
 * Opens each kind of file in the reader and checks what is really drawn, not just that a page
 * appears: PDFs, tables, Google files, video and page links. Every test starts an app of its own
 * through appOf, as Priya unless a guest's view is wanted. Within a test, files are opened one
 * after another in the same window, so leftovers of the previous file would show. Faults are added
 * to the platform just before the step that should meet them.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { headingOf } from '../cortex/open-cortex'
import { openDocument } from '../documents/open-document'
import { expectAccessible } from '../expect-accessible'
import { signInAs } from '../sign-in-as'
import { signedOutApp } from '../signed-in-app'
import { currentSlide, FILES, openElsewhere, openSibling, renderedPage } from './open-file'

/** Priya has only one workspace, whose id the app never learns. */
async function appOf(person: Person = PEOPLE.priya) {
  const launched = await signedOutApp()
  await signInAs(launched.page, person)
  return launched
}

/** Counts the frames in which no large picture is shown, from the first one that is. */
const COUNT_EMPTY_STAGES = `(() => {
  const isShown = (image) => image.complete && image.naturalWidth > 0 && image.getBoundingClientRect().width > 300
  let hasBegun = false
  window.emptyStages = 0
  const look = () => {
    const isEmpty = ![...document.images].some(isShown)
    hasBegun ||= !isEmpty
    if (hasBegun && isEmpty) window.emptyStages += 1
    requestAnimationFrame(look)
  }
  look()
})()`

test('PDFs are paged, zoomed and downloaded, a scan is not blank, and a table is searched', async () => {
  const { page, app, platform } = await appOf()
  await openDocument(page, FILES, 'Noise logbook')
  await renderedPage(page, 1).waitFor()
  await renderedPage(page, 2).waitFor() // Below the window's edge.
  // The width at the first zoom, against which the zoomed page is measured below.
  const fitted = await renderedPage(page, 2).evaluate((canvas: HTMLCanvasElement) => canvas.width)
  // Two presses, from page 1 to page 3.
  for (const _ of [2, 3]) await page.getByRole('button', { name: 'Next page' }).press('Enter')
  await page.getByRole('button', { name: 'Zoom in' }).press('Enter') // While it still scrolls.
  const widthOfThird = () => renderedPage(page, 3).evaluate((canvas: HTMLCanvasElement) => canvas.width)
  // The canvas itself must become wider, so the page is drawn again and not merely stretched.
  await expect.poll(widthOfThird).toBeGreaterThan(fitted * 1.2)
  await page.getByText('3 / 300').waitFor()
  // nth counts from 0, so this is page 100.
  await page.getByRole('document').locator('> div').nth(99).scrollIntoViewIfNeeded()
  await page.getByText('100 / 300').waitFor()
  const widthOfHundredth = () => renderedPage(page, 100).evaluate((canvas: HTMLCanvasElement) => canvas.width)
  const wide = await widthOfHundredth()
  await page.setViewportSize({ width: 960, height: 600 })
  await expect.poll(widthOfHundredth).toBeLessThan(wide) // Still near the viewport, or it would have no canvas.
  await page.getByRole('document').locator('> div').last().scrollIntoViewIfNeeded()
  await page.getByText('300 / 300').waitFor()
  // Of 300 pages only those near the viewport may keep a canvas; otherwise memory would grow with
  // the length of the document.
  await expect.poll(() => page.locator('canvas').count()).toBeLessThan(6)
  await expectAccessible(page)

  const filePath = join(app.userData, 'logbook.pdf')
  // The answer has to be ready before the click that asks where to save.
  await app.press('answerNextDialog', { canceled: false, filePath })
  await page.getByRole('link', { name: 'Download original' }).click()
  await page.locator('span', { hasText: 'The original is saved.' }).waitFor() // A toast: the header is far above.
  // The text of the last night shows that the file was saved to its end. The wait for the toast
  // comes first, as the file may not be complete before it.
  expect(readFileSync(filePath, 'latin1')).toContain('Night 300')

  // The report is left while it loads, and must not show in the scan's place.
  platform.faults.add({ kind: 'slow', ms: 500, path: '/api/desktop/cortex/documents/measurement-report/source' })
  await openSibling(page, 'Measurement report')
  await openSibling(page, 'Level recorder strip')
  // The share of dark values tells a drawn scan from a blank one. White paper gives 0, while a
  // canvas that was never drawn on is all zeros and gives 1, so both bounds are needed. Opacity is
  // one value in four and is 255 on a drawn page, so it never counts as dark. Without a context, 0
  // / 0 is NaN and fails too.
  const darkShare = await renderedPage(page, 1).evaluate((canvas: HTMLCanvasElement) => {
    const pixels = canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data ?? []
    return [...pixels].filter((value) => value < 128).length / pixels.length
  })
  expect(darkShare).toBeGreaterThan(0.002)
  expect(darkShare).toBeLessThan(0.1)
  await page.getByRole('img', { name: 'Page 1 of 1' }).waitFor()

  await openSibling(page, 'Damaged datasheet')
  await page.getByText("Couldn't show this PDF").waitFor()
  // The text of the document is still there when its PDF can't be drawn.
  await page.getByText('The panel absorbs').waitFor()

  await openSibling(page, 'Seat by seat')
  await page.getByLabel('Search rows').fill('row 2 seat 1')
  await page.getByText('11 of the first 500 rows').waitFor()
  await page.locator('td button[aria-expanded="false"]').first().press('Enter')
  // Focus must stay on the button after the row opens, or somebody using the keyboard would lose
  // their place.
  await page.locator('td button[aria-expanded="true"]:focus').waitFor()
  await expectAccessible(page)
  // Escape clears the search, which brings back the note about the first 500 rows.
  await page.getByLabel('Search rows').press('Escape')
  await page.getByText('Showing the first 500 rows.').waitFor()
})

test('Google documents, sheets and decks are read and synced', async () => {
  const { page } = await appOf()
  await openDocument(page, FILES, 'Hall design guidelines')
  await page.locator('img[alt^="A narrow hall"][src^="data:image/png"]').waitFor()
  const syncNow = page.getByRole('button', { name: 'Sync now' })
  await syncNow.click()
  await page.getByText('Noor added this line').waitFor()
  // Pressed again right after a sync, the button must lead to a waiting time instead of a second
  // sync.
  await syncNow.click()
  await page.getByText(/Try again in \d+ second/).waitFor()
  await openSibling(page, 'Architect’s comments')
  await syncNow.click()
  await page.getByText('no longer has access').waitFor()

  async function stepThroughDeck() {
    const first = await currentSlide(page).getAttribute('src')
    // Starts after the first slide is there, so that every later frame without a large picture
    // counts.
    await page.evaluate(COUNT_EMPTY_STAGES)
    // From slide 1, eleven presses reach slide 12. The twelfth must leave the deck there.
    for (let step = 0; step < 12; step++) await page.keyboard.press('ArrowRight')
    await page.getByText('Slide 12 of 12').waitFor()
    // The number alone could change while the picture stays, so the picture's source is compared
    // as well.
    expect(await currentSlide(page).getAttribute('src')).not.toBe(first)
    expect(await page.evaluate('emptyStages')).toBe(0)
    await expectAccessible(page)
  }
  await openSibling(page, 'Fee review')
  await stepThroughDeck()
  await openSibling(page, 'Twenty years in pictures')
  await page.getByText('Every room that we have worked on.').waitFor()
  await openElsewhere(page, ['Company', 'Templates'], 'Client presentation')
  await stepThroughDeck()

  await openElsewhere(page, ['Marketing', 'Tenders'], 'Tender pipeline')
  // The arrow keys move through the tabs and open each sheet: first an empty one, then one too
  // large to be shown whole.
  await page.getByRole('tab', { name: 'Open' }).press('ArrowLeft')
  await page.getByText('This sheet is empty.').waitFor()
  await page.keyboard.press('ArrowLeft')
  await page.getByText('the first 200 of 241 rows, the first 26 of 41 columns').waitFor()
  await page.getByRole('tab', { name: 'Won' }).click()
  await page.getByText('Chamber music hall').waitFor()
  await expectAccessible(page)
})

test('a video plays past an expired address, and a page link shows and opens its page', async () => {
  const { page, platform } = await appOf()
  // Refuses the first request for a signed address and lets the next through, so the video loads
  // only if the app asks again.
  platform.faults.add({
    kind: 'refuse',
    status: 400,
    code: 'link_expired',
    path: '/storage/v1/object/sign/cortex',
    times: 1,
  })
  await openDocument(page, ['Company', 'Onboarding'], 'Studio tour')
  // Above 0, the browser has at least read the video's length and size. Until there is a video
  // element, the value counts as 0.
  await page.waitForFunction(() => (document.querySelector('video')?.readyState ?? 0) > 0)
  await page.locator('video').press('Space')
  // Only a video that is really playing moves its time on from 0.
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0)

  await openElsewhere(page, ['Company', 'Know-how'], 'Balcony study')
  await page.getByRole('link', { name: 'Echo notes' }).first().click()
  await headingOf(page, 'Echo notes').waitFor()
})

test('a guest gets the text of a file that they may not have', async () => {
  const { page } = await appOf(PEOPLE.chloe)
  await openDocument(page, FILES, 'Measurement report')
  await page.getByText("Couldn't show this PDF").waitFor()
  await page.getByText('The hall rings for 1.6 seconds').waitFor()
  // Checked after the text has appeared, since count() doesn't wait and would also give 0 on a
  // page that is still loading.
  expect(await page.getByRole('link', { name: 'Download original' }).count()).toBe(0)
  await expectAccessible(page)
})
