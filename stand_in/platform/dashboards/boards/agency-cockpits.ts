/*
 * Defines a board whose pages share one surface with a single cockpit card and differ in the
 * payload behind it. The first page leaves the server's answer as it is; the others hand
 * `drawPage` a `change` callback that answers in its place. `page` builds them all, so a new
 * variant needs just a name and a payload function.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import { cockpitV10 } from '../agency-cockpits'
import type { Board, BoardPage } from '../board'
import { drawPage } from '../draw-page'

/** The server answers a leadership board that asks for `capacity_app` with a cockpit. */
const PAGE: A2uiSurface = {
  components: [
    { id: 'root', component: 'Column', children: ['cockpit'] },
    { id: 'cockpit', component: 'LeadershipBoard', title: 'Cockpit', data: { path: '/sources/cockpit' } },
  ],
  dataModel: { sources: { cockpit: { source: 'agency.leadership_board', params: { capacity_app: true } } } },
}

const UNAVAILABLE = {
  capacityCockpit: {
    status: 'unavailable',
    title: 'No planning sheet',
    message: 'The cockpit shows once a planning sheet is connected.',
  },
}

type Change = (...caller: Parameters<BoardPage['read']>) => unknown

function page(name: string, payload?: Change): BoardPage {
  return {
    name,
    // Without a payload function, `payload && …` is undefined and no options are passed. The
    // callback takes no arguments, so its result doesn't build on the data that was read.
    read: (state, caller) => drawPage(state, caller, PAGE, payload && { change: () => payload(state, caller) }),
  }
}

export const BOARD: Board = {
  name: 'Agency cockpits',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    page('Capacity'),
    page('Value and people', cockpitV10),
    page('Channel peaks', (state, caller) => cockpitV10(state, caller, { hasPeaks: true })),
    page('For clients', (state, caller) => cockpitV10(state, caller, { facing: 'client' })),
    page('Unavailable', () => UNAVAILABLE),
  ],
}
