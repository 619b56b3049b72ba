import type { Page } from 'playwright-core'
import type { HostDisplay } from '../../../stand_in/desktop/api/screen'
import { button } from '../controls'
import type { RunningApp } from '../launch-app'
import type { SetUp } from '../launch-with-platform'
import { simulatedCalls } from '../recorder/simulated-calls'

export const NOTCHED_SCREEN: HostDisplay = {
  id: 2,
  bounds: { x: 0, y: 0, width: 1512, height: 982 },
  scaleFactor: 2,
  internal: true,
  menuBar: 37,
}

/** `simulatedCalls` on a computer that the notch rules take for a Mac. It gets its notch with `NOTCHED_SCREEN`. */
export function onMac(switches: Record<string, string>, env: Record<string, string | undefined> = {}): SetUp {
  return { app: { env: { ...simulatedCalls(switches).app?.env, VEMRA_NOTCH_AS_MAC: '1', ...env } } }
}

/** The hashes of the open windows other than the main one. */
export const smallWindows = (app: RunningApp) => app.windows().flatMap((page) => new URL(page.url()).hash || [])

export async function windowState(app: RunningApp, hash: string) {
  await app.press('reportWindow', hash)
  const [state] = await app.takeRecorded('window.state')
  return state as Electron.Rectangle & { visible: boolean; focused: boolean } // As the host records it.
}

/** Presses a button that closes its own window, which can be gone before the click has been confirmed. */
export async function pressAndClose(page: Page, name: string) {
  await button(page, name).first().waitFor()
  const closed = page.waitForEvent('close')
  await button(page, name)
    .first()
    .click({ noWaitAfter: true })
    .catch(() => {})
  await closed
}
