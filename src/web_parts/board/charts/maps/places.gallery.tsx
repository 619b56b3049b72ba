/*
 * Renders fixed sample data through the heatmap, timeline, world map and cockpit charts, in three
 * titled `Widths` blocks. The samples are built from indexes and literal dates, and include gaps,
 * a zero, long names and a country without an outline. The timelines are computed while `Section`
 * renders, the other samples once as module constants.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { type ChannelPeaksSample, lineKey } from '../../cockpits/channel-peaks'
import type { BoardChartData } from '../../cockpits/creative/board-chart-data'
import type { GeoMapSeries } from '../../series/maps/geo-map-series'
import type { TimelineBar, TimelineBars } from '../../series/timeline/timeline-series'
import { epochDay } from '../../series/weeks/calendar-days'
import { BoardBarChart, BoardLineChart } from '../cockpits/board-charts'
import { ChannelPeaksPlot } from '../cockpits/channel-peaks-plot'
import { Widths } from '../gallery-widths'
import { HeatmapChartView } from '../heatmap/heatmap-chart'
import { TimelineCard } from '../timeline/timeline-chart'
import { GeoMapCard } from './geo-map'

const CITIES = ['Bergen', 'Ghent', 'Leeds', 'A city with a long name', 'Ostrava']
/**
 * A city's place in the list feeds the formula: Bergen gives 2 * 3 * 13 = 78 in week 0, and 104 %
 * 97 = 7 in week 1. Its week 5 is null, since (0 + 5) % 7 is 5.
 */
const GRID = {
  dataset: {
    columns: [
      { key: 'city', label: 'City', type: 'string' },
      { key: 'week', label: 'Week', type: 'date' },
      { key: 'visits', label: 'Visits', type: 'number' },
    ],
    rows: CITIES.flatMap((city, row) =>
      Array.from({ length: 12 }, (_, week) => ({
        city,
        week: addDays('2026-01-05', 7 * week),
        visits: (row + week) % 7 === 5 ? null : ((row + 2) * (week + 3) * 13) % 97,
      })),
    ),
  },
}

/**
 * `withoutOutline` has to agree with the rows: here one has a null `outlineId`. The ids are
 * strings because leading zeros count, as in '076'.
 */
const countries: GeoMapSeries = {
  kind: 'series',
  metric: 'sessions',
  format: 'number',
  countries: [
    { code: 'NL', name: 'Netherlands', value: 4210, outlineId: '528' },
    { code: 'DE', name: 'Germany', value: 3180, outlineId: '276' },
    { code: 'GB', name: 'United Kingdom', value: 2050, outlineId: '826' },
    { code: 'US', name: 'United States', value: 1400, outlineId: '840' },
    { code: 'BR', name: 'Brazil', value: 320, outlineId: '076' },
    { code: null, name: '(not set)', value: 41, outlineId: null },
    { code: 'AU', name: 'Australia', value: 12, outlineId: '036' },
  ],
  withoutOutline: 1,
  conflicted: 0,
}

/**
 * A valley with its floor at month 6, counted from 0. Without a shift it falls from 1960 to 400,
 * then climbs to 1700 in month 11.
 */
const months = (shift: number) => Array.from({ length: 12 }, (_, month) => 400 + shift + 260 * Math.abs(6 - month))
/**
 * The nulls in months 3 and 5 leave the mail value of month 4, which is 920, alone between two
 * gaps.
 */
const peaks: ChannelPeaksSample = {
  channels: [
    { id: 'meta', label: 'Meta', active: true },
    { id: 'mail', label: 'Email', active: true },
  ],
  lines: [
    { channel: 'meta', kind: 'revenue', values: months(300) },
    { channel: 'meta', kind: 'spend', values: months(-200).map((value) => value / 3) },
    {
      channel: 'mail',
      kind: 'revenue',
      values: months(0).map((value, month) => (month === 3 || month === 5 ? null : value)),
    },
  ],
  peaks: [
    { monthIndex: 0, kind: 'natural' },
    { monthIndex: 10, kind: 'planned' },
    { monthIndex: 11, kind: 'natural' },
  ],
  salePace: { label: 'Spring sale', done: 900, daysIn: 10, daysLeft: 12, goal: 2500 },
}
const launches: BoardChartData = {
  labels: ['W6', 'W7', 'W8', 'W9', 'W10', 'W11'],
  series: [
    { name: 'New creatives launched', values: [12, 9, 15, null, 18, 11], before: 10 },
    { name: 'New winners', values: [3, 1, 4, 2, 0, 5], before: null },
  ],
  format: 'count',
}

export const TITLE = 'Grids, timelines, maps and the charts of cockpits'

/**
 * The visible lines are derived from the sample with `lineKey`, so a line added to `peaks` shows
 * without a change here.
 */
export function Section() {
  return (
    <>
      <Widths title="Heatmap and timelines">
        <HeatmapChartView title="Visits" data={GRID} metric="Visits" rowBy="City" columnBy="Week" table={null} />
        <TimelineCard title="Projects" series={timeline(3)} />
        <TimelineCard title="Campaigns" series={timeline(17)} />
      </Widths>
      <Widths title="World map">
        <GeoMapCard title="Where visitors come from" series={countries} />
      </Widths>
      <Widths title="Cockpits">
        <ChannelPeaksPlot
          sample={peaks}
          clientLabel="Tidewell"
          visible={new Set(peaks.lines.map(({ channel, kind }) => lineKey(channel, kind)))}
        />
        <BoardBarChart data={launches} label="Launches and new winners by week" />
        <BoardLineChart data={launches} label="The same as lines" />
      </Widths>
    </>
  )
}

/** Three lanes over the turn of a year. */
function timeline(stretch: number): TimelineBars {
  const lanes = ['Sales', 'Acoustics', 'A lane with a long name']
  // Within a lane, starts are 4 * stretch + 3 days apart and a bar spans at most 3 * stretch, so
  // bars never overlap.
  const bars = Array.from({ length: 9 }, (_, index): TimelineBar => {
    // With a stretch of 3, index 7 starts 2 * 12 + 7 = 31 days in, on 2026-01-08.
    const start = addDays('2025-12-08', Math.floor(index / 3) * 4 * stretch + index)
    // Indexes 0, 4 and 8 start and end on the same day.
    const end = addDays(start, (index % 4) * stretch)
    const laneIndex = index % 3
    return {
      label: `Hall ${index + 1}, first measurement`,
      lane: lanes[laneIndex] ?? null,
      laneIndex,
      subRow: laneIndex === 1 ? Math.floor(index / 3) % 2 : 0,
      start,
      end,
      startDay: epochDay(start) ?? 0,
      endDay: epochDay(end) ?? 0,
    }
  })
  // `endDay` is a bar's last day, so the exclusive end of the domain is one more. The middle lane
  // needs two sub-rows because its bars alternate between 0 and 1.
  return {
    kind: 'bars',
    bars,
    lanes: lanes.map((name, index) => ({ name, subRows: index === 1 ? 2 : 1 })),
    domain: {
      startDay: Math.min(...bars.map(({ startDay }) => startDay)),
      endDayExclusive: Math.max(...bars.map(({ endDay }) => endDay)) + 1,
    },
    captions: [],
  }
}
