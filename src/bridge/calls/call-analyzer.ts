// The call analyzer's views and dashboards. The platform works out every grade, figure and label.
import { z } from 'zod'
import { orNull } from '../or-null'
import { count, id, moment, shortText } from './call-fields'

export const CALL_ANALYZER_LAST_30_DAYS = 'last-30-days'
export const CALL_ANALYZER_FILTER_MAX_LENGTH = 200

const optionalText = orNull(shortText)
const filter = shortText.optional()

/** An absent key means "all". `period` is `CALL_ANALYZER_LAST_30_DAYS` or a month such as "2026-03". */
export const analyzerFilters = z.object({ period: filter, person: filter, type: filter, q: filter, week: filter })
export type AnalyzerFilters = Readonly<z.infer<typeof analyzerFilters>>

export const analyzerView = z.object({ id, name: shortText, grade: optionalText })
export type AnalyzerView = Readonly<z.infer<typeof analyzerView>>

const figureTile = z.object({
  id: shortText,
  label: shortText,
  value: shortText,
  suffix: optionalText,
  detail: optionalText,
})
export type FigureTile = Readonly<z.infer<typeof figureTile>>

const trend = z.object({
  label: shortText,
  headline: optionalText,
  changeText: shortText,
  /** Values run from 0 to 100. Null is a gap in the line. */
  points: z.object({ label: shortText, value: orNull(z.number()) }).array(),
  summary: optionalText,
})
export type AnalyzerTrend = Readonly<z.infer<typeof trend>>

const scoredCall = z.object({
  callId: id,
  grade: optionalText,
  title: optionalText,
  startedAtISO: orNull(moment),
  clientName: optionalText,
  hostName: optionalText,
  callType: optionalText,
  score: orNull(z.number()),
  scoreLabel: optionalText,
})

const board = z.object({
  filterOptions: z.object({ months: shortText.array(), people: shortText.array(), types: shortText.array() }),
  /** The label of the type filter. Null when the board has no call types. */
  typeFilterLead: optionalText,
  tiles: figureTile.array(),
  trend: orNull(trend),
  calls: scoredCall.array(),
  totalCalls: count,
  filtersActive: z.boolean(),
})
export type AnalyzerBoard = Readonly<z.infer<typeof board>>

const standupWeek = z.object({
  /** The keys of the neighbouring weeks. */
  prev: shortText,
  next: optionalText,
  label: shortText,
  tiles: figureTile.array(),
  trend: orNull(trend),
  days: z
    .object({
      callId: id,
      dayLabel: shortText,
      mustHitMissed: z.boolean(),
      points: orNull(z.number()),
      label: optionalText,
    })
    .array(),
  people: z
    .object({ key: shortText, initials: shortText, name: shortText, joinedText: shortText, avgTalkText: shortText })
    .array(),
})
export type StandupWeek = Readonly<z.infer<typeof standupWeek>>

export const analyzerDashboard = z.object({
  view: z.object({ name: shortText }),
  scorecard: z.object({ name: shortText }),
  board: orNull(board),
  standup: orNull(standupWeek),
})
export type AnalyzerDashboard = Readonly<z.infer<typeof analyzerDashboard>>
