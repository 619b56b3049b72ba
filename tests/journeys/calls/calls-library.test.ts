/*
 * Tests the long list of calls: choosing a workspace, loading page after page, keeping the
 * position, switching between cards and table, filtering, and failing. `beforeEach` ends at the
 * choice of a workspace, and the helpers lead from there to an open list, or to one that is fully
 * loaded and scrolled halfway down. The list renders just a part of its rows and grows while one
 * scrolls, so the helpers wait for drawn frames and poll instead of measuring once.
 */
import { beforeEach, expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { expectAccessible } from '../expect-accessible'
import type { RunningApp } from '../launch-app'
import { signInAs } from '../sign-in-as'
import { signedOutApp } from '../signed-in-app'

const CALLS_PATH = '/api/desktop/calls'
const SERVER_ERROR = { kind: 'refuse', status: 500, code: 'broken', path: CALLS_PATH } as const

let platform: Platform
let app: RunningApp
beforeEach(async () => {
  ;({ platform, app } = await signedOutApp())
  await signInAs(app.page, PEOPLE.maren)
})

const button = (name: string | RegExp) => app.page.getByRole('button', { name })
const heading = (name: string) => app.page.getByRole('heading', { name })
const press = (key: string) => app.page.keyboard.press(key)
const focused = () => app.page.locator(':focus')
const scrollBox = () => app.page.locator('[data-calls-scroll]')
/**
 * `part` is a share of the scrollable way: 0 is the top, 1 the end. With a content height of 5,000
 * and a box of 1,000 pixels, 0.5 scrolls to 2,000.
 */
const scrollTo = (part: number) =>
  scrollBox().evaluate((box, place) => box.scrollTo(0, place * (box.scrollHeight - box.clientHeight)), part)

/** Keeps scrolling to the end of the list until the condition holds. */
async function reachEnd(ended: () => Promise<boolean>) {
  await expect
    .poll(
      async () => {
        // Scrolled again in every round, because each page that arrives moves the end further
        // down.
        await scrollTo(1)
        return ended()
      },
      { timeout: 60_000, interval: 50 },
    )
    .toBe(true)
}

async function openList() {
  await button('Tidewell Acoustics').click()
  await app.page.getByRole('article').first().waitFor()
}

/** Loads every page first, so that the list keeps its length. */
async function openListHalfwayDown() {
  await openList()
  await reachEnd(isFullyLoaded)
  await scrollTo(0.5)
  // The callback of the first frame runs before that frame is drawn; waiting for a second one
  // gives the list time to render its rows at the new position.
  await app.page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))))
}

/** Both are read in one step: while the end is not rendered, the row that offers more is missing too. */
function isFullyLoaded() {
  return scrollBox().evaluate(async (box) => {
    await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    // Scroll positions can be fractions, so one pixel of tolerance keeps a rounded value from
    // looking like a list that hasn't reached its end.
    return box.scrollTop + box.clientHeight >= box.scrollHeight - 1 && !box.querySelector('[data-item-key="end"]')
  })
}

test('choosing a workspace shows its calls', async () => {
  await heading('Choose a workspace').waitFor()
  await expectAccessible(app.page)
  await button('Tidewell Acoustics').click()
  await heading('Coming up').waitFor()
  await app.page.getByRole('article').first().waitFor()
  await expectAccessible(app.page)
})

test('the previous workspace’s calls leave the screen while the next one’s are loading', async () => {
  await openList()
  // Ten seconds leave ample time to look while the new calls are still on their way, so the count
  // of zero below is taken during loading and not after it.
  platform.faults.add({ kind: 'slow', ms: 10_000, path: CALLS_PATH })
  await app.page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await button(/Maren/).getByText('Quiet Schools').waitFor()
  expect(await app.page.getByRole('article').count()).toBe(0)
})

test('pages to the end, and retries a failed page', async () => {
  await openList()
  const moreFailed = app.page.getByRole('alert').filter({ hasText: "Couldn't load more calls." })
  platform.faults.add(SERVER_ERROR)
  // Here the scrolling ends with the error and not with the end of the list, since the next page
  // can't come while the fault is in place.
  await reachEnd(() => moreFailed.isVisible())
  await expectAccessible(app.page)
  platform.faults.clear()
  await button('Try again').click()
  await moreFailed.waitFor({ state: 'hidden' })
  await reachEnd(isFullyLoaded)

  const total = Number(await app.page.getByRole('tab', { selected: true }).locator('span').textContent())
  const months = app.page.getByRole('list').filter({ has: app.page.getByRole('article') })
  const last = months.last().getByRole('listitem').last()
  await scrollTo(1) // The last page may have come after the last scroll.
  // Guards the test itself: with a short list there might be no further page to fail or to load.
  expect(total).toBeGreaterThan(200)
  // The row's place in the list is compared with the list's size. At 240 of 240 the difference is
  // 0; at 200 of 240 it would be 40, and calls would be missing.
  await expect
    .poll(
      async () => Number(await last.getAttribute('aria-setsize')) - Number(await last.getAttribute('aria-posinset')),
    )
    .toBe(0)
})

test('a call opens from deep in the list, and going back restores the position', async () => {
  await openListHalfwayDown()
  await app.page.getByRole('article').nth(12).getByRole('button').first().focus()
  // Read after focusing, which may itself have scrolled the list; an earlier value could differ
  // from the one that is restored.
  const [name, place] = [await focused().textContent(), await scrollBox().evaluate(({ scrollTop }) => scrollTop)]
  await press('Enter')
  await button('Back to calls').waitFor()
  // This Enter has no target of its own: it works because the opened call puts the focus on "Back
  // to calls".
  await press('Enter')

  await expect.poll(() => focused().textContent()).toBe(name)
  expect(await scrollBox().evaluate(({ scrollTop }) => scrollTop)).toBe(place)

  await scrollBox().evaluate((box) => {
    // The call is opened from within the scroll event, at the moment when the list's record of its
    // position may lag behind the real one. `once` prevents a second click when the position is
    // restored.
    box.addEventListener('scroll', () => box.querySelector<HTMLElement>('article button')?.click(), { once: true })
    box.scrollBy(0, -100)
  })
  await button('Back to calls').click({ delay: 200 }) // By then, the list has read its position again.
  // If the list drew its rows for the wrong position, even the last one could lie above the window
  // and the screen would be blank.
  await expect.poll(async () => (await app.page.getByRole('article').last().boundingBox())?.y).toBeGreaterThan(0)
})

test('switching between table and cards keeps the same calls in view', async () => {
  await openListHalfwayDown()
  const before = await scrollBox().evaluate((box) => {
    const calls = [...box.querySelectorAll('[data-call-id]')]
    // The first 100 pixels may be covered by headers. With the box at 80, a call that ends at 170
    // is passed over and one that ends at 190 is taken.
    const belowHeaders = box.getBoundingClientRect().top + 100
    return calls.find((call) => call.getBoundingClientRect().bottom > belowHeaders)?.getAttribute('data-call-id')
  })
  const isInView = () =>
    app.page.locator(`[data-call-id="${before}"]`).evaluate((call) => {
      const { top, bottom } = call.getBoundingClientRect()
      return bottom > 0 && top < window.innerHeight
    })
  await app.page.getByRole('radio', { name: 'Table' }).click()
  // Rows and cards differ in height, so the scroll position can't be compared; the same call is
  // looked up by its id in both views.
  await expect.poll(() => isInView()).toBe(true)
  await app.page.getByRole('radio', { name: 'Cards' }).click()
  await expect.poll(() => isInView()).toBe(true)
})

test('by keyboard alone: the team’s calls as a table, filtered to one client, to none, and back to all', async () => {
  await openListHalfwayDown()
  await button('Team calls').focus()
  await press('Enter')
  await heading('Team calls').waitFor()
  await app.page.getByRole('radio', { name: 'Cards' }).focus()
  // In a group of radio buttons an arrow key moves the focus and the choice together, so this
  // switches to the table.
  await press('ArrowRight')
  await app.page.getByRole('table').first().waitFor()
  // The team's calls are another list, so the halfway position of the previous one must not carry
  // over.
  expect(await scrollBox().evaluate(({ scrollTop }) => scrollTop)).toBe(0)
  await expectAccessible(app.page)

  // The pattern is anchored because a plain string would also match longer names, such as "Clear
  // filters".
  await button(/^Filter$/).focus()
  await press('Enter')
  await app.page.keyboard.type('larkfield')
  await press('Tab') // Past the offer to create a tag of that name.
  await press('Tab')
  await press('ArrowDown')
  await expectAccessible(app.page)
  await press('Tab')
  await press('Tab')
  await press('Enter')
  const remove = button('Remove the filter Larkfield Hospital')
  await remove.waitFor()
  expect(await focused().textContent()).toBe('Filter')
  // Exactly two digits: "24 calls" passes and "240 calls" doesn't, so the announced number must
  // have shrunk with the filter.
  await expect
    .poll(() => app.page.getByRole('status').allTextContents())
    .toContainEqual(expect.stringMatching(/^\d\d calls$/))

  // The focus has returned to the "Filter" button, so Enter opens it again without any search for
  // it.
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
  await app.page.getByRole('table').first().waitFor()
  // The button that cleared the filters has vanished with the empty result, and the focus must
  // land somewhere useful.
  expect(await focused().textContent()).toBe('Filter')
})

test('a list that fails to load says so, and loads on retry', async () => {
  await openList()
  await app.page.getByRole('radio', { name: 'Table' }).click()
  platform.faults.add(SERVER_ERROR)
  await button('Team calls').click()
  await app.page.getByRole('alert').filter({ hasText: "Couldn't load your calls." }).waitFor()
  await expectAccessible(app.page)
  platform.faults.clear()
  await button('Try again').focus()
  await press('Enter')
  await app.page.getByRole('table').first().waitFor()
  // "Try again" disappears once the list is there. One focused element means that the focus has
  // moved on and isn't lost.
  expect(await focused().count()).toBe(1)

  platform.faults.add(SERVER_ERROR)
  await button('My calls').click()
  await button('Try again').waitFor()
  platform.faults.clear()
  // Going offline and back online makes the browser report a new connection, and the list must
  // load on that signal, without a press on "Try again". The fault is cleared first, or this
  // attempt would fail as well.
  for (const isAway of [true, false]) await app.page.context().setOffline(isAway)
  await app.page.getByRole('table').first().waitFor()
  expect(await focused().textContent()).toMatch('My calls') // A list that comes by itself takes the focus from nobody.
})
