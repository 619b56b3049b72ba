/*
 * Times opening and closing an ad's dialog on two pages of one board, which differ in the length
 * of their ad list. The longer list is made by tenfold, which creativePage receives as its third
 * argument for the "Many" page. The board is put in the store before signing in, and the pages are
 * then visited in turn, twice each. The lower of a page's two runs becomes its figure.
 */
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { creativePage } from '../../../stand_in/platform/dashboards/creative/creative-page'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { openDashboard, openPage } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'
import { mainThreadMs } from '../main-thread-ms'

const PRESSES = 12

/** Opening an ad, and closing it, beside a short and a long list of them. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const { name, sharedWith } = BOARD
    const store = await dashboardStore(platform).all()
    store.push({
      id: 'b0a2d000-0000-4000-8000-000000000071',
      file: 'bench',
      board: BOARD,
      name,
      updatedAt: '',
      sharedWith,
    })
    await signInAsMaren(page, platform)
    await openDashboard(page, name)
    const times: Record<string, number[]> = { Few: [], Many: [] }
    // Taking turns keeps a slow start or a drift in the session from falling on one list alone.
    for (const list of ['Few', 'Many', 'Few', 'Many']) {
      await openPage(page, BOARD, list)
      await page.getByRole('radio', { name: 'Top ads' }).click()
      // Divided by the 12 presses, a value stands for one opening together with one closing.
      times[list]?.push((await mainThreadMs(page, () => page.evaluate(PRESS))) / PRESSES)
    }
    return [
      {
        name: 'Opening and closing an ad, with about 130 in the list',
        unit: 'ms',
        value: Math.min(...(times.Many ?? [])),
        baseline: { name: 'with about a dozen', value: Math.min(...(times.Few ?? [])) },
      },
    ]
  } finally {
    await stop()
  }
}

const BOARD: Board = {
  name: 'Many ads',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [creativePage('Few', { audience: 'client' }), creativePage('Many', { audience: 'client' }, tenfold)],
}

/**
 * The type of the payload that creativePage hands to its optional third argument, derived so that
 * it follows that signature.
 */
type Payload = Parameters<NonNullable<Parameters<typeof creativePage>[2]>>[0]

function tenfold(payload: Payload): unknown {
  // A payload without a ready client view has no list to lengthen and is passed on as it came.
  if (payload.state !== 'board' || payload.view.audience !== 'client' || payload.view.client.state !== 'ready') {
    return payload
  }
  const { client } = payload.view
  // The copy's number is added to the id, so the ten copies of an ad stay distinct. A list of 13
  // ads becomes 130.
  const topAds = Array.from({ length: 10 }, (_, copy) =>
    client.topAds.map((ad) => ({ ...ad, adId: `${ad.adId} ${copy}` })),
  )
  return { ...payload, view: { audience: 'client', client: { ...client, topAds: topAds.flat() } } }
}

/**
 * The ad's button is looked up once and clicked 12 times, so it has to stay in the document while
 * the dialog comes and goes. With two waits of 250 ms a press, a run lasts at least 6 seconds.
 */
const PRESS = `(async () => {
  const painted = () => new Promise((resolve) => setTimeout(resolve, 250))
  const ad = document.querySelector('[data-parity-region="concepts"] li button')
  for (let press = 0; press < ${PRESSES}; press += 1) {
    ad.click()
    await painted()
    document.querySelector('dialog [aria-label="Close"]').click()
    await painted()
  }
})()`
