/*
 * Builds one gallery page of the category charts, with samples that bring out their edge cases:
 * long names, losses, zeros, missing values, more categories than fit, rates and no data. The
 * samples are made once, when the module loads, so they keep their identity between renders. They
 * reach the charts as finished series. For several measures the page therefore uses
 * GroupedBarCard, which takes a result, and not the components around it, which normalize raw data
 * first.
 */
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { Widths } from '../gallery-widths'
import { BarChart } from './bar-chart'
import { GroupedBarCard } from './grouped-bar-chart'
import { sampleCategories, sampleMeasures } from './sample-categories'
import { DonutChart, PieChart } from './share-charts'

const LONG = 'Sound insulation of the rehearsal rooms below the stage'
const values = { 'Bergen hall': 48_200, 'Ghent library': 31_450.5, [LONG]: 22_980, School: 9100, Office: 14, None: 0 }
const fees = sampleCategories(values)
/**
 * Matched to the slices by place, in the order of the keys above: Bergen hall gets 12.5, School
 * gets 140.2, and Office and None get nothing.
 */
const changes = [12.5, -3, 0, 140.2, undefined, undefined]
const changed = {
  ...fees,
  slices: fees.slices.map((slice, place) => {
    const change = changes[place]
    // The test is for undefined, since a change of 0 is a reading of its own and has to stay on
    // the slice.
    return change === undefined ? slice : { ...slice, change }
  }),
  changePolarity: 'higher-is-better' as const,
}
const result = sampleCategories({ Bergen: 1200, Ghent: -300, Leeds: -1150, Lisbon: 2, Ostrava: 640 })
const dwarfing = sampleCategories({ Bergen: 912_000, Ghent: 8200, Leeds: 3100, Lisbon: 2900, Ostrava: 940 })
/**
 * Fifteen halls, from 90 down to 20 in steps of 5, are more than the twelve rows that a list of
 * bars shows.
 */
const many = sampleCategories(
  Object.fromEntries(Array.from({ length: 15 }, (_, place) => [`Hall ${place + 1}`, 90 - 5 * place])),
  { format: 'number', currency: null, unit: 'visits' },
)
const single = sampleCategories({ Bergen: 1_234_567.89 })
const rates = sampleCategories({ Bergen: 41.9, Ghent: 12 }, { format: 'percent', currency: null, unit: 'bounce rate' })
const nothing = sampleCategories({}, { unit: 'deals' })

/**
 * Billed is -30 for the long name and null for Leeds, so the scale has to reach below zero and one
 * bar has to be missing.
 */
const groups = sampleMeasures(['Bergen', LONG, 'Leeds', 'Lisbon'], {
  Planned: [120, 80, 64.5, 40],
  Billed: [96, -30, null, 0.2],
  Costs: [40, 64, 12, 0],
})
/**
 * Date.UTC carries surplus days into the next months: 5 + 7 × 11 asks for day 82 of January, which
 * falls in March. Building and printing in UTC keeps the machine's time zone from moving a day.
 */
const weeks = Array.from({ length: 12 }, (_, week) =>
  new Date(Date.UTC(2026, 0, 5 + 7 * week)).toISOString().slice(0, 10),
)
/**
 * With 12 weeks drawn and 4 omitted, the note about the cut counts 16.
 */
const dated = sampleMeasures(
  weeks,
  { Visits: weeks.map((_, week) => 300 + 90 * (week % 5)), Orders: weeks.map((_, week) => 20 + 7 * (week % 4)) },
  { format: 'number', axisCut: 'recent', omitted: 4, zerosOmitted: 1 },
)

export const TITLE = 'Charts by category'

export function Section() {
  return (
    <>
      <Widths title="Bars">
        <BarChart title="Fees by client" series={changed} />
        <BarChart title="Result by client" series={result} />
      </Widths>
      <Specimen title="One look for all bars, a bar that dwarfs the rest, more than fit, rates, a single one, none">
        <BarChart title="Fees by client" series={fees} look="track" />
        <BarChart title="Fees by client" series={dwarfing} />
        <BarChart title="Visits by hall" series={many} />
        <BarChart title="Bounce rate by city" series={rates} />
        <BarChart title="Fees by client" series={single} />
        <BarChart title="Deals by stage" series={nothing} />
      </Specimen>
      <Widths title="Shares">
        <PieChart title="Fees by client" series={fees} />
        <DonutChart title="Fees by client" series={fees} />
      </Widths>
      <Specimen title="Folded, a single slice, below zero, a rate">
        <DonutChart title="Visits by hall" series={many} />
        <DonutChart title="Fees by client" series={single} />
        <PieChart title="Result by client" series={result} />
        <PieChart title="Bounce rate by city" series={rates} />
      </Specimen>
      <Widths title="Several measures">
        <GroupedBarCard title="Fees by client" result={groups} layout="sideways" />
        <GroupedBarCard title="Fees by client" result={groups} layout="upright" />
        <GroupedBarCard title="Shop by week" result={dated} layout="upright" inProgressWeek={weeks.at(-1) ?? null} />
      </Widths>
    </>
  )
}
