/*
 * Starts the app on its host and checks how its processes end, what its page may reach, where
 * links lead and that a theme is kept. Each test gets a fresh app in the light theme, ready once a
 * heading shows, and that app is stopped afterwards. The hooks and tests share it through one
 * variable, so a test that restarts it must assign the new one there. Further processes are
 * started with startOnHost and have to end within a time limit.
 */
import type { StdioOptions } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { startOnHost } from '../../../stand_in/desktop/start-on-host'
import { expectAccessible } from '../expect-accessible'
import { launchApp, type RunningApp } from '../launch-app'

/** The host ends its app when this channel closes. */
const STDIO_WITH_IPC: StdioOptions = ['ignore', 'ignore', 'ignore', 'ipc']

let app: RunningApp
beforeEach(async () => {
  app = await launchApp({ theme: 'light' })
  await app.page.getByRole('heading').waitFor()
})
// There is nothing to stop if the very first launch failed.
afterEach(() => app?.stop())

test('the first screen is accessible', async () => {
  await expectAccessible(app.page)
})

// `userData` is a function because this table is built while the file loads, before beforeEach has
// set the app. '/dev/null' is no folder, so nothing can be created below it.
test.each([
  { name: 'beside a running one', userData: () => app.userData, exitCode: 0 },
  { name: 'without a writable data folder', userData: () => '/dev/null/data', exitCode: 1 },
])('an app that is started $name ends by itself', async ({ userData, exitCode }) => {
  const another = startOnHost({ env: { VEMRA_USER_DATA: userData() } }, { stdio: STDIO_WITH_IPC })
  // The event brings the exit code and the signal. A signal of null means that the process ended
  // by itself and wasn't killed.
  expect(await once(another, 'exit', { signal: AbortSignal.timeout(60_000) })).toEqual([exitCode, null])
  expect(await app.page.getByRole('heading').isVisible()).toBe(true)
})

test('an app whose output was closed by whoever started it can still be quit', async () => {
  // With a data folder of its own, this one doesn't end at once beside the running app, as it does
  // in the test above.
  const env = { VEMRA_USER_DATA: join(app.userData, 'another'), VEMRA_HOST_FOLDER: join(app.userData, 'computer') }
  const another = startOnHost({ env }, { stdio: ['ignore', 'pipe', 'pipe', 'ipc'] })
  onTestFinished(() => void another.kill('SIGKILL'))
  // Closes the reading ends, so anything the app writes from now on fails. It must still quit with
  // code 0.
  for (const output of [another.stdout, another.stderr]) output?.destroy()
  await once(another, 'message') // Its windows are there.
  another.send({ id: 0, name: 'quit', args: [] })
  expect(await once(another, 'exit', { signal: AbortSignal.timeout(20_000) })).toEqual([0, null])
})

test('the bridge answers our own page and rejects any other address', async () => {
  const askVersion = () => app.page.evaluate(async () => (await vemra.app.getInfo()).version)
  expect(await askVersion()).toMatch(/^\d+\.\d+\.\d+$/)

  // This changes the address without loading anything, so the same page asks again and just its
  // address differs. Putting it back below shows that the answer depends on the address at the
  // time of the call.
  await app.page.evaluate(() => history.replaceState(null, '', '/elsewhere.html'))
  await expect(askVersion()).rejects.toThrow('IPC call rejected: app.getInfo')
  await app.page.evaluate(() => history.replaceState(null, '', '/index.html#home'))
  expect(await askVersion()).toMatch(/^\d/)
})

test('our page runs no other code, reaches nobody else and gets no camera', async () => {
  const outcomes = await app.page.evaluate(async () => {
    await new Promise((resolve) => setTimeout(resolve)) // Code that a test evaluates directly is exempt from the content policy.
    const attempts = [
      async () => new Function('return 1')(),
      () => fetch('data:,outside'),
      () => navigator.mediaDevices.getUserMedia({ video: true }),
      () => navigator.clipboard.readText(),
    ]
    // `new Function` throws at once, so its attempt is an async function, which turns that into a
    // rejection. Otherwise `map` would break off before allSettled got anything.
    return Promise.allSettled(attempts.map((attempt) => attempt()))
  })
  expect(outcomes.map(({ status }) => status)).toEqual(outcomes.map(() => 'rejected'))
})

test('going back has nowhere to go, as in Electron', async () => {
  await expect.poll(() => app.page.evaluate(() => history.length)).toBe(1) // The host resets it after the load.
})

// A headless Chromium has no such shortcuts. One with windows runs them only for a key that the page left alone.
test('the browser’s shortcuts are swallowed, and those for editing are not', async () => {
  // dispatchEvent returns false once a listener has called preventDefault on a cancelable event,
  // so the negation gives true for a swallowed key.
  const isSwallowed = (keys: { key: string; altKey?: boolean; ctrlKey?: boolean }) =>
    app.page.evaluate(
      (init) =>
        !document.body.dispatchEvent(new KeyboardEvent('keydown', { ...init, bubbles: true, cancelable: true })),
      keys,
    )
  expect(await isSwallowed({ key: 'ArrowLeft', altKey: true })).toBe(true)
  expect(await isSwallowed({ key: 'BrowserBack' })).toBe(true)
  expect(await isSwallowed({ key: 't', ctrlKey: true })).toBe(true)
  expect(await isSwallowed({ key: 'c', ctrlKey: true })).toBe(false)
})

test.each(['about:blank', 'vemra://app/index.html'])('a frame with %s inside our page has no bridge', async (src) => {
  await app.page.evaluate((address) => {
    document.body.append(Object.assign(document.createElement('iframe'), { src: address }))
  }, src)
  const frame = app.page.frames().at(-1)
  // Makes sure that the last frame is one inside our page, since the main frame does have the
  // bridge.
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
  expect(await app.takeRecorded('shell.openExternal')).toEqual(['https://example.com/help'])
  // A single, unchanged address means both that our page stayed and that no second window was
  // opened.
  expect(app.windows().map((page) => page.url())).toEqual([before])
})

test('a chosen theme applies at once and survives a restart', async () => {
  const isDark = (page = app.page) => page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches)
  expect(await isDark()).toBe(false)
  await app.page.evaluate(() => vemra.settings.setTheme('dark'))
  await expect.poll(isDark).toBe(true)

  await app.quit()
  // Launched as light again but with the same data folder, so dark can only come from what was
  // saved. The assignment lets afterEach stop the new app.
  app = await launchApp({ theme: 'light', userData: app.userData })
  expect(await isDark(app.page)).toBe(true)
  await expectAccessible(app.page)
})
