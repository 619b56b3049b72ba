/*
 * Checks the category charts at two levels: the pure functions that place labels, cut lists, fold
 * slices and build groups, and the rendered cards as a reader or a screen reader meets them. Most
 * cases feed a sample series in and compare exact texts, so a change of wording, rounding or order
 * shows up here. Bars are found by their button role and shares by their list items, which makes
 * those roles part of what is tested.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { BarChart } from './bar-chart'
import { barChangeOf, barValueGutter, barValueLabelPlacement, sidewaysBarArea } from './bar-labels'
import { barListView } from './bar-list'
import { GroupedBarCard } from './grouped-bar-chart'
import { groupedBars, groupedBarUprightHoverAnchor } from './grouped-bars'
import { sampleCategories, sampleMeasures } from './sample-categories'
import { DonutChart, PieChart } from './share-charts'
import { sharesView } from './share-slices'

/**
 * The accessible text of each drawn bar, in document order, so a comparison also covers sorting
 * and bars left out.
 */
const readings = () => screen.getAllByRole('button').map((button) => button.textContent)

// The gap is 6 and the text is 30 wide. A loss ending at 140 puts its value at 134, and the text
// ends at 104, still inside the plot. A loss ending at 100 has no room on its left, so the value
// goes onto the bar at 106. A bar only 20 wide can't hold it either, and the value moves past
// zero, to 120 + 6.
test.each([
  ['beside a bar', { x: 100, width: 80, value: 8 }, { x: 186, anchor: 'start', outward: true }],
  ['left of a loss', { x: 200, width: -60, value: -6 }, { x: 134, anchor: 'end', outward: true }],
  ['on a loss that reaches the edge', { x: 200, width: -100, value: -10 }, { x: 106, anchor: 'start', outward: false }],
  ['right of a short loss', { x: 120, width: -20, value: -2 }, { x: 126, anchor: 'start', outward: true }],
] as const)('a value stands %s', (_where, bar, placement) => {
  expect(barValueLabelPlacement({ ...bar, textWidth: 30, plotLeft: 100 })).toEqual(placement)
})

test.each([
  { longest: 'Museum of Tides', shown: ['Museum', 'of Tides'] },
  { longest: 'Ostrava Conservatory', shown: ['Ostrava Conservatory'] },
])('every group of upright bars has a name that can be read: $longest', ({ longest, shown }) => {
  const clients = [...Array.from({ length: 9 }, (_, place) => `Client ${place}`), longest]
  const fees = clients.map((_, place) => 100 + place)
  const result = sampleMeasures(clients, { Planned: fees, Billed: fees })
  const { container } = render(<GroupedBarCard title="Fees" result={result} layout="upright" />)
  // A name broken into lines has a child element for each of them, so both forms become a list of
  // lines.
  const names = [...container.querySelectorAll('svg text')].map((text) =>
    text.children.length > 0 ? [...text.children].map((line) => line.textContent) : [text.textContent],
  )
  expect(names).toEqual(expect.arrayContaining([shown, ['Client 7']]))
})

test('values and labels share a narrow card', () => {
  // No text and a short text get the same 76, and the very long one gets 200.
  expect([[], ['€12'], ['€1,234,567,890,123,456,789,012.00']].map(barValueGutter)).toEqual([76, 76, 200])
  // The bars end where the gutter begins: 256 - 76 is 180, and 900 - 76 is 824.
  expect(sidewaysBarArea(256, 28, 76, true)).toMatchObject({ left: 90, right: 180 })
  expect(sidewaysBarArea(900, 28, 76, true)).toMatchObject({ left: 176, right: 824 })
})

// Without a polarity a rise is neither good nor bad. A fall drops its minus sign, because the
// arrow already says it, and zero has no arrow.
test.each([
  [3.2, undefined, '▲ +3.2%', 'neutral', 'up 3.2% vs the previous period'],
  [-3.2, 'higher-is-better', '▼ 3.2%', 'bad', 'down 3.2% vs the previous period'],
  [0, 'higher-is-better', '0.0%', 'neutral', 'no change vs the previous period'],
] as const)('a change of %d with the polarity %s reads as "%s"', (change, polarity, text, tone, words) => {
  expect(barChangeOf(change, polarity, undefined)).toMatchObject({ text, tone, words })
})

test('a category that dwarfs the rest has a scale of its own, and the cut counts all categories', () => {
  // These run from 10 to 23, so 23 tops the scale of the rows below Giant. The cut counts Giant
  // and these 14, which makes 15. The category at zero has its own note and isn't in that number.
  const values = Object.fromEntries(Array.from({ length: 14 }, (_, place) => [`C${place}`, 10 + place]))
  const view = barListView(sampleCategories({ Giant: 90_000, ...values, Nothing: 0 }), undefined)
  expect(view.rows.map(({ domain }) => domain[1]).slice(0, 3)).toEqual([90_000, 23, 23])
  expect(view.notes.slice(1)).toEqual(['Showing the largest 12 of 15 categories', '1 category at zero left out'])
})

test('bars that share a name are counted as rows', () => {
  const slices = Array.from({ length: 14 }, (_, place) => ({ label: `Line ${place % 2}`, value: 10 + place }))
  const { notes } = barListView({ ...sampleCategories({}), adds: 'rate', slices }, undefined)
  expect(notes).toContain('Showing the largest 12 of 14 rows')
})

test('small slices are folded into one, and shares are of the whole', () => {
  // The values add up to 16. D is 1 / 16, or 6.25%, shown as 6.3%. F and G together are 0.5, which
  // is as large as E and gets the same 3.1%.
  const { slices, total, notes } = sharesView(sampleCategories({ A: 8, B: 4, C: 2, D: 1, E: 0.5, F: 0.3, G: 0.2 }))
  expect(slices.map(({ label, share }) => `${label} ${share}`)).toEqual([
    'A 50%',
    'B 25%',
    'C 12.5%',
    'D 6.3%',
    'E 3.1%',
    'Other 3.1%',
  ])
  expect([total, ...notes]).toEqual([16, '2 smaller categories grouped into Other'])
})

// No slices and only zeros both leave nothing to draw, but the sentence differs. The negative
// value gets past that check and meets the refusal.
test.each([
  [{}, 'No deals to break down yet.'],
  [{ A: 0, B: 0 }, 'No deals recorded for any category yet.'],
  [{ A: 3, B: -1 }, 'Some values here are negative'],
])('%j has no shares, and the card says why', (values, sentence) => {
  render(<PieChart title="Deals" series={sampleCategories(values, { unit: 'deals' })} />)
  expect(screen.getByText(sentence, { exact: false })).toBeTruthy()
})

test('averages have bars and no total', () => {
  const series = sampleCategories({ Search: 3, Social: 4 })
  const { rerender } = render(<BarChart title="Cost per click" series={series} />)
  expect(screen.getByText('€7.00')).toBeTruthy()
  rerender(<BarChart title="Cost per click" series={{ ...series, adds: 'rate' }} />)
  expect(screen.queryByText('€7.00')).toBeNull()
  // Sorted by value, so Social comes before Search although it was given second.
  expect(readings()).toEqual(['Social: €4.00', 'Search: €3.00'])
})

test('every bar and every slice is told to a screen reader', () => {
  const series = sampleCategories({ Bergen: 1200, Ghent: -300 }, { format: 'number', currency: null })
  const { unmount } = render(<BarChart title="Visits" series={series} />)
  expect(readings()).toEqual(['Bergen: 1,200', 'Ghent: -300'])
  unmount()
  render(<DonutChart title="Visits" series={sampleCategories({ Bergen: 3, Ghent: 1 })} />)
  // The text content runs name, value and share together without spaces: 3 of 4 reads as €3.00 and
  // then 75%.
  expect(screen.getAllByRole('listitem').map((item) => item.textContent)).toEqual(['Bergen€3.0075%', 'Ghent€1.0025%'])
})

test('a chip never keeps a figure that its bar has lost', () => {
  const chart = (bergen: number) => <BarChart title="Visits" series={sampleCategories({ Bergen: bergen, Ghent: 1 })} />
  const { rerender } = render(chart(3))
  // Once in the button of the bar and once in the chip, so two matches mean that the chip is open.
  const saysTwice = (text: string) => screen.queryAllByText(text).length === 2
  fireEvent.pointerEnter(screen.getByRole('button', { name: 'Bergen: €3.00' }))
  // A new series object with the same figures must leave the chip open. Only a changed text may
  // close it.
  rerender(chart(3))
  expect(saysTwice('Bergen: €3.00')).toBe(true)
  rerender(chart(4))
  expect(screen.queryByText('Bergen: €3.00')).toBeNull()
  fireEvent.pointerEnter(screen.getByRole('button', { name: 'Bergen: €4.00' }))
  expect(saysTwice('Bergen: €4.00')).toBe(true)
})

/**
 * The second label is a date so that it can be matched with the week in progress, and its Billed
 * value is missing.
 */
const groups = sampleMeasures(['Bergen', '2026-03-02'], { Planned: [120, 40], Billed: [-30, null] })

test('grouped bars share one scale, and a missing one is said and not drawn', () => {
  const view = groupedBars(groups, { inProgressWeek: '2026-03-02', isComparison: false })
  expect(view.domain).toEqual([-30, 120])
  expect(view.groups[1]?.reading).toBe('2026-03-02 · in progress · Planned: €40.00 · Billed: no value')
  // Two groups from place 3 of 10 have their middle at (3 + 2 / 2) / 10, which is 0.4.
  expect(groupedBarUprightHoverAnchor(view.groups, 3, 10, 40)).toMatchObject({ xFraction: 0.4, xInset: 40 })
  render(<GroupedBarCard title="Fees" result={groups} layout="sideways" />)
  // Three buttons for four places: the missing value has no bar to point at. No week is passed to
  // this card, so the date isn't marked as in progress.
  expect(readings()).toEqual(['Bergen · Planned: €120.00', 'Bergen · Billed: -€30.00', '2026-03-02 · Planned: €40.00'])
})

test('a slice beside one that nobody can see is a whole circle', () => {
  // Shop falls about 0.000002 radians short of a full turn. A whole circle is drawn with two arc
  // commands, where an ordinary sector of a pie has one.
  const { container } = render(<PieChart title="Sales" series={sampleCategories({ Shop: 9_000_000, Cards: 3 })} />)
  const arcs = container.querySelector('path')?.getAttribute('d')?.match(/A/g)
  expect(arcs).toHaveLength(2)
})
