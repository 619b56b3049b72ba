import type { Page } from 'playwright-core'
import { CLIP_SHORTCUT } from '../../../src/main/clips/panel/create-clip-panel'
import type { RunningApp } from '../launch-app'
import { button } from './clips-screen'

/** One of the desktop host's windows. It is blue. */
export const PLAN_WINDOW = 'Harbour Hall reflector plan'

/** Presses the shortcut, and waits until the setup has listed the devices. */
export async function openPanel(app: RunningApp): Promise<Page> {
  await app.press('shortcut', CLIP_SHORTCUT)
  const panel = await app.window('#clip-panel')
  await setupReady(panel)
  return panel
}

export async function setupReady(panel: Page) {
  await panel.getByRole('option', { name: 'Default microphone' }).waitFor({ state: 'attached' })
  await panelFits(panel)
}

export async function pickSource(panel: Page, label: string) {
  await panel.getByRole('button', { name: label }).click()
  await panelFits(panel)
}

export async function pickWindow(panel: Page, name = PLAN_WINDOW) {
  await pickSource(panel, 'One window')
  await panel.getByRole('radio', { name }).click()
  await panelFits(panel)
}

/** Drags 800 by 400 around the middle of the screen. Returns the area's window. */
export async function pickArea(app: RunningApp, panel: Page): Promise<Page> {
  await pickSource(panel, 'Part of the screen')
  const area = await app.window('#clip-area')
  await area.getByText('Drag to pick').waitFor()
  await area.mouse.move(200, 200)
  await area.mouse.down()
  await area.mouse.move(1000, 600, { steps: 2 })
  await area.mouse.up()
  await panel.getByText('800 × 400').waitFor()
  return area
}

export async function startRecording(panel: Page) {
  await panelFits(panel)
  await button(panel, 'Start recording').click()
  await button(panel, 'Pause').waitFor()
  await panelFits(panel)
}

/** Waits until the window has taken the size of the panel in it. Until then its controls move under a click. */
export async function panelFits(panel: Page) {
  await panel.waitForFunction(() => {
    const shape = document.querySelector('main')?.getBoundingClientRect()
    return shape && shape.left >= 0 && shape.right <= innerWidth && Math.ceil(shape.height) === innerHeight
  })
}
