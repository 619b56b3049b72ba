import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { headingOf, openCortex } from '../cortex/open-cortex'
import { expectAccessible } from '../expect-accessible'
import { openInbox, viewEntry } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { openPane } from './open-pane'

const STILL = { app: { reducedMotion: true } }
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a folder is restricted, a citation is followed, and a filing is undone', async () => {
  const { page, platform } = await signedInApp(STILL)
  const library = cortexStore(platform).libraryOf(platform.company.workspaces.tidewell)
  const handbookId = [...library.folders.values()].find(({ name }) => name === 'Handbook')?.id ?? ''

  await openCortex(page, 'Company', 'Handbook')
  await button(page, 'Share').click()
  await page.getByRole('radio', { name: /^Everyone/ }).press('ArrowDown')
  const addField = page.getByRole('searchbox', { name: 'Add people' })
  await addField.fill('chloe')
  await page.getByText('Nobody else in the workspace matches.').waitFor()
  await addField.fill('idr')
  await button(page, PEOPLE.idris.name).click()
  await button(page, `Remove ${PEOPLE.idris.name}`).waitFor()
  await expectAccessible(page)
  await button(page, 'Done').click()
  expect([PEOPLE.idris, PEOPLE.priya].map((person) => library.canSee({ person }, handbookId))).toEqual([true, false])

  await page.getByRole('searchbox').fill('when do we bid')
  const answer = page.getByRole('region', { name: 'Knowledge search result' })
  await answer.getByRole('button', { name: 'Source 1: When we bid' }).waitFor()
  await expectAccessible(page)
  await answer.getByRole('link', { name: 'When we bid' }).click()
  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByText('Tenders').waitFor()

  await openInbox(page)
  await viewEntry(page, 'Sent').click()
  const filing = page.getByRole('listitem').filter({ hasText: /board minutes/i })
  await filing.getByRole('button', { name: 'Undo' }).click()
  await button(page, 'Undo anyway').click()
  await filing.getByText('Undone').waitFor()
  expect(library.folders.get(library.documents.get('board-minutes-autumn')?.folderId ?? '')?.name).toBe('Company')
})

test('facts are verified, edited and added, and are so when the pane is opened again', async () => {
  const { page } = await signedInApp(STILL)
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
  await button(page, 'Add a fact').waitFor()
  await expectAccessible(page)

  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button', { name: 'Company' }).click()
  await headingOf(page, 'Company').waitFor()
  await page
    .getByRole('main')
    .getByRole('button', { name: /^Agent memory/ })
    .click()
  await page.getByText('Sunniva wants costs in euros.').waitFor()
  await page.getByRole('radio', { name: 'Pending 6' }).press('ArrowRight')
  await page.getByText('The lab closes at five.').waitFor()
  await page.getByText('Harbour Hall’s board meets').waitFor()
})
