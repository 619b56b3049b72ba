/*
 * Makes the brands of the sample from sine waves instead of chance, so every run gives the same
 * figures.
 */
import { addDays } from '../../../../../renderer/shared/dates/day-text'
import type { Brand } from './brand-weeks'

const LAST_WEEK = '2026-03-02'
const KNOWN_WEEKS = 12

/** Three brands with results, and one without. */
export const SAMPLE_BRANDS: readonly [Brand, ...Brand[]] = [
  brand('harbour', 'Harbour Hall', 9_800, 240_000),
  brand('ostrava', 'Ostrava Conservatory', 7_200, 130_000),
  brand('alameda', 'Alameda School', 5_400, 90_000),
  { ...brand('kiyose', 'Kiyose Library', 3_600, 0), weeks: [] },
]

/** `pace` is what an ordinary week costs, in cents. */
function brand(clientId: string, clientName: string, monthlyFeeUsd: number, pace: number): Brand {
  const weeks = Array.from({ length: KNOWN_WEEKS }, (_, index) => {
    // Swings between 0.7 and 1.1 times the pace. The length of the name shifts the wave, so brands
    // don't rise and fall together.
    const spend = Math.round(pace * (0.9 + 0.2 * Math.sin(index + clientName.length)))
    const revenue = Math.round(spend * (3.4 + 0.6 * Math.cos(index * 1.7)))
    // The first of twelve weeks starts 77 days before LAST_WEEK, and the last starts on it.
    return { start: addDays(LAST_WEEK, (index + 1 - KNOWN_WEEKS) * 7), spend, revenue, purchases: revenue / 21_000 }
  })
  return { clientId, clientName, monthlyFeeUsd, spend30: Math.round(pace * 4.3), weeks }
}
