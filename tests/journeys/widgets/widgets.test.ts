import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { widgetStore } from '../../../stand_in/platform/widgets/widget-store'
import { openDocument, storedDocument } from '../documents/open-document'
import { editDocument, editorOf, HANDBOOK, pastePictures } from '../editor/edit-document'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { chooseFromWidgetMenu, openSurveyWeek, SURVEY_WEEK, widgetTitled } from './survey-week'

const WIDGETS = `/api/desktop/cortex/documents/${HANDBOOK.slug}/widgets`
/**
 * The script stands in the head but looks for the `p` in the body, so it works only if it runs
 * once the markup is there. It also needs `eval`, and a `vemra` object in the frame: `typeof` then
 * gives "object" and completes the awaited sentence, "It has an object".
 */
const PASTED = `<html><head><script>document.querySelector('p').append(eval('typeof vemra'))</script></head><body><p>It has an </p>`

/**
 * Without `exact`, a name also matches as part of a longer one, so "Edit" would find any button
 * with "edit" in its name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

test('a widget is generated, keeps a tick, gets new code, is regenerated and removed', async () => {
  const { page, app, platform } = await signedInApp({ platform: { generating: 0 } })
  const stored = storedDocument(platform, HANDBOOK.slug)
  // The last step compares with this text: after the removal, nothing of the widget may remain in
  // the markdown.
  const before = stored.markdown
  await editDocument(page)
  await page.keyboard.type('\n/widget\n')
  await page.locator('textarea:focus').fill('A packing list')

  // The first attempt must meet the lack of credits, and "Try again" a normal answer. The prompt
  // isn't typed again in between, so the app has to have kept it.
  runCommand('answers no-credits', platform)
  await press(page, 'Generate')
  await page.getByRole('link', { name: 'Open Billing' }).waitFor()
  await expectAccessible(page)
  runCommand('answers normal', platform)
  await press(page, 'Try again')

  const tripods = widgetTitled(page, 'Packing list').getByLabel('Two tripods')
  // Saving the tick takes a second, so that undo and redo can take the widget away and bring it
  // back while the save is still under way. The tick has to survive that.
  platform.faults.add({ kind: 'slow', ms: 1_000, method: 'PATCH', path: WIDGETS, times: 1 })
  await tripods.check()
  await editorOf(page).press('Control+z')
  await page.getByRole('figure').waitFor({ state: 'detached' })
  await page.keyboard.press('Control+y')
  expect(await tripods.isChecked()).toBe(true)
  await press(page, 'Done')
  await editorOf(page).waitFor({ state: 'detached' })
  expect(await tripods.isChecked()).toBe(true)
  await expectAccessible(page)

  await press(page, 'Edit')
  await chooseFromWidgetMenu(page, 'Open code')
  const drawer = page.getByRole('dialog', { name: 'Widget code' })
  await drawer.getByRole('button', { name: 'Edit' }).click()
  const html = drawer.getByLabel('HTML code')
  await html.fill((await html.inputValue()).replace('Two tripods', 'Two tripods and a ladder'))
  // Asks for another screen while the drawer holds unsaved code. The app must stay and ask for a
  // save first.
  await app.press('menuItem', 'Settings…')
  await page.getByText(/^Save the code .* before you go on/).waitFor()
  // Has no `times`, so it lasts until `clear`. A dropped connection leaves open whether the
  // platform stored the code, which is why the message says "may or may not", and why saving the
  // same code again has to work.
  platform.faults.add({ kind: 'drop', method: 'PATCH', path: WIDGETS })
  await press(page, 'Save')
  await drawer.getByText('may or may not have been saved').waitFor()
  await expectAccessible(page)
  platform.faults.clear()
  await press(page, 'Save')
  await page.getByText('Code saved').waitFor()
  await page.keyboard.press('Escape')
  // Closing the drawer has to give the focus back to the button whose menu opened it.
  await page.locator('[aria-label="Widget options"]:focus').waitFor()
  // The tick was set under the old code and has to carry over to the new one.
  expect(await widgetTitled(page, 'Packing list').getByLabel('and a ladder').isChecked()).toBe(true)

  await chooseFromWidgetMenu(page, 'Regenerate')
  await page.locator('textarea:focus').fill('A chart of agent activity')
  await press(page, 'Generate')
  // `:not(:empty)` waits until the chart has written its total. With an empty `totalBefore`, the
  // first number to arrive would pass for a refreshed one.
  const total = widgetTitled(page, 'Agent activity').locator('#total:not(:empty)')
  const totalBefore = await total.textContent()
  await press(page, 'Refresh')
  await expect.poll(() => total.textContent()).not.toBe(totalBefore)

  await chooseFromWidgetMenu(page, 'Remove widget')
  // The first "Remove widget" is the menu item, this one the button that confirms.
  await press(page, 'Remove widget')
  await page.getByRole('figure').waitFor({ state: 'detached' })
  await editorOf(page).press('Control+End')
  await page.keyboard.type('No widget.')
  await expect.poll(() => stored.markdown).toBe(`${before}\n\nNo widget.`)
})

test('pasted HTML and a run’s output become widgets, and writing around them reloads none', async () => {
  const { page, platform } = await signedInApp()
  await editDocument(page, SURVEY_WEEK)
  await page.keyboard.type('\n/paste\n')
  const field = page.getByLabel("The widget's HTML")
  // Refused HTML must leave the field open, since the same field is filled again below.
  await field.fill('<script src="https://cdn.example/a.js"></script>')
  await press(page, 'Insert')
  await page.getByText("External scripts aren't allowed").waitFor()
  await field.fill(PASTED)
  await press(page, 'Insert')
  await widgetTitled(page, 'Pasted widget').getByText('It has an object').waitFor()

  await page.keyboard.type('/output\n')
  await page.getByRole('radio', { name: /^Unpaid invoices/ }).click()
  await expectAccessible(page)
  await press(page, 'Insert')
  await widgetTitled(page, 'Unpaid invoices').getByText('Overdue').waitFor()
  await widgetTitled(page, 'Packing list').getByText('2 of 5').waitFor()
  await widgetTitled(page, 'Agent activity').locator('#total:not(:empty)').waitFor()

  // Handles stay with these very elements, where a locator would quietly find a replacement. If
  // writing made the editor build a frame anew, the old element would no longer be connected.
  const frames = await page.locator('iframe').elementHandles()
  await editorOf(page).getByText('Everybody sees the same list.').click()
  await page.keyboard.press('Control+Home')
  await page.keyboard.type('# Van\n- one\ntwo\n\n')
  await page.keyboard.press('Backspace')
  await editorOf(page).getByText('Who is helping').click()
  await page.keyboard.press('Home')
  // Not awaited yet, because the listener must be there before the focus moves into the frame. It
  // resolves when the page's window gets the focus back, and only then can the typing reach the
  // editor.
  const focusIsBack = page.evaluate(() => new Promise((resolve) => addEventListener('focus', () => resolve(true))))
  await widgetTitled(page, 'Packing list').getByLabel('Two tripods').focus()
  await focusIsBack
  await page.keyboard.type('Below\n')
  await expect.poll(() => storedDocument(platform, SURVEY_WEEK.slug).markdown).toContain('Below')
  for (const frame of frames) expect(await frame.evaluate((element) => element.isConnected)).toBe(true)
  // Two seeded widgets and two inserted here. An empty list would have passed the loop above.
  expect(frames).toHaveLength(4)

  // The text around the widgets is read with its pictures.
  const picture = page.locator('img[alt="van"][src^="data:image/png"]')
  await pastePictures(page, ['van.png'])
  await picture.waitFor()
  await press(page, 'Done')
  await editorOf(page).waitFor({ state: 'detached' })
  await picture.waitFor()
})

test('a widget that the server won’t serve says so in its frame', async () => {
  const { page, platform } = await signedInApp()
  // Takes the store's first widget for the calculator's, so this depends on the order of seeding.
  const [calculator] = widgetStore(platform).widgets.keys()
  const path = `/api/desktop/cortex/documents/sabine-calculator/widgets/${calculator}/frame`
  platform.faults.add({ kind: 'refuse', status: 500, code: 'broken', path })
  await openDocument(page, SURVEY_WEEK.places, 'Sabine calculator')
  // A click waits until the loading cover has gone.
  await widgetTitled(page, 'Reverberation time').getByText('can’t be shown right now').click()
})

test('the text stays where somebody has scrolled to while its editor opens', async () => {
  const { page, platform } = await signedInApp()
  await openSurveyWeek(page)
  const line = page.getByText(/^Ask Priya/)
  await line.waitFor()
  const heights = () => page.locator('figure').evaluateAll((all: HTMLElement[]) => all.map((one) => one.offsetHeight))
  await expect.poll(async () => Math.min(...(await heights()))).toBeGreaterThan(200) // The widgets have loaded.
  const place = async () => (await line.boundingBox())?.y ?? 0
  const before = await place()

  // Holds the editor back for 1.5 seconds, which gives the test time to scroll after pressing
  // "Edit".
  platform.faults.add({ kind: 'slow', ms: 1_500, path: '/api/desktop/cortex/documents/survey-week', times: 1 })
  await press(page, 'Edit')
  await line.evaluate((element) => element.scrollIntoView())
  const scrolled = await place()
  // A smaller `y` shows that the page did scroll. On a page that never moved, the comparison at
  // the end would prove nothing.
  expect(scrolled).toBeLessThan(before)
  await editorOf(page).waitFor()
  expect(await place()).toBe(scrolled)
})

test('what is typed beside a selected widget leaves it in the text, also what is typed before the editor is there', async () => {
  const { page, platform } = await signedInApp()
  const stored = storedDocument(platform, SURVEY_WEEK.slug)
  const widgets = stored.markdown.match(/<!-- vemra:widget:.*-->/g) ?? []
  // Only the widgets' envelopes remain, so there is no text beside them to type into. This has to
  // happen before the page reads the document.
  stored.markdown = widgets.join('\n\n')
  await openSurveyWeek(page)
  // Keeps the editor away for a second, so that "This week" is typed before it is there.
  platform.faults.add({ kind: 'slow', ms: 1_000, path: '/api/desktop/cortex/documents/survey-week', times: 1 })
  await press(page, 'Edit')
  await page.keyboard.type('This week')
  await editorOf(page).getByText('This week').waitFor()
  await page.keyboard.type('\n/divider')
  // Waits for the option, so that the Enter typed next picks it and doesn't just start a new line.
  await page.getByRole('option', { name: 'Divider' }).waitFor()
  await page.keyboard.type('\nNext week')
  await expect.poll(() => stored.markdown).toBe(['This week', '---', 'Next week', ...widgets].join('\n\n'))
})
