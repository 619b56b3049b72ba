import type { Page } from 'playwright-core'
import type { HostDisplay } from '../../../stand_in/desktop/screen'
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

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
