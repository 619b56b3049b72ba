import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import { expectAccessible } from '../expect-accessible'
import { launchApp, type RunningApp } from '../launch-app'
import { signInAs } from '../sign-in-as'

const CALLS_PATH = '/api/desktop/calls'
const AWAY = { kind: 'refuse', status: 500, code: 'broken', path: CALLS_PATH } as const

let platform: Platform
let app: RunningApp
beforeAll(async () => {
  platform = await startPlatform()
  app = await launchApp({ theme: 'light', env: platform.env })
  await signInAs(app.page, PEOPLE.maren)
})
afterEach(() => platform.faults.clear())
afterAll(() => Promise.all([app?.stop(), platform?.stop()]))

const button = (name: string | RegExp) => app.page.getByRole('button', { name })
const heading = (name: string) => app.page.getByRole('heading', { name })
const press = (key: string) => app.page.keyboard.press(key)
const focused = () => app.page.locator(':focus')
const scrollBox = () => app.page.locator('[data-calls-scroll]')
const scrollTo = (part: number) =>
  scrollBox().evaluate((box, place) => box.scrollTo(0, place * (box.scrollHeight - box.clientHeight)), part)

/** Scrolls down until the words of the list's end have come. */
async function reachEnd(ended: () => Promise<boolean>) {
  await expect
    .poll(
      async () => {
        await scrollTo(1)
        return ended()
      },
      { timeout: 15_000, interval: 50 },
    )
    .toBe(true)
}

test('a workspace is chosen, and the calls are there', async () => {
  await heading('Choose a workspace').waitFor()
  await expectAccessible(app.page)
  await button('Tidewell Acoustics').click()
  await heading('Coming up').waitFor()
  await app.page.getByRole('article').first().waitFor()
  await expectAccessible(app.page)
})

test('the year is read to its end, over a page that fails', async () => {
  const moreFailed = app.page.getByRole('alert').filter({ hasText: "Couldn't load more calls." })
  platform.faults.add(AWAY)
  await reachEnd(() => moreFailed.isVisible())
  await expectAccessible(app.page)
  platform.faults.clear()
  await button('Try again').click()
  await moreFailed.waitFor({ state: 'hidden' })
  await reachEnd(async () => (await app.page.getByText(/more calls/).count()) === 0)

  const total = Number(await app.page.getByRole('tab').locator('span').textContent())
  const months = app.page.getByRole('list').filter({ has: app.page.getByRole('article') })
  const last = months.last().getByRole('listitem').last()
  await scrollTo(1) // The last page may have come after the last scroll.
  expect(total).toBeGreaterThan(200)
  await expect
    .poll(
      async () => Number(await last.getAttribute('aria-setsize')) - Number(await last.getAttribute('aria-posinset')),
    )
    .toBe(0)
})

test('a call opens from deep in the list, and the way back leads to the same place', async () => {
  await scrollTo(0.5)
  const card = app.page.getByRole('article').nth(12)
  const title = card.getByRole('button')
  await title.focus()
  const [name, place] = [await title.textContent(), await scrollBox().evaluate(({ scrollTop }) => scrollTop)]
  await press('Enter')
  await button('Back to calls').waitFor()
  await press('Enter')

  await expect.poll(() => focused().textContent()).toBe(name)
  expect(await scrollBox().evaluate(({ scrollTop }) => scrollTop)).toBe(place)
})

test('as a table and as cards again, the same calls stay in sight', async () => {
  const before = await scrollBox().evaluate((box) => {
    const calls = [...box.querySelectorAll('[data-call-id]')]
    const belowHeads = box.getBoundingClientRect().top + 100
    return calls.find((call) => call.getBoundingClientRect().bottom > belowHeads)?.getAttribute('data-call-id')
  })
  const isInSight = () =>
    app.page.locator(`[data-call-id="${before}"]`).evaluate((call) => {
      const { top, bottom } = call.getBoundingClientRect()
      return bottom > 0 && top < window.innerHeight
    })
  await app.page.getByRole('radio', { name: 'Table' }).click()
  await expect.poll(() => isInSight()).toBe(true)
  await app.page.getByRole('radio', { name: 'Cards' }).click()
  await expect.poll(() => isInSight()).toBe(true)
})

test('by keyboard alone: the team’s calls as a table, down to one client, to none, and back to all', async () => {
  await button('Team calls').focus()
  await press('Enter')
  await heading('Team calls').waitFor()
  await app.page.getByRole('radio', { name: 'Cards' }).focus()
  await press('ArrowRight')
  await app.page.getByRole('table', { name: 'Today' }).waitFor()
  expect(await scrollBox().evaluate(({ scrollTop }) => scrollTop)).toBe(0)
  await expectAccessible(app.page)

  await button(/^Filter$/).focus()
  await press('Enter')
  await app.page.keyboard.type('larkfield')
  await press('Tab')
  await press('ArrowDown')
  await expectAccessible(app.page)
  await press('Tab')
  await press('Tab')
  await press('Enter')
  const remove = button('Remove the filter Larkfield Hospital')
  await remove.waitFor()
  expect(await focused().textContent()).toBe('Filter')
  await expect
    .poll(() => app.page.getByRole('status').allTextContents())
    .toContainEqual(expect.stringMatching(/^\d\d calls$/))

  await press('Enter')
  await app.page.keyboard.type('team') // A tag that no client's call has.
  await press('Tab')
  await press('ArrowDown')
  await press('Tab')
  await press('Tab')
  await press('Enter')
  await heading('No calls match').waitFor()
  await expectAccessible(app.page)
  await app.page.getByRole('tabpanel').getByRole('button', { name: 'Clear filters' }).last().focus()
  await press('Enter')
  await app.page.getByRole('table', { name: 'Today' }).waitFor()
  expect(await focused().textContent()).toBe('Filter')
})

test('with the platform away, the list says so and comes back when asked', async () => {
  platform.faults.add(AWAY)
  await button('My calls').click()
  await app.page.getByRole('alert').filter({ hasText: "Your calls didn't load." }).waitFor()
  await expectAccessible(app.page)
  platform.faults.clear()
  await button('Try again').focus()
  await press('Enter')
  await app.page.getByRole('table', { name: 'Today' }).waitFor()
  expect(await focused().count()).toBe(1)
})
