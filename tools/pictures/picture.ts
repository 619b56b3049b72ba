import type { Page } from 'playwright-core'
import type { Platform } from '../../stand_in/platform/start-platform'
import type { RunningApp } from '../../tests/journeys/launch-app'
import type { SetUp } from '../../tests/journeys/launch-with-platform'

/** One screen state, in a fresh app with Maren signed in at Tidewell. */
export type Picture = SetUp & {
  /** Names the files. It is unique across domains. */
  readonly name: string
  readonly signedOut?: boolean
  /** Brings the state about and waits until it is visible. To picture another window, it returns that window's page. */
  readonly show: (page: Page, app: RunningApp, platform: Platform) => Promise<Page | undefined> | Promise<void>
}

/** Waits until the images that are in view have loaded. */
export async function imagesLoaded(page: Page) {
  await page.waitForFunction(() =>
    [...document.images].every((image) => image.complete || image.getBoundingClientRect().top > innerHeight),
  )
}

/** The sections of the gallery with this text in their path, after pressing these buttons in turn. */
export function galleryPicture(
  name: string,
  section: string,
  buttons: readonly string[],
  shown: string,
  window?: { width: number; height: number },
): Picture {
  return {
    name,
    signedOut: true,
    async show(page) {
      if (window) await page.setViewportSize(window)
      await page.evaluate((hash) => history.replaceState(null, '', hash), `#gallery/${encodeURIComponent(section)}`)
      await page.reload()
      for (const button of buttons) await page.getByRole('button', { name: button, exact: true }).last().click()
      await page.getByText(shown).first().waitFor()
    },
  }
}
