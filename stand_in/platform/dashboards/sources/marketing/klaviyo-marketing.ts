/*
 * Lists the 100 newest customers as email profiles, with their place and the day they joined. The
 * time of day is fixed at nine in the morning, UTC.
 */
import { type BoardSource, bound } from '../../board-source'
import { shopCustomers } from '../../shop/shop-customers'

const MAX_PROFILES = 100

/** Every customer gets the shop's emails. The latest ones are listed. */
export const SOURCE: BoardSource = {
  id: 'klaviyo.marketing',
  read({ state }) {
    // toSorted returns a new list and leaves the customers' own order alone.
    const latest = shopCustomers(state)
      .all()
      .toSorted((a, b) => (a.since < b.since ? 1 : -1))
    return bound({
      profiles: latest.slice(0, MAX_PROFILES).map(({ since, city, region, country }) => {
        return { created: `${since}T09:00:00Z`, city, region, country }
      }),
    })
  },
}
