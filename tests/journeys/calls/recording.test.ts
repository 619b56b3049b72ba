/*
 * Plays recordings in the app and checks that the media element and the transcript keep in step.
 * Each test gets a fresh platform and page from the hook, and the helpers at the end read that
 * shared page. Tests act on the media element directly to jump or to read its state, and poll for
 * the result, since playback and scrolling take their time. Faults and expired links are set on
 * the platform behind the same app.
 */
import type { Locator, Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { recordingLinks } from '../../../stand_in/platform/calls/recording/recording-routes'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openCall } from './open-call'

/**
 * Both are replaced before each test and read by the helpers below, so these tests can't run side
 * by side.
 */
let platform: Platform
let page: Page
beforeEach(async () => {
  ;({ platform, page } = await signedInApp({ app: { reducedMotion: true } }))
})

test('a recording plays from the line whose time is clicked, and the transcript follows it until somebody scrolls away', async () => {
  await openCall(page, 'Measurement review')
  await expectAccessible(page)

  const line = transcriptLine('Then it is the new seats')
  await timeOf(line).click()
  await expect.poll(() => media((element) => !element.paused)).toBe(true)
  await expect.poll(() => line.getAttribute('aria-current')).toBe('time')

  await media((element) => {
    element.currentTime = 20 * 60
  })
  // Looked up again at each use, so it stands for whichever line is playing at that moment.
  const later = page.locator('li[aria-current=time]')
  // The line being spoken at minute 20 started somewhat earlier, so a start after minute 19
  // (1,140,000 ms) is enough.
  await expect.poll(async () => Number(await later.getAttribute('data-start-ms'))).toBeGreaterThan(19 * 60_000)
  await expect.poll(isCentred).toBe(true)

  await page.getByRole('region', { name: 'Transcript' }).hover()
  await page.mouse.wheel(0, -4000)
  await expect.poll(() => later.count()).toBe(0)
  // After the scroll away no line was marked as playing. A jump to another time must bring the
  // playing line back to the centre.
  await media((element) => {
    element.currentTime = 25 * 60
  })
  await expect.poll(isCentred).toBe(true)

  const transcript = page.getByRole('region', { name: 'Transcript' })
  // The number of lines in the whole transcript, which is also the position of the last one. “End”
  // must bring that line into the page, and “Home” the line at position 1.
  const count = await later.getAttribute('aria-setsize')
  async function goTo(key: 'Home' | 'End', number: string | null) {
    await transcript.press(key)
    await transcript.locator(`[aria-posinset="${number}"]`).waitFor()
  }
  await goTo('End', count)
  await goTo('Home', '1')
  // Three clicks select the whole paragraph. The selection must outlast the scroll to the other
  // end, where its line is far out of view.
  await transcriptLine('I have put the curves').getByRole('paragraph').last().click({ clickCount: 3 })
  await goTo('End', count)
  expect(await page.evaluate(() => String(getSelection()))).toMatch(/^I have put the curves/)
})

test('a search shows the lines that match, and a click on the time of one plays it in its place', async () => {
  await openCall(page, 'Measurement review')
  await page.getByRole('button', { name: 'Search the transcript' }).click()
  // Typed without choosing a field, so the search must have taken the focus. The capitals must
  // match small letters.
  await page.keyboard.type('BLANKETS')
  await expect.poll(() => page.getByRole('region', { name: 'Transcript' }).getByRole('button').count()).toBe(2)
  await expectAccessible(page)

  await timeOf(transcriptLine('a pile of blankets')).click()
  await transcriptLine('Let us do it on the next visit').waitFor() // The lines around it are back.
  await expect.poll(() => transcriptLine('a pile of blankets').getAttribute('aria-current')).toBe('time')
})

test('a link that expires while the recording plays is renewed, and it plays on from the same place', async () => {
  await openCall(page, 'Measurement review')
  await timeOf(transcriptLine('Can we prove it')).click()
  // A readyState above 2 means that there is data to play on with. Only then is the link noted
  // that must later be replaced.
  await expect.poll(() => media((element) => !element.paused && element.readyState > 2)).toBe(true)
  const link = await media((element) => element.src)
  await media((element) => element.focus())

  recordingLinks(platform).expireAll()
  await media((element) => {
    element.currentTime = 30 * 60
  })
  // The browser takes a few seconds to notice that the stream has stalled.
  await expect.poll(() => media((element) => element.src)).not.toBe(link)
  // Gives false while paused, so the poll goes on until it plays beyond second 1800. The check
  // after it, below 1860, rules out a place much further on.
  await expect.poll(() => media((element) => !element.paused && element.currentTime)).toBeGreaterThan(30 * 60)
  expect(await media((element) => element.currentTime)).toBeLessThan(31 * 60)
  // The key goes to whatever has the focus, so it pauses only if the renewal left the focus on the
  // player.
  await page.keyboard.press('Space')
  await expect.poll(() => media((element) => element.paused)).toBe(true)
})

test('a recording that is missing still has its transcript, and plays once it is back', async () => {
  // The refusal below is for this one call's path, so its id is asked for first, through the app's
  // own interface in the page.
  const id = await page.evaluate(async () => {
    const answer = await vemra.calls.list()
    return answer.status === 'ok' && answer.page.result.items.find(({ title }) => title === 'Measurement review')?.id
  })
  platform.faults.add({ kind: 'refuse', status: 404, code: 'not_found', path: `/api/desktop/calls/${id}/media-url` })
  await openCall(page, 'Measurement review')
  await page.getByRole('alert').filter({ hasText: "Couldn't load the recording." }).waitFor()
  const line = transcriptLine('Can we prove it')
  await timeOf(line).click()
  // Without a recording the clicked line is marked as “true”, not as “time”, the mark of a line
  // that plays.
  await expect.poll(() => line.getAttribute('aria-current')).toBe('true')
  await expectAccessible(page)

  platform.faults.clear()
  await page.getByRole('button', { name: 'Try again' }).press('Enter')
  await page.locator('video[src]').waitFor()
  // The button that was pressed must not take the focus with it: with the focus lost, nothing
  // would match.
  expect(await page.locator(':focus').count()).toBe(1)
  await timeOf(line).click()
  await expect.poll(() => media((element) => !element.paused)).toBe(true)
})

test('an audio-only call highlights the speaker, and a recording still being processed says so', async () => {
  await openCall(page, 'Maren and Noor')
  await media((element) => element.play())
  await page.getByRole('list', { name: 'In this call' }).getByText('Maren Solberg, speaking').waitFor()
  await expectAccessible(page)

  await page.reload()
  await openCall(page, 'Grain Street Offices: open floor, three options')
  await page.getByRole('heading', { name: 'The recording is on its way' }).waitFor()
  await expectAccessible(page)
})

function transcriptLine(text: string) {
  return page.getByRole('region', { name: 'Transcript' }).getByRole('listitem').filter({ hasText: text })
}

const timeOf = (line: Locator) => line.getByRole('button')

/** Runs a function on the recording's media element, once there is one. */
function media<Result>(read: (element: HTMLMediaElement) => Result) {
  // Waits for an element that has a source. The function runs in the browser, so it can't use
  // variables of the test.
  return page.locator('video[src], audio[src]').evaluate(read)
}

/** Whether the playing line is centred in the transcript. */
function isCentred(): Promise<boolean> {
  return page.getByRole('region', { name: 'Transcript' }).evaluate((list) => {
    const line = list.querySelector('[aria-current=time]')?.getBoundingClientRect()
    const { top, bottom } = list.getBoundingClientRect()
    // Top plus bottom is twice the centre, so a difference under 8 means centres less than 4
    // pixels apart. A line from 390 to 430 in a list from 100 to 716 gives 820 against 816, which
    // passes. With no playing line the answer is false.
    return line !== undefined && Math.abs(line.top + line.bottom - top - bottom) < 8
  })
}
