/*
 * Declares a board with one page of fixed widgets: two metrics side by side in a row, then a row
 * of text. Nothing is read from the state, so the figures don't follow the projects.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

export const BOARD: Board = {
  name: 'Project health',
  owner: PEOPLE.noor,
  sharedWith: 'everybody',
  copyForClient: true,
  pages: [
    {
      name: 'Overview',
      // Figures are strings, and the text carries Markdown marks for bold.
      read: () => ({
        rows: [
          {
            widgets: [
              { id: 'open', kind: 'metric', title: 'Open projects', figure: '8', note: 'one more than last month' },
              { id: 'late', kind: 'metric', title: 'Behind schedule', figure: '1', note: 'Ostrava Conservatory' },
            ],
          },
          { widgets: [{ id: 'about', kind: 'text', text: 'Checked **every Monday**, before the team call.' }] },
        ],
      }),
    },
  ],
}
