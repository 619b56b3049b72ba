/*
 * Edits custom fields in the gallery's table of row cells and checks the value, the label and the
 * focus that remain. The first test visits one field after another by keyboard; the second follows
 * the tags of a single field through its picker, a chip's menu and the dialog that edits the tags.
 * Both find their fields through the cell function that showCells returns, which looks a row up by
 * the field's name. A later step often depends on an earlier one, as with the seats that go from
 * 640 to 641.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

/**
 * Loads the gallery by changing the hash and reloading, then adds the cell function to what
 * signedOutApp returned. Columns count from zero, so the default of 1 is the second cell in a row.
 */
async function showCells() {
  const fixture = await signedOutApp()
  await fixture.page.evaluate((hash) => history.replaceState(null, '', hash), '#gallery/custom-fields')
  await fixture.page.reload()
  const table = fixture.page.getByRole('table', { name: 'Row cells' })
  /** The cell of a field that holds a value. */
  const cell = (field: string, column = 1) => table.getByRole('row', { name: field }).getByRole('cell').nth(column)
  await table.waitFor()
  return { ...fixture, cell }
}
/**
 * Returns the unfinished poll, so the caller adds the matcher and must await it.
 */
const expectText = (box: Locator) => expect.poll(() => box.inputValue())

test('by keyboard: every type of custom field is changed and cleared in its cell', async () => {
  const { page, cell } = await showCells()
  await expectAccessible(page)
  // Contrast depends on the colours, so the same screen is checked again in the dark scheme.
  await page.emulateMedia({ colorScheme: 'dark' })
  await expectAccessible(page)

  // Enter keeps the place in the Tab order.
  const drawing = cell('Drawing').getByRole('textbox')
  await drawing.focus()
  // Selects the old text, so that the typing replaces it.
  await press(page, 'ControlOrMeta+a')
  await page.keyboard.type('B-7')
  await press(page, 'Enter', 'Tab')
  // After Enter, Tab must go on to the next column's box and not start again from the top of the
  // page.
  await expectFocusOn(cell('Drawing', 2).getByRole('textbox'))
  await expectText(drawing).toBe('B-7')

  const seats = cell('Seats').getByRole('spinbutton')
  await seats.focus()
  await press(page, 'End')
  // A number field takes an "e", since 1e5 is a number, but "640e" isn't one. Leaving the box must
  // bring up the message, and Escape later brings 640 back.
  await page.keyboard.type('e')
  await press(page, 'Tab')
  await cell('Seats').getByRole('alert').getByText('must be a number').waitFor()
  await seats.focus()
  await press(page, 'Escape')
  await expectText(seats).toBe('640')
  await seats.focus()
  await press(page, 'ArrowUp', 'Enter')
  await expectText(seats).toBe('641')
  await seats.hover()
  await seats.focus()
  // A browser can change a focused number field when the wheel turns over it. Here the pointer is
  // on the box and the box has the focus, and 641 must stay.
  await page.mouse.wheel(0, 40)
  await expectText(seats).toBe('641')

  await button(cell('Findings'), /^Findings: An echo/).press('Enter')
  // The caret has to start at the end of the existing text, or "Twice." would land elsewhere in
  // the label checked below.
  await page.keyboard.type(' Twice.')
  await expectAccessible(page)
  await press(page, 'Tab')
  await expectFocusOn(button(cell('Findings'), 'Findings: An echo. It comes late. Twice.'))

  await button(cell('Progress'), 'Progress: 60').press('Enter')
  await expectFocusOn(page.getByRole('slider'))
  // PageUp moves the slider by ten, from 60 to 70, and Enter saves it.
  await press(page, 'PageUp')
  await expectAccessible(page)
  await press(page, 'Enter')
  await expectFocusOn(button(cell('Progress'), 'Progress: 70'))

  const approved = cell('Approved').getByRole('checkbox')
  await approved.press('Shift+Space')
  // The third state of a checkbox exists only as a DOM property, with no HTML attribute, so it is
  // read in the page.
  await expect.poll(() => approved.evaluate((box: HTMLInputElement) => box.indeterminate)).toBe(true)

  await button(cell('Reviewer'), 'Reviewer: Theo Brandt. Edit').press('Enter')
  await page.keyboard.type('Ada')
  await press(page, 'Tab', 'Enter')
  await expectFocusOn(button(cell('Reviewer'), 'Reviewer: Ada Lindqvist. Edit'))

  await button(cell('Site visit'), 'Site visit, 2026-12-24').press('Enter')
  // One step left is one day earlier: the 24th becomes the 23rd.
  await press(page, 'ArrowLeft', 'Enter')
  await expectFocusOn(button(cell('Site visit'), 'Site visit, 2026-12-23'))

  await button(cell('Model'), /^Model: Sound model/).press('Enter')
  // Clears the value. A field without one has a button that carries just the field's name.
  await press(page, 'Delete', 'Enter')
  await expectFocusOn(button(cell('Model'), 'Model'))
})

test('tags are picked, added, renamed and managed, and a refused one says why', async () => {
  const { page, cell } = await showCells()
  // The tags are in the row's first cell, hence column 0.
  const areas = cell('Areas', 0)
  const search = page.getByRole('textbox', { name: 'Find or add a tag' })
  await button(areas, 'Edit Areas').press('Enter')
  await expectFocusOn(search)
  await press(page, 'ArrowDown', 'Enter')
  await areas.getByTestId('labels-list-chip-stage').waitFor()
  await search.fill('Foyer')
  await expectAccessible(page)
  // No tag has this name yet, so Enter adds it and picks it in one step. The search box is then
  // empty for the next one.
  await press(page, 'Enter')
  await page.getByRole('option', { name: 'Foyer', selected: true }).waitFor()
  await expectText(search).toBe('')
  await search.fill('Refused')
  await press(page, 'Enter')
  await page.getByRole('alert').getByText("Couldn't add that option.").waitFor()
  // A refused tag stays in the box, so the user needn't type it again.
  await expectText(search).toBe('Refused')
  await press(page, 'Escape', 'Escape')
  await expectFocusOn(button(areas, 'Edit Areas'))

  await areas.getByTestId('labels-list-chip-stage').click()
  await page.getByRole('textbox', { name: 'Tag name' }).fill('Platform')
  await expectAccessible(page)
  // A press outside the menu saves the new name, without Enter.
  await page.getByRole('heading', { name: 'Gallery' }).click()
  await areas.getByText('Platform').waitFor()

  await areas.getByText('Platform').click()
  await button(page, 'Remove from task').click()
  await expect.poll(() => areas.getByText('Platform').count()).toBe(0)

  await button(areas, 'Edit Areas').click()
  await button(page, 'Edit tags…').click()
  const dialog = page.getByRole('dialog', { name: 'Edit tags — Areas' })
  await button(dialog, 'Add tag').click()
  // Typed straight away, so the new tag's name box must have received the focus from "Add tag".
  await page.keyboard.type('Roof')
  await button(dialog, /^Color for Roof/).click()
  await expectAccessible(page)
  await page.getByRole('radio', { name: 'Purple' }).click()
  await button(dialog, 'Save').click()
  await dialog.waitFor({ state: 'detached' })
  // The new tag must be on offer in the cell's picker too, not just in the dialog.
  await button(areas, 'Edit Areas').click()
  await page.getByRole('option', { name: 'Roof' }).waitFor()
})
