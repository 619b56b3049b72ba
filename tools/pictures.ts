// npm run pictures [-- part of a name]: the app's screens and windows, light and dark, in out/pictures.
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { PEOPLE } from '../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../stand_in/platform/start-platform'
import { launchApp, type RunningApp } from '../tests/journeys/launch-app'
import { signInAs, signInAsMaren } from '../tests/journeys/sign-in-as'
import { buildApp } from './build-app'
import { FIRST_SIGN_IN, OUT_OF_REACH, type Picture, SIGNED_IN, SIGNED_OUT } from './pictures/table'

const FOLDER = 'out/pictures'
const wanted = process.argv[2] ?? ''

await buildApp()
if (!wanted) rmSync(FOLDER, { recursive: true, force: true })
mkdirSync(FOLDER, { recursive: true })
await Promise.all([takeAll('light'), takeAll('dark')])

async function takeAll(theme: 'light' | 'dark') {
  const platform = await startPlatform()
  const app = await launchApp({ theme, reducedMotion: true, env: platform.env })
  try {
    await take(app, SIGNED_OUT, theme)
    await signInAs(app.page, PEOPLE.maren)
    await take(app, FIRST_SIGN_IN, theme)
    await takeOutOfReach(app, platform, theme)
    await signInAsMaren(app.page, platform)
    await take(app, SIGNED_IN, theme)
  } finally {
    await app.stop()
    await platform.stop()
  }
}

async function take(app: RunningApp, pictures: readonly Picture[], theme: string) {
  for (const { name, show } of pictures.filter((picture) => picture.name.includes(wanted))) {
    await app.page.reload()
    await app.page.getByRole('main').waitFor() // Keys pressed sooner would be lost.
    const page = (await show(app.page, app)) ?? app.page
    await page.evaluate(() => document.fonts.ready)
    const path = join(FOLDER, `${name}-${theme}.png`)
    await page.screenshot({ path, animations: 'disabled', fullPage: true })
    console.log(path)
  }
}

async function takeOutOfReach(app: RunningApp, platform: Platform, theme: string) {
  const { tokens, faults } = platform
  const { lifeSeconds } = tokens
  tokens.lifeSeconds = 1 // Old at once, so that the app must ask whether she is still signed in.
  await signInAsMaren(app.page, platform)
  faults.add({ kind: 'drop' })
  await take(app, OUT_OF_REACH, theme)
  faults.clear()
  tokens.lifeSeconds = lifeSeconds
}
