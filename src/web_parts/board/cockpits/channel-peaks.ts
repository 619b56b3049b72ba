import { MONTH_SHORT } from '../series/weeks/calendar-days'

/** A client's channels month by month, with the months in which its figures peak. */
export type ChannelPeaksSample = {
  /** The place of a channel chooses its colour. */
  readonly channels: readonly { readonly id: string; readonly label: string; readonly active: boolean }[]
  readonly lines: readonly ChannelLine[]
  readonly peaks: readonly { readonly monthIndex: number; readonly kind: 'planned' | 'natural' }[]
  /** Null while no sale is running. */
  readonly salePace: SalePace | null
}

export type ChannelLine = {
  readonly channel: string
  readonly kind: ChannelLineKind
  /** One for each month. */
  readonly values: readonly (number | null)[]
}

/** How the current sale does against its goal, in dollars. */
export type SalePace = {
  readonly label: string
  readonly done: number
  readonly daysIn: number
  readonly daysLeft: number
  readonly goal: number
}

export const PEAK_MONTHS = MONTH_SHORT

export const KINDS = ['revenue', 'spend'] as const
export type ChannelLineKind = (typeof KINDS)[number]
export const KIND_LABEL: Readonly<Record<ChannelLineKind, string>> = { revenue: 'revenue', spend: 'spend' }

export const PEAKS_PLANNED_LABEL = 'Planned'
export const PEAKS_NATURAL_LABEL = 'Natural'

export function lineKey(channel: string, kind: ChannelLineKind): string {
  return `${kind}:${channel}`
}
