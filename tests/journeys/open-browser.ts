import { chromium } from 'playwright-core'

const PROGRAM = '/usr/lib/chromium/chromium-headless-shell'

/** The person's own browser, in which the app opens pages. It trusts the platform of this machine. */
export async function openBrowser() {
  const browser = await chromium.launch({ executablePath: PROGRAM })
  const context = await browser.newContext({ ignoreHTTPSErrors: true })
  return { newPage: () => context.newPage(), close: () => browser.close() }
}
