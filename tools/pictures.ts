// npm run pictures [-- filter …]: screenshots of the app, light and dark, in out/pictures.
// A filter is any part of "<file under tools/pictures>/<picture's name>".
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../tests/journeys/sign-in-as'
import { buildApp } from './build-app'
import { loadDomainFiles, matchesAny } from './load-domain-files'
import type { Picture } from './pictures/picture'

const FOLDER = 'out/pictures'
const APPS_AT_ONCE = 2

const filters = process.argv.slice(2)
const files = await loadDomainFiles<readonly Picture[]>('tools/pictures', 'PICTURES')
const queue = files.flatMap(({ id, exported }) => exported.filter(({ name }) => matchesAny(`${id}/${name}`, filters)))
if (queue.length === 0) throw new Error(`No picture matches ${filters.join(' or ')}.`)
const duplicate = queue.find(({ name }, index) => queue.findIndex((other) => other.name === name) !== index)
if (duplicate) throw new Error(`Two pictures are named ${duplicate.name}.`)

await buildApp()
if (filters.length === 0) rmSync(FOLDER, { recursive: true, force: true })
mkdirSync(FOLDER, { recursive: true })
await Promise.all(Array.from({ length: APPS_AT_ONCE }, takeQueued))

async function takeQueued() {
  for (let picture = queue.shift(); picture; picture = queue.shift()) {
    try {
      await take(picture)
    } catch (error) {
      console.error(`✗ ${picture.name}:`, error)
      process.exitCode = 1
    }
  }
}

/** Each picture gets a fresh app, so none depends on another. Both themes come from that one app. */
async function take({ name, show, signedOut, ...setUp }: Picture) {
  const { app, platform, stop } = await launchWithPlatform({
    ...setUp,
    app: { reducedMotion: true, ...setUp.app, theme: 'light' },
  })
  try {
    if (!signedOut) {
      await signInAsMaren(app.page, platform)
      await app.page.getByRole('navigation', { name: 'Main' }).waitFor()
    }
    await app.page.getByRole('main').waitFor() // Keys pressed sooner would be lost.
    const page = (await show(app.page, app, platform)) ?? app.page
    await screenshot(page, `${name}-light`)
    await app.press('systemTheme', 'dark')
    await page.waitForFunction(() => matchMedia('(prefers-color-scheme: dark)').matches, null, { polling: 20 })
    await screenshot(page, `${name}-dark`)
  } catch (error) {
    await screenshot(app.page, `${name}-failed`).catch(() => {}) // The first error is the one to report.
    throw error
  } finally {
    await stop()
  }
}

async function screenshot(page: Page, name: string) {
  await page.evaluate(() => document.fonts.ready)
  const path = join(FOLDER, `${name}.png`)
  await page.screenshot({ path, animations: 'disabled', fullPage: true })
  console.log(path)
}
