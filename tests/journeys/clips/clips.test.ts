/*
 * Plays, shares, renames and deletes clips that were seeded before the app starts, and follows an
 * upload across a quit. State is read from the page's video element, from the system calls that
 * the app under test records and from the platform's clip store. Those calls stand for what
 * happens outside the page, such as copying a link or moving a file to the trash. The tests rely
 * on the order of the seeded clips, since deleting one brings up the next.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import { clipStore } from '../../../stand_in/platform/clips/clip-store'
import { runCommand } from '../../../stand_in/platform/commands'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { button, clipList, openClip, openClips, videoReady, withClips } from './clips-screen'

/**
 * The length is rounded, so 7.6 seconds count as 8, whereas the label of such a clip reads 0:07.
 */
const videoOf = (page: Page) =>
  page.locator('video').evaluate(({ paused, currentTime, duration, playbackRate }: HTMLVideoElement) => ({
    paused,
    currentTime,
    seconds: Math.round(duration),
    playbackRate,
  }))

test('plays, seeks, renames and deletes clips, which stays so after a restart', async () => {
  const { page, app, relaunch } = await signedInApp(withClips())
  await openClips(page)
  await videoReady(page)
  await expectAccessible(page)

  await page.getByLabel('Clip player').focus()
  // With steps of five seconds the position goes 0, 5, 10, 5, provided the first press stops at
  // the start of the clip.
  for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowRight', 'ArrowLeft']) await page.keyboard.press(key)
  await videoReady(page)
  await expect.poll(() => videoOf(page)).toMatchObject({ paused: true, currentTime: 5 })
  await page.keyboard.press('Space')
  await expect.poll(async () => (await videoOf(page)).currentTime).toBeGreaterThan(5)
  await page.keyboard.press('k')
  await page.getByLabel('Speed').selectOption('1.5×')
  expect(await videoOf(page)).toMatchObject({ paused: true, playbackRate: 1.5 })

  const box = await page.getByLabel('Clip player').boundingBox()
  if (!box) throw new Error('The player has no size')
  await page.mouse.click(box.x + box.width / 2, box.y + box.height - 22) // The timeline.
  await page.keyboard.press('Space')
  await expect.poll(() => videoOf(page)).toMatchObject({ paused: false })
  // The keys and the button take turns here: a key that also pressed the focused button would
  // toggle twice and leave the state as it was.
  await page.mouse.click(box.x + 24, box.y + box.height - 48) // The play button.
  await expect.poll(() => videoOf(page)).toMatchObject({ paused: true })
  await page.keyboard.press('k')
  await expect.poll(() => videoOf(page)).toMatchObject({ paused: false })

  // Neither a recorded WebM nor a fragmented MP4 says how long it is.
  await openClip(page, 'Ceiling panels')
  // toEqual also covers the speed: the 1.5× chosen for the previous clip must not carry over to
  // this one.
  await expect.poll(() => videoOf(page)).toEqual({ paused: true, currentTime: 0, seconds: 12, playbackRate: 1 })
  await openClip(page, 'Clip from')
  await expect.poll(() => videoOf(page)).toMatchObject({ seconds: 8 })
  await page.getByText('0:07 · ').waitFor()

  await page.getByRole('heading', { level: 1 }).getByRole('button').press('Enter')
  await page.keyboard.type('Reading room')
  await page.keyboard.press('Enter')
  await clipList(page).getByRole('button', { name: 'Reading room 0:07' }).waitFor()

  await openClip(page, 'Ceiling panels')
  await button(page, 'Show in folder').click()
  const shown = await app.takeRecorded('shell.showItemInFolder')
  await button(page, 'Delete').click()
  await button(page, 'Delete clip').click()
  // The file that goes to the trash has to be the very one that was shown in its folder.
  expect(await app.takeRecorded('shell.trashItem')).toEqual(shown)
  await page.getByRole('heading', { name: 'Harbour Hall' }).waitFor()

  await app.quit()
  const restarted = await relaunch()
  const titles = await restarted.page.evaluate(async () => (await vemra.clips.library()).map(({ title }) => title))
  expect(titles).toEqual(['Harbour Hall: what the reflectors change', 'Reading room', 'Reading the decay chart'])
})

test('a copied link plays in the browser, and ends only when the clip is deleted from Vemra too', async () => {
  const { page, app, platform } = await signedInApp(withClips())
  // Works on whichever clip is open. It returns only after the file's move to the trash has been
  // recorded, so the next call can't overtake this deletion.
  async function shareAndDelete(fromVemra: boolean) {
    await button(page, 'Copy link').click()
    const link = String(await app.takeRecorded('clipboard.writeText'))
    await clipList(page).getByText('Shared').waitFor()
    await button(page, 'Delete').click()
    await page.getByRole('checkbox').setChecked(fromVemra)
    await button(page, 'Delete clip').click()
    await app.takeRecorded('shell.trashItem')
    return link
  }

  await openClips(page)
  const link = await shareAndDelete(false)
  await page.getByRole('heading', { name: 'Ceiling panels' }).waitFor()
  // The first clip was deleted only from the app and this one from Vemra too, so the store is left
  // with the first alone.
  await shareAndDelete(true)
  expect(clipStore(platform).all()).toMatchObject([{ title: 'Harbour Hall: what the reflectors change' }])

  // void keeps evaluate from trying to hand the opened window back to the test.
  await page.evaluate((address) => void window.open(address), link)
  const browser = await app.window(link)
  await videoReady(browser)
  expect(await videoOf(browser)).toMatchObject({ seconds: 14 })
})

test('an upload that a quit interrupts sends only the rest after the restart', async () => {
  const { page, app, platform, relaunch } = await signedInApp(withClips())
  // The faults have to be set before the link is copied, since that click starts the upload they
  // interrupt.
  for (const command of ['drop PATCH', 'half PATCH x1', 'slow 1 PATCH x2']) runCommand(command, platform)
  await openClips(page)
  await button(page, 'Copy link').click()
  // Waits for a figure that starts above zero. Quitting earlier could leave nothing to resume.
  await page.getByText(/Waiting for a connection… [1-9]/).waitFor()
  await expectAccessible(page)
  await app.quit()

  runCommand('clear', platform)
  const restarted = await relaunch()
  await openClips(restarted.page)
  // Nobody presses Copy link again, so the upload has to be taken up by the restarted app itself.
  await clipList(restarted.page).getByText('Shared').waitFor()

  const store = clipStore(platform)
  const bytes = readFileSync(SAMPLE_FILES.plain)
  expect(store.all().map((clip) => store.bytesOf(clip).equals(bytes))).toEqual([true])
  // Counts what arrived over both runs. Had half the clip been sent twice, this would be one and a
  // half times its length, though the stored bytes would still match.
  expect(store.receivedBytes).toBe(bytes.length)
})
