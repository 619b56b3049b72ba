/*
 * Takes the calls page through two journeys, each in its own signed-in app, so that nothing
 * carries over between them. The first puts a meeting on the platform, sends the notetaker to it
 * by link, and then gives the same link in another form to see it turned down. The second makes a
 * tag out of a filter search, lets it be given to older calls, and filters the list by it.
 */
import { expect, test } from 'vitest'
import { meetingStore } from '../../../stand_in/platform/meetings/meetings-domain'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'

test('the notetaker is sent by a link once, and its call appears', async () => {
  const { page, platform } = await signedInApp()
  const meetingUrl = 'https://zoom.us/j/8123456789'
  // The meeting has to be stored before its link is typed, because the dialog names it from the
  // calendar. It starts two hours from now (7,200,000 ms).
  meetingStore(platform).add({ title: 'Organ loft survey', startsAt: Date.now() + 7_200_000, meetingUrl })
  const link = page.getByRole('textbox', { name: 'Meeting link' })

  await page.getByRole('button', { name: 'Send notetaker' }).click()
  // The typed link carries a query that the stored one lacks, and must still find the meeting.
  await link.fill(`${meetingUrl}?pwd=secret`)
  await page.getByText('In your calendar: Organ loft survey').waitFor()
  await expectAccessible(page)
  await link.press('Enter')
  await page.getByText('The notetaker is on its way to “Organ loft survey”.').waitFor()
  await page.getByRole('article').filter({ hasText: 'Organ loft survey' }).waitFor()

  await page.getByRole('button', { name: 'Send notetaker' }).click()
  // The same meeting without scheme or query and with a host in capitals, so a plain comparison of
  // the texts would send a second notetaker.
  await link.fill('ZOOM.us/j/8123456789')
  await link.press('Enter')
  await page.getByText('The notetaker is already in this meeting.').waitFor()
})

test('a tag is made from the filter, older calls get it, and it filters the list', async () => {
  const { page } = await signedInApp()
  await page.getByRole('button', { name: 'Filter' }).click()
  await page.getByRole('searchbox', { name: 'Find a filter' }).fill('Noor')
  await page.getByRole('button', { name: 'Create tag Noor' }).click()
  await page.getByRole('textbox', { name: 'Description' }).fill('Talks with Noor.')
  await page.getByRole('checkbox', { name: 'Also look at older calls' }).check()
  await page.getByRole('button', { name: 'Create tag' }).click()
  await page.getByRole('tab', { name: 'Tags 5' }).waitFor()

  await page.getByText('40 calls from before').waitFor()
  await page.getByRole('button', { name: 'Tag older calls' }).click()
  await page.getByText('All older calls have been looked at.').waitFor()
  await page.getByRole('tab', { name: /^Recordings/ }).click()
  await page.getByRole('tab', { name: 'Tags 5' }).click()
  await page.locator('table[aria-busy=false]').waitFor()
  await expectAccessible(page)

  await page.getByRole('button', { name: 'Noor', exact: true }).click()
  // An empty list would pass this too, which is why the next line waits for a card.
  await expect.poll(() => page.getByRole('article').filter({ hasNotText: 'Noor' }).count()).toBe(0)
  await page.getByRole('article').first().waitFor()
})
