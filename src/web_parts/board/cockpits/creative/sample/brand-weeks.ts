import { addDays } from '../../../../../renderer/shared/dates/day-text'
import { nameInitials } from '../../../../../renderer/shared/faces/name-initials'
import { epochDay } from '../../../series/weeks/calendar-days'
import type { Maker } from '../records'
import { CONCEPTS, type Concept } from './concepts'

/** Splits what a brand's advertisements cost and brought in a week between them, always in the same way. */

/** Money is in cents of a dollar. */
export type Sums = { readonly spend: number; readonly revenue: number; readonly purchases: number }

export type Brand = {
  readonly clientId: string
  readonly clientName: string
  readonly monthlyFeeUsd: number
  /** In the last 30 days, in cents. */
  readonly spend30: number
  /** The oldest first, and without a gap. */
  readonly weeks: readonly (Sums & { readonly start: string })[]
}

export type AdWeek = Sums & {
  readonly code: string
  readonly concept: Concept
  readonly format: string
  readonly maker: Maker
  readonly launchedOn: string
  /** It was launched in this week. */
  readonly isLaunch: boolean
  readonly hasTraction: boolean
  readonly isWinner: boolean
  readonly isNewWinner: boolean
}

/** Its advertisements are in the order of what they cost. */
export type BrandWeek = Sums & { readonly start: string; readonly ads: readonly AdWeek[] }

const FORMATS = ['Image', 'Video', 'Carousel'] as const
const MAKER_TURNS: readonly Maker[] = ['zarn', 'zarn', 'brand', 'zarn', 'other', 'zarn']
/** How much an advertisement costs in each week of its life, beside the others. */
const LIFE = [0.7, 1.1, 1.3, 1, 0.7, 0.4]
const TRACTION_SHARE = 0.03
const WINNER_SHARE = 0.05
const WINNER_LEAD = 1.08

export function brandWeeksOf({ clientName, weeks }: Brand): readonly BrandWeek[] {
  const winners = new Set<string>()
  return weeks.map(({ start, ...sums }) => {
    const live = liveAds(clientName, start)
    const costs = split(
      sums.spend,
      live.map(({ weight }) => weight),
    )
    const revenues = split(
      sums.revenue,
      live.map(({ weight, quality }) => weight * quality),
    )
    const ads = live.map(({ ad }, index): AdWeek => {
      const spend = costs[index] ?? 0
      const revenue = revenues[index] ?? 0
      const share = spend / sums.spend
      const isWinner = share >= WINNER_SHARE && revenue / spend >= (sums.revenue / sums.spend) * WINNER_LEAD
      const isNewWinner = isWinner && !winners.has(ad.code)
      if (isWinner) winners.add(ad.code)
      const purchases = sums.revenue > 0 ? (sums.purchases * revenue) / sums.revenue : 0
      return { ...ad, spend, revenue, purchases, hasTraction: share >= TRACTION_SHARE, isWinner, isNewWinner }
    })
    return { start, ...sums, ads: ads.toSorted((a, b) => b.spend - a.spend) }
  })
}

/** The advertisements that run in a week, with what each takes of the brand's figures. */
function liveAds(clientName: string, start: string) {
  const week = Math.floor((epochDay(start) ?? 0) / 7)
  return LIFE.flatMap((pace, age) => {
    const launches = 2 + ((week - age) % 2)
    return Array.from({ length: launches }, (_, index) => {
      const serial = (week - age) * 3 + index
      const seed = serial + clientName.length * 17
      const quality = 0.6 + 0.9 * vary(seed)
      const ad = {
        code: `${nameInitials(clientName)}-${serial % 1000}`,
        concept: CONCEPTS[seed % CONCEPTS.length] ?? CONCEPTS[0],
        format: FORMATS[seed % FORMATS.length] ?? FORMATS[0],
        maker: MAKER_TURNS[seed % MAKER_TURNS.length] ?? 'zarn',
        launchedOn: addDays(start, (seed % 4) - age * 7),
        isLaunch: age === 0,
      }
      return { ad, quality, weight: pace * quality * (0.8 + 0.4 * vary(seed + week)) }
    })
  })
}

/** Spreads whole numbers over 0 to 1. */
function vary(seed: number): number {
  return (seed * 0.618034) % 1
}

/** Whole cents that add up to the total. */
function split(total: number, weights: readonly number[]): number[] {
  const whole = weights.reduce((sum, weight) => sum + weight, 0)
  let given = 0
  let reached = 0
  return weights.map((weight) => {
    reached += weight
    const part = Math.round((total * reached) / whole) - given
    given += part
    return part
  })
}
