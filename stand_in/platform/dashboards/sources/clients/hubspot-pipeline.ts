/*
 * Groups the open deals by stage and answers with the count and value of each group. The overall
 * value is added up from those groups, while the overall count comes straight from OPEN_DEALS.
 */
import { type BoardSource, bound } from '../../board-source'
import { OPEN_DEALS } from '../../sales-pipeline'
import { grouped } from '../../shop/shop-figures'

export const SOURCE: BoardSource = {
  id: 'hubspot.pipeline',
  read() {
    const rows = Array.from(
      grouped(OPEN_DEALS, ({ stage }) => stage),
      ([group, deals]) => {
        return { group, deal_count: deals.length, total_value: deals.reduce((sum, { value }) => sum + value, 0) }
      },
    )
    const total = rows.reduce((sum, { total_value }) => sum + total_value, 0)
    return bound({ source: 'hubspot.pipeline', total_value: total, deal_count: OPEN_DEALS.length, rows })
  },
}
