/*
 * Words what a scatter chart says when it gets the wrong number of measures, or when some of its
 * points aren't shown.
 */
import { joinNamesWithOr } from '../categories/category-labels'

export function scatterMeasurePairReason(count: number): string {
  // Callers have to rule out exactly two measures first, since a count of 2 would read "2 were
  // named". A count of 0 or less gives "no measures were named".
  const counted = count > 1 ? `${count} were named` : count === 1 ? 'only one was named' : 'no measures were named'
  return `A scatter plots exactly two measures against each other — one across and one up — and ${counted}. A GroupedBarChart compares several measures of the same kind across categories.`
}

/** Counts the categories that lack a value for one of the two measures. */
export function scatterIncompletePointsNote(dropped: number, missing: readonly string[]): string | null {
  if (dropped <= 0) return null
  const counted = `${dropped} ${dropped === 1 ? 'category' : 'categories'} left out`
  if (missing.length === 0) return `${counted} — nothing to plot`
  return `${counted} — no ${joinNamesWithOr(missing.map((name) => `"${name}"`))} value`
}

export function scatterTruncationNote(shown: number, total: number): string {
  return `Showing the first ${shown} of ${total} points`
}
