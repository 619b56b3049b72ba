import { CHANGE_WORD } from '../../contract/change-words'
import { A2UI_TREND_COMPARE_SOURCES } from '../../data/sources/trend-compare'
import { A2UI_WEEKLY_GRID_SOURCE_TABLE } from '../../data/sources/weekly-grid-sources'

/** What a weekly grid says. Sentences are joined where they are used. */

/** Stands for a week without a figure. */
export const WEEKLY_GRID_GAP = '—'

export const WEEKLY_GRID_TOOLTIP_COPY = {
  noData: 'no figure',
  vsWeekBefore: 'vs the week before',
  noPriorColumn: 'There is no week before this one to compare with.',
  priorWeekNoData: 'The week before has no figure to compare with.',
  newestWeekNoData: 'The newest week has no figure.',
}

const LAST_YEAR_SOURCES = A2UI_TREND_COMPARE_SOURCES.prior_year.map((id) => A2UI_WEEKLY_GRID_SOURCE_TABLE[id].name)

export const WEEKLY_GRID_LAST_YEAR_COPY = {
  lastYear: 'Last year',
  thisYear: 'This year',
  lastYearWords: 'last year',
  notRead: 'Not read',
  onlyShopifyAnalytics: `Last year can only be read from ${new Intl.ListFormat('en').format(LAST_YEAR_SOURCES)}.`,
}

export const WEEKLY_GRID_WEEK_CHANGE_COPY = { vs: 'vs', lastYear: 'last year' }

export const WEEKLY_GRID_YEAR_CHANGE_COPY = {
  vsLastYear: 'vs last year',
  noChange: 'no change to show.',
  lastYearNoData: 'Last year has no figure for this week.',
  thisWeekNoData: 'This week has no figure.',
  lastYearWords: 'last year',
  thisYearWords: 'this year',
  header: 'Change',
}

export const WEEKLY_GRID_CHANGE_COLUMN_COPY = { header: 'Change' }

/** Read aloud after a change, to say whose it is. */
export const WEEK_TAG_SPOKEN_COPY = { lastYear: 'last year', thisYear: 'this year' }

/** Why two figures have no change between them. */
export const NO_CHANGE_WORDS = {
  gap: 'One of the two weeks has no figure.',
  'prior-zero': 'Last year’s figure is zero, so there is no percentage.',
  'prior-negative': 'Last year’s figure is below zero, so there is no percentage.',
}

export const TRIPLE_WHALE_PRIOR_YEAR_UNREAD = 'Triple Whale couldn’t be read for last year.'
export const KLAVIYO_WEEKLY_LAST_YEAR_UNREAD = 'Klaviyo couldn’t be read for last year.'

/** "up 12.5%", and for no movement its word alone. */
export function movementWords({
  direction,
  magnitude,
}: {
  readonly direction: keyof typeof CHANGE_WORD
  readonly magnitude: string
}): string {
  return direction === 'flat' ? CHANGE_WORD.flat : `${CHANGE_WORD[direction]} ${magnitude}`
}
