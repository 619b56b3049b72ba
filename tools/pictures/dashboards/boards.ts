import type { Board } from '../../../stand_in/platform/dashboards/board'
import { BOARDS_FOLDER, openDashboard, openPage } from '../../../tests/journeys/dashboards/open-dashboard'
import { loadDomainFiles } from '../../load-domain-files'
import type { Picture } from '../picture'

/** Tall enough for most boards, which scroll inside the window. */
const WINDOW = { width: 1440, height: 1800 }

const boards = await loadDomainFiles<Board>(BOARDS_FOLDER, 'BOARD')

/** Every page of every dashboard, as "board-<file>-<number of the page>". */
export const PICTURES: readonly Picture[] = boards.flatMap(({ id, exported: board }) =>
  board.pages.map(({ name }, index) => ({
    name: `board-${id}-${index + 1}`,
    async show(page) {
      await page.setViewportSize(WINDOW)
      await openDashboard(page, board.name)
      await openPage(page, board, name)
    },
  })),
)
