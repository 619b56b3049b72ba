/*
 * Drags tasks within and between columns and lists, by mouse and by keys, and compares the order
 * on the page with the status, list or position that the platform stores. A mouse drag is left in
 * the air by holdOver, so the test itself decides whether it ends in a release, an Escape or a
 * lost window. The expected orders build on one another: each follows from the drags before it, so
 * a step can't be taken out alone. The last test uses a list of 129 tasks, where scrolling and
 * paging come into play.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, expectFocusOn, press } from '../controls'
import { signedInApp } from '../signed-in-app'
import { column, holdOver, openBoard, titlesIn } from './board-cards'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openList, rowTitle, taskRow } from './list-rows'
import { openTasks, treeRow } from './spaces-tree'

const ORCHESTRA = 'Book the orchestra for a listening test'
const FABRIC = 'Order fabric samples for the seats'
const VENTILATION = 'Check the ventilation noise with the hall empty'
const REFLECTOR = 'Agree on the stage reflector height'
const REVIEW = 'Design review with the architects'
const ORGAN = 'Ask whether the organ stays where it is'

const grip = (page: Page, title: string) => button(page, `Move ${title}`)
const tickBox = (page: Page, title: string) => page.getByRole('checkbox', { name: `Select ${title}` })
const told = (page: Page, text: string) => page.getByText(text).first().waitFor({ state: 'attached' })
/**
 * Polls because the order settles some time after a drop. The whole array must match, so a card
 * too many fails as well as a wrong order.
 */
const expectTitles = (within: Locator, titles: string[]) => expect.poll(() => titlesIn(within)).toEqual(titles)

/**
 * The wait for aria-pressed keeps the arrows from being sent before the card is picked up. The
 * last key decides the outcome: Space or Enter drops, Escape cancels, and with neither the drag
 * stays open.
 */
async function dragByKeys(handle: Locator, ...keys: string[]) {
  await handle.press('Space')
  await handle.and(handle.page().locator('[aria-pressed="true"]')).waitFor()
  await press(handle.page(), ...keys)
}

test('cards are moved by mouse and by keyboard, a status is removed, and a restart finds it all so', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  await openBoard(page, 'Harbour Hall', 'Main hall')
  await expectTasksAccessible(page)
  const toDo = column(page, 'open')

  await holdOver(rowTitle(page, ORCHESTRA), column(page, 'needs_revision'))
  await page.mouse.up()
  // A point at 0.2 of the height lies in the upper part of FABRIC, so REFLECTOR lands above it.
  // ORCHESTRA has already left the column, which puts REFLECTOR at the top.
  await holdOver(rowTitle(page, REFLECTOR), taskRow(page, FABRIC), { y: 0.2 })
  await page.mouse.up()
  await expectTitles(toDo, [REFLECTOR, FABRIC, VENTILATION, REVIEW, ORGAN])

  // Escape ends the drag and nothing else, and the release on the card doesn't open it.
  await tickBox(page, FABRIC).click()
  await holdOver(rowTitle(page, REVIEW), rowTitle(page, REVIEW), { x: 0.8 })
  await press(page, 'Escape')
  await told(page, `Moving ${REVIEW} was cancelled.`)
  await page.mouse.up()
  await page.getByText('1 selected').waitFor()
  // With no drag under way, the same key now clears the selection that the first Escape left
  // alone.
  await press(page, 'Escape')
  await page.getByText('1 selected').waitFor({ state: 'detached' })

  // The release may go to another window. The next click is one like any other.
  await holdOver(rowTitle(page, FABRIC), column(page, 'needs_revision'))
  // The button is never released here, so the next release that the page sees belongs to the click
  // on the tick box. It must tick REVIEW, not finish the old drag.
  await page.evaluate(() => dispatchEvent(new Event('blur')))
  await told(page, `Moving ${FABRIC} was cancelled.`)
  await tickBox(page, REVIEW).click()
  await page.getByText('1 selected').waitFor()
  await press(page, 'Escape')
  await page.getByText('1 selected').waitFor({ state: 'detached' })

  // ORGAN stands last, after VENTILATION and REVIEW, so two steps up put it above VENTILATION.
  // REVIEW then leaves for the next column, which gives the order expected after the restart:
  // REFLECTOR, FABRIC, ORGAN, VENTILATION.
  await dragByKeys(grip(page, ORGAN), 'ArrowUp', 'ArrowUp', 'Enter')
  await told(page, `${ORGAN} dropped above ${VENTILATION}.`)
  await dragByKeys(grip(page, REVIEW), 'ArrowRight', 'Space')
  await expectFocusOn(button(column(page, 'in_progress'), `Move ${REVIEW}`))
  await button(page, 'Move column Done').press('ArrowLeft')
  await told(page, 'Moved column Done')

  await button(page, 'List').click()
  await button(page, 'Options for To do').press('Enter')
  await page.getByRole('menuitem', { name: 'Edit statuses' }).press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Edit statuses' })
  // This drag is called off, so To do must still be the first column after the restart.
  await dragByKeys(button(dialog, 'Move To do'), 'ArrowDown', 'Escape')
  await dragByKeys(button(dialog, 'Move Cancelled'), 'ArrowUp', 'ArrowUp', 'Space')
  await button(dialog, 'Delete Needs revision').press('Enter')
  await button(dialog, 'Save').press('Enter')
  // A status in use can't go until its tasks have a new one. ORCHESTRA is one of the two; FABRIC's
  // drag to this column was cancelled, and had it landed, the label would say 3.
  await dialog.getByLabel('Move 2 tasks from Needs revision to').selectOption('In progress')
  await expectTasksAccessible(page)
  await button(dialog, 'Reassign & apply').press('Enter')
  await told(page, 'Statuses updated')
  expect(taskTitled(platform, ORCHESTRA).status).toBe('in_progress')

  await app.quit()
  const { page: restarted } = await relaunch()
  await openBoard(restarted)
  await expectTitles(column(restarted, 'open'), [REFLECTOR, FABRIC, ORGAN, VENTILATION])
  expect(await titlesIn(column(restarted, 'in_progress'))).toContain(REVIEW)
  const keys = await restarted
    .locator('[data-column-key]')
    .evaluateAll((columns) => columns.map((one) => one.getAttribute('data-column-key')))
  expect(keys).toEqual(['open', 'in_progress', 'cancelled', 'done'])
})

test('three ticked rows go to another list and come back, by mouse and by keyboard', async () => {
  const { page, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const toDo = page.getByRole('group', { name: 'To do' })
  // A function, so that each call reads the lists afresh from the platform.
  const listsOfThree = () => [ORCHESTRA, FABRIC, VENTILATION].map((title) => taskTitled(platform, title).list.name)

  await tickBox(page, ORCHESTRA).click()
  // Shift takes the range from the last tick, so FABRIC in between is selected too, and dragging
  // its grip carries all three.
  await tickBox(page, VENTILATION).click({ modifiers: ['Shift'] })
  await holdOver(grip(page, FABRIC), treeRow(page, 'Rehearsal rooms'))
  await page.mouse.up()
  await told(page, 'Moved 3 tasks to Rehearsal rooms')
  expect(listsOfThree()).toEqual(Array(3).fill('Rehearsal rooms'))
  await press(page, 'Control+z')
  // Undo must restore the places as well as the list: the three are back at the top in their old
  // order.
  await expectTitles(toDo, [ORCHESTRA, FABRIC, VENTILATION, REFLECTOR, REVIEW, ORGAN])

  // The move and its undo have left nothing ticked. Otherwise Space would untick these rows.
  for (const title of [ORCHESTRA, FABRIC, VENTILATION]) await tickBox(page, title).press('Space')
  await expectTasksAccessible(page)
  await button(page, 'Move to list').press('Enter')
  await page.keyboard.type('Tenders\n')
  await told(page, 'Moved 3 tasks to Tenders')
  await press(page, 'Control+z')
  await expectTitles(toDo, [ORCHESTRA, FABRIC, VENTILATION, REFLECTOR, REVIEW, ORGAN])

  // Two steps down take ORCHESTRA past FABRIC and VENTILATION. ORGAN is then dropped on the upper
  // part of FABRIC, now the first row, and so becomes the first itself.
  await dragByKeys(grip(page, ORCHESTRA), 'ArrowDown', 'ArrowDown', 'Space')
  await told(page, `Moved “${ORCHESTRA}”`)
  await holdOver(grip(page, ORGAN), taskRow(page, FABRIC), { x: 0.2, y: 0.2 })
  await page.mouse.up()
  await told(page, `Moved “${ORGAN}”`)
  await expectTitles(toDo, [ORGAN, FABRIC, VENTILATION, ORCHESTRA, REFLECTOR, REVIEW])
})

test('a drag that scrolls lands under the pointer, a column pages, and a filter is saved', async () => {
  const { page, platform } = await signedInApp()
  await openBoard(page, 'Harbour Hall', 'Seat measurements')
  const board = page.locator('[data-board-scroll]')
  const toDo = column(page, 'open')
  const first = 'Measure row 1, seat 1'

  // Held close to the lower edge, the card makes the board scroll by itself. Moving the pointer to
  // the middle, below, ends that before the release.
  await holdOver(rowTitle(page, first), board, { x: 0.15, y: 0.97 })
  // The board scrolls a few pixels a frame, and a loaded machine has few frames.
  await expect.poll(() => board.evaluate(({ scrollTop }) => scrollTop), { timeout: 90_000 }).toBeGreaterThan(1_000)
  const { x = 0, y = 0, height = 0 } = (await board.boundingBox()) ?? {}
  const pointer = { x: x + 150, y: y + height / 2 }
  await page.mouse.move(pointer.x, pointer.y, { steps: 4 })
  await page.mouse.up()
  // Measured in card heights, from the card's middle to the pointer. For a card 80 pixels high, 90
  // pixels away gives 1.125 and passes, while 100 gives 1.25 and doesn't. A card that isn't drawn
  // gives NaN, which is below no limit, so the poll goes on.
  const distanceFromPointer = async () => {
    const card = await taskRow(page, first).boundingBox()
    return card ? Math.abs(card.y + card.height / 2 - pointer.y) / card.height : Number.NaN
  }
  await expect.poll(distanceFromPointer).toBeLessThan(1.2)
  await expect
    .poll(() => taskTitled(platform, first).position)
    .toBeGreaterThan(taskTitled(platform, 'Measure row 1, seat 20').position)

  // The pattern accepts whatever number is loaded so far. Bringing the count into view is what
  // makes the column load more, up to 100.
  await toDo.getByText(/^\d+ of 129$/).scrollIntoViewIfNeeded()
  await toDo.getByText('100 of 129').waitFor()
  const { x: left = 0, width = 0 } = (await toDo.boundingBox()) ?? {}
  await page.mouse.click(left + width + 6, pointer.y) // Between two columns.
  const before = await board.evaluate(({ scrollTop }) => scrollTop)
  await press(page, 'PageUp')
  await expect.poll(() => board.evaluate(({ scrollTop }) => scrollTop)).toBeLessThan(before)

  // The search matches part of a title, so it takes in seat 1 as well as seats 11 and 18. The
  // status filter leaves the last two, and seat 1 shows again once the filter is closed.
  await page.getByRole('searchbox', { name: 'Search this board' }).fill('row 2, seat 1')
  await button(page, 'Quick filter').click()
  await page.getByRole('menuitemcheckbox', { name: 'Needs revision' }).click()
  await expectTitles(board, ['Measure row 2, seat 11', 'Measure row 2, seat 18'])
  await button(page, 'Saved filters').click()
  await page.getByRole('textbox', { name: 'Filter name' }).fill('Redo')
  await press(page, 'Enter')
  await page.getByRole('menuitemradio', { name: 'Redo', checked: true }).waitFor()
  await expectTasksAccessible(page)
  await press(page, 'Escape', 'Escape')
  await button(page, 'Close: saved filter Redo').click()
  await rowTitle(page, 'Measure row 2, seat 1').waitFor()

  // The lists of this folder differ in their statuses, and the keyboard skips a column that refuses the card.
  await openTasks(page, 'Ostrava Conservatory')
  await column(page, 'booked').waitFor()
  await dragByKeys(grip(page, 'Plan the final measurement'), 'ArrowRight')
  await told(page, 'Plan the final measurement will go to In progress.')
})
