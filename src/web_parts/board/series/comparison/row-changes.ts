/*
 * Copies a payload without its change figures. The imported helper takes out those of the
 * categories, and `without` then drops the named keys from each client and store row.
 */
import { isRecord } from '../../contract/bound-answer'
import { withoutCategoryPriorPeriod } from '../categories/category-changes'

/** A payload without what it says of how its categories, clients and stores changed. */
export function withoutRowChanges(payload: unknown): unknown {
  const rest = withoutCategoryPriorPeriod(payload)
  if (!isRecord(rest)) return rest
  const { clients, byStore } = rest
  const stores = isRecord(byStore) ? byStore.stores : null
  // Each list is spread in only where the payload has one, so none is invented.
  return {
    ...rest,
    ...(Array.isArray(clients) && { clients: clients.map((client) => without(client, ['changes'])) }),
    ...(isRecord(byStore) &&
      Array.isArray(stores) && {
        byStore: { ...byStore, stores: stores.map((store) => without(store, ['priorRevenue', 'benchmarkNoData'])) },
      }),
  }
}

/**
 * A row that is no record passes through as it is.
 */
function without(row: unknown, keys: readonly string[]): unknown {
  return isRecord(row) ? Object.fromEntries(Object.entries(row).filter(([key]) => !keys.includes(key))) : row
}
