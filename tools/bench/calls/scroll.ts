/*
 * Measures how smoothly 10,000 calls scroll, as cards and as a table, against a workspace without
 * calls. One app does it all in order: scroll the empty workspace, switch to the full one, load
 * its pages, then scroll each layout. A scroll moves the list by a fixed step a frame and yields
 * the median frame, the 99th percentile frame and the share of frames with a blank near the lower
 * edge.
 */
import type { Page } from 'playwright-core'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAs } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'

const CALLS = 10_000
/** Large pages only shorten the loading, which isn't measured. */
const CALLS_PER_PAGE = 500
/**
 * At 60 px each they cover 18,000 px. One blank frame counts for a third of a percent.
 */
const FRAMES = 300
/** 3,600 px in a second: a quick turn of the wheel. */
const STEP_PX = 60
const LOAD_ALL_LIMIT_MS = 180_000

/** Scrolls through ten thousand calls in both layouts, against the same page with none. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({
    platform: { calls: CALLS, callsPerPage: CALLS_PER_PAGE },
  })
  try {
    const { tidewell, quietSchools } = platform.company.workspaces
    await signInAs(page, PEOPLE.maren)
    await page.getByRole('heading', { name: 'Choose a workspace' }).waitFor()

    // Chosen through the bridge instead of the screen. The heading then shows that the switch has
    // reached the page.
    await page.evaluate((id) => vemra.workspace.choose(id), quietSchools.id)
    await page.getByRole('heading', { name: 'No calls yet' }).waitFor()
    const empty = await scroll(page)

    await page.evaluate((id) => vemra.workspace.choose(id), tidewell.id)
    await page.getByRole('button', { name: 'Team calls' }).click()
    await page.getByRole('article').first().waitFor()
    // At 500 calls a page these are 20 pages. They are loaded before either layout is scrolled, so
    // that no loading falls into the measured frames.
    await loadAllPages(page)
    const cards = await scroll(page)
    await page.getByRole('radio', { name: 'Table' }).click()
    await page.getByRole('table').first().waitFor()
    const table = await scroll(page)

    // The keys end up in the names, as in "as cards" and "as a table". Two layouts with three
    // figures each give six.
    return Object.entries({ cards, 'a table': table }).flatMap(([layout, result]) => {
      const figure = (name: string, unit: Figure['unit'], part: keyof ScrollResult): Figure => ({
        name,
        unit,
        value: result[part],
        baseline: { name: 'an empty list', value: empty[part] },
      })
      return [
        figure(`Scrolling 10,000 calls as ${layout}: a frame`, 'ms', 'medianMs'),
        figure(`As ${layout}: the 99th percentile frame`, 'ms', 'slowMs'),
        figure(`As ${layout}: frames with a blank in them`, '%', 'blankPercent'),
      ]
    })
  } finally {
    await stop()
  }
}

type ScrollResult = { readonly medianMs: number; readonly slowMs: number; readonly blankPercent: number }

/** Scrolls to the end until no further page follows. */
async function loadAllPages(page: Page) {
  // The loop runs in the page and returns only whether it reached the end, so the error is thrown
  // out here. Without a scroll box it returns false at once.
  const isComplete = await page.evaluate(async (limitMs) => {
    const box = document.querySelector('[data-calls-scroll]')
    const deadline = performance.now() + limitMs
    while (box && performance.now() < deadline) {
      box.scrollTop = box.scrollHeight
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame) // Rendered by now, with the row that offers more.
      // Allows one pixel, since `scrollTop` can be a fraction while the two heights are rounded.
      const isAtEnd = box.scrollTop + box.clientHeight >= box.scrollHeight - 1
      // The bottom alone proves nothing, as the row with the key `end` stands there while more
      // calls can follow.
      if (isAtEnd && !box.querySelector('[data-item-key="end"]')) return true
    }
    return false
  }, LOAD_ALL_LIMIT_MS)
  if (!isComplete) throw new Error(`Not all calls loaded in ${LOAD_ALL_LIMIT_MS} ms`)
}

async function scroll(page: Page): Promise<ScrollResult> {
  const { times, blanks } = await page.evaluate(
    async ({ frames, step }) => {
      const box = document.querySelector('[data-calls-scroll]')
      if (!box) throw new Error('No list of calls is shown')
      const { left, width, bottom } = box.getBoundingClientRect()
      const times: number[] = []
      let blanks = 0
      // Back to the top, as an earlier scroll may have left the list further down. The frame
      // awaited next gives the first difference its starting point.
      box.scrollTop = 0
      let before = await new Promise<number>(requestAnimationFrame)
      for (let frame = 0; frame < frames; frame += 1) {
        box.scrollTop += step
        const now = await new Promise<number>(requestAnimationFrame)
        times.push(now - before)
        before = now
        // Samples the lower edge, where missing rows show first. Two cards are less than 100 px apart.
        const seen = [20, 60, 100].map((up) => document.elementFromPoint(left + width / 8, bottom - up))
        // A list that fits its box can't scroll and is never counted as blank, which covers the
        // empty workspace. Otherwise a frame is blank only if none of the three points lies on a
        // call.
        if (box.scrollHeight > box.clientHeight && !seen.some((element) => element?.closest('[data-call-id]')))
          blanks += 1
      }
      return { times, blanks }
    },
    { frames: FRAMES, step: STEP_PX },
  )
  // The comparator matters: by default, numbers sort as text, with 16.7 before 8.3. Of 300 sorted
  // times, the median is at index 150 and the 99th percentile at 297, with two slower frames above
  // it.
  times.sort((a, b) => a - b)
  const at = (part: number) => times[Math.floor(times.length * part)] ?? 0
  return { medianMs: at(0.5), slowMs: at(0.99), blankPercent: (100 * blanks) / FRAMES }
}
