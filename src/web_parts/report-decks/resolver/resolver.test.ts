/*
 * Pins down which metric a label leads to, how sure the answer is, or on what ground it is
 * refused. The tables compare short strings made by answerTo, first with a brief and then with the
 * facts of a cell. The later tests check rules instead of examples: counts kept by several
 * sources, every name in the registry, and generated text that must get the same answer twice.
 * Apart from the tests that pass a universe, all run on the default registry index.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { allMetricIdentities, metricIdentity } from '../registry/metric-registry'
import type { LabelResolutionInput } from './label-records'
import { defaultRegistryIndex } from './registry-index'
import { resolveMetricLabel } from './resolve-metric-label'

const LONGEST_FIGURE = 2000
/**
 * The period is what makes the dated rows work: against March 2026, February is the prior period
 * and March 2025 the prior year.
 */
const BRIEF = { client: 'Tidewell', period: 'March 2026' }

/** "resolved sessions/exact", or the floor of a refusal. */
function answerTo(label: string, options: Omit<LabelResolutionInput, 'label'> = {}): string {
  const answer = resolveMetricLabel({ label, ...options })
  if (answer.best) return `resolved ${answer.best.token}/${answer.best.confidence}`
  // The trim removes the blank that is left when there is no floor, so a plain failure reads
  // "no-fit".
  if (answer.verdict === 'no-fit') return `no-fit ${answer.refusal?.floor ?? ''}`.trim()
  // Weaker suggestions are left out, so an expected "ambiguous" lists just the likely metrics, in
  // the order in which they are offered.
  const likely = answer.suggestions.filter(({ confidence }) => confidence === 'likely')
  return `ambiguous ${likely.map(({ token }) => token).join(' ')}`
}

// Neighbouring rows often differ in one detail. "$2,025" is an amount and leads to the prior
// period, while "in March 2025" leads to the prior year. "Sessions (1,200 → 1,400)" is the current
// figure, but "Revenue (from $10,000)" the earlier one. "3 months back" has a sibling for orders,
// and "7 months ago" has none for revenue. "constructor" is a property that plain JavaScript
// objects inherit, so a lookup in such an object would wrongly find something.
test.each([
  ['Sessions', 'resolved sessions/exact'],
  ['CVR', 'resolved conversion_rate/exact'],
  ['CTR', 'ambiguous gsc_ctr klaviyo_click_rate'],
  ['Subscriber count', 'ambiguous active_subscribers sms_subscribers'],
  ['Conversoin rate', 'resolved conversion_rate/likely'],
  ['Unengaged sessions', 'resolved sessions/likely'],
  ['MRR', 'no-fit unsupplied_revenue'],
  ['ROAS last quarter', 'no-fit unsupported_metric'],
  ['Orders rate', 'no-fit count_of_rate'],
  ['constructor', 'no-fit'],
  ['  ', 'no-fit'],
  // Periods
  ['Gross revenue last year', 'resolved gross_revenue_prior_year/exact'],
  ['Revenue (last month)', 'resolved gross_revenue_prior_period/likely'],
  ['Last month’s revenue', 'resolved gross_revenue_prior_period/likely'],
  ['Yesterday’s revenue', 'no-fit'],
  ['February’s revenue', 'resolved gross_revenue_prior_period/likely'],
  ['Tidewell revenue (February)', 'resolved gross_revenue_prior_period/likely'],
  ['Revenue March 2025', 'resolved gross_revenue_prior_year/likely'],
  ['Revenue March 2026', 'resolved gross_revenue/likely'],
  ['Revenue Q1', 'no-fit'],
  ['Revenue 2026 Q1', 'no-fit'],
  ['2026 February revenue', 'resolved gross_revenue_prior_period/likely'],
  ['Revenue 2025', 'no-fit'],
  ['Sessions this month', 'resolved sessions/exact'],
  ['Revenue YTD', 'no-fit'],
  ['last month', 'no-fit'],
  ['Churn rate last year', 'no-fit'],
  ['Orders — 3 months back', 'resolved orders_3_months_back/exact'],
  ['Revenue the month before last', 'resolved gross_revenue_2_months_back/likely'],
  ['Revenue 7 months ago', 'no-fit'],
  ['Revenue a month ago', 'resolved gross_revenue_prior_period/likely'],
  ['Revenue LY', 'resolved gross_revenue_prior_year/likely'],
  ['Revenue prev. month', 'resolved gross_revenue_prior_period/likely'],
  // What stands in parentheses
  ['Sessions (GA4)', 'resolved sessions/strong'],
  ['Gross Sales (Shopify)', 'resolved gross_sales/exact'],
  ['Revenue (Email)', 'resolved klaviyo_email_revenue/likely'],
  ['Open rate (campaigns)', 'resolved klaviyo_campaign_open_rate/likely'],
  ['Unsubscribe rate (flows)', 'resolved klaviyo_unsubscribe_rate/likely'],
  ['Sessions (Google)', 'resolved sessions/likely'],
  ['Revenue last year (Email)', 'resolved klaviyo_email_revenue_prior_year/likely'],
  ['Orders (Sessions)', 'ambiguous orders sessions'],
  ['Orders last year (Sessions)', 'ambiguous orders_prior_year sessions_prior_year'],
  ['Open rate (GA4)', 'no-fit'],
  ['Orders (net of tax)', 'resolved orders/likely'],
  ['Owned revenue (email)', 'resolved klaviyo_owned_revenue/likely'],
  // Units
  ['% Returning customers', 'resolved returning_customer_rate/exact'],
  ['% of returning customers', 'resolved returning_customer_rate/exact'],
  ['Orders (%)', 'resolved orders/likely'],
  // Comparisons
  ['Revenue (from $10,000)', 'resolved gross_revenue_prior_period/likely'],
  ['Revenue (vs $10,000 last year)', 'resolved gross_revenue_prior_year/likely'],
  ['Revenue (from $10,000 in March 2025)', 'resolved gross_revenue_prior_year/likely'],
  ['Revenue (vs $10,000 last quarter)', 'no-fit'],
  ['Revenue (from $10,000 this month)', 'resolved gross_revenue/likely'],
  ['Revenue (from $2,025)', 'resolved gross_revenue_prior_period/likely'],
  ['Sessions (1,200 → 1,400)', 'resolved sessions/exact'],
  ['Revenue vs last year ($12,000)', 'resolved gross_revenue/exact'],
  ['Revenue vs last year', 'ambiguous gross_revenue gross_revenue_prior_year'],
  ['Revenue vs February', 'resolved gross_revenue/likely'],
  ['Revenue vs February 2025', 'resolved gross_revenue/likely'],
  ['Revenue (+12% vs last month)', 'ambiguous gross_revenue gross_revenue_prior_period'],
  ['Revenue (roughly $12,000)', 'resolved gross_revenue/likely'],
  // The deck's own words
  ['Tidewell revenue', 'resolved gross_revenue/likely'],
  ['Tidewell', 'no-fit'],
])('"%s": %s', (label, expected) => {
  expect(answerTo(label, { context: { brief: BRIEF } })).toBe(expected)
})

// The cell can narrow or rule out. CTR alone is ambiguous between two rates, and "$12" fits
// neither. "Revenue & sessions" beside "$1,200" leaves revenue. The "%" of the column header makes
// a bare "42" fit a rate, and the "from" in the last row starts no comparison.
test.each([
  ['CTR', { value: '$12' }, 'no-fit'],
  ['Revenue & sessions', { value: '$1,200' }, 'resolved gross_revenue/likely'],
  ['Sessions', { value: '1,200 (+4%)' }, 'resolved sessions/exact'],
  ['Open rate', { value: '42', columnHeader: 'Share (%)' }, 'resolved klaviyo_open_rate/exact'],
  ['Churn rate last year', { value: '$12' }, 'no-fit'],
  ['% of revenue from new customers', { value: '34%' }, 'resolved new_revenue_share/likely'],
])('"%s" beside %o: %s', (label, facts, expected) => {
  expect(answerTo(label, { facts })).toBe(expected)
})

// The second label is read twice, as it begins with "% of". The first reading leaves "of" beside
// the period and the second leaves nothing; both must end without a suggestion.
test.each(['last month', '% of last year'])('"%s" is nothing but a period, and suggests no metric', (label) => {
  expect(resolveMetricLabel({ label }).suggestions).toEqual([])
})

test('a count of several sources is put to the operator, unless only one of them can be chosen', () => {
  expect(answerTo('Clicks')).toContain('gsc_clicks')
  expect(answerTo('Clicks last month')).toMatch(/^ambiguous gsc_clicks_prior_period /)
  // The pattern matches the bare key, not gsc_clicks_prior_year: a question about last year must
  // not be offered the current figure.
  expect(answerTo('Clicks last year')).not.toMatch(/gsc_clicks( |$)/)
  const universe = allMetricIdentities().filter(({ connector }) => connector !== 'klaviyo')
  expect(answerTo('Search clicks', { universe })).toBe('resolved gsc_clicks/exact')
  // With one claimant left there is no choice to put to anyone, so the bare "Clicks" resolves
  // although it names no channel.
  const onlyClicks = universe.filter(({ key }) => key === 'gsc_clicks')
  expect(answerTo('Clicks', { universe: onlyClicks })).toBe('resolved gsc_clicks/exact')
})

test('every name of a metric leads to it', () => {
  // Collects the names that fail instead of stopping at the first, so a failure lists them all.
  // Siblings are not covered, as only bases are looked up by name.
  const lost = defaultRegistryIndex().bases.flatMap(({ key, label, synonyms }) =>
    [label, key, ...synonyms].filter((name) => {
      const answer = resolveMetricLabel({ label: name })
      // A shared synonym may give an ambiguous answer, which is enough if the metric is among the
      // suggestions. Those of a no-fit don't count.
      const offered = answer.best ? [answer.best] : answer.verdict === 'ambiguous' ? answer.suggestions : []
      return !offered.some(({ token }) => token === key)
    }),
  )
  expect(lost).toEqual([])
})

test('any text gets one answer, always the same', () => {
  // Pieces that steer the parsers: brackets without a partner, amounts, arrows, comparison words,
  // the client's name, and characters outside ASCII.
  const pieces = [
    'Revenue',
    '(',
    ')',
    ' ',
    '$12,000',
    '→',
    'vs last year',
    '%',
    'from',
    'Tidewell',
    '1',
    '.',
    '(from 3%)',
    'é',
    '\n',
    '👍',
    '(clicks)',
  ]
  let state = FIRST_SEED
  const next = () => {
    // A linear congruential generator, so the same seed gives the same labels in every run. A
    // state below 2 ** 32 times 1,664,525 stays under 2 ** 53, where whole numbers are still
    // exact.
    state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32
    return state / 2 ** 32
  }
  // Eight labels of twelve pieces come first, then four of 2,000 pieces, which are cut to 2,000
  // characters.
  const random = Array.from({ length: 12 }, (_, round) => {
    const words = Array.from(
      { length: round < 8 ? 12 : LONGEST_FIGURE },
      () => pieces[Math.floor(next() * pieces.length)],
    )
    // Without blanks the pieces run into one another and form words that no list foresees. The cut
    // counts UTF-16 units, so it can leave half an emoji at the end.
    return words.join(next() < 0.5 ? ' ' : '').slice(0, LONGEST_FIGURE)
  })
  // Long runs of one piece are where a backtracking pattern becomes slow. The three extra pieces
  // never close their bracket, finish their number or end their words.
  const repeated = [...pieces, '(a', '1,', 'a '].map((piece) => piece.repeat(LONGEST_FIGURE).slice(0, LONGEST_FIGURE))
  for (const label of [...random, ...repeated]) {
    const input = { label, context: { brief: BRIEF }, facts: { value: label, columnHeader: label } }
    const answer = resolveMetricLabel(input)
    // The index and the spellings are kept between calls, so a stage that changed them could make
    // the second answer differ. The message names the seed.
    expect(resolveMetricLabel(input), `seed ${FIRST_SEED}`).toEqual(answer)
    expect(answer.reason).not.toBe('')
    for (const { token } of answer.suggestions) expect(metricIdentity(token)).toBeDefined()
  }
})
