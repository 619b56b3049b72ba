/*
 * Defines a board with one page on which three figures, two tables and a pie chart read two
 * sources, one for the shop and one for the adverts.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { cardOf, surfaceOf } from '../card-nodes'
import { drawPage } from '../draw-page'

const metric = cardOf('MetricCard')

/**
 * The second argument of a card is a key of the record at the end, so both have to change
 * together.
 */
const TIKTOK = surfaceOf(
  [
    metric('Shop sales', 'shop', { measure: 'gmv' }),
    metric('Shop customers', 'shop', { measure: 'customers' }),
    metric('Return on adverts', 'ads', { measure: 'roi' }),
    cardOf('DataTable')('Adverts', 'ads'),
    cardOf('DataTable')('TikTok Shop', 'shop'),
    cardOf('PieChart')('Adverts by campaign', 'ads', { metric: 'sales', groupBy: 'campaign' }),
  ],
  { shop: 'tiktok_shop.performance', ads: 'tiktok_ads.gmv_max' },
)

export const BOARD: Board = {
  name: 'TikTok',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [{ name: 'Shop and adverts', read: (state, caller) => drawPage(state, caller, TIKTOK) }],
}
