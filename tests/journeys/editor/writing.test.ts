import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { chooseAction, openDocument, storedDocument } from '../documents/open-document'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { SURVEY_WEEK } from '../widgets/survey-week'
import { editDocument, editorOf, HANDBOOK, pasteHtml, pastePictures } from './edit-document'

/**
 * Saves and uploads share a path and differ in their method, so a fault for one leaves the other
 * alone.
 */
const SAVES = { method: 'PATCH', path: '/api/desktop/cortex' } as const
const UPLOADS = { method: 'POST', path: '/api/desktop/cortex' } as const

test('blocks, an emoji and pictures are written, and are there after leaving at once', async () => {
  const { page, app, platform } = await signedInApp()
  const stored = storedDocument(platform, HANDBOOK.slug)
  const before = stored.markdown
  await editDocument(page)

  // A press on the blank page under the last line writes on.
  await editorOf(page).press('Control+Home')
  // The click lands 40 pixels below the last block's lower edge: for a block at y 300 with a
  // height of 24, that is y 364. There is no text there, so the editor has to move the caret from
  // the start to the end.
  const { x = 0, y = 0, height = 0 } = (await editorOf(page).locator(':scope > :last-child').boundingBox()) ?? {}
  await page.mouse.click(x + 100, y + height + 40)
  await page.keyboard.type('\n/head')
  await page.getByRole('option', { name: 'Heading 1' }).waitFor()
  await expectAccessible(page)
  await page.keyboard.press('ArrowDown')
  // The first newline picks the heading, one row below "Heading 1", which is stored as "##". The
  // last one picks the emoji command.
  await page.keyboard.type('\nPhotos /emo\n')
  await page.locator('[data-emoji-pos]:focus').press('Enter')
  // Ends the heading, so that the pictures go into a paragraph of their own.
  await page.keyboard.press('Enter')

  await pastePictures(page, ['stage.png', 'stalls.png', 'balcony.png'])
  // Typed without waiting for the pictures, so the text must stay behind them however late they
  // arrive.
  await page.keyboard.type('From Monday')
  await editorOf(page).locator('img[src^="data:image/png"]').nth(2).waitFor()
  await page.keyboard.type('. ')
  // The content policy refuses styles in markup. Here they say that only one word is bold.
  await pasteHtml(page, '<b style="font-weight:normal">At <span style="font-weight:700">noon</span></b>')
  // Leaves without waiting for any sign of a save, so the last words depend on being saved on the
  // way out.
  await page.getByRole('button', { name: 'Calls', exact: true }).click()

  // Attachment addresses aren't known beforehand, so they are emptied:
  // "![stage](/api/attachments/a1)" becomes "![stage]()". The lazy pattern stops at the first
  // closing bracket and so handles the three pictures one by one. The exact comparison also shows
  // that the earlier text is unchanged.
  await expect
    .poll(() => stored.markdown.replace(/\(\/api\/attachments\/.+?\)/g, '()'))
    .toBe(`${before}\n\n## Photos 😀\n\n![stage]()![stalls]()![balcony]()From Monday. At **noon**`)
  await page.getByRole('button', { name: 'Cortex', exact: true }).click()
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await editorOf(page).getByText('From Monday.').waitFor()

  // An upload holds the page, but not the quit.
  platform.faults.add({ kind: 'slow', ms: 60_000, ...UPLOADS })
  await pastePictures(page, ['foyer.png'])
  // Makes sure that the upload has begun. Its answer is up to a minute away when the quit is asked
  // for.
  await page.getByText('Uploading picture…').waitFor()
  await app.quit()
})

test('a quick selection that goes on beyond the text reaches the start or the end of its line, and no other line', async () => {
  const { page, platform } = await signedInApp()
  storedDocument(platform, HANDBOOK.slug).markdown = 'Measure first\nModel later'
  await editDocument(page)
  const { x, y, width } = (await editorOf(page).boundingBox()) ?? expect.fail('There is no editor')
  // Places are pixels from the editor's left edge, and the height stays 10 pixels below its top,
  // within the first line.
  async function select(from: number, ...places: number[]) {
    await editorOf(page).press('Control+End') // A press on selected text would drag it.
    await page.mouse.move(x + from, y + 10)
    await page.mouse.down()
    // Without a steps option, a move is one jump with a single mouse event. That is what makes the
    // selection quick: the pointer skips the places in between.
    for (const place of places) await page.mouse.move(x + place, y + 10)
    await page.mouse.up()
    return page.evaluate(() => String(getSelection()))
  }
  // Starts right of the text, passes 30 and ends 80 pixels outside the editor. With a width of 600
  // the pointer goes from 300 to 30 to -80.
  expect(await select(width / 2, 30, -80)).toBe('Measure first')
  expect(await select(0, 30, width + 80)).toBe('Measure first')
})

test('Control+Z in a field leaves the text beside it, and on a button in the text takes its last step back', async () => {
  const { page } = await signedInApp()
  await editDocument(page, SURVEY_WEEK)
  await page.keyboard.type(' Bring tape.')
  const typed = editorOf(page).getByText('Bring tape.')
  await page.getByPlaceholder('Search Cortex').press('Control+z')
  expect(await typed.count()).toBe(1)
  // This button sits inside the editor's text, so the undo belongs to the document. One step takes
  // back the whole sentence.
  await page.getByRole('button', { name: 'Widget options' }).first().press('Control+z')
  expect(await typed.count()).toBe(0)
})

test('failed saves say why, and a colleague’s edit leads to a choice', async () => {
  const { page, platform } = await signedInApp()
  const stored = storedDocument(platform, HANDBOOK.slug)
  await editDocument(page)

  // A refusal is a clear answer, so the message can say that nothing was saved. After a dropped
  // request the app can't know, and the next message has to leave it open.
  platform.faults.add({ kind: 'refuse', status: 403, code: 'forbidden', ...SAVES })
  await page.keyboard.type(' One.')
  await page.getByText("Couldn't save your changes.").waitFor()
  platform.faults.add({ kind: 'drop', ...SAVES })
  await page.keyboard.type(' Two.')
  await page.getByText('may or may not have been saved').waitFor()
  await expectAccessible(page)

  platform.faults.clear()
  await page.getByRole('button', { name: 'Try again' }).click()
  await page.getByTestId('cortex-doc-saved').waitFor()
  // The retry carries both sentences, though they were typed under different faults.
  expect(stored.markdown).toMatch(/One\. Two\.$/)

  // The stored text moves on while the editor still holds the earlier one, so its next save meets
  // a conflict.
  runCommand(`colleague-edits ${HANDBOOK.slug}`, platform)
  await editorOf(page).press('Control+End')
  await page.keyboard.type(' Three.')
  await page.getByTestId('cortex-doc-conflict').waitFor()
  // The colleague's edit is still there: the conflicting save has overwritten nothing before the
  // user chooses.
  expect(stored.markdown).toContain('Priya')

  await page.getByRole('button', { name: 'Keep mine' }).click()
  await page.keyboard.type(' Four.')
  // "Three" was held back by the conflict and "Four" was typed after the choice. Both must arrive,
  // in order.
  await expect.poll(() => stored.markdown).toMatch(/One\. Two\. Three\. Four\.$/)
})

test('text that was typed before a crash comes back, and is saved', async () => {
  const { page, platform, relaunch } = await signedInApp()
  await editDocument(page)
  platform.faults.add({ kind: 'drop', ...SAVES })
  await page.keyboard.type(' Not lost.')
  // Gives undefined while nothing has been kept yet, and the poll then asks again. Relaunching
  // earlier could lose the sentence.
  const keptText = () => page.evaluate(async () => (await vemra.tasks.keptBriefs())[0]?.text?.content)
  await expect.poll(keptText).toContain('Not lost.')

  const restarted = await relaunch()
  await restarted.page.getByText('isn’t saved yet').waitFor()
  // The fault outlives the relaunch on purpose: with saves working again sooner, the notice about
  // unsaved text could be gone before it is seen.
  platform.faults.clear()
  await openDocument(restarted.page, HANDBOOK.places, HANDBOOK.title)
  await editorOf(restarted.page).getByText('Not lost.').waitFor()
  // No key is pressed after the relaunch, so the recovered text has to be saved by itself.
  await expect.poll(() => storedDocument(platform, HANDBOOK.slug).markdown).toMatch(/Not lost\.$/)
})

test('on a slow line, a copy has the sentence that was typed just before', async () => {
  const { page, platform } = await signedInApp()
  await editDocument(page)
  // The save takes longer than choosing the action, so a copy made from the stored text at once
  // would lack the sentence.
  platform.faults.add({ kind: 'slow', ms: 1_500, ...SAVES })
  await page.keyboard.type(' Last sentence.')
  await chooseAction(page, 'Duplicate')
  // Waiting for the copy's heading comes first, because the original on the screen holds the same
  // sentence.
  await page.getByRole('heading', { level: 1, name: `${HANDBOOK.title} (copy)` }).waitFor()
  await page.getByRole('main').getByText('Last sentence.').waitFor()
})
