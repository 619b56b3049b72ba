import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

export const BOARD: Board = {
  name: 'Weekly figures',
  owner: PEOPLE.maren,
  sharedWith: [PEOPLE.priya],
  pages: [
    {
      name: 'Surveys',
      read: () => ({
        rows: [{ widgets: [{ id: 'done', kind: 'metric', title: 'Surveys done', figure: '14', note: 'this month' }] }],
      }),
    },
    {
      name: 'Reports',
      read: () => ({
        rows: [{ widgets: [{ id: 'sent', kind: 'metric', title: 'Reports sent', figure: '11', note: 'this month' }] }],
      }),
    },
  ],
}
