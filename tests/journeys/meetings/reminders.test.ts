/*
 * Follows meetings from the platform's calendar to what the person sees of them: a reminder card,
 * a notification in its place, or the tray. Each test starts a signed-in app and adds a meeting
 * through addMeeting, whose power event makes the app read the calendar. Effects outside the
 * pages, such as an opened link, a menu or a tray icon, are read from the host's records.
 * takeRecorded also removes what it returns, so a later check sees only newer entries.
 */
import { expect, test } from 'vitest'
import type { ShownItem } from '../../../stand_in/desktop/api/menu'
import { expectAccessible } from '../expect-accessible'
import type { RunningApp } from '../launch-app'
import { NO_CALL, simulatedCalls } from '../recorder/simulated-calls'
import { openSettings } from '../settings/open-settings'
import { signedInApp } from '../signed-in-app'
import { addMeeting, inMinutes } from './add-meeting'

const CARD = '#meeting-card'
const LINK = 'https://meet.example.com/review'

/**
 * The last recorded menu is the one that stands now. Before there is one, the result is an empty
 * string, so a poll goes on instead of throwing.
 */
function trayLabels({ recorded }: RunningApp) {
  const items = (recorded.findLast(({ name }) => name === 'menu.tray')?.args[0] ?? []) as ShownItem[] // As the host records it.
  return items.map(({ label }) => label).join('\n')
}
const cardsOpen = (app: RunningApp) => app.windows().filter((page) => page.url().includes(CARD)).length

test('put a card off, get it back at the start, and join', async () => {
  const { app, platform } = await signedInApp()
  await addMeeting(app, platform, { title: 'Review', startsAt: inMinutes(4), meetingUrl: LINK, guests: ['Rui Matos'] })
  const soon = await app.window(CARD)
  await soon.getByRole('heading', { name: 'Review' }).waitFor()
  await expectAccessible(soon)
  // Zero means that the window is exactly as high as its content. Without a main element the
  // result is the full window height, so an empty page can't pass.
  const overhang = () => soon.evaluate(() => innerHeight - (document.querySelector('main')?.offsetHeight ?? 0))
  await expect.poll(overhang).toBe(0)
  // The click closes the very window it lands in, so it must not wait for that page afterwards.
  await soon.getByRole('button', { name: /^Remind me at/ }).click({ noWaitAfter: true })
  await expect.poll(() => cardsOpen(app)).toBe(0)

  // The meeting is 4 minutes ahead, so 4.5 minutes take the clock half a minute past its start.
  // The resume then makes the app look again.
  await app.press('moveClock', 4.5 * 60_000)
  await app.press('power', 'resume')
  const atStart = await app.window(CARD)
  await atStart.getByRole('button', { name: 'Join now' }).click({ noWaitAfter: true })
  expect(await app.takeRecorded('shell.openExternal')).toEqual([LINK])
  await expect.poll(() => cardsOpen(app)).toBe(0)
})

test('a card whose page crashes becomes one notification, and both switches take effect', async () => {
  const { page, app, platform } = await signedInApp()
  await addMeeting(app, platform, { title: 'Review', startsAt: inMinutes(4), meetingUrl: LINK })
  await crashCard(app).catch((error) => {
    // On a busy computer, the app rightly sends the notification for a card that isn't ready in time.
    if (!app.output().includes('meetings.card_not_shown {"reason":"not-ready"}')) throw error
  })
  // Crashed or not ready in time, the card must end as a notification here. Its body is what picks
  // it out for the press below.
  const [notice] = (await app.takeRecorded('notification.shown')) as [{ title: string; body: string }] // As recorded.
  expect(notice.title).toBe('Review')
  await app.press('notification', notice.body)
  expect(await app.takeRecorded('shell.openExternal')).toEqual([LINK])

  await openSettings(app, 'Notifications')
  await page.getByRole('switch', { name: 'Meeting reminders' }).uncheck()
  await expect.poll(() => page.evaluate(() => vemra.settings.getState())).toMatchObject({ meetingReminders: false })
  // Three minutes ahead is nearer than the four that brought up a card above, so only the switch
  // can hold this one back.
  await addMeeting(app, platform, { title: 'Unannounced', startsAt: inMinutes(3) })
  // The tray shows that the app has read the meeting. Without this wait, the check for no card
  // could pass merely by coming too early.
  await expect.poll(() => trayLabels(app)).toContain('Unannounced')
  expect(await page.evaluate(() => vemra.meetingCard.getState())).toEqual({ status: 'none' })
  await page.getByRole('switch', { name: 'Show meetings in the tray' }).uncheck()
  await expect.poll(() => trayLabels(app)).not.toContain('Unannounced')
  expect(app.recorded.filter(({ name }) => name === 'notification.shown')).toEqual([])
})

async function crashCard(app: RunningApp) {
  const card = await app.window(CARD)
  await card.getByRole('heading', { name: 'Review' }).waitFor()
  const devtools = await card.context().newCDPSession(card)
  // Awaiting this would stall the test, and without the empty catch a late rejection would go
  // unhandled.
  void devtools.send('Page.crash').catch(() => {}) // A page that has crashed doesn't answer.
}

/** Somebody whose window is closed sees by the icon alone that they are recorded. */
const trayIcon = ({ recorded }: RunningApp) =>
  JSON.stringify(recorded.findLast(({ name }) => name === 'tray.setImage')?.args ?? 'as it was')

test('with the main window closed: join, record, pause and stop from the tray, and open the window again', async () => {
  const { page, app, platform } = await signedInApp(simulatedCalls(NO_CALL))
  // The menu changes with every step, so an item is pressed only once the newest menu holds it.
  const pressWhenShown = async (label: string) => {
    await expect.poll(() => trayLabels(app)).toContain(label)
    await app.press('menuItem', label)
  }
  await addMeeting(app, platform, { title: 'Under way', startsAt: inMinutes(-15), meetingUrl: LINK })
  await page.close()
  await expect.poll(() => trayLabels(app)).toContain('Now  Under way')
  await pressWhenShown('Join the meeting')
  expect(await app.takeRecorded('shell.openExternal')).toEqual([LINK])

  // The answer has to be ready before the press that brings up the dialog.
  await app.press('answerNextDialog', { response: 0 })
  for (const label of ['Record by hand…', 'Pause recording', 'Resume recording']) await pressWhenShown(label)
  await expect.poll(() => trayIcon(app), { message: 'the tray icon while recording' }).toContain('recording.png')
  await pressWhenShown('Stop recording')
  await expect.poll(() => trayLabels(app)).toContain('Ready to record')
  await expect.poll(() => trayIcon(app), { message: 'the tray icon after the recording' }).toContain('idle')

  await app.press('menuItem', 'Open Vemra')
  // Matches an address without a "#", which leaves out windows such as the card, whose address has
  // a fragment.
  const reopened = await app.window(/^[^#]+$/)
  await reopened.getByRole('navigation', { name: 'Main' }).waitFor()
})
