/*
 * Checks what the date labels show and what their tooltips say, with one table row for each case.
 * Text and tooltip are compared as a pair, so a failure shows both.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { DateLabel, DateRangeLabel } from './date-label'

/**
 * Late in the UTC day: at an hour east of Greenwich it is already 6 March, so a label that showed
 * the local day would fail there.
 */
const ISO = '2025-03-05T23:30:00Z'
/**
 * Depends on the locale and zone of the machine, so it is computed rather than written out.
 */
const LOCAL_TIME = new Date(ISO).toLocaleString()

test.each([
  { props: { iso: ISO }, text: '2025-03-05', tip: LOCAL_TIME },
  { props: { iso: '2025-03-05' }, text: '2025-03-05', tip: '2025-03-05' },
  { props: { iso: ISO, format: 'short' }, text: 'Mar 5', tip: '2025-03-05' },
  { props: { iso: ISO, format: 'medium' }, text: 'Mar 5, 2025', tip: '2025-03-05' },
  { props: { iso: ISO, format: 'relative', now: new Date(ISO) }, text: 'just now', tip: LOCAL_TIME },
  { props: { iso: ISO, format: 'relative', now: new Date(0) }, text: '2025-03-05', tip: LOCAL_TIME },
  { props: { iso: '2025-13-01', format: 'short' }, text: '—', tip: undefined },
  { props: { iso: null, emptyFallback: 'Never' }, text: 'Never', tip: undefined },
] as const)('a date label with $props reads "$text"', ({ props, text, tip }) => {
  const label = render(<DateLabel {...props} />).container.querySelector('span')
  expect([label?.textContent, label?.dataset.tip]).toEqual([text, tip])
})

test.each([
  { startIso: '2025-03-03', endIso: ISO, text: 'Mar 3 → Mar 5', tip: '2025-03-03 → 2025-03-05' },
  { startIso: null, endIso: ISO, text: 'Mar 5', tip: '2025-03-05' },
  { startIso: null, endIso: undefined, text: '—', tip: undefined },
])('the range from $startIso to $endIso reads "$text"', ({ text, tip, ...range }) => {
  const label = render(<DateRangeLabel {...range} />).container.querySelector('span')
  // A tip of `undefined` means that the span has no `data-tip` at all.
  expect([label?.textContent, label?.dataset.tip]).toEqual([text, tip])
})
