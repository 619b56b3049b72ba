/*
 * Serves one table twice, with 100 and with 5,000 rows, and times the pager's buttons in each.
 * Both pages of the board draw the same SURFACE and differ only in the sheet that sheetOf
 * generates for them. The board is stored before signing in, and turnPages then runs inside the
 * page and returns one time for each press.
 */
import type { A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { drawPage } from '../../../stand_in/platform/dashboards/draw-page'
import { openDashboard, openPage } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

const FEW = 100
const MANY = 5000
const TURNS = 40

/** A press on "Next" or "Previous", rendered and laid out, in a table with few and with many rows. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const dashboards = await dashboardStore(platform).all()
    const { name, sharedWith } = BOARD
    dashboards.push({ ...{ id: name, file: name, name, board: BOARD, sharedWith }, updatedAt: '' })
    await signInAsMaren(page, platform)
    await openDashboard(page, name)
    const times: Record<number, number> = {}
    for (const count of [FEW, MANY]) {
      await openPage(page, BOARD, pageName(count))
      // The function is serialised into the page, so the number of turns has to be passed as an
      // argument.
      times[count] = median(await page.evaluate(turnPages, TURNS))
    }
    return [
      {
        name: `A page turned, ${MANY} rows`,
        unit: 'ms',
        value: times[MANY] ?? 0,
        baseline: { name: `${FEW} rows`, value: times[FEW] ?? 0 },
      },
    ]
  } finally {
    await stop()
  }
}

/**
 * Names the page both where the board is defined and where it is opened, so the two cannot drift
 * apart. It has to stand above BOARD, which calls it while the module loads.
 */
const pageName = (count: number) => `${count} rows`

const SURFACE: A2uiSurface = {
  components: [
    { id: 'root', component: 'Column', children: ['sheet'] },
    { id: 'sheet', component: 'DataTable', title: 'Sheet', data: { path: '/sources/sheet' } },
  ],
  dataModel: { sources: { sheet: { source: 'sheets.range' } } },
}

const BOARD: Board = {
  name: 'Long sheets',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [
    { name: pageName(FEW), read: (state, caller) => drawPage(state, caller, SURFACE, { change: () => sheetOf(FEW) }) },
    {
      name: pageName(MANY),
      read: (state, caller) => drawPage(state, caller, SURFACE, { change: () => sheetOf(MANY) }),
    },
  ],
}

function sheetOf(count: number) {
  // The cells are text, as in "Room 4", "4", "13", "Measured". The header goes in front as a row
  // of its own, so the sheet has one row more than the count.
  const rows = Array.from({ length: count }, (_, row) => [`Room ${row}`, `${row % 17}`, `${row * 3.25}`, 'Measured'])
  return { valueRanges: [{ values: [['Room', 'Panels', 'Cost', 'State'], ...rows] }] }
}

async function turnPages(turns: number): Promise<number[]> {
  const frame = () => new Promise<number>(requestAnimationFrame)
  const pager = document.querySelector('nav[aria-label="Pages of Sheet"]')
  const times: number[] = []
  for (let turn = 0; turn < turns; turn += 1) {
    // Starting in a new frame keeps the paint of the previous turn out of this one's time.
    await frame()
    // Even turns press the second button and odd turns the first, so the table goes back and forth
    // between two neighbouring pages. It has to begin on the first page, where there is nothing
    // previous.
    const button = pager?.querySelectorAll('button')[turn % 2 === 0 ? 1 : 0]
    const pressedAt = performance.now()
    button?.click()
    await Promise.resolve() // React renders in a microtask.
    // Layout is part of what a turn costs.
    document.body.getBoundingClientRect()
    // The clock stops after layout and before the paint.
    times.push(performance.now() - pressedAt)
    await frame()
  }
  return times
}
