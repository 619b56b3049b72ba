/** Tidewell's open deals, for the boards' sales figures. Values are in dollars, as clients' fees are. */
export type Deal = {
  readonly stage: string
  readonly value: number
  /** How likely it is to be won, from 0 to 1. */
  readonly chance: number
  /** In how many months it should be decided. */
  readonly closesIn: number
}

export const OPEN_DEALS: readonly Deal[] = [
  { stage: 'First talk', value: 18_000, chance: 0.1, closesIn: 5 },
  { stage: 'First talk', value: 42_000, chance: 0.1, closesIn: 4 },
  { stage: 'First talk', value: 9_500, chance: 0.2, closesIn: 3 },
  { stage: 'Site visit', value: 27_500, chance: 0.4, closesIn: 2 },
  { stage: 'Site visit', value: 64_000, chance: 0.3, closesIn: 3 },
  { stage: 'Proposal', value: 31_000, chance: 0.6, closesIn: 1 },
  { stage: 'Proposal', value: 88_000, chance: 0.5, closesIn: 2 },
  { stage: 'Contract', value: 22_400, chance: 0.9, closesIn: 0 },
]

/** Those of the last year, with the days from the first talk to the answer. */
export const CLOSED_DEALS: readonly { readonly value: number; readonly days: number; readonly isWon: boolean }[] = [
  { value: 58_800, days: 74, isWon: true },
  { value: 43_200, days: 51, isWon: true },
  { value: 24_000, days: 38, isWon: false },
  { value: 32_400, days: 63, isWon: true },
  { value: 76_000, days: 120, isWon: false },
  { value: 19_200, days: 27, isWon: true },
  { value: 12_500, days: 30, isWon: false },
]
