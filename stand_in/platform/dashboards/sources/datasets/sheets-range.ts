import { type BoardSource, bound } from '../../board-source'
import { shopLedger } from '../../shop/shop-ledger'

/** The shop's stock sheet, as Google Sheets answers with a range. */
export const SOURCE: BoardSource = {
  id: 'sheets.range',
  read({ state }) {
    const rows = shopLedger(state).stores.map((store) => [store.label, store.client.name, store.currencies.join(' ')])
    return bound({ valueRanges: [{ range: 'Stores!A1:C7', values: [['Store', 'Client', 'Currencies'], ...rows] }] })
  },
}
