/*
 * Declares a board with one page, a fixed table of proposals that await an answer. The page takes
 * nothing from the state, so the ages in it don't grow.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

export const BOARD: Board = {
  name: 'Proposals',
  owner: PEOPLE.priya,
  sharedWith: [PEOPLE.maren],
  copyForClient: true,
  pages: [
    {
      name: 'Proposals',
      // Cells follow the order of `columns` and are strings even in the numeric one. `totalRows`
      // is typed by hand and has to match the rows.
      read: () => ({
        rows: [
          {
            widgets: [
              {
                id: 'list',
                kind: 'table',
                title: 'Sent and not answered yet',
                columns: [
                  { label: 'Client', numeric: false },
                  { label: 'For', numeric: false },
                  { label: 'Sent', numeric: false },
                  { label: 'Days', numeric: true },
                ],
                rows: [
                  ['Museum of Tides', 'Exhibition hall', 'last week', '6'],
                  ['Sundial Hotels', 'Two more houses', 'three weeks ago', '21'],
                ],
                totalRows: 2,
              },
            ],
          },
        ],
      }),
    },
  ],
}
