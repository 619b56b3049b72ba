import type { Page } from 'playwright-core'
import type { PodEconomicsView } from '../../../src/web_parts/board/cockpits/pod-economics/pod-economics-view'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { POD_ECONOMICS_PAGE } from '../../../stand_in/platform/dashboards/boards/pod-economics'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { drawPage } from '../../../stand_in/platform/dashboards/draw-page'
import { podEconomicsView } from '../../../stand_in/platform/dashboards/pod-economics'
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

/** A key press in the assumptions of a large agency. Its map of brands and people has 100 times the cells. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({
    async prepare(state) {
      const store = await dashboardStore(state).all()
      // 20 by 6 makes 120 cells, and 200 by 60 makes 12,000.
      for (const board of [cockpitOf(20, 6), cockpitOf(200, 60)]) {
        store.push({
          id: board.name,
          file: board.name,
          name: board.name,
          board,
          sharedWith: 'everybody',
          updatedAt: '',
        })
      }
    },
  })
  try {
    await signInAsMaren(page, platform)
    // The boards take turns, and the smaller median of each pair is reported, so a slow first
    // visit does not decide the figure.
    const small = [await typingMs(page, '20 brands')]
    const large = [await typingMs(page, '200 brands')]
    small.push(await typingMs(page, '20 brands'))
    large.push(await typingMs(page, '200 brands'))
    return [
      {
        name: 'A key press in the assumptions, with 200 brands and 60 people',
        unit: 'ms',
        value: Math.min(...large),
        baseline: { name: 'with 20 and 6', value: Math.min(...small) },
      },
    ]
  } finally {
    await stop()
  }
}

function cockpitOf(brands: number, people: number): Board {
  // Cycles through the rows until there are enough, and adds the place to each name to keep the
  // names distinct: rows A and B with a count of 3 give "A 0", "B 1" and "A 2". Without rows, the
  // lookups yield undefined and the result is empty.
  const repeated = <Row extends { readonly name: string }>(rows: readonly Row[], count: number) =>
    Array.from({ length: count }, (_, place) => rows[place % rows.length]).flatMap((row, place) =>
      row ? [{ ...row, name: `${row.name} ${place}` }] : [],
    )
  const enlarged = (view: PodEconomicsView): PodEconomicsView => {
    // Runs 1, 2, 3, 1 and so on, one figure for each enlarged brand. Both lists of every person
    // are this same array, so nothing may change it in place.
    const figures = Array.from({ length: brands }, (_, place) => (place % 3) + 1)
    const roster = repeated(view.people, people)
    return {
      ...view,
      brands: repeated(view.brands, brands),
      people: roster.map((person) => ({ ...person, conceptsByBrand: figures, costByBrand: figures })),
    }
  }
  return {
    ...{ name: `${brands} brands`, owner: PEOPLE.noor, sharedWith: 'everybody' },
    pages: [
      {
        name: 'Cockpit',
        read: (state, caller) =>
          drawPage(state, caller, POD_ECONOMICS_PAGE, {
            change: () => ({ state: 'ready', view: enlarged(podEconomicsView(state)) }),
          }),
      },
    ],
  }
}

async function typingMs(page: Page, name: string): Promise<number> {
  await openDashboard(page, name)
  await page.getByRole('button', { name: 'Assumptions' }).click()
  // The click gives the box the focus, because TYPE_DIGITS types into document.activeElement. It
  // replaces the value with 10 to 18 in turn, so two presses in a row never insert the same
  // number.
  await page.getByRole('textbox', { name: 'Agent rate' }).click()
  const times: number[] = await page.evaluate(TYPE_DIGITS)
  return median(times)
}

/** From a digit at the start of a frame to the first task after that frame's paint. */
const TYPE_DIGITS = `(async () => {
  const times = []
  for (let press = 0; press < 40; press += 1) {
    await new Promise(requestAnimationFrame)
    const startedAt = performance.now()
    document.activeElement.select()
    document.execCommand('insertText', false, String(10 + (press % 9)))
    await scheduler.postTask(() => {}, { priority: 'user-blocking' })
    times.push(performance.now() - startedAt)
  }
  return times
})()`
