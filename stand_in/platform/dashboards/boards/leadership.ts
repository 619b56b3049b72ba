/*
 * Draws six pages from one surface that holds a single `LeadershipBoard` card. The pages differ in
 * the title and in the parameters sent to the `agency.leadership_board` source, mostly the id of
 * the sheet to read. Five have parameters known when the module loads and go through `page`; the
 * sixth needs the state and is written out.
 */
import { LEADERSHIP_TEMPLATE_BOARD_TITLE } from '../../../../src/web_parts/board/leadership/screen/cockpit/cockpit-titles'
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import { runningMonth } from '../agency-month-input'
import type { Board, BoardPage } from '../board'
import { drawPage } from '../draw-page'
import {
  COCKPIT_SPREADSHEET_ID,
  UNCONNECTED_COCKPIT_ID,
  UNREAD_HOURS_SPREADSHEET_ID,
} from '../sources/clients/agency-leadership-board'

type Params = Readonly<Record<string, unknown>>

/**
 * The card's path ends in `month`, so the source has to stay under that key, whatever the
 * parameters ask for.
 */
function boardOf(title: string, params: Params): A2uiSurface {
  return {
    components: [
      { id: 'root', component: 'Column', children: ['board'] },
      { id: 'board', component: 'LeadershipBoard', title, data: { path: '/sources/month' } },
    ],
    dataModel: { sources: { month: { source: 'agency.leadership_board', params } } },
  }
}

function page(name: string, title: string, params: Params): BoardPage {
  return { name, read: (state, caller) => drawPage(state, caller, boardOf(title, params)) }
}

/**
 * Shared by the first and the last page, which read the same sheet.
 */
const SHEET = { spreadsheet_id: 'tidewell-planning' }

export const BOARD: Board = {
  name: 'Leadership',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    page('Month', 'Tidewell, month by month', SHEET),
    page('Cockpit', 'Tidewell cockpit', { spreadsheet_id: COCKPIT_SPREADSHEET_ID }),
    page('Budget sheet', 'Tidewell budget', {
      ...{ zelnor_spreadsheet_id: 'tidewell-budget', zelnor_excluded_people: [PEOPLE.daniel.name] },
    }),
    page('From the template', LEADERSHIP_TEMPLATE_BOARD_TITLE, { spreadsheet_id: UNCONNECTED_COCKPIT_ID }),
    page('Without hours', 'Tidewell, month by month', { spreadsheet_id: UNREAD_HOURS_SPREADSHEET_ID }),
    {
      name: 'Running month',
      // `page` takes finished parameters, but `runningMonth` needs the state, which arrives with
      // the read. The spread keeps the sheet's id and adds the month to it.
      read: (state, caller) =>
        drawPage(state, caller, boardOf('Tidewell, month by month', { ...SHEET, month: runningMonth(state) })),
    },
  ],
}
