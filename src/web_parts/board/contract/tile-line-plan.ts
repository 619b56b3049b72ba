/** What the small line under a figure is read from. */
export type TileLinePlan =
  | {
      readonly ok: true
      readonly read: {
        readonly metric: string
        readonly groupBy: 'day' | 'week' | 'month'
        /** A day without a row counts as 0. */
        readonly missingIsZero: boolean
        readonly aggregate?: string
      }
    }
  /** In lower case, as the end of a sentence. */
  | { readonly ok: false; readonly reason: string }

export const A2UI_TILE_TREND_DERIVED_REASON = 'a calculated figure has no day-by-day line of its own to draw under it.'

/** The plan of a figure that is worked out of a spreadsheet's column. */
export function datasetPlan(tile: { readonly column?: string; readonly aggregate?: string }): TileLinePlan {
  if (!tile.column) {
    return {
      ok: false,
      reason: 'the card names no column to work its figure out of, so there is no line to draw under it.',
    }
  }
  const aggregate = tile.aggregate ?? 'total'
  return { ok: true, read: { metric: tile.column, groupBy: 'day', missingIsZero: false, aggregate } }
}
