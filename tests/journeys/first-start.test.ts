/*
 * Starts the app once and checks its first screen, its bridge to the page, its links and its
 * theme. The tests share that running app and its page, so a test that changes the address or adds
 * a frame puts things back before it ends. The last test quits the app and launches another in its
 * place, which is why the variable can be reassigned.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { expectAccessible } from './expect-accessible'
import { launchApp, type RunningApp } from './launch-app'

let app: RunningApp
beforeAll(async () => {
  app = await launchApp({ theme: 'light' })
})
// If the launch failed there is no app to stop, and the question mark keeps that first error in
// view.
afterAll(() => app?.stop())

test('the first screen is shown, and everyone can read it', async () => {
  await app.page.getByRole('heading').waitFor()
  await expectAccessible(app.page)
})

test('our own page is answered; a stranger at its place is refused', async () => {
  const askVersion = () => app.page.evaluate(async () => (await vemra.app.getInfo()).version)
  expect(await askVersion()).toMatch(/^\d+\.\d+\.\d+$/)

  // Changes the address without loading a page, so the same script asks again from another path.
  // The call is refused because of the address alone.
  await app.page.evaluate(() => history.replaceState(null, '', '/elsewhere.html'))
  await expect(askVersion()).rejects.toThrow('IPC call rejected: app.getInfo')
  // Restores the address for the call below and for the tests that follow.
  await app.page.evaluate(() => history.replaceState(null, '', '/index.html#home'))
  expect(await askVersion()).toMatch(/^\d/)
})

test.each(['about:blank', 'vemra://app/index.html'])('a frame with %s inside our page has no bridge', async (src) => {
  await app.page.evaluate((address) => {
    document.body.append(Object.assign(document.createElement('iframe'), { src: address }))
  }, src)
  const frame = app.page.frames().at(-1)
  // Shows that the last frame is the new one. Without this, the main frame could be examined by
  // mistake.
  expect(frame?.parentFrame()).toBe(app.page.mainFrame())
  expect(await frame?.evaluate(() => Reflect.has(globalThis, 'vemra'))).toBe(false)
  await app.page.evaluate(() => document.querySelector('iframe')?.remove())
})

test.each([
  { way: 'a link', follow: '_self' },
  { way: 'a link to a new window', follow: '_blank' },
])('$way to the web leads to the browser, and our page stays', async ({ follow }) => {
  const before = app.page.url()
  await app.page.evaluate((target) => {
    const link = Object.assign(document.createElement('a'), { href: 'https://example.com/help', target })
    link.click()
  }, follow)
  // The address is recorded as handed to the system's browser, and the window list below must
  // still hold just our page.
  expect(await app.takeRecorded('shell.openExternal')).toEqual(['https://example.com/help'])
  expect(app.windows().map((page) => page.url())).toEqual([before])
})

test('a chosen theme is drawn at once and outlasts a restart', async () => {
  // The default is read at each call, so it follows the variable to whichever app is running.
  const isDark = (page = app.page) => page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches)
  expect(await isDark()).toBe(false)
  await app.page.evaluate(() => vemra.settings.setTheme('dark'))
  await expect.poll(isDark).toBe(true)

  await app.quit()
  // Keeps the user data but asks for the light theme again, so dark can only come from the saved
  // choice. The check after it doesn't poll: the page must be dark at the first look.
  app = await launchApp({ theme: 'light', userData: app.userData })
  expect(await isDark(app.page)).toBe(true)
  await expectAccessible(app.page)
})
