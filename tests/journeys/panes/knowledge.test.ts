/*
 * Checks that what an admin does to the company's knowledge lasts and reaches others. The first
 * test shares a folder, follows a search answer to its source, undoes a filing and then signs in
 * as a colleague in the same window. The second changes facts in the Agent memory pane and reopens
 * it. Places are left and entered again on purpose, so that the screens have to show what was kept
 * and not just what was typed.
 */
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { button } from '../controls'
import { cardOf, openCortex } from '../cortex/open-cortex'
import { expectAccessible } from '../expect-accessible'
import { areaEntry, viewEntry } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { adminApp } from './admin-app'
import { openPane, reopenPane } from './open-pane'

test('a citation is followed, a filing is undone, and a restricted folder is gone for a colleague', async () => {
  const { page } = await adminApp()

  await openCortex(page, 'Company', 'Handbook')
  // A low window leaves the sharing dialog little room, which puts the check for the found person
  // to the test.
  await page.setViewportSize({ width: 1280, height: 480 })
  await button(page, 'Share').click()
  await page.getByRole('radio', { name: /^Everyone/ }).press('ArrowDown')
  const addField = page.getByRole('searchbox', { name: 'Add people' })
  await addField.fill('chloe')
  await page.getByText('Nobody else in the workspace matches.').waitFor()
  await addField.fill('idr')
  const found = button(page, PEOPLE.idris.name)
  // True if the topmost element at the person's centre is the person or lies within it. Outside
  // the viewport there is no such element, and contains(null) is false.
  const isInSight = (person: Element) => {
    const { x, y, width, height } = person.getBoundingClientRect()
    return person.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  await expect.poll(() => found.evaluate(isInSight)).toBe(true)
  await found.click()
  await button(page, `Remove ${PEOPLE.idris.name}`).waitFor()
  await expectAccessible(page)
  await button(page, 'Done').click()
  // Opened a second time, the dialog must still list the person.
  await button(page, 'Share').click()
  await button(page, `Remove ${PEOPLE.idris.name}`).waitFor()
  await button(page, 'Done').click()
  await page.setViewportSize({ width: 1280, height: 800 })

  await page.getByRole('searchbox').fill('when do we bid')
  const answer = page.getByRole('region', { name: 'Knowledge search result' })
  await answer.getByRole('button', { name: 'Source 1: When we bid' }).waitFor()
  await expectAccessible(page)
  await answer.getByRole('link', { name: 'When we bid' }).click()
  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByText('Tenders').waitFor()

  await areaEntry(page, 'Inbox').click()
  await viewEntry(page, 'Sent').click()
  // A locator searches anew at every use, so this one still works after the view has been left and
  // opened again.
  const filing = page.getByRole('listitem').filter({ hasText: /board minutes/i })
  await filing.getByRole('button', { name: 'Undo' }).click()
  // The first Undo only asks; this press goes through with it.
  await button(page, 'Undo anyway').click()
  await filing.getByText('Undone').waitFor()

  await areaEntry(page, 'Cortex').click()
  await page.getByRole('searchbox').fill('board minutes, autumn')
  // The document itself must still be found after the undo, under Company.
  await page.getByRole('button', { name: /^Board minutes, autumn Company Edited/ }).waitFor()
  await areaEntry(page, 'Inbox').click()
  await viewEntry(page, 'Sent').click()
  await filing.getByText('Undone').waitFor()

  await page.evaluate(() => vemra.auth.signOut())
  // The old screens must be gone before the next sign-in, or later steps could find the admin's.
  await page.getByRole('navigation', { name: 'Main' }).waitFor({ state: 'detached' })
  await signInAs(page, PEOPLE.priya)
  await openCortex(page, 'Company')
  // count() doesn't wait. Once Onboarding is there the list has loaded, so a count of 0 means that
  // Handbook is really absent.
  await cardOf(page, 'Onboarding').waitFor()
  expect(await cardOf(page, 'Handbook').count()).toBe(0)
})

test('facts are verified, edited and added, and are so when the pane is opened again', async () => {
  const { page } = await adminApp()
  await openPane(page, 'Agent memory')
  await button(page, 'Verify').first().press('Enter')
  await page.getByText('Fact verified.').waitFor()
  await button(page, 'Edit').first().press('Enter')
  await page.getByRole('textbox', { name: 'Fact', exact: true }).fill('Sunniva wants costs in euros.')
  await button(page, 'Save').press('Enter')
  await page.getByText('Fact updated.').waitFor()
  await button(page, 'Add a fact').press('Enter')
  await page.getByRole('textbox', { name: 'New fact' }).fill('The lab closes at five.')
  await button(page, 'Add fact').press('Enter')
  // The button returns when the form has closed, which shows that the fact was taken.
  await button(page, 'Add a fact').waitFor()
  await expectAccessible(page)

  await reopenPane(page, 'Agent memory')
  await page.getByText('Sunniva wants costs in euros.').waitFor()
  // The count is part of the name, so this step also fails if the number of pending facts is off.
  // The arrow key moves on to the next filter.
  await page.getByRole('radio', { name: 'Pending 6' }).press('ArrowRight')
  await page.getByText('The lab closes at five.').waitFor()
  await page.getByText('Harbour Hall’s board meets').waitFor()
})
