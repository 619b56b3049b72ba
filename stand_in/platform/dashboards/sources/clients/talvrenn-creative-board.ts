/*
 * Finds the brand whose client name equals the `client` param and builds the creative board's
 * payload for it. All brands are handed on, with the chosen one marked by its client id.
 */
import { AUDIENCES, MAKER_CHOICES } from '../../../../../src/web_parts/board/cockpits/creative/records'
import { creativeBoardPayload } from '../../../../../src/web_parts/board/cockpits/creative/sample/creative-board-payload'
import { textsOf } from '../../../../../src/web_parts/board/contract/payload-readers'
import { type BoardSource, bound, failed } from '../../board-source'
import { adPictureUrl } from '../../creative/ad-pictures'
import { creativeBrands } from '../../creative/brands'

/** A client's advertisements week by week, for the `audience` and `makers` of the entry, `weeks_ago`. */
export const SOURCE: BoardSource = {
  id: 'zarn.talvrenn_creative_board',
  read({ state, params }) {
    const brands = creativeBrands(state)
    const brand = brands.find(({ clientName }) => clientName === params.client)
    if (!brand) return failed('No client of this name has a shop.')
    // Counts back from the newest week. 0 takes the last entry of `weeks`, 2 the third from the
    // end, and a number beyond the first week gives null.
    const weeksAgo = typeof params.weeks_ago === 'number' ? params.weeks_ago : 0
    // An audience or makers param that is not among the known choices falls back to "exec" or
    // "overall" instead of failing.
    return bound(
      creativeBoardPayload(brands, {
        clientId: brand.clientId,
        audience: AUDIENCES.find((audience) => audience === params.audience) ?? 'exec',
        makers: MAKER_CHOICES.find((makers) => makers === params.makers) ?? 'overall',
        week: brand.weeks.at(-1 - weeksAgo)?.start ?? null,
        pending: textsOf(params.pending),
        // Pictures are addressed from the backend URL of this state.
        pictureOf: (ad) => adPictureUrl(state.backendUrl, ad),
      }),
    )
  },
}
