/*
 * Makes the refresh of three lists fail and then succeed, and compares the position of one row
 * before and after. The areas are opened once beforehand, so that their rows are already loaded
 * when the platform starts to refuse.
 */
import { expect, test } from 'vitest'
import { chatEntry, openChatArea } from '../chat/chat-screen'
import { button, returnAfterMinutes } from '../controls'
import { areaEntry, openerOf, openInbox, QUESTION } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle } from '../tasks/list-rows'

test('no row moves when its list couldn’t be refreshed, nor once it could', async () => {
  const { page, platform } = await signedInApp()
  await page.evaluate(returnAfterMinutes)
  await openChatArea(page)
  await openList(page, 'Harbour Hall', 'Main hall')
  await openInbox(page)

  const note = page.getByText(/^Couldn['’]t refresh/)
  const lists = [
    ['Inbox', openerOf(page, QUESTION)],
    ['Tasks', rowTitle(page, 'Scan the hall')],
    ['Chat', chatEntry(page, 'Studio day')],
  ] as const
  for (const [area, row] of lists) {
    platform.faults.add({ kind: 'refuse', status: 502, code: 'bad_gateway', path: '/api/desktop/' })
    await areaEntry(page, area).click()
    await expect
      .poll(
        async () => {
          // The count is taken before the event is sent, so a focus shows its effect in the next
          // round, a second later.
          const notes = await note.count()
          // After two minutes elsewhere.
          if (notes === 0) await page.evaluate(() => void window.dispatchEvent(new Event('focus')))
          return notes
        },
        { interval: 1_000 }, // Each focus starts the read anew.
      )
      .toBeGreaterThan(0)
    // Measured while the note is still showing. If the note took up room in the list, the row
    // would have another position once it's gone.
    const place = await row.boundingBox()
    platform.faults.clear()
    await button(page, 'Try again').first().click()
    await page.evaluate(() => void window.dispatchEvent(new Event('online'))) // For the note of another list.
    await expect.poll(() => note.count()).toBe(0)
    expect(await row.boundingBox()).toEqual(place)
  }
})
