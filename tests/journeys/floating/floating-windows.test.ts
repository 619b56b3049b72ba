/*
 * Follows a simulated call through the small recording windows, and a microphone through being
 * chosen and unplugged. The windows are found by the hash in their address, and their place,
 * visibility and focus are read from the app, not from the page. In the first test each window
 * leads to the next one, from the offer to the full window, the pill and back, so the steps depend
 * on their order. The second test quits and relaunches the app to show that the chosen microphone
 * is remembered.
 */
import { expect, test } from 'vitest'
import { button } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { NO_CALL, simulatedCalls } from '../recorder/simulated-calls'
import { openSettings } from '../settings/open-settings'
import { signedInApp } from '../signed-in-app'
import { pressAndClose, windowState } from './small-windows'

const MAIN_SCREEN = { id: 1, bounds: { x: 0, y: 0, width: 1600, height: 1000 } }
/**
 * Lies left of the main screen, so its x runs from -1280 to 0, and it has another scale factor.
 */
const LEFT_SCREEN = { id: 2, bounds: { x: -1280, y: 0, width: 1280, height: 720 }, scaleFactor: 1.5 }

test('record from the offer, shrink to the pill, pause, expand, see all with the main window closed, and stop', async () => {
  const { page, app } = await signedInApp(simulatedCalls({ UNSCHEDULED: '1' }))
  const stateOf = (hash: string) => expect.poll(() => windowState(app, hash))
  const offer = await app.window('#offer')
  await button(offer, 'Record').waitFor()
  await expectAccessible(offer)
  // The offer must appear without taking the focus from whatever the user is doing.
  await stateOf('#offer').toMatchObject({ visible: true, focused: false })
  // Escape must not dismiss the offer, since Record is pressed in it next.
  await offer.keyboard.press('Escape')
  await pressAndClose(offer, 'Record')

  const full = await app.window('#floating')
  await full.getByRole('log').getByText('Sunniva Lie').first().waitFor()
  await expectAccessible(full)
  await stateOf('#floating').toMatchObject({ visible: true, focused: false })
  await pressAndClose(full, 'Shrink')

  const pill = await app.window('#pill')
  await pill.getByRole('timer').waitFor()
  await app.press('displays', MAIN_SCREEN, LEFT_SCREEN)
  // An x of -700 is on the left screen, between -1280 and 0.
  await app.press('dragWindow', '#pill', -700, 300)
  await button(pill, 'Expand').focus()
  // Two steps back from Expand reach the button that pauses, which also tests the order of the Tab
  // key.
  await pill.keyboard.press('Shift+Tab')
  await pill.keyboard.press('Shift+Tab')
  await pill.keyboard.press('Enter')
  await pill.getByText('Paused').waitFor()
  // The window must fit its content after the text has changed: with 300 inside and a block of
  // 290, the difference is 10. A missing block counts as 0 wide, so it fails.
  await expect
    .poll(() => pill.evaluate(() => innerWidth - (document.querySelector('main > div')?.clientWidth ?? 0)))
    .toBeLessThan(20)
  await expectAccessible(pill)
  await stateOf('#pill').toMatchObject({ y: 300 })
  // Takes the left screen away. The pill would be out of sight at a negative x and has to move to
  // the screen that remains.
  await app.press('displays', MAIN_SCREEN)
  await expect.poll(async () => (await windowState(app, '#pill')).x).toBeGreaterThan(0)
  await pressAndClose(pill, 'Expand')

  await pressAndClose(await app.window('#floating'), 'Close')
  // With the main window closed, the recording must go on and be reachable from the menu.
  await page.close()
  await app.press('menuItem', 'Show recording window')
  const again = await app.window('#floating')
  await button(again, 'See all in Vemra').click()
  // Matches an address without a hash, which tells the main window from the small ones.
  const main = await app.window(/^[^#]+$/)
  await main.getByRole('log', { name: 'Live transcript' }).waitFor()

  await button(again, 'Stop recording').click()
  await again.getByText('Recording ended').waitFor()
})

test('pick a microphone, and find it missing when it is unplugged', async () => {
  const { page, app, relaunch } = await signedInApp(simulatedCalls(NO_CALL))
  await openSettings(app, 'Recording')
  await page.getByRole('combobox', { name: 'Microphone' }).selectOption('Headset microphone')
  const chosen = () => page.evaluate(() => vemra.recordingDevices.getState())
  await expect.poll(chosen).toMatchObject({ input: { chosen: { name: 'Headset microphone' } } })
  await app.quit()

  // The same choice now meets a computer without that microphone. The message can still name it,
  // so the name must have been kept with the choice.
  const unplugged = await relaunch({ env: { VEMRA_SIMULATE_DEVICES: 'unplugged' } })
  await openSettings(unplugged, 'Recording')
  const missing = unplugged.page.getByText("“Headset microphone” isn't connected.")
  await missing.waitFor()
  await expectAccessible(unplugged.page)
  // Choosing "Automatic" drops the missing device, and its message goes away.
  await unplugged.page.getByRole('combobox', { name: 'Microphone' }).selectOption('Automatic')
  await missing.waitFor({ state: 'detached' })
})
