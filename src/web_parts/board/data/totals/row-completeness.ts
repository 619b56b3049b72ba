/** Whether rows are the whole set, so that their sum is its total. */
export type RowCompleteness = 'complete' | 'truncated' | 'unknown'

export function rowCompletenessForLimit(rowCount: number, limit: unknown): RowCompleteness {
  if (limit === undefined || limit === null) return 'complete'
  if (typeof limit !== 'number' || !Number.isFinite(limit) || limit <= 0) return 'unknown'
  return rowCount >= limit ? 'truncated' : 'complete'
}
