import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { creativePage } from '../creative/creative-page'

/** A brand's advertisements, as each audience reads them. */
export const BOARD: Board = {
  name: 'Harbour Hall ads',
  owner: PEOPLE.priya,
  sharedWith: 'everybody',
  pages: [
    creativePage('Leadership', { audience: 'exec' }),
    creativePage('Client', { audience: 'client' }),
    creativePage('Internal', { audience: 'internal' }),
    creativePage('Three weeks ago', { audience: 'client', weeks_ago: 3 }),
    creativePage('Made by Zarn', { audience: 'client', makers: 'zarn' }),
  ],
}
