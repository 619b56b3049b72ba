/*
 * Defines a board of two pages with one fixed metric tile each; `read` ignores the state and the
 * caller, so everyone it is shared with sees the same figure.
 */
import { PEOPLE } from '../../company/people'
import type { Board, BoardPage } from '../board'

export const BOARD: Board = {
  name: 'Client visits',
  owner: PEOPLE.priya,
  sharedWith: [PEOPLE.maren],
  pages: [month('This month', 'Visits made', '6'), month('Next month', 'Visits planned', '4')],
}

function month(name: string, title: string, figure: string): BoardPage {
  const widget = { id: 'visits', kind: 'metric', title, figure, note: null } as const
  return { name, read: () => ({ rows: [{ widgets: [widget] }] }) }
}
