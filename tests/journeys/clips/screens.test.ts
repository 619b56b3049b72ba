/*
 * Follows the clip panel and the area picker as screens and windows go away. One test fakes two
 * screens side by side, unplugs the one with the panel, and then closes the picker and the panel
 * in turn.
 */
import { expect, test } from 'vitest'
import { smallWindows, windowState } from '../floating/small-windows'
import { signedInApp } from '../signed-in-app'
import { openPanel, pickArea, pickWindow } from './clip-panel'

const LAPTOP = { id: 1, bounds: { x: 0, y: 0, width: 1440, height: 900 } }
const SECOND = { id: 2, bounds: { x: 1440, y: 0, width: 1920, height: 1080 } }

test('the panel stays on its screen until that is unplugged, and no screen stays dimmed without it', async () => {
  const { app } = await signedInApp()
  await app.press('displays', LAPTOP, SECOND)
  await app.press('pointer', { x: 2000, y: 300 })
  const panel = await openPanel(app)
  // The pointer goes to the laptop after the panel has opened, so an x above 1440 shows that the
  // panel doesn't follow it.
  await app.press('pointer', { x: 300, y: 300 })
  await pickArea(app, panel)
  expect((await windowState(app, '#clip-panel')).x).toBeGreaterThan(LAPTOP.bounds.width)

  await app.press('displays', LAPTOP)
  await expect.poll(() => smallWindows(app)).toEqual(['#clip-panel'])
  await pickWindow(panel) // It gives the panel another size.
  const { x, width } = await windowState(app, '#clip-panel')
  expect(x + width).toBeLessThanOrEqual(LAPTOP.bounds.width)

  const area = await pickArea(app, panel)
  await area.close()
  await panel.getByText('800 × 400').waitFor({ state: 'detached' })
  await pickArea(app, panel)
  await panel.close()
  await expect.poll(() => smallWindows(app)).toEqual([])
})
