/*
 * Shows one cockpit card in four situations, with the same surface on each page. The first page
 * leaves the source's answer as it is, and the others hand `drawPage` a `change` that returns a
 * payload of their own.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board, BoardPage } from '../board'
import { drawPage } from '../draw-page'
import { podEconomicsView } from '../pod-economics'

export const POD_ECONOMICS_PAGE: A2uiSurface = {
  components: [
    { id: 'root', component: 'Column', children: ['cockpit'] },
    { id: 'cockpit', component: 'PodEconomicsCockpit', title: 'Pod economics', data: { path: '/sources/cockpit' } },
  ],
  dataModel: { sources: { cockpit: { source: 'zarn.pod_economics_cockpit' } } },
}

/**
 * The state's type is taken from the first parameter of `read`, so it follows `BoardPage`.
 */
type Payload = (state: Parameters<BoardPage['read']>[0]) => unknown

function page(name: string, payload?: Payload): BoardPage {
  return {
    name,
    // Without a payload the last argument is undefined. `change` ignores which source it is called
    // for, which is enough while the surface has just one.
    read: (state, caller) => drawPage(state, caller, POD_ECONOMICS_PAGE, payload && { change: () => payload(state) }),
  }
}

/** The linked sheet, and what shows without one. */
export const BOARD: Board = {
  name: 'Pod cockpit',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    page('Linked sheet'),
    page('Sample figures', (state) => ({ state: 'ready', view: podEconomicsView(state) })),
    page('Unreadable sheet', () => ({ state: 'cannot_read', reason: 'Its tab “Pod Economics” was renamed.' })),
    page('Not available', () => ({ state: 'not_available' })),
  ],
}
