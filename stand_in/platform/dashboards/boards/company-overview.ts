/*
 * Shows one overview on five pages that differ by theme. `page` covers the themes that need
 * nothing but a name, with null for none; the last page also hands over a brand.
 */
import { PEOPLE } from '../../company/people'
import type { Board, BoardPage } from '../board'
import { tidewellBrand } from './overview/brand'
import { overviewDraw } from './overview/overview-draw'

/** The same figures in every theme that a board can wear. */
export const BOARD: Board = {
  name: 'Company overview',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    page('Overview', null),
    page('Ocean', 'ocean'),
    page('Sunset', 'sunset'),
    page('Forest', 'forest'),
    {
      name: 'Brand',
      // The brand is built inside `read` because it needs the backend's URL, which is known from
      // the state and not when the module loads.
      read: (state, caller) => ({
        kind: 'fixed_cards',
        fixedCards: overviewDraw(state, caller, 'brand', tidewellBrand(state.backendUrl)),
      }),
    },
  ],
}

function page(name: string, theme: string | null): BoardPage {
  return {
    name,
    read: (state, caller) => ({ kind: 'fixed_cards', fixedCards: overviewDraw(state, caller, theme) }),
  }
}
