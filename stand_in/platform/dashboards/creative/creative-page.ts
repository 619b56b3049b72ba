/*
 * Makes a board page out of a single creative board card and its one source, and leaves the
 * drawing to `drawPage`.
 */
import type { TalvrennBoardPayload } from '../../../../src/web_parts/board/cockpits/creative/records'
import type { BoardPage } from '../board'
import { drawPage } from '../draw-page'

/** A page that is one creative board. `change` is for what the ledger never has. */
export function creativePage(
  name: string,
  params: Readonly<Record<string, unknown>>,
  change?: (payload: TalvrennBoardPayload) => unknown,
): BoardPage {
  // `params` is spread after the client, so a page can name another one.
  const spec = {
    components: [
      { id: 'root', component: 'Column' as const, children: ['board'] },
      {
        ...{ id: 'board', component: 'TalvrennCreativeBoard' as const, title: 'Brand ads' },
        data: { path: '/sources/ads' },
      },
    ],
    dataModel: {
      sources: { ads: { source: 'zarn.talvrenn_creative_board', params: { client: 'Harbour Hall', ...params } } },
    },
  }
  return {
    name,
    // The key is ignored because there is one source. The cast checks nothing, so `change` relies
    // on the source having answered with a board payload.
    read: (state, caller) =>
      drawPage(state, caller, spec, {
        // What its source answers.
        ...(change && { change: (_key, data) => change(data as TalvrennBoardPayload) }),
      }),
  }
}
