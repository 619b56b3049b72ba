/*
 * Uses the calls screen around the list itself: the agenda in its three sizes, the later days, and
 * the boards of scored calls. Joining a meeting is checked by the link that the app asks the
 * system to open. The board test goes into a call and back, then steps through the weeks of the
 * standups, to see that filters, focus and loading states hold up.
 */
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { addMeeting, inMinutes } from '../meetings/add-meeting'
import { signedInApp } from '../signed-in-app'
import { inTheMorning } from './in-the-morning'

const LINK = 'https://meet.example.com/survey'

test('a meeting is joined from each size of the agenda, and from the later days', async () => {
  const { page, app, platform } = await signedInApp(inTheMorning())
  const agenda = page.getByRole('region', { name: 'Agenda', exact: true })
  async function join(place: typeof agenda, title: string) {
    // The full day shows the same meeting in two regions, each with its own button, so the search
    // is limited to one place; otherwise it would match both and fail.
    await place.getByRole('button', { name: `Join ${title}` }).click()
    // Comparing the whole list also catches a link that is opened twice by one click.
    expect(await app.takeRecorded('shell.openExternal')).toEqual([LINK])
  }
  await agenda.getByRole('list', { name: 'Next meetings' }).waitFor()
  await addMeeting(app, platform, { title: 'Survey', startsAt: inMinutes(15), meetingUrl: LINK })
  await join(agenda, 'Survey')

  await agenda.getByRole('button', { name: 'Minimize the agenda' }).click()
  await agenda.getByRole('button', { name: 'Show the next three' }).waitFor()
  await join(agenda, 'Survey')

  await agenda.getByRole('button', { name: 'Show the full day' }).click()
  await join(agenda.getByRole('region', { name: 'Up next' }), 'Survey')
  await join(agenda.getByRole('region', { name: 'The day' }), 'Survey')
  await expectAccessible(page)
  await agenda.getByRole('button', { name: 'Recorded: Harbour Hall: the echo' }).click()
  await page.getByRole('button', { name: 'Back to calls' }).click()
  // The button's accessible name includes the call's title, but its visible text is just
  // "Recorded", and that is what `textContent` returns.
  await expect.poll(() => page.locator(':focus').textContent()).toBe('Recorded')

  // 24 * 60 is 1,440 minutes, the same time tomorrow, so the meeting belongs under "Upcoming" and
  // not in today's agenda.
  await addMeeting(app, platform, { title: 'Walk', startsAt: inMinutes(24 * 60), meetingUrl: LINK })
  await page.getByRole('button', { name: /^Upcoming/ }).click()
  await join(page.getByRole('main'), 'Walk')
})

test('a board is filtered, a call is opened from it, and the way back keeps the filters', async () => {
  const { page } = await signedInApp()
  const rows = page.getByRole('region', { name: 'Scored calls' }).locator('tbody tr')
  await page.getByRole('button', { name: /^Client calls/ }).click()
  await rows.first().waitFor()
  await page.getByRole('searchbox', { name: 'Search the scored calls' }).fill('harbour')
  await expect.poll(() => rows.filter({ hasNotText: 'Harbour Hall' }).count()).toBe(0)
  await expectAccessible(page)

  // The second row is used because a focus that merely falls back to the first row on return would
  // then be noticed.
  const title = await rows.nth(1).getByRole('button').textContent()
  await rows.nth(1).getByRole('button').press('Enter')
  await page.getByRole('link', { name: /^Grade . on the scorecard Client calls/ }).waitFor()
  await page.getByRole('button', { name: 'Back to the dashboard' }).click()
  await expect.poll(() => page.locator(':focus').textContent()).toBe(title)
  expect(await page.getByRole('searchbox').inputValue()).toBe('harbour')

  await page.getByRole('button', { name: /^Team standups/ }).click()
  // There is no week after the current one, so the disabled button shows that the board starts
  // there.
  await page.getByRole('button', { name: 'Next week', disabled: true }).waitFor()
  await page.getByRole('button', { name: 'Previous week' }).click()
  await page.getByRole('button', { name: 'Next week', disabled: false }).waitFor()
  await page.getByRole('region', { name: 'People' }).waitFor()
  // Older content stays on screen, faded, while the new week loads; the accessibility check has to
  // wait for the settled page.
  await expect.poll(() => page.locator('.opacity-60[aria-busy]').count()).toBe(0)
  await expectAccessible(page)
})
