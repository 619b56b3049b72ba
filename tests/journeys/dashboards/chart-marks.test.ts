/*
 * Compares drawn charts with the values that they tell in text. The measuring functions run inside
 * the page and hand back plain data, which the first test holds against the proportions that it
 * works out itself. The gallery tests need no sign-in, as they open a section through the address.
 * The third test signs in, since it changes a task in the platform's store, switches the theme
 * under open charts and walks through a grid by keyboard.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/every-chart'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { expectAccessible } from '../expect-accessible'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

test('bars and slices are in proportion to their values, and chips stand on them, in narrow and wide cards', async () => {
  const { page } = await signedOutApp()
  await showGallery(page, 'categories.gallery')

  const plots = await page.evaluate(measureBars)
  // Without a least count, a selector that matches nothing would let the loop below pass with
  // nothing checked.
  expect(plots.length).toBeGreaterThan(15)
  for (const { name, bars, chipOffsets } of plots) {
    const longest = bars.reduce((last, bar) => (bar.length > last.length ? bar : last))
    for (const { value, length } of bars) {
      // The longest bar sets the scale. If it is 300 px for 60, a value of 20 should take 100 px.
      // A value of 0.1 would come to 0.5 px, and is expected at the least length of 1 px.
      const expected = Math.max(1, (value / longest.value) * longest.length)
      expect(Math.abs(length - expected), `${name}: ${value} is ${length} px long`).toBeLessThan(1)
    }
    for (const offset of chipOffsets) expect(Math.abs(offset), `${name}: its chip`).toBeLessThan(2)
  }

  const pies = await page.evaluate(measurePies)
  expect(pies.length).toBeGreaterThan(6)
  for (const slices of pies.filter(({ length }) => length > 1)) {
    const total = slices.reduce((sum, { value }) => sum + value, 0)
    // Two digits allow a difference of less than 0.005 of a turn, or 1.8 degrees.
    for (const { value, turn } of slices) expect(turn).toBeCloseTo(value / total, 2)
  }
})

test('the charts that no board shows yet are accessible', async () => {
  const { page } = await signedOutApp()
  await showGallery(page, 'places.gallery')
  await expectAccessible(page)
})

test('a changed task moves its bar, a new theme reaches open charts, and a grid remembers its cell', async () => {
  const { page, platform } = await signedInApp()
  const firstBar = page.locator('main .plot-marks rect').first()
  const barWidth = async () => Number(await firstBar.getAttribute('width'))
  const colorOf = (selector: string) =>
    page
      .locator(selector)
      .first()
      .evaluate((mark) => getComputedStyle(mark).fill)

  await openTimeline(page)
  const before = await barWidth()
  const name = await page.locator('main ul button .sr-only').first().textContent()
  const tasks = [...taskStore(platform).tasks.values()]
  // The label of a bar begins with its task's title and a comma, which leads from the first bar
  // back to its task in the store.
  const task = tasks.find(({ title, startDay }) => startDay && name?.startsWith(`${title},`))
  if (!task?.startDay) throw new Error(`No task is called ${name}`)
  // The task now ends on the day it starts. The store is changed behind the app's back, so the
  // page is reloaded to fetch it.
  task.dueDay = task.startDay
  await page.reload()
  await openTimeline(page)
  expect(await barWidth()).toBeLessThan(before)

  for (const [tab, mark] of [
    ['Timeline', 'main .plot-marks rect'],
    ['Map', 'main svg[role=img] path.stroke-surface'],
    ['Grids', 'main svg rect[fill^=rgb]'],
  ] as const) {
    await openPage(page, BOARD, tab)
    await page.evaluate(() => vemra.settings.setTheme('light'))
    const light = await colorOf(mark)
    await page.evaluate(() => vemra.settings.setTheme('dark'))
    // Nothing is reloaded between the two themes, so only a chart that redraws itself while open
    // gets another colour.
    await expect.poll(() => colorOf(mark), { message: `${tab} follows the theme` }).not.toBe(light)
  }

  const grid = page.locator('main ul.grid:has(button)').first()
  await grid.getByRole('button').first().focus()
  // The arrows move to another cell, and one Tab must then leave the whole grid. Shift+Tab below
  // has to come back to that cell.
  for (const key of ['ArrowDown', 'ArrowRight', 'Tab']) await page.keyboard.press(key)
  expect(await grid.evaluate((list) => list.contains(document.activeElement))).toBe(false)
  await page.keyboard.press('Shift+Tab')
  expect(await page.evaluate(() => document.activeElement?.textContent)).toMatch(/^City: Ostrava, Week from: .*: \d+$/)
})

async function showGallery(page: Page, section: string) {
  // replaceState changes the address without loading anything or firing hashchange. The reload is
  // what makes the app start in the gallery.
  await page.evaluate((hash) => history.replaceState(null, '', hash), `#gallery/${section}`)
  await page.reload()
  await page.locator('.plot-marks').first().waitFor()
}

async function openTimeline(page: Page) {
  await openDashboard(page, BOARD.name)
  await openPage(page, BOARD, 'Timeline')
}

/** Each bar with the value that its target tells, and how far the chip of that target stands from its place. */
async function measureBars() {
  // Only numbers after a colon and a space count, so digits within a name don't. "Sales:
  // -$1,250.5" gives -1250.5.
  const numbersIn = (text: string) =>
    [...text.matchAll(/: (-?)[€$]?([\d,]+(?:\.\d+)?)/g)].map(([, sign, digits = '']) =>
      Number(`${sign}${digits.replaceAll(',', '')}`),
    )
  const measured = []
  for (const plot of document.querySelectorAll('div.relative:has(> ul button):has(.plot-marks rect)')) {
    if (plot.querySelector('.plot-marks path')) continue // Its first bar has a scale of its own.
    const isUpright = plot.querySelector('[data-span]') !== null
    const buttons = [...plot.querySelectorAll<HTMLElement>('ul button')]
    const readings = [...plot.querySelectorAll('ul .sr-only')].map(({ textContent }) => textContent ?? '')
    const values = readings.flatMap(numbersIn)
    // Zeros are told in the text but have no bar. Values and bars are paired by their order, so a
    // differing count would shift all pairs, and throws instead.
    const drawn = values.filter((value) => value !== 0)
    const marks = [...plot.querySelectorAll('.plot-marks rect')]
    if (drawn.length !== marks.length)
      throw new Error(`${drawn.length} values, ${marks.length} bars: ${plot.textContent}`)

    const chipOffsets = []
    // The first and the last target are where the chip can run into the edge of the plot. A target
    // with nothing but zeros has no bar to stand on.
    for (const button of [buttons[0], buttons.at(-1)]) {
      if (!button || numbersIn(button.textContent ?? '').every((value) => value === 0)) continue
      button.focus()
      // The chip gets a frame to move after the focus.
      await new Promise(requestAnimationFrame)
      const chip = plot.querySelector(':scope > [aria-hidden]')?.getBoundingClientRect()
      const mark = isUpright ? button : marks[button === buttons[0] ? 0 : marks.length - 1]
      if (!chip || !mark) throw new Error(`No chip for ${button.textContent}`)
      const [box, place] = [plot.getBoundingClientRect(), mark.getBoundingClientRect()]
      const centred = place.left + place.width / 2 - chip.width / 2
      // The chip belongs centred over its mark, but within the plot. For a bar from 0 to 20 and a
      // chip 60 wide, centring gives -20, which the plot's left edge at 0 raises to 0.
      chipOffsets.push(chip.left - Math.max(box.left, Math.min(centred, box.right - chip.width)))
    }
    measured.push({
      name: plot.textContent?.slice(0, 40),
      bars: marks.map((mark, index) => ({
        value: Math.abs(drawn[index] ?? 0),
        length: Number(mark.getAttribute(isUpright ? 'height' : 'width')),
      })),
      chipOffsets,
    })
  }
  return measured
}

/** Each slice with the value that its legend tells, and the part of a full turn that it takes. */
function measurePies() {
  const pies = [...document.querySelectorAll('.plot-marks > g:has(> path)')]
  return pies.map((pie) => {
    // The legend is read from the card around the pie, and its rows must be in the order of the
    // slices.
    const rows = [...(pie.closest('.p-4')?.querySelectorAll('li') ?? [])]
    const slices = [...pie.children]
    return slices.map((slice, index) => {
      // "M" leads to where the outer arc begins, and "A" to where it ends.
      const [, fromX, fromY, isLong, toX, toY] =
        /^M([-\d.e]+),([-\d.e]+)A[-\d.e]+,[-\d.e]+,0,([01]),1,([-\d.e]+),([-\d.e]+)/.exec(
          slice.getAttribute('d') ?? '',
        ) ?? []
      const turn = (Math.atan2(Number(toY), Number(toX)) - Math.atan2(Number(fromY), Number(fromX))) / (2 * Math.PI)
      const value = Number(rows[index]?.querySelectorAll('span')[2]?.textContent?.replace(/[^\d.]/g, ''))
      // Angles from atan2 jump at half a turn, so a slice across that point comes out one turn
      // short. From 170 to -170 degrees gives -340, or -0.944 of a turn, and adding 1 makes it
      // 0.056. The long-arc flag catches a difference that is short without being negative.
      return { value, turn: turn < 0 || (isLong === '1' && turn < 0.5) ? turn + 1 : turn }
    })
  })
}
