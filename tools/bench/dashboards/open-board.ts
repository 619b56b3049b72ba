import type { A2uiComponent, A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { drawPage } from '../../../stand_in/platform/dashboards/draw-page'
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

const FEW = 20
const MANY = 120
const OPENINGS = 15

/** From the click on a page's tab to the frame that shows all its cards, with few and with many of them. */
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
    const times: Record<number, number[]> = { [FEW]: [], [MANY]: [] }
    for (let opening = 0; opening < OPENINGS; opening += 1) {
      for (const count of [MANY, FEW]) times[count]?.push(await page.evaluate(openPage(count)))
    }
    return [
      {
        name: `A board page with ${MANY} cards, painted`,
        unit: 'ms',
        value: median(times[MANY] ?? []),
        baseline: { name: `with ${FEW}`, value: median(times[FEW] ?? []) },
      },
    ]
  } finally {
    await stop()
  }
}

const BOARD: Board = {
  name: 'Cards',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [
    { name: `${FEW} cards`, read: (state, caller) => drawPage(state, caller, surfaceOf(FEW)) },
    { name: `${MANY} cards`, read: (state, caller) => drawPage(state, caller, surfaceOf(MANY)) },
  ],
}

function surfaceOf(count: number): A2uiSurface {
  const cards = Array.from({ length: count }, (_, index) => cardAt(index))
  const root = { id: 'root', component: 'Column' as const, children: cards.map(({ id }) => id) }
  return { components: [root, ...cards], dataModel: { sources: { orders: { source: 'shopify.orders' } } } }
}

function cardAt(index: number): A2uiComponent {
  const card = { id: `card-${index}`, title: `Card ${index}`, data: { path: '/sources/orders' } }
  if (index % 3 > 0) return { ...card, component: 'MetricCard', measure: 'orders', comparison: 'period-over-period' }
  return { ...card, component: 'TrendChart', metric: 'revenue', groupBy: 'day' }
}

function openPage(count: number): string {
  return `(async () => {
    const frame = () => new Promise(requestAnimationFrame)
    const tab = [...document.querySelectorAll('nav button')].find((entry) => entry.textContent === '${count} cards')
    const isOpen = () =>
      document.querySelectorAll('main [data-card-anchor]').length === ${count} &&
      !document.querySelector('main [data-skeleton-bone]')
    const clickedAt = await frame()
    tab.click()
    while (!isOpen()) await frame()
    await frame()
    return performance.now() - clickedAt
  })()`
}
