/*
 * Declares a board with a single fallback page that answers `web_only`, whatever the state or
 * caller.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

export const BOARD: Board = {
  name: 'Press mentions',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [{ name: 'Mentions', fallback: true, read: () => ({ kind: 'web_only' }) }],
}
