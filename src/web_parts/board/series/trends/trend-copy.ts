/*
 * Holds the sentences that a trend chart shows about its earlier period: names and legends where
 * one is drawn, and reasons where none is. Wording that depends on the comparison mode is looked
 * up by that mode, and the rest is shared or belongs to one case.
 */
import type { TrendComparisonMode } from './trend-series'

type ModeCopy = {
  /** Names the second line. */
  readonly label: string
  /**
   * For a payload that holds no read of the requested mode.
   */
  readonly notRead: string
  /**
   * For a read that was made but can't be used.
   */
  readonly unreadable: string
  /**
   * The fallback when last year gave no values and the gaps have no more exact explanation.
   */
  readonly empty: string
  /** Ends the readout of a period without a counterpart. */
  readonly noMatch: string
  readonly legendArea: string
  readonly legendBars: string
}

/**
 * The Record type asks for every mode, so a new mode won't compile until it has its wording.
 */
export const TREND_COMPARISON_MODE_COPY: Readonly<Record<TrendComparisonMode, ModeCopy>> = {
  previous_period: {
    label: 'Period before',
    notRead: 'The period before was not read for this chart.',
    unreadable: 'The period before could not be read.',
    empty: 'The period before has no figures for this chart.',
    noMatch: 'no figure in the period before',
    legendArea: 'The fainter line is the period before.',
    legendBars: 'The line is the period before.',
  },
  prior_year: {
    label: 'Last year',
    notRead: 'Last year was not read for this chart.',
    unreadable: 'Last year could not be read.',
    empty: 'Last year has no figures for this chart.',
    noMatch: 'no figure last year',
    legendArea: 'The fainter line is last year.',
    legendBars: 'The line is last year.',
  },
}

/**
 * "incomplete" covers grids of unequal length and also an average with a day that has no orders.
 */
export const TREND_COMPARISON_COPY = {
  dailyOnly: 'The period before is drawn beside daily charts only.',
  notRead: 'This chart was read without an earlier period.',
  unreadable: 'The earlier period could not be read.',
  incomplete: 'The two periods do not line up day for day, so only this one is drawn.',
  currencyMismatch: 'The period before is in another currency, so only this one is drawn.',
  compareOff: 'No comparison is chosen, so only this period is drawn.',
}

/**
 * Used only when every gap has one of these two causes; outsideRange wins if both occur.
 */
export const PRIOR_YEAR_GAP_COPY = {
  outsideRange: 'Last year reaches further back than can be read at once. Choose a shorter date range to see it.',
  noSuchWeek: 'Last year had no such week.',
}

/**
 * Takes the place of the "unreadable" sentence when the failed read is marked busy.
 */
export const PRIOR_YEAR_BUSY_COPY = 'Shopify was too busy to read last year.'

/** Follows the server's note on the days that it read instead. */
export const GA4_SUBSTITUTED_TREND_TAIL = 'No earlier period is drawn beside them.'
