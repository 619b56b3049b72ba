/*
 * Times how long a board page takes to appear after a click on its tab, for long pages against
 * short ones of the same sort. One board holds all four pages, and a page's name carries the
 * number of its parts, which both the generator and the waiting script read from it. Long and
 * short are opened in turn, which spreads any drift and makes each click a real change of page.
 */
import type { A2uiComponent, A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { drawPage } from '../../../stand_in/platform/dashboards/draw-page'
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

/** The names of the pages, with the number of their parts. */
const PAGES = [
  { few: '20 cards', many: '120 cards' },
  { few: '5 charts', many: '30 charts' },
]
const OPENINGS = 15

/** From the click on a page's tab to the frame that shows the cards in view, on a short and on a long page. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const dashboards = await dashboardStore(platform).all()
    const updatedAt = new Date(platform.now()).toISOString()
    const { name, sharedWith } = BOARD
    dashboards.push({
      id: 'b0a2d000-0000-4000-8000-000000000001',
      file: 'bench',
      board: BOARD,
      name,
      updatedAt,
      sharedWith,
    })
    await signInAsMaren(page, platform)
    await openDashboard(page, name)
    const figures: Figure[] = []
    for (const { few, many } of PAGES) {
      const short: number[] = []
      const long: number[] = []
      for (let opening = 0; opening < OPENINGS; opening += 1) {
        long.push(await page.evaluate(openPage(many)))
        short.push(await page.evaluate(openPage(few)))
      }
      const baseline = { name: `with ${few}`, value: median(short) }
      figures.push({ name: `A board page with ${many}, painted`, unit: 'ms', value: median(long), baseline })
    }
    return figures
  } finally {
    await stop()
  }
}

/**
 * This is built while the module loads. It can use the helpers below only because they are
 * function declarations, which are hoisted.
 */
const BOARD: Board = {
  name: 'Cards',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [
    pageOf('20 cards', cardAt),
    pageOf('120 cards', cardAt),
    pageOf('5 charts', chartAt),
    pageOf('30 charts', chartAt),
  ],
}

function pageOf(name: string, componentAt: (index: number) => A2uiComponent): Board['pages'][number] {
  const surface = surfaceOf(Array.from({ length: countIn(name) }, (_, index) => componentAt(index)))
  return { name, read: (state, caller) => drawPage(state, caller, surface) }
}

/**
 * The root column lists its children by id, and every card reads the same source, so pages differ
 * in their parts and not in their data.
 */
function surfaceOf(cards: readonly A2uiComponent[]): A2uiSurface {
  const root = { id: 'root', component: 'Column' as const, children: cards.map(({ id }) => id) }
  return { components: [root, ...cards], dataModel: { sources: { orders: { source: 'shopify.orders' } } } }
}

function partsOf(index: number) {
  return { id: `card-${index}`, title: `Card ${index}`, data: { path: '/sources/orders' } }
}

function cardAt(index: number): A2uiComponent {
  // Every third card is a chart, so the page of 20 cards has 7 charts and 13 metric cards.
  if (index % 3 === 0) return chartAt(index)
  return { ...partsOf(index), component: 'MetricCard', measure: 'orders', comparison: 'period-over-period' }
}

function chartAt(index: number): A2uiComponent {
  return { ...partsOf(index), component: 'TrendChart', metric: 'revenue', groupBy: 'day' }
}

/**
 * A page counts as open once it has exactly its own number of cards and no placeholder is left
 * above the lower edge of the window. Those further down may still be loading. The number also
 * tells the new page from the one being left, so the two pages of a pair must differ in it. One
 * more frame is awaited at the end because a frame callback runs before that frame is painted.
 */
function openPage(name: string): string {
  return `(async () => {
    const frame = () => new Promise(requestAnimationFrame)
    const tab = [...document.querySelectorAll('nav button')].find((entry) => entry.textContent === '${name}')
    const bones = () => [...document.querySelectorAll('main [data-skeleton-bone]')]
    const isOpen = () =>
      document.querySelectorAll('main [data-card-anchor]').length === ${countIn(name)} &&
      bones().every((bone) => bone.getBoundingClientRect().top > innerHeight)
    const clickedAt = await frame()
    tab.click()
    while (!isOpen()) await frame()
    await frame()
    return performance.now() - clickedAt
  })()`
}

function countIn(name: string): number {
  // Reads the leading digits and stops at the space, so "120 cards" gives 120. A page's name
  // therefore has to begin with its number.
  return Number.parseInt(name, 10)
}
